import { expect, test } from 'vitest'
import { webAddress } from './addresses'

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
