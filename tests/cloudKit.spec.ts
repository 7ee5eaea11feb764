/** What all cloud products share, on the sample pages. */
import type { Page } from '@playwright/test'
import { callCount, control, expect, seeToast, setFeatures, signIn, test } from './provider'
import { button } from './screen'

async function open(page: Page, login: string, path = '') {
  await setFeatures(page, 'dev/kit')
  await signIn(page, login, `/main/cloud-kit${path}`)
}
const heading = (page: Page) => page.getByRole('heading', { level: 1 })

async function fillRemoval(page: Page, name: string) {
  await button(page, 'Remove').click()
  await page.getByLabel('Введите название сервиса').fill(name)
  await page.getByLabel('Я понимаю').check()
  await button(page, 'Удалить').click()
}

test('renaming replaces the address in every tab; the removal in one leaves "not found" in the other', async ({
  page,
  context,
  login,
}) => {
  await open(page, login, '/shop-orders?tab=1')
  const other = await context.newPage()
  await other.goto('/main/cloud-kit/shop-orders')
  await expect(heading(other)).toHaveText('shop-orders')
  const steps = await page.evaluate(() => history.length)

  await button(page, 'Edit').click()
  await page.getByLabel('Название').fill('no/slash')
  await button(page, 'Применить изменения').click()
  await expect(page.getByText('Название сервиса должно состоять')).toBeVisible()
  await page.getByLabel('Название').fill('my  shop') // two blanks look like one
  await button(page, 'Применить изменения').click()
  await expect(page).toHaveURL(/\/my-shop\?tab=1$/)
  await expect(button(page, 'Edit')).toBeFocused() // the content was not made anew
  expect(await page.evaluate(() => history.length)).toBe(steps)
  await expect(other).toHaveURL(/\/my-shop$/)

  await fillRemoval(page, 'My shop')
  await expect(page.getByText('Название не совпадает. Введите: my shop')).toBeVisible()
  await page.getByLabel('Введите название сервиса').fill('my shop')
  await button(page, 'Удалить').click()
  await expect(heading(page)).toHaveText('Cloud kit')
  await expect(heading(other)).toContainText('Упс!')
})

test('an order waits until the free days are given up, and then asks for the money', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 3, money: { balance: 10_000 } })
  await open(page, login)
  await button(page, 'В месяц').last().click()
  await expect(page.getByText('Итого').locator('..')).toContainText(/15\s000\s₽ в месяц/)

  await button(page, 'Create').click()
  await expect(page.getByRole('dialog')).toContainText('На вашем аккаунте доступно 3 дня бесплатного периода.')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(button(page, 'Create')).toBeFocused()

  await control(request, 'rule', { login, method: 'FreeDaysServiceHttpClient.clear', status: 400 })
  await button(page, 'Create').click()
  await button(page, 'Подтвердить').click()
  await seeToast(page, 'При отмене бесплатного периода')
  expect(await callCount(request, login, 'order')).toBe(0)

  await button(page, 'Подтвердить').click()
  await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toBeVisible()
  expect(await callCount(request, login, 'order')).toBe(1)
})

test('the configurator refuses what is barred and warns below the minimum, by keyboard too', async ({
  page,
  login,
}) => {
  await open(page, login)
  const [small, middle] = [button(page, /^1 ядро.*0,07\s₽ в час/), button(page, /^2 ядра.*450 Мб\/сек\..*1,09\s₽/)]
  await middle.click()
  await small.click({ force: true })
  await expect(middle).toHaveAttribute('aria-pressed', 'true')

  const warning = page.getByText('Недостаточно ресурсов')
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowLeft')
  await expect(warning).toBeVisible()
  await page.keyboard.press('ArrowRight')
  await expect(warning).toBeHidden()

  await button(page, 'Panel Lite').press('Enter')
  await expect(button(page, 'Panel Lite')).toHaveAttribute('aria-pressed', 'true')
  await page.getByText('Panel Host').dispatchEvent('click')
  await page.getByText('Panel Pro').click()
  await expect(page.locator('#app-card-panel')).toContainText(/Panel Pro\s*1,00\s₽ в час/)
})
