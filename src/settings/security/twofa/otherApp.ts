import { t } from '@/core/text/i18n'

/** The codes of a second one would not open the account. */
export const otherAppConnected = () =>
  t(
    'К аккаунту уже подключено другое приложение, а коды из этого не подойдут. Чтобы сменить приложение, сначала отключите двухфакторную аутентификацию.',
  )
