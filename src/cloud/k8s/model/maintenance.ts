/** When a cluster may be updated, and to which versions. */
import { providerZone } from '@/core/constants'
import { t } from '@/core/text/i18n'
import type { DayOfWeek, MaintenanceStrategy, MaintenanceWindowData } from '@/service-definitions/k8s.v1'

export const getMaintenanceStrategies = (): { value: MaintenanceStrategy; label: string; description: string }[] => [
  { value: 'STABLE_2', label: t('Стабильный'), description: t('Проверенные версии, на две позади самой новой') },
  { value: 'FAST_1', label: t('Быстрый'), description: t('Предпоследняя версия: новые возможности без лишнего риска') },
  { value: 'NEW_0', label: t('Новейший'), description: t('Самая новая версия сразу после её выхода') },
]
export const getMaintenanceStrategy = (strategy?: MaintenanceStrategy) =>
  getMaintenanceStrategies().find(({ value }) => value === strategy)

export const getMaintenanceDays = (): { value: DayOfWeek; label: string }[] => [
  { value: 'MONDAY', label: t('Пн') },
  { value: 'TUESDAY', label: t('Вт') },
  { value: 'WEDNESDAY', label: t('Ср') },
  { value: 'THURSDAY', label: t('Чт') },
  { value: 'FRIDAY', label: t('Пт') },
  { value: 'SATURDAY', label: t('Сб') },
  { value: 'SUNDAY', label: t('Вс') },
]

export const getMaintenanceDefaultFrom = () => '03:00'
/** In minutes. */
export const getMaintenanceWindowDuration = () => 240
export const getMaintenanceTimezoneOffset = () => providerZone
export const getMaintenanceTimezoneLabel = (offset?: string) => `UTC${offset || getMaintenanceTimezoneOffset()}`

/** "3:00:00" gives "03:00"; what is no time, an empty text. */
export function getMaintenanceTime(time = '') {
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})/.exec(time) ?? []
  return hours ? `${hours.padStart(2, '0')}:${minutes}` : ''
}

/** A window may pass midnight. */
export function getMaintenanceWindowEnd(from: string) {
  const [hours = 0, minutes = 0] = getMaintenanceTime(from).split(':').map(Number)
  const end = hours * 60 + minutes + getMaintenanceWindowDuration()
  return [Math.floor(end / 60) % 24, end % 60].map((part) => String(part).padStart(2, '0')).join(':')
}

export const getMaintenanceCustomTime = (window?: MaintenanceWindowData) => window?.custom_time

/** The days and the time of the first entry; nothing where any time will do. */
function scheduleOf([first]: MaintenanceWindowData[]) {
  const { day_of_week: named = [], maintenance_time: time } = getMaintenanceCustomTime(first) ?? {}
  if (first?.any_time || !time) return undefined
  return { time, named, days: getMaintenanceDays().filter(({ value }) => named.includes(value)) }
}

/** The one entry that is sent. Equal windows give equal values. */
export function getMaintenanceWindow(windows: MaintenanceWindowData[] = []): [MaintenanceWindowData] {
  const schedule = scheduleOf(windows)
  if (!schedule) return [{ any_time: {} }]
  const { days, time } = schedule
  const from = getMaintenanceTime(time.update_from) || getMaintenanceDefaultFrom()
  const maintenance_time = {
    update_from: from,
    update_to: getMaintenanceWindowEnd(from),
    update_timezone: time.update_timezone || getMaintenanceTimezoneOffset(),
  }
  return [{ custom_time: { day_of_week: days.length ? days.map(({ value }) => value) : ['ANY'], maintenance_time } }]
}

export function getMaintenanceWindowLabel(windows: MaintenanceWindowData[] = []) {
  const schedule = scheduleOf(windows)
  if (!schedule) return t('в любое время')
  const { days, named, time } = schedule
  return [
    !days.length || named.includes('ANY') ? t('каждый день') : days.map(({ label }) => label).join(', '),
    t('с {0} по {1}', [getMaintenanceTime(time.update_from), getMaintenanceTime(time.update_to)]),
    getMaintenanceTimezoneLabel(time.update_timezone),
  ].join(' · ')
}
