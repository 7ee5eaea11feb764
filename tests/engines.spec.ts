/** The panel in the engines of Safari and Firefox; all other tests run in Chromium. */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { APIRequestContext } from '@playwright/test'
import type { App } from 'vue'
import { pathsOf, sections } from './pages'
import { calls, expect, test as base } from './provider'
import { Browser, engines, missingPrograms } from './webDriver'

const test = base.extend<{ engine: string; tab: Browser; elsewhere: string }>({
  engine: ['', { option: true }],
  async tab({ engine, baseURL }, use, { errors }) {
    const tab = new Browser(baseURL!)
    try {
      await tab.start(engines[engine]!)
      await use(tab)
      if (errors.length) await base.info().attach('page', { body: await tab.screenshot(), contentType: 'image/png' })
    } finally {
      await tab.close()
    }
  },
  /** Another site, to which the customer goes and from which he comes back. */
  async elsewhere({}, use) {
    const server = createServer((_, response) => response.end('Elsewhere')).listen(0)
    await once(server, 'listening')
    await use(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
    server.close()
  },
})

/** Until the page does and says what is wanted; while it loads, every command may fail. */
const until = (work: () => Promise<unknown>) => expect(work).toPass({ intervals: [100], timeout: 60_000 })
const textOf = (tab: Browser) => tab.evaluate(() => document.body.innerText)
const see = (tab: Browser, text: string) => until(async () => expect(await textOf(tab)).toContain(text))
const press = (tab: Browser, name: string) => until(() => tab.press(name))
/** Until the other site stands there, Safari's "back" goes a page too far. */
async function leaveFor(tab: Browser, elsewhere: string) {
  await tab.open(elsewhere)
  await see(tab, 'Elsewhere')
}

async function signIn(tab: Browser, login: string) {
  await tab.open('/login')
  await until(() => tab.fill('Логин', login))
  await tab.fill('Пароль', 'demo-panel')
  await press(tab, 'Войти')
  await see(tab, login)
}

/** Without a page load, which costs these engines more than all the rest. */
const goTo = (tab: Browser, address: string) =>
  tab.evaluate(async (address) => {
    performance.clearResourceTimings()
    const root: (Element & { __vue_app__?: App }) | null = document.querySelector('#app')
    await root!.__vue_app__!.config.globalProperties.$router.push(address)
  }, address)

/** What is wrong with the open page once it asks for nothing more. */
async function faultsOf(tab: Browser) {
  await until(async () => expect(await tab.evaluate(isCalm)).toBe(true))
  return tab.evaluate(() => [
    ...[...document.querySelectorAll<HTMLImageElement>('img[src*="-error.png"]')].map(({ src }) => src),
    ...[...document.querySelectorAll('button')]
      .map(({ innerText }) => innerText)
      .filter((text) => text === 'Повторить'),
  ])
}
async function isCalm() {
  const words = document.querySelector<HTMLElement>('html[data-app-ready] main')?.innerText ?? ''
  const asked = () => performance.getEntriesByType('resource').length
  const before = asked()
  await new Promise((resolve) => setTimeout(resolve, 200))
  return /\p{L}/u.test(words) && asked() === before
}
/** What the panel has told the provider about errors that nobody expected. */
const errorsOf = async (request: APIRequestContext, login: string) =>
  (await calls(request, login, 'ajaxj_log')).map(({ body }) => body)

for (const [engine, description] of Object.entries(engines))
  test.describe(engine, () => {
    test.use({ engine })
    test.setTimeout(600_000) // the whole tour takes a minute, or several on a busy machine
    // Where all tests must pass, a browser that is missing is a failure.
    test.beforeEach(() => {
      const missing = missingPrograms(description)
      if (!missing.length || (process.env.CI && process.platform === 'linux')) return
      console.log(`Left out, since ${missing.join(' and ')} is not installed:`)
      test.skip()
    })

    test('the form signs in, and a page of every section opens', async ({ tab, login, request }) => {
      await signIn(tab, login)
      for (const [address] of Object.values(sections)
        .filter(({ kind }) => !kind)
        .map(pathsOf)) {
        await goTo(tab, address!)
        expect.soft(await faultsOf(tab), address).toEqual([])
      }
      expect(await errorsOf(request, login)).toEqual([])
    })

    test('reload, Back, another account, another language, a sign-out elsewhere', async ({
      tab,
      login,
      loginOf,
      elsewhere,
      request,
    }) => {
      await signIn(tab, login)
      await tab.open('/ftp')
      await see(tab, `${login}_admin`)
      await tab.reload()
      await see(tab, `${login}_admin`)
      await leaveFor(tab, elsewhere)
      await tab.back()
      await see(tab, `${login}_admin`)

      await tab.open('/cloud/servers/list')
      const search = () => tab.evaluate(() => document.querySelector<HTMLInputElement>('main input')?.value)
      await until(() => tab.fill('Название или IP', 'blog'))
      await press(tab, 'Проекты')
      await until(async () => expect(await search()).toBe(''))
      await tab.back()
      await until(async () => expect(await search()).toBe('blog'))
      await tab.open('/ftp')

      await press(tab, `Меню аккаунта ${login} Zorun Pro`)
      await press(tab, loginOf('free'))
      await see(tab, `${loginOf('free')}_`)
      await press(tab, `Меню аккаунта ${loginOf('free')} Zorun Free`)
      await press(tab, 'English')
      await see(tab, 'FTP accounts')

      await leaveFor(tab, elsewhere)
      await tab.inAnotherTab(async () => {
        await tab.open('/logout')
        await see(tab, 'Sign in to the control panel')
      })
      await tab.back()
      await see(tab, 'Sign in to the control panel')
      expect(await textOf(tab)).not.toContain(loginOf('free'))
      expect(await errorsOf(request, login)).toEqual([])
    })
  })
