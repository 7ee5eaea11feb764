import type { Scale } from 'chart.js'

const multipliers = [1, 2, 4, 8, 16, 32, 64, 128, 256, 512]

/** The smallest round number of bytes of which `maxTicks` reach `max`, and whose labels share one unit. */
export function pickByteAxisStep(max: number, maxTicks: number) {
  for (let power = 0; power <= 4; power++)
    for (const multiplier of multipliers) {
      const step = multiplier * 1024 ** power
      const ticks = Math.ceil(max / step)
      if (ticks <= maxTicks && ticks * multiplier <= 1024) return step
    }
  return 1024 ** 4
}

/** Ticks at round numbers of bytes. The chart's own are round in thousands. */
export const byteTicks =
  (maxTicks: number, least = 1024) =>
  (axis: Scale) => {
    const top = Math.max(least, axis.getMinMax(true).max)
    const step = pickByteAxisStep(top, maxTicks)
    const steps = Math.ceil(top / step)
    axis.min = 0
    axis.max = steps * step
    axis.ticks = Array.from({ length: steps + 1 }, (_, index) => ({ value: index * step }))
  }
