/** What every request goes through, as a customer meets it. */
import type { Route } from '@playwright/test'
import { control, expect, signIn, test } from './provider'

for (const [trouble, breakStore] of [
  [
    'throws',
    () =>
      void (IDBFactory.prototype.open = () => {
        throw new Error('broken')
      }),
  ],
  ['never answers', () => void (IDBFactory.prototype.open = () => ({}) as IDBOpenDBRequest)],
] as const)
  test(`a browser store that ${trouble} keeps nobody out`, async ({ page, request, login }) => {
    await page.addInitScript(breakStore)
    await page.goto('/login')
    await page.getByLabel('Логин').fill(login)
    await page.getByLabel('Пароль').fill('demo-panel')
    await page.keyboard.press('Enter')
    await expect(page).toHaveURL(/\/main$/)
    const seen = await control(request, 'requests', { login, method: 'AuthServiceHttpClient.auth' })
    expect(seen).toHaveLength(1)
    expect(seen[0]!.headers.authorization).toBe('Bearer')
  })

test('an answer from before a change does not come back after it', async ({ page, login }) => {
  let release = () => {}
  const changed = new Promise<void>((resolve) => (release = resolve))
  const holdFirst = async (route: Route) => {
    const noPicture = await route.fetch()
    await changed
    await route.fulfill({ response: noPicture })
  }
  await page.route('**/v1/upload/avatar', holdFirst, { times: 1 })
  await signIn(page, login, '/main')

  const openMenu = () => page.getByRole('button', { name: 'Меню аккаунта' }).click()
  const change = page.getByRole('button', { name: 'Сменить фото' })
  await openMenu()
  const picture = { name: 'me.png', mimeType: 'image/png', buffer: Buffer.from('89504e47', 'hex') }
  await page.locator('input[type=file]').setInputFiles(picture)
  await expect(change).toBeVisible()
  release()
  await page.waitForLoadState('networkidle')

  await page.reload()
  await openMenu()
  await page.waitForLoadState('networkidle')
  await expect(change).toBeVisible()
})
