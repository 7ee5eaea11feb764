import { expect, test } from 'vitest'
import { isDatabaseToolAddress, isToolSignIn } from './adminerBridge'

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

const webmail = { _task: 'login' }
const phpMyAdmin = { pma_username: 'me' }
test.each([
  ['https://webmail.zorun.example/index.php', webmail, true],
  ['https://webmail.zorun.example/index.php', { ...phpMyAdmin, _task: 'settings' }, false],
  ['https://webmail.zorun.example.evil.example/index.php', webmail, false],
  ['https://web3.zorun.example/phpMyAdmin/index.php', phpMyAdmin, true],
  ['https://web3.zorun.example/phpMyAdmin/index.php', webmail, false],
  ['https://evil.example/.zorun.example/phpMyAdmin/index.php', phpMyAdmin, false],
  ['https://evil.example\\.zorun.example/phpMyAdmin/index.php', phpMyAdmin, false],
  ['', phpMyAdmin, false],
])('%s with %j signs in to a tool: %s', (address, fields, expected) =>
  expect(isToolSignIn(address, fields)).toBe(expected),
)
