/** What lies over the page, of both families: dialogs, menus, lists and toasts. */
import type { Locator } from '@playwright/test'
import { expect, openKitPage, test } from './provider'
import { barriersOn } from './screen'

const openers = {
  'Kit dialog': (inside: Locator) => inside.getByRole('button', { name: 'Kit dialog' }),
  'Widget dialog': (inside: Locator) => inside.getByRole('button', { name: 'Widget dialog' }),
  'Kit menu': (inside: Locator) => inside.getByRole('button', { name: 'Kit menu' }),
  'Widget menu': (inside: Locator) => inside.getByRole('button', { name: 'Widget menu' }),
  Select: (inside: Locator) => inside.getByRole('combobox').first(),
  Toast: (inside: Locator) => inside.getByRole('button', { name: 'Toast' }),
}
const dialogs = ['Kit dialog', 'Widget dialog'] as const

for (const lower of dialogs)
  test(`whatever opens over a ${lower} closes alone and gives the focus back`, async ({ page, login }) => {
    await openKitPage(page, login)
    const start = page.getByRole('region', { name: 'Surfaces' })
    for (const [upper, opener] of Object.entries(openers)) {
      await page.evaluate(() => window.scrollTo(0, 40))
      await openers[lower](start).click()
      const dialog = page.getByRole('dialog', { name: `${lower} 1` })
      await opener(dialog).click()

      const surface =
        {
          'Kit menu': page.getByRole('menuitem', { name: 'Kazan' }),
          'Widget menu': page.locator('.v-menu').getByText('Kazan'),
          Select: page.getByRole('option', { name: 'Kazan' }),
          Toast: page.locator('.toast'),
        }[upper] ?? page.getByRole('dialog', { name: `${upper} 2` })
      await expect(surface).toBeInViewport({ ratio: 1 })
      if (upper.endsWith('dialog')) {
        await surface.getByLabel('Field 2').fill('abc')
        await page.keyboard.press('Tab')
        await page.keyboard.press('Tab')
        await expect(openers['Widget dialog'](surface)).toBeFocused()
      }
      if (upper === 'Toast') await surface.getByRole('button').focus()
      await page.keyboard.press('Escape')
      await expect(surface).toBeHidden()
      await expect(dialog).toBeVisible()
      await expect(upper === 'Select' ? opener(dialog).locator('input') : opener(dialog)).toBeFocused()

      await page.keyboard.press('Escape')
      await expect(dialog).toBeHidden()
      await expect(openers[lower](start)).toBeFocused()
      expect(await page.evaluate(() => window.scrollY)).toBe(40)
      await page.mouse.wheel(0, 60)
      await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(100)
    }
  })

test('"back" closes the uppermost dialog only; any other way leads on', async ({ page, login }) => {
  await openKitPage(page, login)
  await page.getByRole('link', { name: 'One step further' }).click()
  await expect(page).toHaveURL(/again/)
  const start = page.getByRole('region', { name: 'Surfaces' })
  await openers['Kit dialog'](start).click()
  const first = page.getByRole('dialog', { name: 'Kit dialog 1' })
  await openers['Widget dialog'](first).click()
  const second = page.getByRole('dialog', { name: 'Widget dialog 2' })
  await expect(second).toBeVisible()
  await page.goBack()
  await expect(second).toBeHidden()
  await expect(first).toBeVisible()
  await page.goBack()
  await expect(first).toBeHidden()
  await expect(page).toHaveURL(/again/)

  await openers['Kit dialog'](start).click()
  await first.getByRole('link', { name: 'Main page' }).click()
  await expect(page).toHaveURL('/main')
  await expect(first).toBeHidden()
})

test('the kit can be read and named in both themes', async ({ page, login }) => {
  await openKitPage(page, login)
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme })
    await expect(page.locator('html')).toHaveClass(new RegExp(`tw-theme-${colorScheme}`))
    expect(await barriersOn(page, '[aria-label="Kit"]')).toEqual([])
  }
})
