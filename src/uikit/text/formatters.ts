/** Numbers, money and sizes as every screen shows them. Absent and unreadable values count as 0. */
import { currentLocale } from '@/core/text/i18n'

type FormatLocale = 'ru' | 'en'

export interface NumberFormat {
  /** The language of the interface where absent. Sums that name it have their sign where that language puts it: ₽5.00. */
  locale?: FormatLocale
  /** Digits behind the separator. */
  fraction?: number
  /** Whole numbers get them too: 5,00. */
  trailingZero?: boolean
  /** 1,50 becomes 1,5. */
  normalizeZeros?: boolean
  /** "ceil" for hourly prices: what is charged is never more than what is shown. */
  rounding?: 'round' | 'ceil'
}

const noBreakSpace = '\u00A0'
const toNumber = (value: unknown) => Number(value) || 0

/** Half away from zero, also where binary fractions fall just short of the half: 1.005 is 1.01, and a debt of it too. */
export function roundTo(value: number, fraction: number) {
  if (Number.isInteger(value)) return value
  const steps = Math.round(Number((Math.abs(value) * 10 ** fraction).toPrecision(15)))
  return (Math.sign(value) * steps) / 10 ** fraction
}

/** The smallest number with so many digits that isn't below the value: 57 / 0.57 is 100, not 101. */
export function roundUp(value: number, fraction: number) {
  const exact = Number(value.toPrecision(12)) // 0.1 + 0.2 is a little more than 0.3 and must not become 0.31
  const nearest = Number(exact.toFixed(fraction))
  return nearest >= exact ? nearest : Number((nearest + 10 ** -fraction).toFixed(fraction))
}

export function formatNumber(value: unknown, format: NumberFormat = {}) {
  const { locale = currentLocale(), fraction = 2, trailingZero, normalizeZeros, rounding } = format
  const number = rounding === 'ceil' ? roundUp(toNumber(value), fraction) : toNumber(value)
  const fixed = roundTo(number, fraction).toFixed(trailingZero || !Number.isInteger(number) ? fraction : 0)
  const [whole, digits = ''] = fixed.split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, noBreakSpace)
  const shownDigits = normalizeZeros ? digits.replace(/0+$/, '') : digits
  const unsigned = Number(fixed) === 0 ? grouped.replace('-', '') : grouped // a debt too small to show is none
  return shownDigits ? unsigned + (locale === 'en' ? '.' : ',') + shownDigits : unsigned
}

export const formatCount = (count: unknown) => formatNumber(count, { fraction: 0 })

const currencySigns = new Map([
  ['USD', '$'],
  ['EUR', '€'],
  ['RUB', '₽'],
  ['UAH', '₴'],
  ['KZT', '₸'],
])

export const currencySymbol = (code: string) => currencySigns.get(code) ?? ''

export function formatMoney(amount: unknown, currency: string, format: NumberFormat = {}) {
  if (!currency) throw new TypeError('Currency is required')
  const sign = currencySymbol(currency)
  if (!sign) throw new TypeError(`Invalid currency: ${currency}`)
  const number = formatNumber(amount, { ...format, trailingZero: format.trailingZero ?? true })
  return format.locale === 'en' ? number.replace(/^-?/, (minus) => minus + sign) : number + noBreakSpace + sign
}

const byteUnits = ['B', 'KB', 'MB', 'GB', 'TB'] as const
const russianByteUnits = ['Б', 'КБ', 'МБ', 'ГБ', 'ТБ'] // ru only

export interface ByteFormat extends Pick<NumberFormat, 'locale' | 'fraction' | 'trailingZero'> {
  /** Units of 1,000 instead of 1,024. */
  decimalBase?: boolean
  /** What the value counts; bytes where absent. */
  fromUnit?: (typeof byteUnits)[number]
}

/** A size in its parts. */
interface ByteSize {
  numeric: number
  base: number
  index: number
  fromIndex: number
  unit: string
  value: string
}

export function formatByte(value: unknown, format?: ByteFormat & { format?: 'default' | 'value' | 'unit' }): string
export function formatByte(value: unknown, format: ByteFormat & { format: 'raw' }): ByteSize
export function formatByte<Shown>(value: unknown, format: ByteFormat & { format: (size: ByteSize) => Shown }): Shown
export function formatByte(
  value: unknown,
  options: ByteFormat & { format?: 'default' | 'value' | 'unit' | 'raw' | ((size: ByteSize) => unknown) } = {},
) {
  const { locale = currentLocale(), fraction, trailingZero, decimalBase, fromUnit = 'B', format } = options
  const numeric = toNumber(value)
  const base = decimalBase ? 1000 : 1024
  const fromIndex = byteUnits.indexOf(fromUnit)
  let index = fromIndex
  let shown = numeric
  // Divided step by step: logarithms make 1,000 MB of a billion bytes.
  for (; shown >= base && index < byteUnits.length - 1; index++) shown /= base
  const size: ByteSize = {
    numeric,
    base,
    index,
    fromIndex,
    unit: (locale === 'en' ? byteUnits : russianByteUnits)[index],
    value: formatNumber(shown, { locale, fraction, trailingZero }),
  }
  if (typeof format === 'function') return format(size)
  if (format === 'raw') return size
  return format === 'value' || format === 'unit' ? size[format] : `${size.value} ${size.unit}`
}

/** A file's size for a list; empty where it is not known. */
export const formatFileSize = (size: number | undefined, locale: NumberFormat['locale']) =>
  size === undefined ? '' : formatByte(size, { locale, fraction: 0 })

/** "2.5 тыс": a large count where space is short. The caller hands in its `t`. */
export function formatShortNumber(value: unknown, translate: (text: string) => string) {
  const number = toNumber(value)
  const short = (divisor: number, unit: string) => {
    const quotient = number / divisor
    return `${Number.isInteger(quotient) ? quotient : quotient.toFixed(1)} ${translate(unit)}`
  }
  if (number >= 1e9) return short(1e9, 'млрд')
  if (number >= 1e6) return short(1e6, 'млн')
  if (number >= 1e3) return short(1e3, 'тыс')
  return String(number)
}
