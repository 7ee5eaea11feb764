/** The ends of a slider and its quarters, counted from its start; the console's `sliderTicks` count from zero. */
export function createSliderTicks(min: number, max: number, step: number) {
  if (!min || !max || !step || min >= max) return []
  const quarters = [0.25, 0.5, 0.75].map((part) => min + Math.ceil(((max - min) * part) / step) * step)
  return [min, ...quarters.filter((tick) => tick < max), max]
}
