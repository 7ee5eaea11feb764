import { expect, test } from 'vitest'
import { ipAddress } from './network'

test.each(['', '10.244.0.0/16', '172.31.0.0/22', '192.168.0.0/16'])('"%s" passes', (range) =>
  expect(ipAddress(range)).toBe(true),
)

test.each([
  ['10.0.0.0', 'Некорректный формат'],
  ['10.0.0/16', 'Некорректный формат'],
  ['172.32.0.0/16', '10.0.0.0/8, 172.16.0.0/12, 192.168.0.0/16. Допустимый размер CIDR: от /16 до /22'],
  ['10.0.0.0/15', 'Допустимый размер'],
  ['10.0.0.0/23', 'Допустимый размер'],
])('%s is refused', (range, message) => expect(ipAddress(range)).toContain(message))
