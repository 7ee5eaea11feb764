import { useService } from '@/core/services'
import { PendingActionQueue, PendingActionType } from '@/shell/routing/pendingActions'

const record = (value: unknown) => (value && typeof value === 'object' ? value : {}) as Record<string, unknown>
const text = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')
const count = (value: unknown) => Number(value) || 0

export type PendingOrder = NonNullable<ReturnType<typeof takePendingOrder>>

/** Whether the panel itself has led to the order form: only then the form may order without a press. True once. */
export function wasLedToOrder() {
  const action = useService(PendingActionQueue).getLastItem()
  const { isLed = false } = action ?? {}
  if (action) action.isLed = false
  return isLed
}

/** The server that was chosen on the provider's site before signing in. It is handed out once. */
export function takePendingOrder() {
  const action = useService(PendingActionQueue).take(PendingActionType.CloudVps)
  if (!action?.body) return undefined
  const { software, regionId, group, configuration, metricsGoal, metricsOrigin, unattendedInstall } = action.body
  const { id, params } = record(configuration)
  const { cpuCores, memorySize, diskSize } = record(params)
  return {
    softwareId: count(record(software).id),
    regionId: text(regionId),
    group: text(group),
    configurationId: text(id),
    sliders: params ? { cpu_count: count(cpuCores), memory: count(memorySize), disk_size: count(diskSize) } : undefined,
    goals: metricsGoal && metricsOrigin ? [{ goal: text(metricsGoal), subGoal: text(metricsOrigin) }] : [],
    isUnattended: !!unattendedInstall,
  }
}
