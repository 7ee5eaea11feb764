import { expect, test } from 'vitest'
import { stripIndexerBanner } from './indexing/indexerBanner'
import { toSphinxIndexItem } from './indexItem'
import { toAllowedEntry, validateAllowedIp } from './searchd/allowedAddress'

const [overlap, format, local] = [/подсеть уже входит/, /Неверный формат/, /локальной сети/]

test.each([
  ['', [], /обязательно/],
  ['198.51.100.7', ['198.0.0.0/8'], overlap],
  ['203.0.113.5/24', ['203.0.113.1/32'], overlap],
  ['1.2.3.4/0', ['203.0.113.1/32'], overlap],
  ['203.0.114.1', ['203.0.113.1/32'], /true/],
  ['203.0.113.*', ['203.0.0.0/8'], /true/],
  ['203.0.113.1', ['203.0.113.*/24'], /true/],
  ['1.2.3.4/0', [], /доступ получат все/],
  ['0.0.0.0/0', [], /true/],
  ['256.1.1.1', [], format],
  ['1.2.3', [], format],
  ['1.2.3.4/33', [], format],
  ['1.2.3.4/08', [], format],
  ['010.1.1.1', [], local],
  ['192.168.*.*/16', [], local],
])('the address %s beside %j', (address, list, verdict) =>
  expect(String(validateAllowedIp(address, list))).toMatch(verdict),
)

test('an address is allowed without its leading zeros', () =>
  expect(['198.051.100.007', '203.0.*.*/16'].map(toAllowedEntry)).toEqual(['198.51.100.7/32', '203.0.*.*/16']))

test.each([
  ["Sphinx 2\nCopyright\nusing config file 'a'...\nindexing 'b'...\nERROR: x", 'ERROR: x'],
  ["using config file 'a'...\nERROR: x", "using config file 'a'...\nERROR: x"],
])('the banner goes from %j', (message, rest) => expect(stripIndexerBanner(message)).toBe(rest))

test('sizes are summed without what is no number', () => {
  expect(toSphinxIndexItem({ file_size: { a: '0.1', b: 'x', c: 0.2 } })).toMatchObject({
    size: { a: 0.1, b: 0, c: 0.2 },
    summarySize: '0,3 МБ',
    prettyStatus: '-',
  })
})
