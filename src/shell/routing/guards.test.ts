import { beforeEach, expect, test } from 'vitest'
import type { RouteLocationNormalized } from 'vue-router'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import type { ReceivedCustomer } from '@/session/customerModel'
import { fakeBackend } from '@/session/fakeBackend'
import '../banners/useBannerActions' // the guard loads it; that time is no test's own
import { resolveNext, routeGuard } from './guards'
import { redirectOlderServerPath, redirectPendingActionOrCloud, redirectPendingActionOrEntryPage } from './redirects'
import { router } from './router'

for (const section of ['main', 'cloud', 'domains', 'support'])
  router.addRoute({ path: `/${section}/:page(.*)*`, component: { render: () => null } })

const allSections =
  'fm sites domains dns mail ftp mysql crontab backup cms log info services pay settings support vps cloudservices multiaccounts'
let backend: Awaited<ReturnType<typeof fakeBackend>>

async function account(record: ReceivedCustomer = {}, menu = allSections) {
  localStorage.clear()
  backend = await fakeBackend({
    'main.get_customer': { id: 7, login: 'visitor', ...record },
    'main.get_menu': menu.split(' ').map((path) => ({ path, text: path })),
    '/v1/customer-protected/ui-settings': { setting: [] },
  })
  await useAuthStore().setToken('token')
}
beforeEach(() => account())

const query = { tab: '2' }
const to = (path: string) => ({ path, fullPath: path, query, name: undefined }) as unknown as RouteLocationNormalized
const visit = async (path: string) => {
  const answer = await routeGuard(to(path))
  return answer ?? 'open'
}

test('without a session nothing is asked for, and the sign-in leads back', async () => {
  await useAuthStore().setToken('')
  expect(await visit('/domains/list')).toEqual({ name: 'login', query: { next: '/domains/list' } })
  expect(await visit('/')).toEqual({ name: 'login', query: {} })
  expect(backend.requests).toEqual([])
})

test('the way out is open while the account does not load', async () => {
  backend.answers['main.get_customer'] = new Response('', { status: 500 })
  expect(await visit('/logout')).toBe('open')
  await expect(visit('/sites')).rejects.toThrow()
})

test.each([
  ['/sites', 'open'],
  ['/main', 'open'],
  ['/partnership', '/main'],
  ['/cloudservices/redis', 'open'],
  ['/cloudservices/foo', '/main'],
  ['/cloud', '/cloud/servers/list'],
  ['/cloud/servers/42', 'open'],
  ['/cloud/servers/42/settings/', 'open'],
  ['/cloud/servers/42/configuration', '/main'],
  ['/cloud/servers/create/image/5', 'open'],
  ['/cloud/servers/42/stats/process-list/', { path: '/cloud/servers/42/stats', query }],
  ['/cloud/backup/snapshots/9', 'open'],
  ['/cloud/backup/123/7', '/main'],
  ['/cloud/s3', 'open'],
  ['/cloud/s3/12/files', 'open'],
  ['/cloud/s3x', '/main'],
  ['/cloud/k8s/list', '/main'],
  ['/settings/security/api', '/settings'],
  ['/domains/esia/step', '/domains/administrator'],
  ['/domains/zorun.example/ssl/install', 'open'],
])('%s → %j', async (path, expected) => expect(await visit(path)).toEqual(expected))

test.each<[string, ReceivedCustomer, Record<string, string>]>([
  ['on a free plan', { plan: { group: 'free' } }, { '/domains/a.ru/ssl': '/domains', '/domains/a.ru': 'open' }],
  ['blocked by the staff', { blocked: 'manual' }, { '/cloud': '/main', '/sites': '/main', '/pay': 'open' }],
  [
    'that accepted neither agreement nor offer',
    { userNotice: { needAcceptEula: true, needToAcceptOffer: true } },
    { '/sites': '/main', '/settings': '/main', '/cloud/s3': 'open' },
  ],
  [
    'that has yet to accept the offer',
    { userNotice: { needToAcceptOffer: true } },
    { '/sites': '/main', '/settings': 'open' },
  ],
])('an account %s', async (_, record, pages) => {
  await account(record)
  for (const [path, expected] of Object.entries(pages)) {
    const answer = await visit(path)
    expect(typeof answer === 'object' && 'path' in answer ? answer.path : answer, path).toBe(expected)
  }
})

