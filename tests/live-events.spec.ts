import type { BrowserContext, Page } from '@playwright/test'
import { chooseInMenu, control, endJobs, expect, signIn, test } from './provider'
import { press, pressInDialog } from './screen'

declare global {
  interface Window {
    forwarded: string[]
  }
}

/** The one socket that the provider holds for a login, once it is another than `before`. */
async function nextSocket({ request }: BrowserContext, login: string, before?: string) {
  let id = ''
  await expect
    .poll(async () => {
      const sockets = await control(request, 'sockets', { login })
      id = sockets[0]?.id ?? ''
      return sockets.length === 1 && sockets[0]!.logins === 1 && id !== before
    })
    .toBe(true)
  return id
}

test('five tabs share one connection and hear each event once, also after its tab has closed', async ({
  context,
  login,
}) => {
  // Whoever gets an event from the provider forwards it: two connections would forward it twice.
  await context.addInitScript(() => {
    window.forwarded = []
    new BroadcastChannel('app:emitter').onmessage = ({ data: [kind, event] }) =>
      kind === 'sync-event' && window.forwarded.push(event.name)
  })
  const tabs = [await context.newPage()]
  await signIn(tabs[0]!, login, '/main')
  let socket = await nextSocket(context, login)
  for (let i = 1; i < 5; i++) {
    const tab = await context.newPage()
    await tab.goto('/main')
    socket = await nextSocket(context, login, socket)
    tabs.push(tab)
  }
  const heard = (tab: Page) => tab.evaluate(() => window.forwarded)

  await control(context.request, 'event', { login, name: 'first' })
  for (const tab of tabs) await expect.poll(() => heard(tab)).toEqual(['first'])

  await tabs.pop()!.close()
  await nextSocket(context, login, socket)
  await control(context.request, 'event', { login, name: 'second' })
  for (const tab of tabs) await expect.poll(() => heard(tab)).toEqual(['first', 'second'])
})

test('a tab of the provider’s other pages takes the connection over and gives it back', async ({
  page,
  context,
  login,
}) => {
  await signIn(page, login, '/main')
  const socket = await nextSocket(context, login)
  const tell = (notice: string, master: string) =>
    page.evaluate(
      ([text, cookie]) => {
        document.cookie = `emitter_master_tab_uid=${cookie}; path=/`
        new BroadcastChannel('app:emitter').postMessage([text])
      },
      [notice, master],
    )
  await tell('set-master-tab', 'other')
  await expect.poll(() => control(context.request, 'sockets', { login })).toEqual([])
  await tell('unset-master-tab', '')
  await nextSocket(context, login, socket)
})

test('a fresh session token signs the connection in anew; a sign-out ends it', async ({ page, context, login }) => {
  await signIn(page, login, '/main?tab=old')
  let socket = await nextSocket(context, login)
  await control(context.request, 'refresh', { login })
  await page.getByRole('link', { name: 'Хостинг', exact: true }).click()
  socket = await nextSocket(context, login, socket)

  // Also when the tab that got it is not the one that holds the connection: there the header refreshes itself.
  const front = await context.newPage()
  await front.goto('/main')
  socket = await nextSocket(context, login, socket)
  await control(context.request, 'refresh', { login })
  await page.evaluate(() =>
    window.dispatchEvent(new StorageEvent('storage', { key: 'header_customer-refresh', newValue: '1' })),
  )
  await nextSocket(context, login, socket)
  await front.goto('/logout')
  await expect.poll(() => control(context.request, 'sockets', { login })).toEqual([])
})

test('who signs in over another session hears of the own account alone', async ({ page, context, login, loginOf }) => {
  await signIn(page, login, '/login')
  await nextSocket(context, login)
  await page.getByLabel('Логин').fill(loginOf('free'))
  await page.getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await page.keyboard.press('Enter')
  await nextSocket(context, loginOf('free'))
  expect(await control(context.request, 'sockets', { login })).toEqual([])
})

test('what has ended unheard shows once the connection is back', async ({ page, context, login }) => {
  let cut = () => {}
  await page.routeWebSocket(/socket\.io/, (socket) => {
    cut = () => void socket.close()
    const provider = socket.connectToServer()
    provider.onMessage((message) => void (String(message).includes('zorun_event') || socket.send(message)))
  })
  await signIn(page, login, '/cloud/servers/list')
  const server = page.locator('[st=cloud-vps-card]').filter({ hasText: 'Crimson Heron' })
  await press(server, 'Действия: Crimson Heron')
  await chooseInMenu(page, 'Перезагрузить')
  const reload = page.waitForResponse(/date_create/) // the list looks once after each press
  await pressInDialog(page, 'Перезагрузить')
  await (await reload).finished()
  await expect(server).toContainText('Перезагрузка')
  await nextSocket(context, login)
  await endJobs(context.request, login)
  await expect(server).toContainText('Перезагрузка')
  cut()
  await expect(server).toContainText('Запущен')
})

test('a connection that the provider has ended comes back', async ({ page, context, login }) => {
  let dismiss = () => {}
  await page.routeWebSocket(/socket\.io/, (socket) => {
    socket.connectToServer()
    dismiss = () => socket.send('41')
  })
  await page.clock.install()
  await signIn(page, login, '/main')
  const socket = await nextSocket(context, login)
  dismiss()
  await expect.poll(() => control(context.request, 'sockets', { login })).toEqual([])
  await page.clock.runFor(30_000)
  await nextSocket(context, login, socket)
})
