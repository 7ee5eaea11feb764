import { GoalTracker, type Mark } from '@/shell/statistics/metrics'

const globalGoal = 'cloud-ui-metrics'

/** For `v-metrics`: an element's own name, and what its click counts as among the cloud's goals. */
export const mark = (id: string, subGoal: string, values = {}): Mark => [id, values, [{ globalGoal, subGoal }]]

export const reachCloudGoal = (subGoal: string, values = {}) =>
  GoalTracker.reachGoal(globalGoal, { subGoal, ...values })
