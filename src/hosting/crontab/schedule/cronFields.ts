/** The five fields of a schedule in words. */
import { t } from '@/core/text/i18n'
import type { CronSchedule } from '@/service-definitions/crontab.legacy'

export type CronFieldType = 'minutes' | 'hours' | 'daysOfMonth' | 'months' | 'daysOfWeek'

export interface CronField {
  type: CronFieldType
  name: keyof CronSchedule
  label: string
  /** Its part in the names of the click statistics. */
  goal: string
  /** The three modes of its menu; the number of an interval stands between two texts. */
  every: string
  interval: [string, string]
  custom: string
  /** Values that are chosen and not typed. The first stands for 1. */
  chips?: { title: string; goal: string }[]
  unit: string
}

const chipsOf = (titles: string[], goals: string) => goals.split(' ').map((goal, at) => ({ title: titles[at], goal }))

export const cronFields = (): CronField[] => [
  {
    type: 'minutes',
    name: 'minutes',
    label: t('Минуты'),
    goal: 'minute',
    every: t('Каждую минуту'),
    interval: [t('Каждую'), t('-ю минуту')],
    custom: t('В указанные минуты'),
    unit: t('мин.'),
  },
  {
    type: 'hours',
    name: 'hours',
    label: t('Часы'),
    goal: 'hour',
    every: t('Каждый час'),
    interval: [t('Каждый'), t('-й час')],
    custom: t('В указанные часы'),
    unit: t('ч.'),
  },
  {
    type: 'daysOfMonth',
    name: 'day_of_month',
    label: t('Дни'),
    goal: 'day',
    every: t('Каждый день'),
    interval: [t('Каждый'), t('-й день')],
    custom: t('В указанные дни'),
    unit: t('д.'),
  },
  {
    type: 'months',
    name: 'month',
    label: t('Месяцы'),
    goal: 'month',
    every: t('Каждый месяц'),
    interval: [t('Каждый'), t('-й месяц')],
    custom: t('В указанные месяцы'),
    chips: chipsOf(
      [
        t('янв.'),
        t('фев.'),
        t('мар.'),
        t('апр.'),
        t('май'),
        t('июнь'),
        t('июль'),
        t('авг.'),
        t('сен.'),
        t('окт.'),
        t('ноя.'),
        t('дек.'),
      ],
      'jan feb mar apr may june july aug sept oct nov dec',
    ),
    unit: t('мес.'),
  },
  {
    type: 'daysOfWeek',
    name: 'day_of_week',
    label: t('Дни недели'),
    goal: 'day-of-week',
    every: t('В любой день недели'),
    interval: [t('Каждый'), t('-й день недели')],
    custom: t('В указанные дни'),
    chips: chipsOf([t('Пн.'), t('Вт.'), t('Ср.'), t('Чт.'), t('Пт.'), t('Сб.'), t('Вс.')], 'mo tu we th fr sa su'),
    unit: t('д.'),
  },
]

export type CronMode = 'every' | 'interval' | 'custom'

/**
 * The mode in which a menu shows a value. Undefined for what no menu can write, such as a list with an asterisk in it.
 */
export function modeOf(value: string): CronMode | undefined {
  if (value === '*') return 'every'
  if (/^\*\/\d+$/.test(value)) return 'interval'
  return /[*/]/.test(value) ? undefined : 'custom'
}

/** The values of the chips that a list names, by themselves or in a range. Sunday is 7, and for cron also 0. */
export function chosenChips({ chips = [] }: CronField, value: string) {
  const ranges = value.split(',').map((element) => /^(\d+)(?:-(\d+))?$/.exec(element))
  const isNamed = (chip: number) => ranges.some((ends) => ends && chip >= +ends[1] && chip <= +(ends[2] ?? ends[1]))
  return chips.map((_, index) => index + 1).filter((chip) => isNamed(chip) || isNamed(chip % chips.length))
}

/** What the button of a field's menu says. */
export function summarizeCronField(field: CronField, value: string) {
  const mode = modeOf(value)
  if (mode === 'every') return field.every
  if (mode === 'interval') return `${field.interval[0]} ${value.slice(2)}${field.interval[1]}`
  if (!mode) return `${field.label}: ${value}`
  const chips = chosenChips(field, value).map((chip) => field.chips![chip - 1].title)
  return value && `${field.custom}: ${chips.join(', ') || value}`
}

/** What the list of tasks says of a field. */
export function describeCronField({ type, every, unit }: CronField, value: string) {
  const mode = modeOf(value)
  if (mode === 'every') return type === 'daysOfWeek' ? t('Каждый день') : every
  if (mode !== 'interval') return value
  const step = Number(value.slice(2))
  return `${type === 'minutes' ? t('Каждую|Каждые|Каждые', step) : t('Каждый|Каждые|Каждые', step)} ${step} ${unit}`
}

/** A long list of values as its beginning and its end. */
export function shortenCronValue(value: string) {
  const [first, ...others] = value.split(',')
  return `${first.split('-')[0]}…${others.at(-1)?.split('-').at(-1) ?? ''}`
}
