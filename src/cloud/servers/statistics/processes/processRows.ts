import type { ProcessInfo } from '@/service-definitions/vps.v1'
import { measured, measuredSize } from '@/uikit/text/figures'
import { formatNumber } from '@/uikit/text/formatters'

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

const formatMemory = (bytes = 0) => measuredSize(bytes, { fraction: 1 })
const formatPercent = (value: number | string = 0) => measured(value, '%', { fraction: 1 })
/** Minutes and seconds, as such lists have them in a console. */
const formatTime = (seconds = 0) =>
  `${Math.floor(seconds / 60)}:${formatNumber(seconds % 60, { locale: 'en', trailingZero: true }).padStart(5, '0')}`

export const createProcessRow = (info: ProcessInfo): ProcessRow => ({
  uid: `${info.pid}-${hashProcessName(info.name)}`,
  processInfo: info,
  pretty: {
    pid: String(info.pid),
    name: info.name ?? '',
    cpu_percent: formatPercent(info.cpu_percent),
    mem_percent: formatPercent(info.mem_percent),
    rss: formatMemory(info.rss),
    virt: formatMemory(info.virt),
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
