import { t } from '@/core/text/i18n'

/** Another authenticator app was connected meanwhile: the codes of this one would not open the account. */
export const otherAppConnected = () =>
  t(
    'К аккаунту уже подключено другое приложение, а коды из этого не подойдут. Чтобы сменить приложение, сначала отключите двухфакторную аутентификацию.',
  )
