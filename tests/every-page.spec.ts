import type { Page } from '@playwright/test'
import type { App } from 'vue'
import { addressesOf, pathsOf, sections } from './pages'
import { expect, signIn, test } from './provider'

test.beforeEach(async ({ context }) => {
  await context.addCookies([{ name: 'demo-features', value: 'all', domain: 'localhost', path: '/' }])
  // With a counter that films the visits. A route would do, but with one the browser compiles each page anew.
  await context.addInitScript(() => {
    let config = {}
    Object.defineProperty(window, 'ZORUN_CONFIG', {
      get: () => config,
      set: (given) => (config = { ...given, metricaId: '7' }),
    })
  })
})

/** What the counter would get to see: fields that it may read, and any text but the panel's own words. */
const filmedOn = (page: Page, login: string) =>
  page.evaluate((login) => {
    const fields = [...document.querySelectorAll('input, textarea, [contenteditable]')]
    const open = fields
      .filter((field) => !field.classList.contains('ym-disable-keys'))
      .map(({ outerHTML }) => outerHTML)
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const { parentElement, textContent } = texts.currentNode
      const isHidden = parentElement?.closest('.ym-hide-content, .ym-show-content')?.matches('.ym-hide-content')
      const isOwn = !textContent?.includes(login) && !/\d{2}|@|\.\p{L}/u.test(textContent ?? '')
      if (!isHidden && !isOwn) open.push(textContent!)
    }
    return open
  }, login)

/** Uncaught errors, and requests that the demo provider doesn't know or breaks on. */
function faultsOf(page: Page) {
  const faults: string[] = []
  page.on('pageerror', (error) => faults.push(String(error)))
  page.on('response', (response) => {
    if (response.status() === 404 || response.status() >= 500) faults.push(`${response.status()} ${response.url()}`)
  })
  return faults
}

for (const [name, section] of Object.entries(sections))
  test(`${name}: every page opens`, async ({ page, loginOf }) => {
    const login = loginOf(section.kind ?? 'demo')
    const faults = faultsOf(page)
    await signIn(page, login, 'about:blank')

    for await (const address of addressesOf(section, page, login))
      await test.step(address, async () => {
        await page.goto(address)
        await expect(page.locator('html[data-app-ready] main')).toContainText(/\p{L}/u)
        await page.waitForLoadState('networkidle')
        // An order form takes its choice out of the address.
        expect
          .soft(decodeURIComponent(page.url()))
          .toContain(decodeURIComponent(address).replace(/\/create\/.*/, '/create'))
        expect.soft(await page.locator('img[src*="-error.png"]').count(), 'error pages').toBe(0)
        expect.soft(await page.getByRole('button', { name: 'Повторить', exact: true }).count(), 'failed loads').toBe(0)
        expect.soft(await filmedOn(page, login), 'filmed').toEqual([])
        expect.soft(faults.splice(0)).toEqual([])
      })
  })

test('the table leaves out no page of the router', async ({ page, login }) => {
  await signIn(page, login, '/main')
  await page.locator('html[data-app-ready]').waitFor()
  const missing = await page.locator('#app').evaluate((root: Element & { __vue_app__?: App }, paths) => {
    const router = root.__vue_app__!.config.globalProperties.$router
    const opened = paths.flatMap((path) => router.resolve(path.replace(/:\w+/g, '1')).matched)
    return router
      .getRoutes()
      .filter(({ path, redirect }) => !redirect && !opened.some((route) => route.path === path))
      .map(({ path }) => path)
  }, Object.values(sections).flatMap(pathsOf))
  // These have tests of their own: the ways in and out, addresses that only lead on or have no page, and the pages that
  // need an order or a trip to the state's portal.
  const elsewhere = /^\/(login|logout)?$|\(\.[*+]\)[*+]?$|process-list$|\/esia\/(order|transfer)\/|\/callback\/esia$/
  expect(missing.filter((path) => !elsewhere.test(path))).toEqual([])
})
