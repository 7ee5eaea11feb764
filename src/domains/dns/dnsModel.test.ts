import { expect, test } from 'vitest'
import type { DnsRecord, DnsRecordData, DnsRecordType, DnsZoneError } from '@/service-definitions/dns.legacy'
import { EMPTY_DOMAIN } from '../domainModel'
import { createRecord, EMPTY_DNS_NODE, formatDnsRecordData, hasRecordConflict, sortDnsNodes } from './dnsModel'
import { nameServerConditions } from './nameServers/conditions'
import { shortenTitle } from './page/shortenTitle'
import { nodeNameOf } from './records/nodeNameOf'
import { validateDnsRecordField } from './recordValidation'
import { DnsZoneRefusal, showZoneErrors } from './refusals'
import { useNodeDraft } from './subzones/useNodeDraft'
import { joinSpf } from './templates'

const record = (type: DnsRecordType, data?: DnsRecordData) => createRecord('shop', type, data)

test.each<[DnsRecordType, string, string[], string[], DnsRecordData?]>([
  ['A', 'ADDRESS', ['192.0.2.1'], ['', '192.0.2', '::1']],
  ['AAAA', 'ADDRESS', ['2001:db8::1'], ['192.0.2.1']],
  ['MX', 'EXCHANGE', ['mx.a.ru.', 'почта.рф'], ['', 'mx', 'a.ru..']],
  ['MX', 'PREFERENCE', ['0', '65535'], ['', '65536', '1.5']],
  ['TXT', 'TXTDATA', ['ab', 'a\\b'], ['a', 'ab\\', 'яb', 'a.ru. IN TXT "ab"', 'a.ru.INTXTab=c']],
  ['SRV', 'SERVICE', ['_sip', '_xmpp-client'], ['sip', '_a-b-c', '_SIP']],
  ['SRV', 'PROTO', ['_tcp'], ['tcp', '_tcp6']],
  ['CAA', 'FLAGS', ['0', '255'], ['256']],
  ['CAA', 'VALUE', [';', 'ca.test', 'ca.test; validationmethods=dns01'], ['', 'ca', '"ca.test"'], { TAG: 'issue' }],
  ['CAA', 'VALUE', ['MAILTO:A@B.RU', 'https://a.ru'], ['', 'https://A.ru', 'HTTP://a.ru'], { TAG: 'iodef' }],
])('%s %s takes %j and refuses %j', (type, field, valid, invalid, rest = {}) => {
  const passes = (value: string) => validateDnsRecordField(record(type, { ...rest, [field]: value }), field) === true
  expect([...valid, ...invalid].filter(passes)).toEqual(valid)
})

test('a record reads in the order of its type, with names in Unicode', () => {
  expect(formatDnsRecordData(record('CAA', { VALUE: 'ca.test', TAG: 'issue', FLAGS: 0 }))).toBe('0 issue "ca.test"')
  expect(formatDnsRecordData(record('MX', { EXCHANGE: 'mx.xn--p1ai.', PREFERENCE: 5 }))).toBe('5 mx.рф.')
})

test.each<[string, DnsRecordType, DnsRecordType, boolean]>([
  ['shop', 'TXT', 'CNAME', true],
  ['shop', 'CNAME', 'CNAME', true],
  ['shop', 'NS', 'NS', false],
  ['shop', 'A', 'NS', true],
  ['shop', 'NS', 'TXT', true],
  ['shop', 'A', 'MX', false],
  ['@', 'NS', 'A', false],
])('in %s, beside %s, a new %s conflicts: %s', (name, present, added, conflicts) => {
  expect(hasRecordConflict([record(present)], record(added), { name })).toBe(conflicts)
})

test('nodes are named, ordered and shortened', () => {
  const typed = ['Shop', 'shop.Пример.рф.', '@', 'пример.рф', 'я']
  expect(typed.map((name) => nodeNameOf(name, 'xn--e1afmkfd.xn--p1ai'))).toEqual(['shop', 'shop', '@', '@', 'xn--41a'])
  const sorted = sortDnsNodes(['www', '@', 'a.b', 'mail', '*'].map((name) => ({ name })))
  expect(sorted.map(({ name }) => name)).toEqual(['@', '*', 'mail', 'www', 'a.b'])
  expect(shortenTitle('a'.repeat(21) + 'b'.repeat(20))).toBe(`${'a'.repeat(20)}…${'b'.repeat(20)}`)
  expect(shortenTitle('abcdefghij', (text) => text.length <= 6)).toBe('abc…ij')
  expect(shortenTitle('abcdefghij', () => false)).toBe('…')
})

