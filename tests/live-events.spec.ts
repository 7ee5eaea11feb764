import { expect, test, type Page } from '@playwright/test'
import { control, signIn } from './provider'

declare global {
  interface Window {
    forwarded: string[]
  }
}

/** Notes what the tabs tell each other: each event is forwarded once by the one tab that got it. */
const listen = (page: Page) =>
  page.addInitScript(() => {
    window.forwarded = []
    new BroadcastChannel('app:emitter').onmessage = ({ data }) => {
      if (data[0] === 'sync-event') window.forwarded.push(data[1].name)
    }
  })

test('five tabs share one connection and hear each event once, also after the connected one closes', async ({
  context,
}) => {
  const login = 'demo101'
  const tabs: Page[] = []
  for (let i = 0; i < 5; i++) {
    const tab = await context.newPage()
    await listen(tab)
    await signIn(tab, login, '/main')
    tabs.push(tab)
  }
  const sockets = () => control(context.request, 'sockets', { login })
  const heard = () => Promise.all(tabs.map((tab) => tab.evaluate(() => window.forwarded)))
  await expect.poll(sockets).toHaveLength(1)

  await control(context.request, 'event', { login, name: 'first' })
  await expect.poll(heard).toEqual(tabs.map(() => ['first']))

  await tabs.pop()!.close()
  await expect.poll(sockets).toHaveLength(1)
  await control(context.request, 'event', { login, name: 'second' })
  await expect.poll(heard).toEqual(tabs.map(() => ['first', 'second']))
})
