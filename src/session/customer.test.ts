import { beforeEach, expect, test, vi } from 'vitest'
import { noteDoubt } from '@/core/changes/outcome'
import { ports } from '@/core/ports'
import { useService } from '@/core/services'
import { writeCookie } from '@/core/storage/cookies'
import { getStorageItem } from '@/core/storage/storage'
import { MainService } from '@/core/transport/mainService'
import { useAuthStore } from './auth'
import { useCustomerStore } from './customer'
import { fakeBackend } from './fakeBackend'
import { useCustomerMenuStore } from './menu'

const balancePath = '/v1/customer-protected/info/balance'
let backend: Awaited<ReturnType<typeof fakeBackend>>
let store: ReturnType<typeof useCustomerStore>

beforeEach(async () => {
  localStorage.clear()
  backend = await fakeBackend({
    'main.get_customer': {
      id: 7,
      login: 'first',
      balance: 999,
      blocked: null,
      userNotice: { needAcceptEula: true, other: true },
    },
    [balancePath]: { effective_balance: '12.50', promised_payment: 'none' },
  })
  store = useCustomerStore()
  await useAuthStore().setToken('first token')
})

test('loads at once share one request; amounts are numbers; the next reads come from the cache', async () => {
  await Promise.all([store.loadCustomer({ force: true }), store.loadCustomer(), store.loadCustomer({ force: true })])
  await store.loadCustomer()
  expect([backend.count('main.get_customer'), backend.count(balancePath)]).toEqual([1, 1])
  expect(store.balance).toEqual({ effectiveBalance: 12.5, realBalance: 0, promisedPayment: 0 })
  expect([store.customer.getLogin(), store.customer.isBlocked()]).toEqual(['first', false])

  await store.reloadCustomer()
  expect([backend.count('main.get_customer'), backend.count(balancePath)]).toEqual([2, 2])
})

test('amounts that come as text are numbers; names, codes and missing limits stay as they are', async () => {
  backend.answers['main.get_customer'] = {
    id: '7',
    bik: '044525225',
    plan: { name: '2024', group: 'hosting', sites: '25', ftp: null },
    usage: { sites: '8', ftp: '' },
    bonusDomains: { ru: '0', name: '1' },
  }
  await store.loadCustomer()
  const { customer, record } = store
  expect(customer.getSitesCount() < customer.getPlanSites()).toBe(true)
  expect([customer.haveBonusInTld('ru'), customer.getBonusDomainsAmount()]).toEqual([false, 1])
  expect([customer.getId(), customer.planFtpIsInfinite()]).toEqual([7, true])
  expect([record?.bik, customer.getPlanName()]).toEqual(['044525225', '2024'])
})

test('a record that arrives after the sign-out, or after a newer one, is dropped', async () => {
  let answer!: (record: object) => void
  backend.answers['main.get_customer'] = () => new Promise((resolve) => (answer = resolve))
  const slow = store.loadCustomer()
  await store.loadBalance() // comes first, and keeps the record from nothing
  await vi.waitFor(() => expect(answer).toBeDefined())
  const answerSlow = answer
  backend.answers['main.get_customer'] = { id: 7, login: 'newer' }
  await store.reloadCustomer()
  answerSlow({ id: 7, login: 'older' })
  await slow
  expect(store.customer.getLogin()).toBe('newer')

  backend.answers['main.get_customer'] = () => new Promise((resolve) => (answer = resolve))
  const late = store.loadCustomer({ force: true })
  await vi.waitFor(() => expect(answer).not.toBe(answerSlow))
  await useAuthStore().logout(false)
  answer({ id: 7, login: 'first' })
  await late
  expect(store.customer.getId()).toBe(0)
})

test('a forced load joins none that left before the money came', async () => {
  let answer!: (balance: object) => void
  backend.answers[balancePath] = () => new Promise((resolve) => (answer = resolve))
  const before = store.loadCustomer({ force: true })
  await vi.waitFor(() => expect(answer).toBeDefined())
  backend.answers[balancePath] = { effective_balance: 500 }
  const after = store.loadCustomer({ force: true })
  await vi.waitFor(() => expect(backend.count(balancePath)).toBe(2))
  answer({ effective_balance: 0 })
  await Promise.all([before, after])
  expect(store.balance.effectiveBalance).toBe(500)
})

test('a balance that fails or is silent closes the account to nobody, and is not 0', async () => {
  await store.loadCustomer()
  for (const answer of [() => new Response('{}', { status: 500 }), () => new Promise(() => {})]) {
    backend.answers[balancePath] = answer
    await store.loadCustomer({ force: true })
    expect([store.customer.getLogin(), store.balance]).toEqual(['first', {}])
  }
})

test('on a slow line the account opens first, and the balance follows', async () => {
  vi.useFakeTimers()
  try {
    const late = (resolve: (balance: object) => void) => setTimeout(() => resolve({ effective_balance: 500 }), 12_000)
    backend.answers[balancePath] = () => new Promise(late)
    void store.loadCustomer()
    await vi.advanceTimersByTimeAsync(2_000)
    expect([store.customer.getLogin(), store.balance]).toEqual(['first', {}])
    await vi.advanceTimersByTimeAsync(11_000)
    expect(store.balance.effectiveBalance).toBe(500)
  } finally {
    vi.useRealTimers()
  }
})

test('an accepted agreement counts at once', async () => {
  await store.loadCustomer()
  expect(await store.customer.isEulaAccepted()).toBe(false)
  await store.acceptEula()
  expect(backend.requests.at(-1)!.body).toEqual({ notice_key: 'needAcceptEula', ignored: true })
  expect([await store.customer.isEulaAccepted(), store.customer.getUserNotice()]).toEqual([true, { other: true }])
})

