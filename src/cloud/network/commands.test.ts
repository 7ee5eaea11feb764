import { expect, test } from 'vitest'
import { addCommands, removeCommand } from './commands'

test.each([
  ['192.0.2.8', false, 'ip addr add 192.0.2.8/32 dev eth0\nip route replace default via 100.100.1.1 dev eth0 onlink'],
  ['2001:db8:5::/64', true, '\nip -6 addr add 2001:db8:5::1/64 dev eth0\n'],
  ['2001:db8:5::', true, '\nip -6 addr add 2001:db8:5::1/64 dev eth0\n'],
])('%s is added', (address, isSubnet, lines) => expect(addCommands(address, isSubnet)).toContain(lines))

test.each([
  '',
  'guest agent failed',
  '192.0.2.8; rm -rf /',
  '192.0.2.8\n',
  '010.0.0.1',
  '$(reboot)::/64',
  '::1\n::/64',
])('no command is made of %j', (text) =>
  expect([addCommands(text, false), addCommands(text, true), removeCommand(text)]).toEqual(['', '', '']),
)

test('an address of the other family than the one ordered gives no command', () => {
  expect([addCommands('2001:db8:5::/64', false), addCommands('192.0.2.8', true)]).toEqual(['', ''])
})

test.each([
  ['2001:db8:1::/64', 'ip -6 addr del 2001:db8:1::1/64 dev eth0'],
  ['192.0.2.10', 'ip addr del 192.0.2.10/32 dev eth0'],
])('%s is removed', (address, command) => expect(removeCommand(address)).toBe(command))
