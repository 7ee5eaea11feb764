import { afterEach, expect, test, vi } from 'vitest'
import { useCustomerStore } from '@/session/customer'
import { fakeBackend } from '@/session/fakeBackend'
import { DomainExpireStatus, getExpireStatus } from './domainModel'
import { isDomainExcludedFromSelection } from './domainRules'
import { useDomainStore } from './domainStore'

afterEach(() => {
  vi.useRealTimers()
  localStorage.clear()
})

const move = (orderID: number, domain: string, from: string, to: string, stage = 'unconfirmed') => ({
  domain,
  params: { orderID, from, to, stage },
})

async function open(answers: Record<string, unknown> = {}) {
  const backend = await fakeBackend({
    'domains.get_domains_list': [
      { id: 1, fqdn: 'Пример.рф', tld_id: 2, subdomains: [{ id: 11, fqdn: 'почта', ssl_status: 'le_set' }] },
      { id: 2, fqdn: 'shop.ru', registered: true, registrar: 'r01', subdomains: [{ id: 21, fqdn: 'a.b' }] },
      { fqdn: 'pending.ru' },
    ],
    ...answers,
  })
  Object.assign(useCustomerStore().customer, { getLogin: () => 'vera', getId: () => 7 })
  const store = useDomainStore()
  await store.loadDomains()
  return { store, backend }
}

test('a name is found in either spelling, and only as a whole', async () => {
  const { store } = await open()
  expect(store.domains[0]).toMatchObject({ fqdn: 'xn--e1afmkfd.xn--p1ai', name: 'пример.рф' })
  const subdomain = {
    id: 11,
    fqdn: 'xn--80a1acny.xn--e1afmkfd.xn--p1ai',
    name: 'почта.пример.рф',
    ssl_status: 'le_set',
  }
  expect(store.getDomainByFqdn('ПОЧТА.пример.рф')).toMatchObject(subdomain)
  expect(store.getDomainById('11')).toMatchObject(subdomain)
  expect(store.getMainDomainByFqdn(subdomain.fqdn)?.id).toBe(1)
  for (const name of ['myshop.ru', 'a.shop.ru.b', 'www.shop.ru']) expect(store.getDomainByFqdn(name)).toBeUndefined()
  expect(store.getDomainById('null')).toBeUndefined()
})

test('a name that is registered anew is one domain, in the state of its new order', async () => {
  const fqdn = 'пример.рф'
  const subdomains = [{ id: 51, fqdn: 'a' }]
  const annulled = { id: 5, fqdn, register_order_id: '9', register_order_stage: 'CANCEL', subdomains }
  const order = { id: null, fqdn, register_order_id: '10', register_order_stage: 'NEW' }
  for (const listed of [
    [annulled, order],
    [order, annulled],
  ]) {
    const { store } = await open({ 'domains.get_domains_list': listed })
    expect(store.domains).toMatchObject([{ id: 5, register_order_id: '10', register_order_stage: 'NEW' }])
    expect(store.getDomainByFqdn('a.пример.рф')?.id).toBe(51)
  }
})

test('an outgoing move outlives a reload of the list', async () => {
  const { store } = await open({
    'domains.get_move_orders': [
      move(5, 'shop.ru', 'vera', 'oleg', 'done'),
      move(6, 'xn--e1afmkfd.xn--p1ai', 'vera', 'oleg'),
      move(7, 'xn--e1afmkfd.xn--p1ai', 'vera', 'anna'),
      move(8, 'shop.ru', 'oleg', 'vera'),
    ],
  })
  await store.moveOrderList.load()
  expect((await store.loadDomains()).map((domain) => domain.move_order_id)).toEqual([6, undefined, undefined])
  expect(store.incomingMoveOrders.map(({ params }) => params.orderID)).toEqual([8])
})

test('a register zone is found by the id of its add zone', async () => {
  const { store } = await open({
    'domains.get_zones': [
      { id: 2, zone: 'рф' },
      { id: 3, zone: 'su' },
    ],
    '/v1/domainRegistrar/zone/all': { zone: [{ name: 'xn--p1ai' }] },
  })
  await Promise.all([store.loadAddZones(), store.loadRegisterZones()])
  expect([2, 3, 4].map(store.getRegisterZoneById)).toEqual([{ name: 'xn--p1ai' }, undefined, null])
})

