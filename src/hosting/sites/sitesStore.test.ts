import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import { useSitesStore } from './sitesStore'

vi.mock('@/shell/emitter', () => ({ useEmitter: () => ({ on: () => {} }) }))

const list = '/v1/site-protected/site'
const site = (name: string) => ({ id: 1, name, domains: [{ id: '17', fqdn: 'a.example' }] })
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

test('a change is followed by a load of its own, never by one that began before it', async () => {
  await store.loadSites()
  let answerOld!: (reply: unknown) => void
  backend.answers[list] = () => new Promise((resolve) => (answerOld = resolve))
  const old = store.loadSites()
  await vi.waitFor(() => expect(answerOld).toBeDefined())
  backend.answers[list] = { site: [site('changed')] }
  backend.answers['/v1/site-protected/domain/17/http2/status'] = { http_version: '1.1' }
  expect(await store.setDomainHttpVersion(store.sites[0]!.domains[0]!, 2)).toBe(1)
  answerOld({ site: [site('old')] })
  expect(await old).toBe(false)
  expect(store.sites[0]!.name).toBe('changed')
})

test('a change that was made is no failure when the new list does not arrive', async () => {
  await store.loadSites()
  backend.answers[list] = (body: unknown) => (body ? { site: site('new') } : new Response('', { status: 500 }))
  await expect(store.createSite({ name: 'new' })).resolves.toMatchObject({ name: 'new' })
  backend.answers[list] = { error: { code: 'SITE_ALREADY_EXIST' } }
  await expect(store.createSite({ name: 'new' })).rejects.toMatchObject({
    name: 'AddSiteError',
    code: 'SITE_ALREADY_EXIST',
    message: 'Сайт с таким именем уже существует',
  })
})
