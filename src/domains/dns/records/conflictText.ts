import { t } from '@/core/text/i18n'
import type { DnsRecordType } from '@/service-definitions/dns.legacy'

function lossText(type: DnsRecordType) {
  if (type === 'NS')
    return t('Если вы все равно хотите её добавить, все прочие типы ресурсных записей кроме NS будут удалены.')
  if (type === 'CNAME') return t('Если вы все равно хотите её добавить, все прочие ресурсные записи будут удалены.')
  return t('Если вы все равно хотите её добавить, все ресурсные записи c типом NS или CNAME будут удалены.')
}

/** What a subzone loses when a record of this type is forced into it. */
export const conflictText = (type: DnsRecordType) =>
  `${t('При добавлении {0} возник конфликт несовместимых записей.', [type])} ${lossText(type)}`
