import { isValidDate, providerDay } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { inLanguage } from '@/core/text/inLanguage'
import type { CustomerModel } from '@/session/customerModel'
import { settings } from '@/config'

export function isRegisteredByCutoff(customer: CustomerModel) {
  const date = customer.getRegisterDate()
  if (!/^\d{4}-\d{2}-\d{2}$/.test(date) || !isValidDate(date)) return false
  return date <= settings.billingCompensation.registeredUntil
}

/** When charging resumes after the compensation, and what stays cheaper for how long; nothing once it is over. */
export function billingCompensationText(customer: CustomerModel) {
  const { endsOn, groups: chargingGroups } = settings.billingCompensation
  const notice = customer.getUserNotice().billing_compensation_2026 as
    | { groups?: unknown; vpsLimit?: unknown }
    | undefined
  const groups = notice?.groups
  if (!Array.isArray(groups) || !isRegisteredByCutoff(customer) || providerDay() >= endsOn) return undefined

  const lines: string[] = []
  const resumed = chargingGroups.filter(({ group, startsOn }) => groups.includes(group) && providerDay() < startsOn)
  if (resumed.length) lines.push(`## **${t('Возобновление тарификации')}**`)
  for (const group of resumed) {
    const date = group.startsOn === december ? t('1 декабря 2026 года') : t('1 января 2027 года')
    lines.push(inLanguage(group, 'text').replaceAll('{0}', date).replaceAll('{1}', '/pay'))
  }

  const special: string[] = []
  const { vpsLimit } = notice!
  if (groups.includes('vps_or_db_limit_group') && Number.isSafeInteger(vpsLimit) && Number(vpsLimit) >= 0)
    special.push(
      t(
        'До конца декабря вы можете **бесплатно** пользоваться тем количеством виртуальных серверов, которое было на вашем аккаунте на 2 ноября 2026 года (до {0} VPS). На серверы сверх лимита, а также на все облачные базы данных, до конца декабря действует **скидка 70%**.',
        [Number(vpsLimit)],
      ),
    )
  if (groups.includes('vps_regular_group'))
    special.push(t('**Скидка 70%** на все созданные VPS и облачные БД до 31 декабря 2026.'))
  if (special.length)
    lines.push(
      `## **${t('Специальные условия на VPS и облачные БД')}**`,
      ...special,
      t('С 1 января 2027 года для всех VPS и облачных БД возобновится обычная тарификация по стандартным ценам.'),
    )

  return lines.length ? [...lines, `[${t('Пополнить баланс')}](/pay)`].join('\n\n') : undefined
}

const december = '2026-12-01'
