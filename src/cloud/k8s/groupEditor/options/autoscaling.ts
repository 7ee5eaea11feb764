import { t } from '@/core/text/i18n'
import { judgeNodeCount } from '../workerGroup'

/** An emptied field leaves its bound absent. */
export interface Bounds {
  min_nodes?: number
  max_nodes?: number
}

const bounds = (min_nodes: number, max_nodes: number): Bounds => ({ min_nodes, max_nodes })

/** What each stepper makes of the bounds. A bound that pushes the other leaves the maximum one above the minimum. */
export function stepsOf({ min_nodes: min = 1, max_nodes: max = 1 }: Bounds, limit: number) {
  const same = bounds(min, max)
  const pushedUp = max < limit && min + 2 <= limit ? bounds(min + 1, min + 2) : same
  const pushedDown = min > 1 && max > 2 ? bounds(max - 2, max - 1) : same
  return {
    decreaseMin: min > 1 ? bounds(min - 1, max) : same,
    increaseMin: min < max - 1 ? bounds(min + 1, max) : pushedUp,
    decreaseMax: max > min + 1 ? bounds(min, max - 1) : pushedDown,
    increaseMax: max < limit ? bounds(min, max + 1) : same,
  }
}

export const areSound = ({ min_nodes: min, max_nodes: max }: Bounds) => !!min && !!max && min <= max

export function boundRules({ min_nodes: min, max_nodes: max }: Bounds, limit: number) {
  const areInOrder = !min || !max || min <= max
  return {
    min: [() => judgeNodeCount(min, limit), () => areInOrder || t('Минимум должен быть меньше максимума')],
    max: [() => judgeNodeCount(max, limit), () => areInOrder || t('Максимум должен быть больше минимума')],
  }
}
