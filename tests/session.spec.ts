import type { Page } from '@playwright/test'
import { control, expect, holdReply, signIn, test } from './provider'

/** Everything that the browser keeps for the panel, as one text. */
const kept = (page: Page) =>
  page.evaluate(async () => {
    const texts = [document.cookie, JSON.stringify(localStorage), JSON.stringify(sessionStorage)]
    for (const { name } of await indexedDB.databases()) {
      const database = await new Promise<IDBDatabase>((resolve, reject) => {
        const opening = indexedDB.open(name!)
        opening.onsuccess = () => resolve(opening.result)
        opening.onerror = () => reject(opening.error)
      })
      for (const store of database.objectStoreNames) {
        const all = database.transaction(store).objectStore(store)
        const [keys, values] = [all.getAllKeys(), all.getAll()]
        await new Promise((resolve) => (values.transaction!.oncomplete = resolve))
        texts.push(JSON.stringify([keys.result, values.result]))
      }
      database.close()
    }
    return texts.join('\n')
  })

const seeSignIn = (page: Page) =>
  expect(page.getByRole('heading', { name: 'Войдите в панель управления' })).toBeVisible()

async function fillSignIn(page: Page, login: string) {
  await seeSignIn(page)
  await page.getByLabel('Логин').fill(login)
  await page.getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
}

const openAccountMenu = (page: Page) => page.getByRole('button', { name: 'Меню аккаунта' }).click()
const follow = (page: Page, path: string) => page.locator(`a[href="${path}"]:visible`).first().click()

/** Neither way loads a new page, which would empty the memory by itself. */
const waysOut = {
  async 'a sign-out'(page: Page, login: string) {
    await openAccountMenu(page)
    await page.getByRole('link', { name: 'Выйти' }).click()
    await expect(page).toHaveURL(/\/login$/)
    expect(await kept(page)).not.toContain(login)
  },
  async 'a session that a hidden tab has ended'(page: Page) {
    await page.waitForLoadState('networkidle')
    await page.context().clearCookies({ name: '--zorun--auth-token' })
    await follow(page, '/main')
  },
}

for (const [way, leave] of Object.entries(waysOut))
  test(`after ${way} nothing of the customer is left for the next one`, async ({ page, login, loginOf }) => {
    await signIn(page, login, '/ftp')
    await expect(page.getByText(`${login}_admin`)).toBeVisible()
    expect(await kept(page)).toContain(login) // what this test looks for can be found
    await leave(page, login)

    // Until the next customer's own list arrives, the page shows what the store holds.
    const next = loginOf('free')
    const list = await holdReply(page.request, next, 'FtpServiceHttpClient.findAll', 9)
    await fillSignIn(page, next)
    await expect(page).toHaveURL('/main')
    await follow(page, '/ftp')
    await list.asked()
    expect(await page.content()).not.toContain(login)
    expect(await kept(page)).not.toContain(login)
  })

test('who signs out without a connection is out, and the browser forgets his servers', async ({
  page,
  context,
  login,
}) => {
  await signIn(page, login, '/main')
  await context.addCookies([{ name: 'activeSshAddress_1_web', value: '192.0.2.1', url: page.url() }])
  await openAccountMenu(page)
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  await page.getByRole('link', { name: 'Выйти' }).click()
  const left = async () => (await context.cookies()).filter(({ name }) => /auth-token|activeSsh/.test(name))
  await expect.poll(left).toEqual([])
})

test('a 403 signs out and leaves nothing in the browser', async ({ page, login }) => {
  await signIn(page, login, '/main')
  await expect(page.getByText(login).first()).toBeVisible()
  await control(page.request, 'rule', { login, method: 'FtpServiceHttpClient.findAll', status: 403 })
  await follow(page, '/ftp')
  await seeSignIn(page)
  await expect.poll(() => kept(page)).not.toContain(login)
})

test('a tab to which the customer turns during a switch follows it too', async ({ page, context, login, loginOf }) => {
  await signIn(page, login, '/ftp')
  await expect(page.getByText(`${login}_admin`)).toBeVisible()
  const second = await context.newPage()
  await second.goto('/main')
  const change = await holdReply(page.request, login, 'switchUser')
  await openAccountMenu(second)
  await second.getByText(loginOf('free')).click()
  await change.asked()
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await change.release()
  await expect(page.getByText(loginOf('free')).first()).toBeVisible()
  await expect(page.getByText(login)).toHaveCount(0)
})

test('the linked accounts load although the local storage is full', async ({ page, login, loginOf }) => {
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('Full', 'QuotaExceededError')
    }
  })
  await signIn(page, login, '/main')
  await openAccountMenu(page)
  await expect(page.getByText(loginOf('free'))).toBeVisible()
})