test('errors go under their fields, the first of each; one of the zone, or one without a field, is thrown', () => {
  const fields: Record<string, string> = {}
  const show = (...errors: DnsZoneError[]) =>
    showZoneErrors(new DnsZoneRefusal(errors), (field, text) => field === 'TXTDATA' && Boolean((fields[field] = text)))
  const of = (code: number, checkedAttribute = 'txtdata') => ({ code, checkedAttribute, recordData: {} })
  expect(() => show(of(15), of(7))).toThrow('Невозможно указать несколько CNAME')
  expect(() => show(of(99, 'ttl'))).toThrow('Что-то пошло не так')
  expect(() => show()).toThrow('Что-то пошло не так')
  expect(fields).toEqual({})
  show(of(15), of(17))
  expect(fields).toEqual({ TXTDATA: 'Поле не должно быть пустым' })
})

test('the editor sends what it hides, no blank records, and only what fits the mode', () => {
  const records = [
    record('NAPTR', { ORDER: 1 }),
    record('MX', { PREFERENCE: 1, EXCHANGE: 'old.ru.' }),
    record('TXT', { TXTDATA: 'V=SPF1 include:sendsay.ru -all' }),
    record('TXT', { TXTDATA: ' x' }),
  ]
  const draft = useNodeDraft({ ...EMPTY_DNS_NODE, name: 'shop', origin: 'a.ru', records })
  draft.applyMailTemplate('yandex')
  draft.applyMailTemplate('google')
  draft.add('CAA')
  draft.add('MX').RDATA.PREFERENCE = '10'
  draft.add('TXT').RDATA.TXTDATA = ' ( "ty"\t"ped" ) ; key'
  expect(draft.toSend().map(({ TYPE, RDATA }) => RDATA.PREFERENCE ?? RDATA.TXTDATA ?? TYPE)).toEqual([
    ...['NAPTR', ' x', 10, 20, 20, 30, 30],
    'v=spf1 include:sendsay.ru include:zorun.example include:_spf.google.com ~all',
    'typed',
  ])
  expect(draft.shown.value.filter(draft.needsCheck)).toHaveLength(7)
  expect(draft.dropsRecords.value).toBe(false)

  draft.mode.value = 'NS'
  for (const name of ['ns.рф', 'NS.рф.']) draft.add('NS').RDATA.NSDNAME = name
  expect(draft.toSend()).toEqual([record('NS', { NSDNAME: 'ns.xn--p1ai' })])
  expect(draft.dropsRecords.value).toBe(true)
})

test('an SPF record that is typed into the editor joins the one that is there; stored ones are left alone', () => {
  const spf = (terms: string) => record('TXT', { TXTDATA: `v=spf1 ${terms}` })
  const textsOf = (records: DnsRecord[]) => records.map(({ RDATA }) => RDATA.TXTDATA)
  const draftOf = (...records: DnsRecord[]) =>
    useNodeDraft({ ...EMPTY_DNS_NODE, name: 'shop', origin: 'a.ru', records })
  const draft = draftOf(spf('include:one.ru ~all'), record('TXT', { TXTDATA: 'key' }))
  draft.add('TXT').RDATA.TXTDATA = '"v=spf1 include:two.ru -all"'
  expect(textsOf(draft.toSend())).toEqual(['key', 'v=spf1 include:one.ru include:two.ru -all'])
  expect(textsOf(draftOf(spf('a'), spf('mx')).toSend())).toEqual(['v=spf1 a', 'v=spf1 mx'])
})

test.each([
  ['a include:one.ru -all', 'include:two.ru include:one.ru ~all', 'a include:one.ru include:two.ru ~all'],
  ['include:one.ru -all', 'redirect=two.ru', 'include:one.ru include:two.ru -all'],
  ['redirect=one.ru', 'include:two.ru ~all', 'include:one.ru include:two.ru ~all'],
])('the SPF record "%s" and a second one, "%s", are joined', (first, second, both) => {
  const spf = (terms: string) => record('TXT', { TXTDATA: `v=spf1 ${terms}` })
  const other = record('TXT', { TXTDATA: 'key' })
  expect(joinSpf([spf(first), other], spf(second))).toEqual([other, spf(both)])
  expect(joinSpf([other], spf(first))).toBeUndefined()
})

test.each([
  [{}, {}, true],
  [{ dozuz: 0 }, {}, false],
  [{ is_our: false }, {}, false],
  [{ expire_status: 2 }, {}, false],
  [{}, { whoisFailed: true }, false],
  [{ ns: [] }, {}, true],
  [{ ns: [] }, { isDev: true }, false],
])('the name servers of a domain with %j, %j can be edited: %s', (facts, circumstances, isAllowed) => {
  const domain = { ...EMPTY_DOMAIN, fqdn: 'a.xn--p1ai', registrar: 'zorun', registered: true, is_our: true, dozuz: 1 }
  expect(nameServerConditions({ ...domain, ...facts }, circumstances).nsEditAllowed).toBe(isAllowed)
})
