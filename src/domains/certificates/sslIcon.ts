import { t } from '@/core/text/i18n'
import { SslStatus } from '@/service-definitions/domains.legacy'

interface SslIcon {
  icon: string
  color: string
  title: string
  /** The certificate was bought or brought along: a click on the icon shows its details. */
  hasDetails?: boolean
}
const looks = {
  set: { icon: 'ssl-16-outlined', color: 'text-success' },
  wildcard: { icon: 'sslWildcard-16-outlined', color: 'text-success' },
  awaited: { icon: 'sslRenew-16-outlined', color: 'text-(--color-warning)' },
}

/** How a domain's certificate shows in a list. */
export function sslIcon(status: SslStatus | undefined): SslIcon {
  switch (status) {
    case SslStatus.LeSet:
      return { ...looks.set, title: t("Установлен SSL Let's Encrypt") }
    case SslStatus.LeWait:
      return { ...looks.awaited, title: t("Ожидается SSL Let's Encrypt") }
    case SslStatus.WleSet:
      return { ...looks.wildcard, title: t("Установлен SSL Let's Encrypt Wildcard") }
    case SslStatus.WleWait:
      return { ...looks.awaited, title: t("Ожидается SSL Let's Encrypt Wildcard") }
    case SslStatus.SelfSignedSet:
      return { ...looks.set, title: t('Установлен самоподписанный SSL'), hasDetails: true }
    case SslStatus.Set:
      return { ...looks.set, title: t('Установлен SSL'), hasDetails: true }
    default:
      return { ...looks.set, title: t('Установлен SSL') }
  }
}
