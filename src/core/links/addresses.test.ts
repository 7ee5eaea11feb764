import { afterEach, expect, test, vi } from 'vitest'
import { linkAttributes, webAddress } from './addresses'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['https://bank.example/pay?id=5#card', 'https://bank.example/pay?id=5#card'],
  [' HTTP://Bank.example', 'http://bank.example/'],
  ['/pay', `${location.origin}/pay`],
  ['javascript:alert(1)', undefined],
  [' \u0001Java\nScript:alert(1)', undefined],
  ['data:text/html,<script>alert(1)</script>', undefined],
  [`blob:${location.origin}/5`, undefined],
  ['https://', undefined],
  [' ', undefined],
  [undefined, undefined],
])('%j as a web address is %j', (address, expected) => expect(webAddress(address)).toBe(expected))

test("an iPhone's app knows its own pages by each of their addresses", () => {
  vi.stubGlobal('location', new URL('capacitor://cp.zorun.example/support'))
  for (const address of ['/pay', 'capacitor://cp.zorun.example/pay', 'https://cp.zorun.example/pay'])
    expect(linkAttributes(address)).toEqual({ href: '/pay' })
  expect(linkAttributes('https://zorun.example/pay')).toMatchObject({ target: '_blank' })
  expect(linkAttributes('capacitor://zorun.example/pay')).toBeUndefined()
})
