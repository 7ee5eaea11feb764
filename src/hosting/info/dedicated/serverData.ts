import { formatDate } from '@/core/text/dates'
import { DATE_FORMAT, EMPTY_VALUE_TEXT, MEBIBYTE, STATISTIC_PERIODS } from '@/hosting/sites'
import type { ServerInfo, ServerStatisticChart } from '@/service-definitions/siteProtected.v1'

export const normalizeServerInfo = (server: ServerInfo) => ({
  ...server,
  cpu: server.cpu ?? {},
  hardware: server.hardware ?? {},
  motherboard: server.motherboard ?? {},
  software_version: server.software_version ?? {},
  memory: server.memory ?? [],
  network: server.network ?? [],
  storage: server.storage ?? [],
})
export type DedicatedServer = ReturnType<typeof normalizeServerInfo>

export const formatServerCreateDate = (server: ServerInfo) => formatDate(server.create_date, DATE_FORMAT)
export const toServerNumber = (value?: string | number) => Number(value ?? '')

export const isMemorySlotFilled = (type?: string) => type !== EMPTY_VALUE_TEXT
const filledSlots = ({ memory = [] }: ServerInfo) => memory.filter(({ type }) => isMemorySlotFilled(type))
export const getMemoryType = (server: ServerInfo) => filledSlots(server)[0]?.type ?? ''
export const getMemoryModuleCount = (server: ServerInfo) => filledSlots(server).length
export const getMemoryTotalBytes = ({ hardware }: ServerInfo) =>
  (toServerNumber(hardware?.memory_total) || 0) * MEBIBYTE

export const isStatisticPeriod = (value: unknown) => STATISTIC_PERIODS.some((period) => period === value)
export const filterStatisticCharts = (charts: ServerStatisticChart[]) =>
  charts.filter(({ type, period }) => type && isStatisticPeriod(period))
export const getStatisticTypes = (charts: ServerStatisticChart[]) => [
  ...new Set(filterStatisticCharts(charts).map(({ type }) => type!)),
]
export const getStatisticCharts = (charts: ServerStatisticChart[], type: string, period: string) =>
  filterStatisticCharts(charts).filter((chart) => chart.type === type && chart.period === period)
