import { t } from '@/core/text/i18n'
import { generateUuid } from '@/core/uuid'
import type { Alert, AlertPolicy, Comparator, Duration, Metric } from '@/service-definitions/vpsAlert.v1'
import { readNumber } from '@/uikit/fields/typed'
import { offeredMetrics } from './labels'

export const mostRules = 10

export interface EditedRule {
  uid: string
  metric: Metric
  /** As typed. */
  threshold: string
  comparator: Comparator
  duration: Duration
  sortWeight: number
}

export const sortedRules = ({ alert }: AlertPolicy) =>
  [...(alert ?? [])].sort((a, b) => (a.sort_weight ?? 0) - (b.sort_weight ?? 0))

const thresholdOf = ({ threshold }: Pick<EditedRule, 'threshold'>) => readNumber(threshold, 2)

export const composeAlertName = (rule: EditedRule) =>
  [rule.metric, rule.comparator, thresholdOf(rule), rule.duration].join('-')

export const toEditedRule = ({ metric, threshold, comparator, duration, sort_weight }: Alert): EditedRule => ({
  uid: generateUuid(),
  metric,
  threshold: String(threshold ?? 0),
  comparator,
  duration,
  sortWeight: sort_weight ?? 0,
})

export const newRule = (metric: Metric, present: EditedRule[]): EditedRule => ({
  uid: generateUuid(),
  metric,
  threshold: '',
  comparator: 'GREATER',
  duration: 'MIN_5',
  sortWeight: Math.max(0, ...present.map(({ sortWeight }) => sortWeight)) + 1,
})

export const toAlert = (rule: EditedRule): Alert => ({
  name: composeAlertName(rule),
  metric: rule.metric,
  comparator: rule.comparator,
  duration: rule.duration,
  threshold: thresholdOf(rule)!,
  sort_weight: rule.sortWeight,
})

export function validateThreshold(text: string, metric: Metric) {
  if (!text) return t('Поле обязательно для заполнения')
  const max = offeredMetrics().find((offer) => offer.metric === metric)?.max ?? Infinity
  const value = thresholdOf({ threshold: text })
  if (value === undefined && readNumber(text, 9) !== undefined) return t('Не больше двух знаков после запятой')
  return (
    (value !== undefined && value >= 0 && value <= max) ||
    t('Введите значение от {0} до {1}', [0, max === Infinity ? '∞' : max])
  )
}

export function validatePolicyName(text: string, others: AlertPolicy[]) {
  const name = text.trim()
  if (name.length < 5) return t('Название должно содержать больше {0} символов', [4])
  return others.every((other) => other.name?.trim() !== name) || t('Набор правил с таким именем уже существует')
}

export function defaultPolicyName(policies: AlertPolicy[]) {
  const base = `${t('Новый набор правил мониторинга')} `
  const names = policies.map(({ name }) => name ?? '')
  if (!names.includes(base + (names.length + 1))) return base + (names.length + 1)
  const numbers = names.filter((name) => name.startsWith(base)).map((name) => Number(name.slice(base.length)) || 0)
  return base + (Math.max(...numbers) + 1)
}

/** Tells the rules of a set apart, and the ids of its services. The stored name won't do: "80.0" and "80" are one rule. */
export const keyOfRule = (row: Alert | string) =>
  typeof row === 'string' ? row : [row.metric, row.comparator, row.threshold ?? 0, row.duration].join()
