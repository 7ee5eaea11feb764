/** Labels and taints: both are lists of keys with values, and are edited in the same way. */
import type { Edit } from '@/core/changes/edits'
import { t } from '@/core/text/i18n'
import type { TaintEffect } from '@/service-definitions/k8s.v1'
import {
  K8S_LABEL_NAME_MAX_LENGTH,
  K8S_LABEL_PREFIX_MAX_LENGTH,
  K8S_TAINT_FIELD_MAX_LENGTH,
} from '../../model/constants'

export interface NodeEntry {
  key?: string
  value?: string
  effect?: TaintEffect
}

export interface NodeEntries {
  entries: NodeEntry[]
  enabled: boolean
}

/** For each field of a row, the first thing that is wrong with it. */
type EntryFaults = Partial<Record<keyof NodeEntry, string>>

/** What is changed of stored entries: the switch, or the list. */
export type EntriesChange = { enabled: boolean } | { edit: Edit<NodeEntry[]> }

export interface EntryKind {
  name: 'labels' | 'taints'
  title: string
  description: string
  addText: string
  dialogTitle: string
  maxLength: number
  effects?: { title: string; value: TaintEffect; props: { subtitle: string } }[]
  faultsOf(row: NodeEntry, others: NodeEntry[]): EntryFaults
}

const first = (...faults: (string | false | undefined)[]) => faults.find(Boolean) || undefined

const labelWord = /^[a-z\d]([\w.-]*[a-z\d])?$/i
const prefixPart = /^[a-z\d]([a-z\d-]*[a-z\d])?$/
const fits = (pattern: RegExp) => (text: string) => text.length <= K8S_LABEL_NAME_MAX_LENGTH && pattern.test(text)

function isLabelKey(key: string) {
  const [name, prefix, ...rest] = key.split('/').reverse()
  if (rest.length || !fits(labelWord)(name)) return false
  if (prefix === undefined) return true
  return prefix.length <= K8S_LABEL_PREFIX_MAX_LENGTH && prefix.split('.').every(fits(prefixPart))
}

export const labelKind = (isForbidden: (key: string) => boolean): EntryKind => ({
  name: 'labels',
  title: 'Labels',
  description: t(
    'Опция\u00A0позволяет назначать метки\u00A0нодам, что помогает идентифицировать и группировать их по заданным критериям.',
  ),
  addText: t('Добавить labels'),
  dialogTitle: t('Настройка labels'),
  maxLength: K8S_LABEL_NAME_MAX_LENGTH,
  faultsOf: ({ key, value }, others) => ({
    key: key
      ? first(
          others.some((other) => other.key === key) && t('Такой ключ уже добавлен'),
          isForbidden(key) && t('Данный ключ не разрешен'),
          !isLabelKey(key) &&
            t(
              "Введите корректный {0}. Разрешены буквы (a-z, A-Z), цифры,\u00A0'-',\u00A0'_',\u00A0'/'\u00A0и\u00A0'.'",
              ['key'],
            ),
        )
      : first(value && t('Ключ обязателен, если значение указано')),
    value: first(
      value &&
        !labelWord.test(value) &&
        t("Введите корректный {0}. Разрешены буквы (a-z, A-Z), цифры,\u00A0'-',\u00A0'_'\u00A0и\u00A0'.'", ['label']),
    ),
  }),
})

function taintFaults({ key, value, effect }: NodeEntry, others: NodeEntry[]): EntryFaults {
  const syntax = (text: string | undefined, name: string) =>
    text &&
    !/^[\w./-]+$/.test(text) &&
    t("Введите корректный {0}. Разрешены буквы (a-z, A-Z), цифры, '-', '_', '/' и '.'.", [name])
  const incomplete = others.length > 0 && !(key && effect) && t('Ключ и эффект обязательны')
  const repeated =
    others.some((other) => other.key === key && other.effect === effect) && t('Такая комбинация уже добавлена')
  return {
    key: first(incomplete, !key && (value || effect) && t('Ключ обязателен'), syntax(key, 'key'), repeated),
    value: first(syntax(value, 'value')),
    effect: first(!effect && (key || value) && t('Эффект обязателен'), incomplete, repeated),
  }
}

export const taintKind = (): EntryKind => ({
  name: 'taints',
  title: 'Taints',
  description: t(
    'Механизм Kubernetes, который\u00A0запрещает\u00A0запуск подов на определенных нодах, если у подов нет соответствующего\u00A0Toleration\u00A0(терпимости к этим ограничениям).',
  ),
  addText: t('Добавить taints'),
  dialogTitle: t('Настройка taints'),
  maxLength: K8S_TAINT_FIELD_MAX_LENGTH,
  effects: [
    { title: 'NoSchedule', value: 'NO_SCHEDULE', props: { subtitle: t('Не запускать под') } },
    { title: 'PreferNoSchedule', value: 'PREFER_NO_SCHEDULE', props: { subtitle: t('По возможности не запускать') } },
    { title: 'NoExecute', value: 'NO_EXECUTE', props: { subtitle: t('Удалить под, если уже запущен') } },
  ],
  faultsOf: taintFaults,
})

export const faultsAt = (kind: EntryKind, rows: NodeEntry[], index: number) =>
  kind.faultsOf(
    rows[index],
    rows.filter((_, other) => other !== index),
  )

export const soundRows = (kind: EntryKind, rows: NodeEntry[]) =>
  rows.filter((_, index) => !Object.values(faultsAt(kind, rows, index)).some(Boolean))

export const areValid = (kind: EntryKind, rows: NodeEntry[]) => soundRows(kind, rows).length === rows.length

/** The rows that have a key. Equal entries are equal here, whether typed or received. */
export const entriesOf = (rows: NodeEntry[] = []): NodeEntry[] =>
  rows.flatMap(({ key, value, effect }) =>
    key ? [{ key, value: value ?? '', ...(effect && effect !== '_' && { effect }) }] : [],
  )

export const areSameEntries = (one?: NodeEntry[], other?: NodeEntry[]) =>
  JSON.stringify(entriesOf(one)) === JSON.stringify(entriesOf(other))

/** A taint's key may stand once with each effect. */
export const identityOf = ({ key, effect }: NodeEntry) => `${key}:${effect ?? ''}`

export function summaryOf(entries: NodeEntry[]) {
  const shown = entriesOf(entries)
    .slice(0, 4)
    .map(({ key, value, effect }) => `${key}${value ? `=${value}` : ''}${effect ? `:${effect}` : ''}`)
  const more = entries.length - shown.length
  return [...shown, ...(more > 0 ? [`${t('еще')} (${more})`] : [])].join(', ')
}
