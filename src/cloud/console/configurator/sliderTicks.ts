/** The ends of a slider and three labels between them, which are counted from zero. Those off the scale are left out. */
export function sliderTicks(min: number, max: number, step: number) {
  const span = max - min
  const nextStep = (value: number) => Math.ceil(value - (value % step) + step)
  const ticks = [min, nextStep(span / 4), Math.ceil(span / 2), nextStep(span * 0.75), max]
  return [...new Set(ticks)].filter((tick) => tick >= min && tick <= max)
}
