import { describe, expect, it } from 'vitest'
import { setLocale } from '@/core/text/i18n'
import { formatByte, formatMoney, formatNumber, formatShortNumber } from './formatters'

/** No-break spaces as "_", so that they can be seen. */
const visible = (text: string) => text.replaceAll('\u00A0', '_')

describe('formatNumber', () => {
  it.each([
    [1234567.891, {}, '1_234_567,89'],
    [-1234567.891, { locale: 'en' }, '-1_234_567.89'],
    [-0.001, {}, '0,00'],
    [1.005, {}, '1,01'],
    [1_234_567_890_123_456, {}, '1_234_567_890_123_456'],
    [5, {}, '5'],
    [5, { trailingZero: true }, '5,00'],
    [5.5, {}, '5,50'],
    [5.5, { normalizeZeros: true }, '5,5'],
    ['12.5', { fraction: 1 }, '12,5'],
    ['many', {}, '0'],
    [undefined, {}, '0'],
    [0.123, { rounding: 'ceil' }, '0,13'],
    [0.12, { rounding: 'ceil' }, '0,12'],
    [1.1, { rounding: 'ceil' }, '1,10'],
    [0.1 + 0.2, { rounding: 'ceil' }, '0,30'],
    [0.10001, { rounding: 'ceil', fraction: 4 }, '0,1001'],
    [-0.127, { rounding: 'ceil' }, '-0,12'],
    [-10.125, {}, '-10,13'],
  ] as const)('%s with %j is %s', (value, format, shown) => expect(visible(formatNumber(value, format))).toBe(shown))
})

describe('formatMoney', () => {
  it.each([
    [1250, 'RUB', {}, '1_250,00_₽'],
    [1250, 'USD', { locale: 'en' }, '$1_250.00'],
    [-564, 'RUB', { locale: 'en' }, '-₽564.00'],
    [100, 'RUB', { fraction: 0 }, '100_₽'],
    [100, 'RUB', { trailingZero: false }, '100_₽'],
  ] as const)('%s %s with %j is %s', (amount, currency, format, shown) =>
    expect(visible(formatMoney(amount, currency, format))).toBe(shown),
  )

  it('has the decimal point of an English interface, and the sign still behind', async () => {
    await setLocale('en')
    expect(visible(formatMoney(1250, 'RUB'))).toBe('1_250.00_₽')
    await setLocale('ru')
  })

  it('refuses an amount without a known currency', () => {
    expect(() => formatMoney(1, 'usd')).toThrow(new TypeError('Invalid currency: usd'))
    expect(() => formatMoney(1, '')).toThrow(new TypeError('Currency is required'))
  })
})

describe('formatByte', () => {
  it.each([
    [1024, {}, '1 КБ'],
    [1536, {}, '1,50 КБ'],
    [0, {}, '0 Б'],
    [0.5, { fromUnit: 'GB' }, '0,50 ГБ'],
    [2048, { fromUnit: 'MB' }, '2 ГБ'],
    [1e15, {}, '909,49 ТБ'],
    [1500, { decimalBase: true, locale: 'en' }, '1.50 KB'],
    [1e9, { decimalBase: true }, '1 ГБ'],
    [1536, { format: 'value' }, '1,50'],
    [1536, { format: 'unit' }, 'КБ'],
  ] as const)('%s with %j is %s', (value, format, shown) => expect(formatByte(value, format)).toBe(shown))

  it('hands the parts out', () => {
    const size = { numeric: 2048, base: 1024, index: 3, fromIndex: 2, unit: 'ГБ', value: '2' }
    expect(formatByte(2048, { fromUnit: 'MB', format: 'raw' })).toEqual(size)
    expect(formatByte(2048, { fromUnit: 'MB', format: ({ index }) => index })).toBe(3)
  })
})

it.each([
  [999, '999'],
  [1500, '1.5 тыс'],
  [999_999, '1000.0 тыс'],
  [2_000_000, '2 млн'],
  [3_100_000_000, '3.1 млрд'],
])('shortens %s to %s', (value, shown) => expect(formatShortNumber(value, (text) => text)).toBe(shown))
