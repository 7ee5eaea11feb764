import { t } from '@/core/text/i18n'
import type { CustomerModel } from '@/session/customerModel'
import { formatNumber } from '@/uikit/text/formatters'

interface TileDetails {
  text: string
  /** How much of the plan's limit is used, in percent; absent where there is no limit. */
  used?: number
}

const percent = (used: number, limit: number) => Math.min(100, limit > 0 ? (used / limit) * 100 : 100)
const gigabytes = (value: number, fraction = value < 100 ? 1 : 0) => formatNumber(value, { fraction })

const size = (used: number, limit: number | undefined, share: number): TileDetails =>
  limit === undefined
    ? { text: t('{0} ГБ', [gigabytes(used)]) }
    : { text: t('{0} из {1} ГБ', [gigabytes(used), gigabytes(limit, limit < 1 ? 1 : 0)]), used: share }

const count = (used: number, limit: number, isUnlimited: boolean, unlimited: string, none: string): TileDetails => {
  if (!used) return { text: none }
  if (isUnlimited) return { text: `${used} ${unlimited}` }
  return { text: t('{0} из {1}', [used, limit]), used: percent(used, limit) }
}

/** What a section's tile says of its use. */
export function tileDetails(path: string, customer: CustomerModel): TileDetails | undefined {
  switch (path) {
    case 'fm': {
      // On a dedicated server the databases take up the same disk.
      const databases = customer.isDedicatedServerWithAdmin() ? customer.getMysqlSize() : 0
      const used = customer.getUserQuotaSize() + databases
      if (customer.planQuotaIsInfinite()) return size(used / 1000, undefined, 0)
      return size(used / 1000, customer.getPlanQuota() / 1000, percent(used, customer.getPlanQuota()))
    }
    case 'mail': {
      const used = customer.getMailSize()
      if (customer.planMailQuotaIsInfinite()) return size(used / 1024, undefined, 0)
      return size(used / 1024, customer.getPlanMailQuota() / 1000, percent(used, customer.getPlanMailQuota()))
    }
    case 'ftp': {
      const used = customer.getFtpCount()
      const unlimited = t('аккаунт|аккаунта|аккаунтов', used)
      return count(used, customer.getPlanFtp(), customer.planFtpIsInfinite(), unlimited, t('Управление аккаунтами'))
    }
    case 'sites': {
      const used = customer.getSitesCount()
      const unlimited = t('сайт|сайта|сайтов', used)
      return count(used, customer.getPlanSites(), customer.planSitesIsInfinite(), unlimited, t('Управление сайтами'))
    }
    case 'mysql': {
      const used = customer.getMysqlCount()
      const unlimited = t('база\u00A0данных|базы\u00A0данных|баз\u00A0данных', used)
      return count(used, customer.getPlanMysql(), customer.planMysqlIsInfinite(), unlimited, t('Управление базами'))
    }
    case 'cms':
      return { text: t('Установка систем управления') }
    case 'crontab':
      return { text: t('Планировщик заданий') }
    case 'log':
      return { text: t('Логи доступа') }
    case 'info':
      return { text: t('Информация о\u00A0нагрузке') }
  }
  return undefined
}

interface TileMark {
  icon: string
  /** 'text-(--color-warning)' for restrictions, 'text-info' for news. */
  color: string
  title: string
}
const warning = (title: string): TileMark => ({
  icon: 'alertWarning-20-filled',
  color: 'text-(--color-warning)',
  title,
})

/** What in a section needs the customer's attention. */
export function tileMark(path: string, customer: CustomerModel): TileMark | undefined {
  if (path === 'domains' && customer.hasDomainMove())
    return { icon: 'information-24-outlined', color: 'text-info', title: t('Имеются заявки на перенос!') }
  if (path === 'sites' && (customer.hasNginxRestrictions() || customer.isMailBlocked()))
    return warning(t('На некоторые домены установлены ограничения!'))
  if (path === 'crontab' && customer.hasCrontabRestriction()) return warning(t('Ограничение на запуск заданий'))
  if (path === 'mysql' && customer.isMysqlSizeWarning()) return warning(t('Ограничение на MySql'))
  if (path !== 'mail') return undefined
  const messages: string[] = []
  if (customer.isMailSizeWarning())
    messages.push(
      customer.getMailSize() < customer.getPlanMailQuota()
        ? t('Заканчивается место для почтовых ящиков')
        : t('Закончилось место для почтовых ящиков'),
    )
  if (customer.isSmtpBlocked()) messages.push(t('Есть заблокированная почта'))
  return messages.length ? warning(messages.join('. ')) : undefined
}
