import type { NativeBridge } from '../src/core/native/native'
import { control, expect, sent, setFeatures, signIn, test } from './provider'
import { field, press } from './screen'

declare global {
  interface Window {
    /** What the panel asked of the phone, newest last. */
    asked: [what: string, value?: unknown][]
    fire: Record<string, (value?: unknown) => void>
  }
}

/** A phone that notes what is asked of it. */
function fakePhone() {
  window.asked = []
  window.fire = {}
  const note =
    <T>(what: string, answer?: T) =>
    (value?: unknown) => {
      window.asked.push([what, value])
      return Promise.resolve(answer as T)
    }
  const on = (what: string) => (listener: (value: never) => void) => {
    window.fire[what] = listener as (value?: unknown) => void
    return () => {}
  }
  const kept = new Map<string, string>()
  const bridge: NativeBridge = {
    platform: 'ios',
    preferences: {
      get: async (key) => kept.get(key) ?? null,
      set: async (key, value) => void kept.set(key, value),
      remove: async (key) => void kept.delete(key),
      keys: async () => [...kept.keys()],
      clear: async () => kept.clear(),
    },
    push: {
      requestPermission: note('permission', true),
      register: note('register'),
      onToken: on('token'),
      onError: on('error'),
      onMessage: on('message'),
    },
    localNotifications: { schedule: note('schedule'), onTap: on('tap') },
    hideSplash: note('hideSplash'),
    setStatusBar: note('statusBar'),
    browser: { open: note('open'), openSystem: note('openSystem'), onSystemClosed: on('systemClosed') },
    keyboard: { onShow: on('keyboardShow'), onHide: on('keyboardHide') },
    app: { version: note('version', '99.0'), onActive: on('active') },
    saveFile: note('saveFile'),
    webAuthn: { isSupported: note('isSupported', false), create: note('create', {}), get: note('get', {}) },
  }
  window.ZORUN_NATIVE = bridge
}

test('in the phone app the panel colours the status bar, takes pushes and hands outside links to the system', async ({
  page,
  login,
}) => {
  await page.addInitScript(fakePhone)
  const last = (what: string) => page.evaluate((name) => window.asked.findLast(([asked]) => asked === name)?.[1], what)

  await page.goto('/login')
  await expect.poll(() => last('statusBar')).toEqual({ overlay: false, text: 'dark', background: '#F1F5F9' })

  await signIn(page, login, '/main')
  await expect.poll(() => page.evaluate(() => window.asked.some(([what]) => what === 'hideSplash'))).toBe(true)
  await expect.poll(() => last('statusBar')).toEqual({ overlay: false, text: 'light', background: '#383847' })
  await page.evaluate(() => void (document.querySelector('header')!.style.display = 'none'))
  await expect.poll(() => last('statusBar')).toEqual({ overlay: false, text: 'dark', background: '#FFFFFF' })

  await page.evaluate(() => window.fire.message!({ title: 'Ответ', body: 'В запросе 5' }))
  expect(await last('schedule')).toMatchObject({ title: 'Ответ', body: 'В запросе 5' })
  await page.evaluate(() => window.fire.tap!('/main?from=push'))
  await expect(page).toHaveURL('/main?from=push')

  const follow = (address: string) =>
    page.evaluate((href) => {
      const link = Object.assign(document.createElement('a'), { href })
      document.body.append(link)
      link.click()
    }, address)
  await follow('https://zorun.example/help')
  expect(await last('openSystem')).toBe('https://zorun.example/help')
  await follow('/files/rules.pdf') // the app has no such file
  expect(await last('openSystem')).toMatch(/^http.*\/files\/rules\.pdf$/)
  await expect(page).toHaveURL('/main?from=push')
  await follow('/support')
  await expect(page).toHaveURL('/support')
  expect(await last('openSystem')).toMatch(/rules\.pdf$/)
})

test('a sign-in registers the phone for messages and colours its status bar like the header', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, browserNotifySetting: { mode: 'ask', sound: true } })
  await page.addInitScript(fakePhone)
  await page.goto('/login')
  await expect.poll(() => page.evaluate(() => window.asked.some(([what]) => what === 'hideSplash'))).toBe(true)
  await page.evaluate(() => window.fire.token!('phone'))
  await field(page, 'Логин').fill(login)
  await page.getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await press(page, 'Войти')
  const bar = () => page.evaluate(() => window.asked.findLast(([what]) => what === 'statusBar')?.[1])
  await expect.poll(bar).toEqual({ overlay: false, text: 'light', background: '#383847' })
  await expect.poll(() => sent(page, login, 'setWebPushToken')).toEqual([{ token: 'phone' }])
})

test('in the phone app an administrator is confirmed on the public site', async ({ page, login }) => {
  await page.addInitScript(fakePhone)
  await setFeatures(page, 'esia')
  await signIn(page, login, '/domains/administrator')
  await page.getByRole('button', { name: 'Подтвердить через Госуслуги' }).first().click()
  const start = page.locator('[st=domains-esia-confirm]')
  await expect(start).toBeVisible()
  await page.evaluate(() => window.fire.systemClosed!()) // an article about it
  await start.click()
  const opened = await page.evaluate(() => window.asked.find(([what]) => what === 'open')?.[1])
  expect(opened).toBe(`https://zorun.example/ru/domains/esia/bind/${page.url().split('/').at(-1)}`)
  await page.evaluate(() => window.fire.systemClosed!())
  await expect(page).toHaveURL('/domains/administrator')
})

test('in the phone app webmail opens beside the panel and gets its sign-in from there', async ({ page, login }) => {
  await page.addInitScript(fakePhone)
  await signIn(page, login, '/mail')
  await page.getByRole('link', { name: `shop-${login}.example` }).click()
  await press(page, `Открыть почтовый ящик: info@shop-${login}.example`)
  const opened = () => page.evaluate(() => window.asked.find(([what]) => what === 'open')?.[1] as string | undefined)
  await expect.poll(opened).toContain('/adminer#')
  const inAppBrowser = await page.context().newPage()
  await inAppBrowser.goto((await opened())!.replace('https:', 'http:'))
  await expect(inAppBrowser).toHaveURL(/\/webmail\/index\.php$/)
  await expect(inAppBrowser.getByRole('listitem').filter({ hasText: 'auth_token' })).toBeVisible()
})

test('in the phone app an order is kept while the customer sees to its domain', async ({ page, request, login }) => {
  await page.addInitScript(fakePhone)
  await signIn(page, login, '/cloud/servers/create')
  await field(page, 'Название виртуального сервера').fill('Kept')
  await page.locator('#app-card-wordpress').click()
  await expect(page.getByText('Бесплатный технический домен')).toBeVisible()
  const body = { error: { domain_error: 'WRONG_NS_RECORD' } }
  await control(request, 'rule', { login, method: 'checkSoftwareRequirements', body })
  await page.locator('[st=cloud-create-vps-solution-domain-input]').press('Enter')
  await page.locator('.v-menu').getByText(`архив-${login}.рф`).dispatchEvent('click')
  await page.getByRole('link', { name: /делегировать/ }).click()
  await expect(page).toHaveURL(/\/dns\/[^?]+$/) // once the editor has opened, the address no longer asks for it
  await page.goBack()
  await expect(field(page, 'Название виртуального сервера')).toHaveValue('Kept')
})
