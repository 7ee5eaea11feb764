import { expect, test } from 'vitest'
import { displayValue, licensesPrice, readableAddress, softwareLink } from './softwareDetails'

test('an address reads with its credentials and own letters, and only a web address becomes a link', () => {
  expect(readableAddress('https://admin:secret@xn--e1afmkfd.xn--p1ai:1500/panel?x=1#y')).toBe(
    'https://admin:secret@пример.рф:1500/panel',
  )
  expect(readableAddress('no address')).toBe('')
  expect(softwareLink('https://a.example/?x=1', '?y=2')?.href).toBe('https://a.example/?x=1&y=2')
  expect(softwareLink('javascript:alert(1)', '')).toBeUndefined()
})

test.each([
  ["['seo', 'cache']", 'seo, cache'],
  ["['seo'", ''],
  ['5', ''],
])('the plug-in list %s reads "%s"', (value, shown) => {
  expect(displayValue({ variable: 'zorun_wp_plugin_list', value })).toBe(shown)
})

test('licences are summed by the day, and one sold by the month is not free', () => {
  const daily = { id: 1, billing: { daily: { price_day: 10, price_month: 300 } } }
  const monthly = { id: 2, billing: { monthly: { price_month: 450 } } }
  expect(licensesPrice([{ id: 3 }])).toBe('Бесплатно')
  expect(licensesPrice([daily, daily, monthly])).toMatch(/^20\s₽ в день \+ 450\s₽ в месяц$/)
})
