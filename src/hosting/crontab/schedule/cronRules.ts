import { t } from '@/core/text/i18n'
import type { CronSchedule, CrontabTask } from '@/service-definitions/crontab.legacy'

/** Every day at 01:01. */
export const createDefaultTask = (): CrontabTask => ({
  command: '',
  comment: '',
  minutes: '1',
  hours: '1',
  day_of_month: '*',
  day_of_week: '*',
  month: '*',
})

/** A copy of what the back end takes of a task. It gives numbers where it was sent texts, and the fields read texts. */
export function taskFieldsOf({ command, comment, minutes, hours, day_of_month, day_of_week, month }: CrontabTask) {
  return {
    command,
    comment: comment ?? '',
    minutes: String(minutes),
    hours: String(hours),
    day_of_month: String(day_of_month),
    day_of_week: String(day_of_week),
    month: String(month),
  }
}

/**
 * The edited fields over the task as it is now. A schedule counts as one field: mixed with that of another tab it would
 * be one that nobody has chosen.
 */
export function applyTaskEdit(newest: CrontabTask, before: CrontabTask, after: CrontabTask) {
  const { command, comment, ...schedule } = taskFieldsOf(after)
  const old = taskFieldsOf(before)
  const isMoved = JSON.stringify({ ...old, ...schedule }) !== JSON.stringify(old)
  return {
    ...taskFieldsOf(newest),
    ...(command !== old.command && { command }),
    ...(comment !== old.comment && { comment }),
    ...(isMoved && schedule),
  }
}

const isWithin = (text: string, least: number, most: number) =>
  /^(0|[1-9]\d*)$/.test(text) && Number(text) >= least && Number(text) <= most

/** A list of values, rising ranges and asterisks, these with or without a step. */
function validateCronList(least: number, most: number) {
  function isElement(element: string) {
    if (element === '*') return true
    if (element.startsWith('*/')) return isWithin(element.slice(2), 1, most)
    const ends = element.split('-')
    if (!ends.every((end) => isWithin(end, least, most))) return false
    return ends.length === 1 || (ends.length === 2 && Number(ends[0]) < Number(ends[1]))
  }
  return (text: string) => text.split(',').every(isElement) || t('Некорректное значение')
}

export const validateCronMinutes = validateCronList(0, 59)
export const validateCronHours = validateCronList(0, 23)
export const validateCronDayOfMonth = validateCronList(1, 31)
export const validateCronMonth = validateCronList(1, 12)
export const validateCronDayOfWeek = validateCronList(1, 7)

export const cronRules = {
  minutes: validateCronMinutes,
  hours: validateCronHours,
  day_of_month: validateCronDayOfMonth,
  month: validateCronMonth,
  day_of_week: validateCronDayOfWeek,
} satisfies Record<keyof CronSchedule, unknown>

/**
 * Puts the default in place of fields that fail their rule. A field that is as it was `before` stays: stored values may
 * be valid in ways that the rules don't know.
 */
export function withValidSchedule(task: CrontabTask, before: CrontabTask) {
  const mended = { ...task }
  for (const field of Object.keys(cronRules) as (keyof CronSchedule)[])
    if (task[field] !== before[field] && cronRules[field](task[field]) !== true)
      mended[field] = createDefaultTask()[field]
  return mended
}
