export const ringSizes: Record<string, number> = { 'x-small': 16, small: 24, default: 32, large: 48, 'x-large': 64 }

const clampPercentage = (value: number) => Math.min(100, Math.max(0, value || 0))

interface Ring {
  modelValue: number | string
  size: number | string
  width: number | string
  rounded: boolean
}

/** The ring is a circle of radius 20 in a drawing square so large that the stroke is as wide as asked for. */
export function ringGeometry({ modelValue, size, width, rounded }: Ring, measured: number) {
  const circumference = 2 * Math.PI * 20
  const strokePixels = Number(width)
  const diameter = ringSizes[size] || Number(size) || measured || Math.max(strokePixels, 32)
  const view = (20 / (1 - strokePixels / diameter)) * 2
  const stroke = (strokePixels / diameter) * view
  const value = clampPercentage(Number(modelValue))
  const gap = ((100 - value) / 100) * circumference
  // Round caps stick out of the arc and would close the gap.
  const offset = rounded && value > 0 && value < 100 ? Math.min(gap + stroke, circumference - 0.01) : gap
  return { circumference, view, stroke, value, offset }
}

/** Part of a scale as a percentage. */
export const percentageOf = (value: number, max: number) => clampPercentage((value / max) * 100)