test.each([
  ['2026-03-09', 'available', DomainExpireStatus.Expired],
  ['2026-03-10', 'unavailable', DomainExpireStatus.Default],
  ['2026-03-10', 'available', DomainExpireStatus.CanRenew],
  ['2026-05-09', 'prohibited', DomainExpireStatus.CanRenew],
  ['2026-05-10', 'prohibited', DomainExpireStatus.Default],
  [undefined, 'prohibited', DomainExpireStatus.Default],
] as const)('late on 10 March, a domain that ends on %s and is %s', (date_expire, status, expected) => {
  vi.useFakeTimers({ now: Date.parse('2026-03-10T23:30+03:00') })
  expect(getExpireStatus({ date_expire, renew_availability: { status } })).toBe(expected)
})

test('only names below the application domain are kept from pickers', () => {
  const names = ['a.zorun-apps.example', 'myzorun-apps.example', 'zorun-apps.example']
  expect(names.map(isDomainExcludedFromSelection)).toEqual([true, false, false])
})

test.each([
  [{ result: 'success', registrar: 'zorun' }, false, true, 'zorun'],
  [{ code: 50 }, true, true, 'r01'],
  [{ code: '55' }, false, false, 'r01'],
  [{ code: 1 }, false, true, 'other'],
])('the registry says %j, and the domain list learns it', async (reply, isWhoisFailed, registered, registrar) => {
  const { store } = await open({ 'domains.checkTransferAvailable': reply })
  const newTransferStatus = { registered, registrar }
  expect(await store.checkRegistration(store.domains[1]!)).toEqual({ isWhoisFailed, newTransferStatus })
  expect(store.domains[1]).toMatchObject(newTransferStatus)
})

test.each([
  [{ error: { code: 'ALIEN_DOMAIN' } }, 'ALIEN_DOMAIN', 'Домен на другом аккаунте'],
  [{ error: { code: 'NEW_CODE' } }, '_', 'Что-то пошло не так'],
  [{}, '_', 'Что-то пошло не так'],
])('a transfer check that answers %j fails', async (reply, code, text) => {
  const { store } = await open({ '/v1/domainRegistrar/domain/transfer/check': reply })
  await expect(store.checkDomainTransferStatus('a.ru')).rejects.toMatchObject({
    code,
    message: expect.stringContaining(text),
  })
})

test('new name servers show on the domain; what is no list or number changes nothing', async () => {
  const { store } = await open()
  store.setDomainDnsServers(store.domains[1]!, { ns: [{ name: 'ns1.a.ru' }], isOur: false, dozuz: 1 })
  store.setDomainDnsServers(store.domains[1]!, { isOur: true, dozuz: '0' as never })
  expect(store.getDomainById(2)).toMatchObject({ ns: [{ name: 'ns1.a.ru' }], our_ns: true, dozuz: 1 })
  expect(store.domainsDnsServers.map(({ servers }) => servers)).toEqual([[]])
})

test('administrators are grouped by person, and only the fact of an organisation is remembered', async () => {
  const company = { hash: 'c', person_type: 'LEGAL_ENTITY', company_name: 'ООО Ромашка', taxpayer_number: '78' }
  const vera = { hash: 'p', full_name: 'Вера', identity_document: { identifier: '40 12 345678' } }
  const { store, backend } = await open({
    'domains.get_persons_list': [
      { fqdn: 'пример.рф', person: { ...company, is_esia_confirmed: true } },
      { fqdn: 'a.ru', person: { ...vera, legal_address: null, post_address: { area: null } } },
      { fqdn: 'shop.ru', person: company },
      { fqdn: 'b.ru' },
    ],
  })
  expect(await store.ensureHasLegalEntityDomains()).toBe(true)
  expect(store.getGroupedPersonControls()).toMatchObject([
    { formattedName: 'ООО Ромашка', uniqueParam: { type: 'ИНН', value: '78' }, fqdnCount: 2, esiaConfirmed: false },
    { formattedName: 'Вера', uniqueParam: { type: 'Документ', value: '4012345678' } },
    { uid: '', formattedName: 'Имя администратора скрыто' },
  ])
  expect(store.getPersonControlsByDomainFqdn('почта.пример.рф')).toHaveLength(1)
  expect(store.personControls[1]!.person).toEqual({ ...vera, post_address: {} })

  store.reset()
  expect(await store.ensureHasLegalEntityDomains()).toBe(true)
  expect(backend.count('domains.get_persons_list')).toBe(1)
  expect(JSON.stringify({ ...localStorage })).not.toContain('345678')
})
