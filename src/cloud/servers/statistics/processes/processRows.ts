import { t } from '@/core/text/i18n'
import type { ProcessInfo } from '@/service-definitions/vps.v1'

export type ProcessField = keyof ProcessInfo
export interface ProcessSort {
  key: ProcessField
  order: 'asc' | 'desc'
}

export interface ProcessRow {
  /** The same from reply to reply; pins are saved under it. */
  uid: string
  processInfo: ProcessInfo
  /** Each field as the customer reads it. */
  pretty: Record<ProcessField, string>
  pinned: boolean
  /** Pinned, and no longer running. */
  dead: boolean
}

export function hashProcessName(name = '') {
  let hash = 0
  for (let index = 0; index < name.length; index++) hash = (Math.imul(hash, 31) + name.charCodeAt(index)) | 0
  return String(hash)
}

export function formatProcessMemory(bytes = 0) {
  if (bytes > 1024 ** 3) return `${(bytes / 1024 ** 3).toFixed(1)} ${t('ГБ')}`
  if (bytes > 1024 ** 2) return `${(bytes / 1024 ** 2).toFixed(1)} ${t('МБ')}`
  return `${(bytes / 1024).toFixed(1)} ${t('КБ')}`
}

const formatPercent = (value: number | string) => `${(Number(value) || 0).toFixed(1)}%`
const formatTime = (seconds = 0) => `${Math.floor(seconds / 60)}:${(seconds % 60).toFixed(2).padStart(5, '0')}`

export const createProcessRow = (info: ProcessInfo): ProcessRow => ({
  uid: `${info.pid}-${hashProcessName(info.name)}`,
  processInfo: info,
  pretty: {
    pid: String(info.pid),
    name: info.name ?? '',
    cpu_percent: formatPercent(info.cpu_percent),
    mem_percent: formatPercent(info.mem_percent),
    rss: formatProcessMemory(info.rss),
    virt: formatProcessMemory(info.virt),
    time_running: formatTime(info.time_running),
    nice: String(info.nice ?? 0),
    state: info.state ?? '',
    user: info.user ?? '',
  },
  pinned: false,
  dead: false,
})

function compare(one: string | number = '', other: string | number = '') {
  const difference = Number(one) - Number(other)
  if (!Number.isNaN(difference)) return difference
  return String(one) < String(other) ? -1 : Number(String(one) > String(other))
}

/** What the search lets through, in the chosen order, pinned rows first. */
export function visibleRows(rows: ProcessRow[], search: string, { key, order }: ProcessSort) {
  const wanted = search.toLowerCase()
  const direction = order === 'desc' ? -1 : 1
  return rows
    .filter(({ pretty }) => Object.values(pretty).some((text) => text.toLowerCase().includes(wanted)))
    .sort((a, b) => Number(b.pinned) - Number(a.pinned) || direction * compare(a.processInfo[key], b.processInfo[key]))
}
