/** The fields, lists and tabs of the panel's own kit, used by keyboard alone. */
import type { Page } from '@playwright/test'
import { expect, openKitPage, test } from './provider'

const part = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key)
}

test('a form says what is missing, sends what is right and starts anew', async ({ page, login }) => {
  await openKitPage(page, login)
  const form = part(page, 'Form')
  await form.getByLabel('Site').focus()
  await press(page, 'Enter')
  await expect(form.getByText('Поле обязательно для заполнения')).toBeVisible()
  await expect(form.locator('output')).toHaveText('Not sent')
  await page.keyboard.type('site.ru')
  await press(page, 'Tab', 'Space', 'Enter')
  await expect(form.locator('output')).toHaveText('Sent: site.ru')
  await press(page, 'Tab', 'Tab', 'Enter')
  await expect(form.getByLabel('Site')).toHaveValue('')
  await expect(form.getByLabel('Agreed')).not.toBeChecked()
  await expect(form.getByText('Поле обязательно для заполнения')).toBeHidden()

  const controls = part(page, 'Checkboxes and switches')
  await controls.getByRole('switch', { name: 'Switch', exact: true }).focus()
  await press(page, 'Space')
  await expect(controls.getByRole('switch', { name: 'Inset' })).not.toBeChecked()
  // Its page refuses the click: it keeps showing what is stored.
  await controls.getByText('Held by its page').click()
  await expect(controls.getByRole('switch', { name: 'Held by its page' })).not.toBeChecked()
})

test('a date is chosen in a menu, and only an allowed one', async ({ page, login }) => {
  await openKitPage(page, login)
  const field = part(page, 'Dates').getByLabel('Start')
  await field.focus()
  await press(page, 'Enter')
  const calendar = page.getByRole('dialog')
  const day = (name: RegExp) => calendar.getByRole('button', { name })
  await expect(day(/10 мая 2025/)).toBeFocused()
  await press(page, 'PageDown')
  await expect(day(/10 июня 2025/)).toBeFocused()
  await press(page, 'Enter')
  await expect(field).toHaveValue('10.05.2025')
  await press(page, 'PageUp')
  await expect(day(/10 мая 2025/)).toBeFocused()
  await press(page, 'ArrowDown', 'Enter')
  await expect(calendar).toBeHidden()
  await expect(field).toHaveValue('17.05.2025')
  await expect(field).toBeFocused()
})

test('a select opens at its choice, also among a thousand, and follows typed letters', async ({ page, login }) => {
  await openKitPage(page, login)
  const selects = part(page, 'Selects')
  const many = selects.getByRole('combobox', { name: 'Of a thousand' })
  await many.focus()
  await press(page, 'Enter')
  await expect(page.getByRole('option', { name: 'No. 500' })).toBeFocused()
  expect(await page.getByRole('listbox', { name: 'Of a thousand' }).getByRole('option').count()).toBeLessThan(60)
  await press(page, 'ArrowDown', 'Enter')
  await expect(many).toHaveText('501')
  await expect(many).toBeFocused()
  await many.click()
  await expect(page.getByRole('option', { name: 'No. 501' })).toBeInViewport()
  await press(page, 'Escape')

  const source = selects.getByRole('combobox', { name: 'Source' })
  await source.focus()
  for (const key of 'ба') await source.dispatchEvent('keydown', { key })
  await expect(source).toHaveText('Базы данных')
})

test('tabs, lists and pages', async ({ page, login }) => {
  await openKitPage(page, login)
  const tabs = part(page, 'Tabs')
  await tabs.getByRole('tab', { name: 'Second' }).click()
  await expect(tabs.locator('output')).toHaveText('two, changed 1') // one click, one change
  await press(page, 'ArrowRight', 'Enter')
  await expect(tabs.locator('output')).toHaveText('three, changed 2')
  await expect(tabs.getByRole('tabpanel', { name: 'Third' })).toHaveText('The third pane')
  await press(page, 'Tab', 'Tab')
  const here = tabs.getByRole('tab', { name: 'Here', exact: true })
  await expect(here).toBeFocused()
  await expect(here).toHaveAttribute('aria-selected', 'true')

  const lists = part(page, 'Lists')
  await lists.getByRole('button', { name: 'Sort' }).focus()
  await press(page, 'Enter')
  await expect(page.getByRole('menuitem', { name: 'By name' })).toBeFocused()
  await press(page, 'ArrowDown', 'Enter')
  await expect(lists.locator('output')).toContainText('date')
  await expect(lists.getByRole('button', { name: 'Sort' })).toBeFocused()

  const sites = part(page, 'Data iterator')
  await sites.getByRole('button', { name: 'Страница 3' }).click()
  await expect(sites.getByRole('button', { name: 'Страница 3, текущая' })).toBeVisible()
  await sites.getByLabel('Search').fill('site-1')
  await expect(sites.getByText('site-1.ru')).toBeVisible()

  await page.setViewportSize({ width: 360, height: 740 })
  await expect.poll(() => page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(360)
})

test('code is coloured, edited, copied and left by Tab; a viewer takes no typing', async ({ page, login }) => {
  await openKitPage(page, login)
  const editor = page.getByRole('textbox', { name: 'Code', exact: true })
  const viewer = page.getByRole('textbox', { name: 'Sample' })
  await expect(editor.locator('span', { hasText: '"world"' })).toBeVisible()
  await editor.fill('SELECT 1')
  await press(page, 'Tab')
  await expect(viewer).toBeFocused()
  await press(page, 'x', 'Backspace', 'Backspace', 'Tab', 'Enter')
  await expect(viewer).toHaveText('SELECT 1')
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('SELECT 1')
  await page.getByLabel('Language of the code').selectOption('sql')
  await expect(viewer.locator('span', { hasText: 'SELECT' })).toBeVisible()
})

test('markup keeps its text and its web links, and nothing that acts', async ({ page, login }) => {
  await openKitPage(page, login)
  const markup = part(page, 'Markup')
  await expect(markup.getByRole('link')).toHaveText(['inside', 'outside', 'mail'])
  await expect(markup.locator('[target=_blank][rel=noopener]')).toHaveText('outside')
  await expect(markup.locator('[onclick], style, form, input, iframe')).toHaveCount(0)
})
