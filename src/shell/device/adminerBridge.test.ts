import { expect, test } from 'vitest'
import { isDatabaseToolAddress } from './adminerBridge'

test.each([
  ['https://db-1.db.zorun.example/path?x=1', true],
  ['https://DB1.DB.ZORUN.EXAMPLE', true],
  ['http://db1.db.zorun.example', false],
  ['https://a.b.db.zorun.example', false],
  ['https://db.zorun.example', false],
  ['https://db1.db.zorun.example.evil.example', false],
  ['https://db1.db.zorun.example@evil.example', false],
  ['', false],
])('%s gets the password: %s', (address, isAllowed) => expect(isDatabaseToolAddress(address)).toBe(isAllowed))
