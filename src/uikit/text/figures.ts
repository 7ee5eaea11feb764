import { formatNumber, type NumberFormat } from './formatters'
import { formatSize } from './sizes'

export const notMeasured = '—'

/** An empty text would count as 0. */
const isMeasured = (value: unknown) => value != null && value !== '' && Number.isFinite(Number(value))

/**
 * A figure as the language of the interface writes it, with its unit: `measured(load, 'LA')` gives "2,76 LA". What nobody
 * has measured is a dash, never 0.
 */
export function measured(value: unknown, unit = '', format?: NumberFormat) {
  if (!isMeasured(value)) return notMeasured
  const number = formatNumber(value, { normalizeZeros: true, ...format })
  return unit && unit !== '%' ? `${number} ${unit}` : number + unit
}

/** The same for a size, in the unit that suits it. */
export const measuredSize: typeof formatSize = (size, format) =>
  isMeasured(size) ? formatSize(size, format) : notMeasured