test('a second tab is signed in too, and follows the switch to another account and the sign-out', async ({
  page,
  context,
  login,
  loginOf,
}) => {
  await signIn(page, login, '/main')
  await expect(page.getByText(login).first()).toBeVisible()
  const second = await context.newPage()
  await second.goto('/main')
  await second.getByText(login).first().click()
  await second.getByText(loginOf('free')).click()
  for (const tab of [second, page]) {
    await expect(tab.getByText(loginOf('free')).first()).toBeVisible()
    await expect(tab.getByText(login)).toHaveCount(0)
  }

  await second.goto('/logout')
  await expect(second).toHaveURL(/\/login$/)
  await expect(page).toHaveURL(/\/login$/)
})

test('a window beside leaves with the sign-out; after a session that has ended by itself each comes back to its page', async ({
  page,
  context,
  login,
}) => {
  const beside = await context.newPage()
  await signIn(page, login, '/ftp')
  await expect(page.getByText(`${login}_admin`)).toBeVisible()
  await beside.goto('/settings/info') // loaded last, it leads
  await expect(beside.getByText(login).first()).toBeVisible()
  await openAccountMenu(page)
  await page.getByRole('link', { name: 'Выйти' }).click()
  for (const tab of [page, beside]) await expect(tab).toHaveURL(/\/login$/)

  await signIn(page, login, '/main')
  await beside.goto('/domains')
  await expect(beside.getByText(login).first()).toBeVisible()
  await control(page.request, 'rule', { login, method: 'FtpServiceHttpClient.findAll', status: 401 })
  await follow(page, '/ftp')
  for (const tab of [page, beside]) await expect(tab).toHaveURL(/\/login\?next=/)
  await fillSignIn(page, login)
  await expect(beside).toHaveURL('/domains')
  await expect(page).toHaveURL('/ftp')
})

test('a bookmark opened with a session that has ended leads there after the sign-in', async ({ page, login }) => {
  await signIn(page, login, '/robots.txt')
  await control(page.request, 'reset', { login })
  await page.goto('/ftp?a=1#b')
  await expect(page).toHaveURL(/\/login\?next=\/ftp/)
  await fillSignIn(page, login)
  await expect(page).toHaveURL('/ftp?a=1#b')
})

test('tokens are refreshed once a tab, and the slower tab signs nobody out', async ({ page, context, login }) => {
  await signIn(page, login, '/main')
  await page.waitForLoadState('networkidle') // a page that goes while it refreshes takes the new token along
  const tabs = [page, await context.newPage()]
  // Whoever still carries the old token is asked to renew it. The provider revokes it with the first refresh.
  const old = (await context.cookies()).find(({ name }) => name === '--zorun--auth-token')!.value
  await context.route(/\/v1\/|ajaxj/, async (route) => {
    const response = await route.fetch()
    const isOld = (await route.request().allHeaders()).cookie?.includes(old)
    const headers = { ...response.headers(), ...(isOld && { 'x-jwt-need-refresh': '1' }) }
    await route.fulfill({ response, headers })
  })
  await Promise.all(tabs.map((tab) => tab.goto('/main')))
  for (const tab of tabs) await expect(tab.getByText(login).first()).toBeVisible() // idle is also a page yet to start
  await Promise.all(tabs.map((tab) => tab.waitForLoadState('networkidle')))
  const refreshes = await control(page.request, 'requests', { login, method: 'refreshToken' })
  expect([1, 2]).toContain(refreshes.length)
  await Promise.all(tabs.map((tab) => tab.reload()))
  for (const tab of tabs) await expect(tab.getByText(login).first()).toBeVisible()
  await context.unrouteAll({ behavior: 'ignoreErrors' }) // the pages still ask while the test ends
})

test('a blocked address: lifted where the customer may, the rest goes to support', async ({ page, loginOf }) => {
  const serverName = '<i>web3</i>'
  await control(page.request, 'customer', { login: loginOf('trouble'), serverName })
  await signIn(page, loginOf('trouble'), '/main')
  await page.getByRole('button', { name: 'Разблокировать' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText(serverName) // as text, in a sentence that is markup
  await dialog.getByRole('button', { name: 'Разблокировать' }).click()
  await expect(dialog.getByRole('heading')).toHaveText('Доступ разблокирован частично')
  await dialog.getByRole('button', { name: 'Написать тикет' }).click()
  await expect(page.getByRole('textbox', { name: 'Тема' })).toHaveValue('Разблокировка IP-адреса')
})
