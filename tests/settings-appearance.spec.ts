import type { Page } from '@playwright/test'
import { control, expect, seeToast, signIn, test } from './provider'

// A list closes when the page scrolls under it.
test.use({ viewport: { width: 1280, height: 1100 } })

const choice = (page: Page, name: string | RegExp) => page.getByRole('main').getByRole('button', { name })

test('theme, menu position and entry page hold after a reload, the last two in another browser too', async ({
  page,
  browser,
  request,
  login,
}) => {
  await signIn(page, login, '/settings/appearance')
  await choice(page, /^Темная/).click()
  await choice(page, /^По центру/).click()
  await page.getByRole('combobox', { name: 'Главная страница' }).press('Enter')
  await page.getByRole('option', { name: 'Домены' }).click()
  await expect.poll(() => control(request, 'requests', { login, method: 'upsertSetting' })).toHaveLength(2)
  await seeToast(page, 'Настройки применены')
  await expect(page.locator('.v-field--loading')).toHaveCount(0)

  await page.reload()
  await expect(choice(page, /^Темная/)).toHaveAttribute('aria-pressed', 'true')
  await expect(choice(page, /^По центру/)).toHaveAttribute('aria-pressed', 'true')
  await expect(page.getByRole('main').getByText('Домены', { exact: true }).last()).toBeVisible()

  const other = await browser.newPage()
  await signIn(other, login, '/')
  await expect(other).toHaveURL(/\/domains/)
  await other.goto('/settings/appearance')
  await expect(choice(other, /^По центру/)).toHaveAttribute('aria-pressed', 'true')
  await expect(choice(other, 'Системная')).toHaveAttribute('aria-pressed', 'true')
  await choice(other, 'English').click()
  await expect(other.getByRole('heading', { name: 'Menu position' })).toBeVisible()
  await other.close()
})

test('a language chosen in one tab is spoken in the others from their next page on, and each page keeps it for a year', async ({
  page,
  context,
  login,
}) => {
  await signIn(page, login, '/settings/appearance')
  const other = await context.newPage()
  await other.goto('/settings/appearance')
  await choice(other, 'English').click()
  await expect(other.getByRole('heading', { name: 'Menu position' })).toBeVisible()
  const inDays = (days: number) => Date.now() / 1000 + days * 86_400
  const language = { name: 'zorun_language', value: 'en', domain: 'localhost', path: '/' }
  await context.addCookies([{ ...language, expires: inDays(7) }]) // as Safari keeps it
  await page.getByRole('link', { name: 'Домены', exact: true }).first().click()
  await expect(page.getByRole('link', { name: 'Domains', exact: true }).first()).toBeVisible()
  const kept = (await context.cookies()).find(({ name }) => name === language.name)
  expect(kept!.expires).toBeGreaterThan(inDays(360))
})
