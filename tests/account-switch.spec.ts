/** Every section is opened as one account and, in the same document, as a linked one: nothing of the first may stay. */
import type { Page } from '@playwright/test'
import type { App } from 'vue'
import { pathsOf, sections } from './pages'
import { control, expect, setFeatures, signIn, test } from './provider'

const sectionOf = (path: string) => /^(\/cloud(services)?)?\/[^/]+/.exec(path)![0]
/** The first page of each: all of them, twice, would take minutes. */
const addresses = Object.values(sections)
  .filter(({ kind }) => !kind)
  .flatMap(pathsOf)
  .filter((path) => !/[:{]/.test(path))
  .filter((path, index, all) => all.findIndex((other) => sectionOf(other) === sectionOf(path)) === index)

interface Watch {
  /** Whether replies belong to the first account. */
  isFirst: boolean
  running: number
  leaks: Set<string>
}
declare const watch: Watch

/** The demo's accounts name most things alike, so the first one's names get a mark on their way in. */
function watchForLeaks({ first, second }: { first: string; second: string }) {
  const watch: Watch = { isFirst: true, running: 0, leaks: new Set() }
  const { fetch } = window
  Object.assign(window, { watch })
  window.fetch = async (...request) => {
    const { isFirst } = watch
    watch.running++
    try {
      const reply = await fetch(...request)
      if (!isFirst || !reply.ok || !reply.headers.get('content-type')?.includes('json')) return reply
      const text = await reply.text()
      return new Response(text.replace(/("(?:display_name|description|subject|comment)":")(?!")/g, '$1①'), reply)
    } finally {
      watch.running--
    }
  }
  // The bare login stands among the linked accounts by right.
  const trace = new RegExp(`.{0,30}(①|-${first}|${first}[_.@]).{0,30}`)
  new MutationObserver((changes) => {
    // Between the accounts the layout is hidden, header and all.
    if (watch.isFirst || !document.querySelector(`[aria-label$="${second}"]`)?.checkVisibility()) return
    const nodes = changes.flatMap(({ type, target, addedNodes }) => (type === 'childList' ? [...addedNodes] : [target]))
    const values = [...document.querySelectorAll('input, textarea')].map((field) => (field as HTMLInputElement).value)
    for (const text of [...[document.body, ...nodes].map((node) => node.textContent), ...values, document.title]) {
      const found = trace.exec(text ?? '')
      if (found) watch.leaks.add(`${location.pathname}: ${found[0]}`)
    }
  }).observe(document, { subtree: true, childList: true, characterData: true, attributeFilter: ['style'] })
}

/** Without a page load; ends when the page has asked nothing for so many frames. */
const open = (page: Page, address: string, calm = 4) =>
  page.locator('#app').evaluate(
    async (root: Element & { __vue_app__?: App }, [address, calm]) => {
      await root.__vue_app__!.config.globalProperties.$router.push(address)
      for (let calmFrames = 0; calmFrames < calm; calmFrames = watch.running ? 0 : calmFrames + 1)
        await new Promise(requestAnimationFrame)
    },
    [address, calm] as const,
  )

/** What is asked for while the main page stands open for ten minutes. */
async function polledAtRest(page: Page, login: string) {
  const calls = () => control(page.request, 'requests', { login })
  await open(page, '/main', 60) // what builds the page last must not look like polling
  const before = await calls()
  for (let turn = 0; turn < 2; turn++) {
    await page.clock.fastForward('05:00')
    await open(page, '/main')
  }
  return (await calls()).slice(before.length).map(({ method }) => method)
}

test('after a switch nothing of the first account shows, and nothing polls for it', async ({
  page,
  request,
  loginOf,
}) => {
  const [first, second] = [loginOf('demo'), loginOf('abroad')]
  const calls = (login: string) => control(request, 'requests', { login })
  await setFeatures(page, 'all')
  await page.addInitScript(watchForLeaks, { first, second })
  await page.clock.install()
  await signIn(page, first, '/main')
  await page.locator('html[data-app-ready]').waitFor()
  const polledByShell = await polledAtRest(page, first)

  for (const address of addresses) await open(page, address)
  await open(page, '/cloud/servers/list')
  await expect(page.locator('main'), 'the marks show').toContainText('①Crimson Heron')

  await page.getByRole('button', { name: `Меню аккаунта ${first}` }).click()
  await page.evaluate(() => (watch.isFirst = false))
  await page.getByTitle('Переключиться на аккаунт').filter({ hasText: second }).click()
  await expect(page.getByRole('button', { name: `Меню аккаунта ${second}` })).toBeVisible()
  const polled = await polledAtRest(page, second)
  expect(polled.filter((method) => !polledByShell.includes(method))).toEqual([])

  const ofFirst = await calls(first)
  for (const address of addresses) await open(page, address)
  expect(await page.evaluate(() => [...watch.leaks])).toEqual([])
  expect((await calls(first)).slice(ofFirst.length)).toEqual([])
  expect((await calls(second)).filter(({ url, body }) => JSON.stringify([url, body]).includes(first))).toEqual([])
})
