/*
 * Checks the server store and its software helpers against a fake back end. Some tests compare
 * what the store holds after loading, others the bodies of the requests it sent or what the
 * helpers return.
 */
import { expect, test, vi } from 'vitest'
import { settings } from '@/config'
import { fakeBackend } from '@/session/fakeBackend'
import { getSoftwareFullDisplayName, processSoftwareVariables, toSoftwareEntries } from './marketplace/software'
import { useVpsStore } from './vpsStore'

test('software is offered once for each primary licence, the cheapest first', async () => {
  const license = [
    { id: 1, plan: 'Pro', primary: true, billing: { hourly: { price_month: 900 } } },
    { id: 2, plan: 'Lite', primary: true, billing: { monthly: { price_month: 300 } } },
    { id: 3, plan: 'Module' },
  ]
  const software = [
    { display_name: 'Panel', license },
    { display_name: 'Module only', license: [license[2]] },
    { display_name: 'Linux', version: '12', category: [{ is_main: true, sys_name: 'operating_system' }] },
    { version: '1' },
  ]
  await fakeBackend({ '/v1/vps/marketplace/software/list': { software } })
  const store = useVpsStore()
  await store.loadSoftwareList()
  // Lite at 300 comes before Pro at 900, though one price is monthly and the other belongs to
  // hourly billing. Software whose only licence isn't primary is left out, while software without
  // any licence stays, and an item without a name is shown as `Software`.
  expect(store.softwareList.map(getSoftwareFullDisplayName)).toEqual([
    'Panel Lite',
    'Panel Pro',
    'Linux 12',
    'Software',
  ])
})

test('regions stand by priority, and the first available one is the default', async () => {
  const regions = [{ id: 'c', priority: 2, available: true }, { id: 'a' }, { id: 'b', priority: 1, available: true }]
  await fakeBackend({ '/v1/vps/manage/regions': { regions } })
  const store = useVpsStore()
  // Until the regions are loaded, a fixed default stands in.
  expect(store.defaultRegionId).toBe('ru1')
  await store.loadRegions()
  // Region `a` has no priority and still comes first, but it isn't marked available, so the
  // default is `b`.
  expect([store.regions.map(({ id }) => id).join(''), store.defaultRegionId]).toEqual(['abc', 'b'])
})

test('fields with a technical domain share one reservation', async () => {
  const field = (variable: string) => ({ domain_field: { common: { variable }, allow_tech_domain: true } })
  // All three named fields allow a technical domain, yet `own` holds a domain outside the
  // application's and must stay as it is. The empty field has no `domain_field` and must do no
  // harm.
  const [software] = toSoftwareEntries([{ field_data: [field('a'), field('b'), field('own'), {}] }])
  const proposed = `x.${settings.applicationDomain}`
  const reserveDomain = vi.fn(async () => 'reserved')
  const variables = { a: proposed, b: proposed, own: 'shop.example' }
  expect(await processSoftwareVariables(software, variables, { reserveDomain })).toEqual({
    a: 'reserved',
    b: 'reserved',
    own: 'shop.example',
  })
  expect(reserveDomain).toHaveBeenCalledOnce()
})

// A configurable configuration is sent as its parameters, any other as its id. `variables` goes
// out as `variable`, and a `license_id` of 0 is not sent at all.
test.each([
  [
    {
      configuration: { id: 'x', configurable: true, cpu_count: 2, memory: 1, disk_size: 3 },
      software: { id: 5, variables: { a: 'b' } },
    },
    { configuration_params: { cpu_count: 2, memory: 1, disk_size: 3 }, software: { id: 5, variable: { a: 'b' } } },
  ],
  [
    { configuration: { id: 'x' }, snapshot: { id: '7' }, license_id: 0 },
    { configuration_id: 'x', snapshot_id: '7' },
  ],
])('the order %j', async (input, sent) => {
  // The refusal doesn't hinder the check of the body, and shows that `createVps` returns such an
  // error in its result instead of throwing it.
  const { requests } = await fakeBackend({ '/v1/vps/manage/server': { error: { code: 'INVALID_PARAMS' } } })
  expect((await useVpsStore().createVps({ ...input, hostname: 'web' })).error?.code).toBe('INVALID_PARAMS')
  // The description is filled from the hostname, and both lists are sent even when empty.
  const common = { hostname: 'web', description: 'web', network_interfaces: [], disk_configuration: [] }
  expect(requests.map(({ body }) => body)).toEqual([{ ...common, ...sent }])
})

test('only a placeholder is one, and nothing of a customer stays for the next', async () => {
  await fakeBackend({})
  const store = useVpsStore()
  const real = { id: 'real', slug: 'web', display_name: 'web', software: { id: 5 } }
  // The placeholder is made from the real server's own data, so equal fields must not make the
  // real one pass for a placeholder.
  const placeholder = store.createFakeVps(real)
  expect([store.isFakeVps(placeholder), store.isFakeVps(real)]).toEqual([true, false])

  store.newServerAccessInfo = { slug: 'web', login: 'root', password: 'secret', ip: '', ssh: '' }
  store.reset()
  expect([store.fakeVpsList, store.newServerAccessInfo]).toEqual([[], undefined])
})