test("the provider's own people aren't asked to agree in the customer's place", async () => {
  await useAuthStore().setToken(`.${btoa('{"employeeId":"17"}')}.`)
  await store.loadCustomer()
  expect(await store.customer.isEulaAccepted()).toBe(true)
})

test('SSH: one request at a time, the state that the server tells, any other answer a failure', async () => {
  await store.loadCustomer()
  backend.answers['main.toggle_ssh_request'] = { status: 1 }
  await Promise.all([store.toggleSsh(true), store.toggleSsh(true)])
  expect([backend.count('main.toggle_ssh_request'), store.customer.isSshEnabled()]).toEqual([1, true])

  backend.answers['main.toggle_ssh_request'] = { status: 'unknown' }
  await expect(store.toggleSsh(false)).rejects.toThrow()
  expect([store.customer.isSshEnabled(), store.toggleSshLoading]).toEqual([true, false])
})

test('a switch takes the whole panel to the other account, where the section may be closed', async () => {
  const navigate = vi.spyOn(ports, 'navigate').mockResolvedValue(undefined)
  await store.loadCustomer()

  backend.answers['/v1/auth/switch'] = { error: 'TARGET_PASSWORD_REQUIRED' }
  await expect(store.switchUserPanel({ login: 'second' })).rejects.toMatchObject({ code: 'TARGET_PASSWORD_REQUIRED' })
  expect([store.customer.getLogin(), await useAuthStore().getToken()]).toEqual(['first', 'first token'])

  backend.answers['/v1/auth/switch'] = { token: 'second token' }
  backend.answers['main.get_customer'] = { id: 8, login: 'second', plan: { group: 'cloud' } }
  await store.switchUserPanel({ login: 'second', password: 'x' })
  expect([store.customer.getLogin(), await useAuthStore().getToken()]).toEqual(['second', 'second token'])
  expect(navigate).toHaveBeenLastCalledWith('/') // the page was /sites
  await store.switchUserPanel({ login: 'second', url: '/domains/list' })
  expect(navigate).toHaveBeenLastCalledWith(expect.stringMatching(/^\/domains\?time=\d+$/))

  // The switch has been made: it is no failure that the new account's record does not arrive.
  const loadPage = vi.spyOn(location, 'replace').mockReturnValue()
  backend.answers['main.get_customer'] = () => new Response('', { status: 500 })
  await store.switchUserPanel({ login: 'third' })
  expect([store.customer.getLogin(), store.switchUserPanelLoading]).toEqual(['', false])
  expect(loadPage).toHaveBeenCalledWith('/')
})

test('a note of an unanswered order, made after a switch, outlives the next load of the panel', async () => {
  vi.spyOn(ports, 'navigate').mockResolvedValue(undefined)
  await writeCookie(MainService.COOKIE_KEY, 'session')
  backend.answers['/v1/auth/switch'] = { token: 'second token' }
  await store.switchUserPanel({ login: 'second' })
  noteDoubt('server', undefined)
  await useService(MainService).refreshSession()
  expect(await getStorageItem('server', 'doubt')).not.toBeNull()
})

test('the menu opens its sections; an empty one is asked for again, a full one is kept for the next page', async () => {
  const menu = useCustomerMenuStore()
  for (const damaged of [{ status: 'maintenance' }, [null]]) {
    backend.answers['main.get_menu'] = damaged
    await expect(menu.loadMenu()).rejects.toThrow()
  }
  backend.answers['main.get_menu'] = []
  await menu.loadMenu()
  backend.answers['main.get_menu'] = [
    { path: 'domains', text: 'Домены' },
    { path: 'vps', text: 'Облако' },
    { path: 'feedback', text: 'Отзыв' },
    { path: 'telnet', text: 'Нет такого раздела' },
  ]
  await menu.loadMenu()
  await menu.loadMenu()
  expect(backend.count('main.get_menu')).toBe(4)
  expect(menu.menuItems.map(({ path, text, hidden }) => [path, text, hidden ?? false])).toEqual([
    ['domains', 'Домены и поддомены', false],
    ['vps', 'Облако', false],
  ])
  const open = ['/cloud/servers/list', '/vps/1', '/domains', '/telnet', '/mail'].filter((path) =>
    menu.canAccess({ path }),
  )
  expect(open).toEqual(['/cloud/servers/list', '/vps/1', '/domains'])

  await fakeBackend({ 'main.get_menu': [] })
  const menuOfNextPage = useCustomerMenuStore()
  await menuOfNextPage.loadMenu()
  expect(menuOfNextPage.menuItems).toHaveLength(2)

  await useAuthStore().logout(false)
  expect([menuOfNextPage.menuItems, Object.keys(localStorage)]).toEqual([[], []])
})

test('a promised payment whose reply is lost is not reported as failed, or it would be taken twice', async () => {
  backend.answers['main.request_promised_pay'] = () => {
    backend.answers[balancePath] = { promised_payment: 500 }
    throw new TypeError('lost')
  }
  await store.requestPromisedPay(500)
  expect([store.balance.promisedPayment, backend.count('main.request_promised_pay')]).toEqual([500, 1])

  // Refused, since another tab has taken one.
  backend.answers['main.request_promised_pay'] = { error_code: 1 }
  backend.answers[balancePath] = { promised_payment: 700 }
  await expect(store.requestPromisedPay(900)).rejects.toMatchObject({ name: 'AjaxJClientRequestError' })
})
