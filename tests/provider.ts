/** The demo provider's side of a browser test: fresh logins, its controls and the quick way in. */
import {
  test as base,
  expect,
  type APIRequestContext,
  type BrowserContext,
  type Locator,
  type Page,
} from '@playwright/test'
import type { controls } from '../demo-provider/server/controls'
import type { AccountKind } from '../demo-provider/server/world'

export { expect }

type Controls = typeof controls
type Order<Name extends keyof Controls> = Parameters<Controls[Name]>[0]
type Answer<Name extends keyof Controls> = Awaited<ReturnType<Controls[Name]>>

/** `control(request, 'rule', { login, method: 'createAccount', code: 'OUT_OF_LIMIT' })` */
export async function control<Name extends keyof Controls>(request: APIRequestContext, name: Name, order: Order<Name>) {
  const reply = await request.post(`/__demo/${name}`, { data: order })
  if (!reply.ok()) throw new Error(`${name}: ${await reply.text()}`)
  return (await reply.json()) as Answer<Name>
}

type Asker = Page | APIRequestContext

/** The calls of a method that have reached the provider, oldest first. */
export const calls = (asker: Asker, login: string, method: string) =>
  control('request' in asker ? asker.request : asker, 'requests', { login, method })

export const callCount = async (asker: Asker, login: string, method: string) =>
  (await calls(asker, login, method)).length

/** The bodies of a method's calls, oldest first. */
export const sent = async <Body = Record<string, unknown>>(asker: Asker, login: string, method: string) =>
  (await calls(asker, login, method)).map(({ body }) => body as Body)

/** For the pages that load from now on: `all`, a feature's name, or `-avatar` to turn one off. */
export const setFeatures = (page: Page, value: string) =>
  page.context().addCookies([{ name: 'demo-features', value, domain: 'localhost', path: '/' }])

interface Logins {
  /** An account of this kind that no other test knows. Those of one test are neighbours: `demo` is linked to `free`. */
  loginOf: (kind: AccountKind) => string
  /** Short for `loginOf('demo')`. */
  login: string
}

/** A click that meets a menu still unfolding is tried again, with a scroll of the page that would close the menu. */
function keepMenusOpen() {
  const hideFromMenus = (event: Event) => {
    const isInMenu = event.target instanceof Element && event.target.closest('.v-menu')
    if (!isInMenu && document.querySelector('.v-menu.v-overlay--active')) event.stopImmediatePropagation()
  }
  window.addEventListener('scroll', hideFromMenus, { capture: true })
}

/**
 * Empties the context that most tests share of cookies and storage, but not of the compiled panel: that is more than half of
 * a page's opening. The test runner drops both and has no option for it. Without its inner method, tests only take longer.
 */
async function emptyKeptContext(context: BrowserContext, origin: string) {
  type Inner = { setStorageState?: () => Promise<void> } | undefined
  const { _connection } = context as { _connection?: { toImpl?: (of: BrowserContext) => Inner } }
  const inner = _connection?.toImpl?.(context)
  if (!inner?.setStorageState) return
  inner.setStorageState = () => Promise.resolve()
  const page = context.pages()[0] ?? (await context.newPage())
  await context.clearCookies()
  const session = await context.newCDPSession(page) // a visit to clear up from within costs ten times as much
  const storageTypes = 'local_storage,indexeddb,cache_storage' // the first one takes each tab's own along
  await session.send('Storage.clearDataForOrigin', { origin, storageTypes })
  await session.detach()
}

export const test = base.extend<Logins>({
  async context({ context, reuseContext, baseURL }, use) {
    if (reuseContext) await emptyKeptContext(context, baseURL!)
    await context.addInitScript(keepMenusOpen)
    await use(context)
  },
  async loginOf({ request }, use) {
    const { copy } = await control(request, 'freshCopy', undefined)
    await use((kind) => kind + copy)
  },
  login: ({ loginOf }, use) => use(loginOf('demo')),
})

/** Left to itself, a poll that has lasted a second looks only once a second. */
const intervals = [100, 200]

/**
 * Ends the account's running jobs. If there is none, the request that starts one is still on its way; or, on a busy machine,
 * a short one has ended by itself.
 */
export async function endJobs(request: APIRequestContext, login: string) {
  const deadline = Date.now() + 3000
  async function isOver() {
    const { ended, lapsed } = await control(request, 'endJobs', { login })
    return ended > 0 || (lapsed > 0 && Date.now() > deadline)
  }
  await expect.poll(isOver, { message: 'a job has started', intervals }).toBe(true)
}

/**
 * Presses the button that leads to the bank, pays there, and lets the panel's own time pass until the money is credited and
 * `happened` holds. The page's clock must be installed.
 */
export async function pay(page: Page, login: string, button: Locator, happened: () => Promise<unknown>) {
  const opened = button.page().waitForEvent('popup')
  await button.click()
  await (await opened).getByRole('button', { name: 'Оплатить' }).click()
  await endJobs(page.request, login)
  await expect(async () => {
    await page.clock.runFor(3000)
    await happened()
  }).toPass({ intervals: [100] })
}

/** The next call of a method does its work at once, but its reply waits for `release`. */
export async function holdReply(request: APIRequestContext, login: string, method: string, times = 1) {
  const { earlierCalls } = await control(request, 'rule', { login, method, times, hold: true })
  const asked = () =>
    expect
      .poll(() => callCount(request, login, method), { message: `${method} is called`, intervals })
      .toBeGreaterThan(earlierCalls)
  return {
    /** Waits until the call has reached the provider. */
    asked,
    async release() {
      await asked()
      await control(request, 'release', { login, method })
    },
  }
}

/** From now on the registrants and administrators come as another device has left them. */
export const correctElsewhere = (page: Page, before: string, after: string) =>
  page.route(/\/v1\/domainRegistrar\/person$|ajaxj_get_persons_list/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replaceAll(before, after) })
  })

/** Waits for a toast. */
export const seeToast = (page: Page, text: string | RegExp) =>
  expect(async () => {
    const said = await page
      .locator('[st=v-notification]:not(.toast-leave-active)')
      .evaluateAll((all) => all.map((toast) => (toast as HTMLElement).innerText.replace(/\s+/g, ' ')))
    const isSaid = said.some((words) => (typeof text === 'string' ? words.includes(text) : text.test(words)))
    expect(isSaid, `a toast says ${text}`).toBe(true)
  }).toPass({ intervals: [100] })

/** Opens a page as a customer who is signed in already. The sign-in page has tests of its own. */
export async function signIn(page: Page, login: string, path = '/') {
  const { token, sessionId } = await control(page.request, 'session', { login })
  const cookie = { domain: 'localhost', path: '/', sameSite: 'Lax' as const }
  await page.context().addCookies([
    { ...cookie, name: '--zorun--auth-token', value: token, secure: true },
    { ...cookie, name: 'ZorunCp', value: sessionId },
  ])
  await page.goto(path)
}

/** The page that shows every component of the kit. */
export async function openKitPage(page: Page, login: string) {
  await setFeatures(page, 'dev/kit')
  await signIn(page, login, '/main/kit')
  await page.getByRole('heading', { name: 'Kit', exact: true }).waitFor()
}

/** Chooses an entry of the open menu, once it has unfolded. */
export async function chooseInMenu(page: Page, text: string | RegExp) {
  const entry = page.locator('.v-menu.v-overlay--active .v-list-item').filter({ hasText: text })
  await expect(entry).toBeVisible()
  await expect(entry).not.toHaveCSS('pointer-events', 'none')
  await entry.click()
}
