/** A wavy line that ends now. */
export function statisticPoints(count: number, stepSeconds: number, peak: number) {
  const last = Math.floor(Date.now() / 1000 / stepSeconds)
  const point = Array.from({ length: count }, (_, index) => {
    const step = last - count + 1 + index
    // The weights add up to 1, so a peak of 100 gives values from 20 to 100; a step keeps its
    // value between calls.
    const share = 0.6 + 0.25 * Math.sin(step / 5) + 0.15 * Math.sin(step / 1.3)
    return { timestamp: step * stepSeconds, value: Math.round(peak * share * 10) / 10 }
  })
  return { point }
}