test('what a visitor had begun is continued once, and waits while its screen is closed', async () => {
  const cookie = 'visitor-pending-actions'
  const begin = (...actions: object[]) => writeCookie(cookie, actions, 1, { domain: '.zorun.example' })
  await visit('/main')

  await begin({ type: 'SiteMove' }, { type: 'DomainRegistration', body: { fqdn: 'a.ru/../../pay?x=1' } })
  expect(await redirectPendingActionOrEntryPage(to('/'))).toEqual({
    path: '/domains/register/a.ru%2F..%2F..%2Fpay%3Fx%3D1',
    query,
  })
  expect(await readCookie(cookie)).toBe('')
  expect(await redirectPendingActionOrEntryPage(to('/'))).toBe('/main')

  await begin({ type: 'CmsOrder', body: { ticketLink: 'https://zorun.example/support?prefilledTicket=a%2Bb%3D' } })
  expect(await redirectPendingActionOrCloud(to('/main'))).toEqual({
    path: '/support',
    query: { ...query, prefilledTicket: 'a+b=' },
  })

  await begin({ type: 'CloudK8s' })
  expect(await redirectPendingActionOrCloud(to('/main'))).toBeUndefined()
  expect(await readCookie(cookie)).toEqual([{ type: 'CloudK8s' }])
})

test('a cloud customer lives in the cloud, unless it is closed', async () => {
  await account({ plan: { group: 'cloud' } })
  await visit('/main')
  expect(await redirectPendingActionOrCloud(to('/main'))).toEqual({ path: '/cloud', query })
  await account({ plan: { group: 'cloud' }, isMoving: true })
  await visit('/main')
  expect(await redirectPendingActionOrCloud(to('/main'))).toBeUndefined()
})

test('a known account goes on while its reload fails or is silent', async () => {
  await visit('/main')
  for (const answer of [() => new Response('', { status: 500 }), () => new Promise(() => {})]) {
    for (const method of ['main.get_customer', 'main.get_menu']) backend.answers[method] = answer
    await useCustomerStore().clearCache()
    expect(await visit('/support')).toBe('open')
  }
})

test('a sign-in leads on to this panel and to the provider’s own sites alone', () => {
  const lead = (next: string) => resolveNext(next, 'https://cp.zorun.example', ['zorun.example', 'zorun.site'])
  expect(
    [
      '/domains/list?a=1',
      'domains/list',
      '//evil.example/x',
      '/\\evil.example',
      '/\t/evil.example',
      'https://evil.example/',
      'https://zorun.example.evil.example/',
      'https://zorun.example@evil.example/',
      'javascript:alert(1)',
      'https://help.zorun.site/a',
      'http://zorun.site/a',
      '/login?next=/login',
      'https://cp.zorun.example/logout',
    ].map(lead),
  ).toEqual([
    'https://cp.zorun.example/domains/list?a=1',
    'https://cp.zorun.example/domains/list',
    'https://cp.zorun.example/evil.example/x',
    'https://cp.zorun.example/evil.example',
    'https://cp.zorun.example/',
    'https://cp.zorun.example/https://evil.example/',
    'https://cp.zorun.example/https://zorun.example.evil.example/',
    'https://cp.zorun.example/https://zorun.example@evil.example/',
    'https://cp.zorun.example/javascript:alert(1)',
    'https://help.zorun.site/a',
    'https://cp.zorun.example/http://zorun.site/a',
    'https://cp.zorun.example/',
    'https://cp.zorun.example/',
  ])
})

test.each([
  ['123', '/cloud/servers/123'],
  ['123/settings', '/cloud/servers/123/settings'],
  ['123/backup/7', '/cloud/backup/123/7'],
  ['123/backup/x', '/cloud'],
  ['create/step', '/cloud/servers/create/step'],
  ['network', '/cloud/network'],
  ['123/foo', '/cloud'],
  ['', '/cloud'],
])('older server path /vps/%s → %s', (path, expected) =>
  expect(redirectOlderServerPath({ params: { slug: path.split('/').filter(Boolean) }, query })).toEqual({
    path: expected,
    query,
  }),
)
