import { beforeEach, expect, test, vi } from 'vitest'
import './droppedPage' // the first load can take a busy machine longer than a test may last

vi.mock('./auth', () => ({ useAuthStore: () => ({ getPageAccount: () => 'demo' }) }))
vi.mock('./customer', () => ({}))
const leavings = new Set<() => void>()
vi.mock('./topicStore', () => ({
  onCustomerLeft: (left: () => void) => (leavings.add(left), () => leavings.delete(left)),
}))

const held = new Set<string>()
const locks = {
  async request(name: string, act: () => unknown) {
    if (held.has(name)) return new Promise(() => {})
    held.add(name)
    await act()
    held.delete(name)
    return true
  },
}
/** A page begins with its modules. */
async function loadPage() {
  vi.resetModules()
  return import('./droppedPage')
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { locks })
  vi.spyOn(performance, 'getEntriesByType').mockReturnValue([{ name: location.href } as PerformanceEntry])
})

test('what failed with its page is told where that page is gone and nobody has done it since', async () => {
  async function tellAfter(event: (page: Awaited<ReturnType<typeof loadPage>>) => unknown) {
    const page = await loadPage()
    page.noteForReload('payment', 'order')
    vi.advanceTimersByTime(1)
    await event(page)
    const telling = (await loadPage()).takeFailed('payment')
    await vi.advanceTimersByTimeAsync(10_000)
    return telling
  }
  expect(await tellAfter(() => held.clear())).toBe('order')
  expect(await tellAfter(() => 'the tab has been duplicated')).toBeUndefined()
  expect(
    await tellAfter(async () => {
      held.clear()
      ;(await loadPage()).settleNoted('payment')
    }),
  ).toBeUndefined()
})

test('a page that a session at its end takes to the sign-in leaves what it had to tell to the next one', async () => {
  ;(await loadPage()).noteForReload('payment', 'order')
  held.clear()
  expect(await (await loadPage()).takeFailed('payment')).toBe('order')
  vi.mocked(performance.getEntriesByType).mockReturnValue([
    { name: new URL('/login?next=/', location.href).href } as PerformanceEntry,
  ])
  expect(await (await loadPage()).takeFailed('payment')).toBe('order')
  vi.advanceTimersByTime(5_000)
  expect(await (await loadPage()).takeFailed('payment')).toBeUndefined()
})

test('what stood there when the session ended is told again after the sign-in, however long that takes', async () => {
  ;(await loadPage()).noteForReload('payment', 'order')
  held.clear()
  const page = await loadPage()
  expect(await page.takeFailed('payment')).toBe('order')
  expect(await page.takeFailed('payment')).toBeUndefined()
  leavings.forEach((left) => left())
  vi.advanceTimersByTime(60_000)
  expect(await page.takeFailed('payment')).toBe('order')

  page.noteForReload('payment', 'balance')
  leavings.forEach((left) => left())
  expect(await page.takeFailed('payment'), 'its own').toBe('balance')
})

test('what happens after a press of "reload" is still noted when the new page comes', async () => {
  const { noteForReload, onceSeen, forgetNoted } = await loadPage()
  noteForReload('payments', ['paid'])
  window.dispatchEvent(new Event('beforeunload'))
  onceSeen(() => forgetNoted('payments'))
  await vi.advanceTimersByTimeAsync(20_000)
  expect((await loadPage()).takeNoted('payments')).toEqual(['paid'])
})

test('the phone app that was killed during a payment tells its owner at its next start', async () => {
  const kept = new Map<string, string>()
  const preferences = {
    get: async (key: string) => kept.get(key) ?? null,
    set: async (key: string, value: string) => void kept.set(key, value),
    remove: async (key: string) => void kept.delete(key),
  }
  vi.stubGlobal('ZORUN_NATIVE', { preferences })
  async function startAnew() {
    sessionStorage.clear()
    held.clear()
    history.replaceState(null, '', '/main')
    const telling = (await loadPage()).takeFailed('payment')
    await vi.advanceTimersByTimeAsync(10_000)
    return telling
  }
  history.replaceState(null, '', '/cloud/servers/create')
  ;(await loadPage()).noteForReload('payment', 'order')
  expect(await startAnew()).toBe('order')
  expect(await startAnew(), 'only once').toBeUndefined()

  const page = await loadPage()
  page.noteForReload('payment', 'order')
  page.forgetNoted('payment')
  expect(await startAnew(), 'the dialog was closed').toBeUndefined()
  vi.unstubAllGlobals()
})
