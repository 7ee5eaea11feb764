import { beforeEach, describe, expect, test, vi } from 'vitest'
import { AppError } from '@/core/errors/errors'
import type { DomainPhpSettings, PhpDirectiveValue } from '@/service-definitions/siteProtected.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import { useDomainSettingsStore } from './settings/domainSettingsStore'
import { useSitesStore } from './sitesStore'

vi.mock('@/shell/emitter', () => ({ useEmitter: () => ({ on: () => {} }) }))

const list = '/v1/site-protected/site'
const site = (name: string) => ({ id: 1, name, domains: [{ id: '17', fqdn: 'a.example', php_version: '7.4' }] })
let backend: Awaited<ReturnType<typeof fakeBackend>>
let store: ReturnType<typeof useSitesStore>

beforeEach(async () => {
  localStorage.clear()
  backend = await fakeBackend({
    'main.get_customer': { id: 7, login: 'first', plan: { group: 'hosting' } },
    '/v1/customer-protected/info/balance': {},
    [list]: { site: [site('first')] },
    '/v1/mail-protected/domain': { domain: [{ fqdn: 'a.example', has_smtp_blocked_mailbox: true }] },
    '/v1/site/profiler/list': { profiler: [{ domain_id: 17, allowed_ip: '203.0.113.1' }] },
  })
  await useAuthStore().setToken('token')
  await useCustomerStore().loadCustomer()
  store = useSitesStore()
})

test('a domain shows what mail and profiler know of it, and does without them when they fail', async () => {
  await store.loadSites()
  expect(store.sites[0]!.domains[0]).toMatchObject({
    profiler_enabled: true,
    profiler_allowed_ip: '203.0.113.1',
    smtp_blocked: false,
    smtp_mailbox_blocked: true,
  })
  backend.answers['/v1/site/profiler/list'] = () => new Response('', { status: 404 })
  await store.loadSites()
  expect(store.sites[0]!.domains[0]).toMatchObject({ profiler_enabled: false, smtp_mailbox_blocked: true })
})

test('an unbound domain leaves the list, whatever loads overtake each other or fail', async () => {
  await store.loadSites()
  backend.answers[list] = () => new Response('', { status: 404 })
  backend.answers[`${list}/1/domain/17/link`] = { site: { id: 1 } }
  await store.unlinkDomain('1', '17')
  expect(store.sites[0]!.domains).toEqual([])
})

test('a site that another device has removed counts as removed', async () => {
  await store.loadSites()
  backend.answers[`${list}/1`] = { error: { code: 'SITE_NOT_FOUND' } }
  backend.answers[list] = {}
  await store.removeSite('1', true)
  expect(store.sites).toEqual([])
})

test('Redis for all sites shows as on when what follows the order fails', async () => {
  backend.answers['/v1/site-protected/domain/redis-session/status'] = { success: true }
  const customerStore = useCustomerStore()
  vi.spyOn(customerStore, 'ignoreNotice').mockRejectedValue(new AppError())
  backend.answers['main.get_customer'] = () => new Response('', { status: 404 })
  await store.setGlobalRedisSession(true)
  expect(customerStore.customer.isUsePhpRedisSession()).toBe(true)
})

describe('the settings of a domain', () => {
  const path = '/v1/site-protected/domain/17'
  const memory = (value: string) => ({ name: 'memory_limit', value })
  const errors = { name: 'display_errors', value: 'On' }
  let kept: DomainPhpSettings

  async function open(catalogue = [{ name: 'memory_limit' }, { name: 'display_errors' }]) {
    kept = { php_version: '7.4', user_php_directive: [memory('512M')] }
    backend.answers[`${path}/php-settings`] = (body?: DomainPhpSettings) => (body ? (kept = body) : kept)
    backend.answers[`${path}/http-info`] = { http_version: '1.1' }
    backend.answers['/v1/site-protected/php/directive'] = { php_directive: catalogue }
    await store.loadSites()
    const domain = store.sites[0]!.domains[0]!
    const settings = useDomainSettingsStore()
    await settings.load(domain)
    return { settings, domain }
  }

  test('saves at once and a change in another tab all hold', async () => {
    const { settings, domain } = await open()
    kept = { ...kept, user_php_directive: [memory('512M'), errors] }
    await Promise.all([
      settings.setPhpMode(domain, { php_version: '8.1' }),
      settings.setPhpDirectives([memory('512M')], [memory('1G')]),
      settings.setPhpMode(domain, { php_version: '8.2' }),
    ])
    const expected = { php_version: '8.2', user_php_directive: [memory('1G'), errors] }
    expect([kept, settings.php.data]).toMatchObject([expected, expected])
  })

  test('only directives that the customer was asked about are deleted', async () => {
    const { settings, domain } = await open()
    const toCgi = (agreed?: PhpDirectiveValue[]) => settings.setPhpMode(domain, { cgi_enabled: true }, agreed)
    const asked = await toCgi()
    kept = { ...kept, user_php_directive: [memory('512M'), errors] } // on another device
    const askedAnew = await toCgi(asked)
    expect([asked, askedAnew, kept.user_php_directive]).toEqual([[memory('512M')], [memory('512M'), errors], askedAnew])
    expect([await toCgi(askedAnew), kept.user_php_directive]).toEqual([[], []])
  })

  test('without a catalogue they open, but PHP is not saved; nor after an empty reply', async () => {
    const { settings, domain } = await open([])
    await expect(settings.setPhpMode(domain, { php_version: '8.2' })).rejects.toThrow()
    expect(kept.php_version).toBe('7.4')
    await open()
    kept = {}
    await expect(settings.setPhpMode(domain, { php_version: '8.2' })).rejects.toThrow()
    expect(kept).toEqual({})
  })

  test('a PHP version that is newer than the panel stays when the mode is switched', async () => {
    const { settings, domain } = await open()
    kept = { php_version: '9.1' }
    await settings.setPhpMode(domain, { cgi_enabled: true })
    expect(kept).toMatchObject({ php_version: '9.1', cgi_enabled: true })
  })

  test('HTTP/2 that stays off is a refusal', async () => {
    const { settings, domain } = await open()
    backend.answers[`${path}/http2/status`] = { http_version: '1.1' }
    await expect(settings.setDomainHttpVersion(domain, 2)).rejects.toThrow('Что-то пошло не так')
  })
})

test('a change that was made is no failure when the new list does not arrive', async () => {
  await store.loadSites()
  backend.answers[list] = (body: unknown) => (body ? { site: site('new') } : new Response('', { status: 500 }))
  await expect(store.createSite({ name: 'new' })).resolves.toMatchObject({ name: 'new' })
  backend.answers[list] = { error: { code: 'SITE_ALREADY_EXIST' } }
  await expect(store.createSite({ name: 'new' })).rejects.toMatchObject({
    field: 'name',
    code: 'SITE_ALREADY_EXIST',
    message: 'Сайт с таким именем уже существует',
  })
})
