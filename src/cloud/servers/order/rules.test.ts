import { expect, test } from 'vitest'
import { validatePrivateIp } from '@/cloud/network'
import { explainFailure } from './createFailures'
import { ExternalIpOption, missingAddress, publicInterfaces } from './networkChoice'
import { summarise, type PriceItem } from './priceItems'

const { NewIpv4, NewIpv6, NewIpv4AndNewIpv6, OnlyPrivate } = ExternalIpOption

test('an hour adds up the rounded rows, and what is charged by longer periods is only counted', () => {
  const item = (chargedBy: PriceItem['chargedBy'], hour: number) => ({
    name: '',
    chargedBy,
    prices: { hour, day: 1, month: 30 },
  })
  const items = [item('hour', 0.111), item('hour', 0.222), item('hour', 0.333), item('day', 0), item('month', 0)]
  expect(summarise(items, 'hour')).toMatchObject({ total: 0.69, unbilled: items.slice(3) })
  expect(summarise(items, 'day')).toMatchObject({ total: 4, unbilled: items.slice(4) })
  expect(summarise(items, 'month')).toMatchObject({ total: 150, unbilled: [] })
})

test.each([
  ['10.16.0.0', 16, '10.16.3.7', true],
  ['10.16.0.0', 16, '10.17.3.7', 'Необходимо ввести IP в формате 10.16.0.1'],
  ['10.16.0.0', 16, '10.16.03.7', 'Необходимо ввести IP в формате 10.16.0.1'],
  ['10.16.16.0', 20, '10.16.31.9', true],
  ['10.16.16.0', 20, '10.16.32.9', 'Необходимо ввести IP в формате 10.16.16.1'],
])('in %s/%i, %s', (subnet, mask, address, verdict) => {
  expect(validatePrivateIp(address, { id: '1', region: 'ru1', subnet, mask })).toBe(verdict)
})

test.each([
  [NewIpv4AndNewIpv6, [{ allocate_new: {} }, { allocate_new: { address_family: 'IP_V6' } }]],
  [OnlyPrivate, []],
  ['192.0.2.7', [{ existing: { address: '192.0.2.7' } }]],
])('the public addresses of %s', (option, expected) => {
  expect(publicInterfaces(option)).toEqual(expected.map((choice) => ({ public: choice })))
})

test.each([
  [OnlyPrivate, true, 'IP'],
  [NewIpv6, false, 'IPv4'],
  ['2001:db8::', false, 'IPv4'],
  [NewIpv6, true, undefined],
  [NewIpv4, false, undefined],
])('software that needs a public address, with %s (IPv6 will do: %s)', (option, allowed_ipv6_only, missing) => {
  expect(missingAddress({ requires_public_ip: true, allowed_ipv6_only }, option)).toBe(missing)
})

test('no refusal goes without words', () => {
  expect(explainFailure({ code: 'NOT_ENOUGH_SPACE' }).message).toMatch(/^При создании сервера/)
  expect(explainFailure({ code: 'BLACKLISTED_PASSWORD', message: 'цифр и символов' })).toMatchObject({
    field: 'password',
    message: 'цифр и\u00A0символов',
  })
})
