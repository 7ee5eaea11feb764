/** What all cloud products share, on the sample pages. */
import { readFileSync } from 'node:fs'
import type { APIRequestContext, Page } from '@playwright/test'
import { control, expect, holdReply, seeToast, signIn, test } from './provider'

const getList = 'CloudServiceHttpClient.getList'
const png = { mimeType: 'image/png', buffer: readFileSync('public/assets/img/common/404-error.png') }

async function open(page: Page, login: string, path = '') {
  await page.context().addCookies([{ name: 'demo-features', value: 'dev/kit', domain: 'localhost', path: '/' }])
  await signIn(page, login, `/main/cloud-kit${path}`)
}
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const heading = (page: Page) => page.getByRole('heading', { level: 1 })
const rows = (page: Page) => page.getByRole('region', { name: 'Storages' }).getByRole('link')
const calls = async (request: APIRequestContext, login: string, method: string) =>
  (await control(request, 'requests', { login, method })).length

async function fillRemoval(page: Page, name: string) {
  await button(page, 'Remove').click()
  await page.getByLabel('Введите название сервиса').fill(name)
  await page.getByLabel('Я понимаю').check()
  await button(page, 'Удалить').click()
}

test('a list asks once for its pictures, lets only the newest search count and remembers its view', async ({
  page,
  request,
  login,
}) => {
  await open(page, login)
  await expect(rows(page)).toHaveCount(5)
  await expect.poll(() => calls(request, login, 'getAvatarList')).toBe(1)

  const search = page.getByRole('textbox', { name: 'Фильтр' })
  const held = await holdReply(request, login, getList)
  await search.fill('album')
  await held.asked()
  await search.fill('shop')
  await expect(rows(page)).toHaveText([/shop-images/])
  await held.release()
  await button(page, 'Карточки').click()
  await expect(rows(page)).toHaveText([/shop-images/])

  await search.fill('" OR type!="')
  await button(page, 'Сбросить фильтр.').click()
  await expect(rows(page)).toHaveCount(5)
  await page.reload()
  await expect(button(page, 'Список')).toBeVisible()
})

test('a last page that has lost its last row leads to the one before', async ({ page, context, login }) => {
  await open(page, login, '?search=album-1')
  await page.getByRole('button', { name: /страниц\D*3/i }).click()
  await expect(rows(page)).toHaveText([/album-1\D/])

  const other = await context.newPage()
  await other.goto('/main/cloud-kit/album-1')
  await fillRemoval(other, ' album-1 ')
  await expect(heading(other)).toHaveText('Cloud kit')
  await expect(rows(page)).toHaveCount(5)
  await expect(page.getByRole('button', { name: /страниц\D*3/i })).toBeHidden()
})

test('nothing of one service stays when the next opens, not even its late reply', async ({ page, request, login }) => {
  await open(page, login, '/album-2')
  const goTo = (slug: string) =>
    page.evaluate(
      `document.querySelector('[data-v-app]').__vue_app__.config.globalProperties.$router.push('/main/cloud-kit/${slug}')`,
    )
  await button(page, 'Remove').click()
  await expect(page.getByRole('dialog')).toContainText('album-2')
  const held = await holdReply(request, login, getList)
  await goTo('album-3')
  await held.asked()
  await expect(page.getByText('album-2')).toHaveCount(0)
  await goTo('album-4')
  await expect(heading(page)).toHaveText('album-4')
  await held.release()
  await button(page, 'Remove').click()
  await expect(page.getByRole('dialog')).toContainText('album-4')
})

test('a page that failed is tried again; a slug of nothing is not found', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: getList, status: 400 })
  await open(page, login, '/shop-images')
  await button(page, 'Повторить').click()
  await expect(heading(page)).toHaveText('shop-images')

  await page.goto(`/main/cloud-kit/${encodeURIComponent('x" OR slug!="x')}`)
  await expect(heading(page)).toContainText('Такого облачного сервиса не существует')
})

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
  await page.getByLabel('Название').fill('renamed')
  await button(page, 'Применить изменения').click()
  await expect(page).toHaveURL(/\/renamed\?tab=1$/)
  await expect(button(page, 'Edit')).toBeFocused() // the content was not made anew
  expect(await page.evaluate(() => history.length)).toBe(steps)
  await expect(other).toHaveURL(/\/renamed$/)

  await fillRemoval(page, 'Renamed')
  await expect(page.getByText('Название не совпадает. Введите: renamed')).toBeVisible()
  await page.getByLabel('Введите название сервиса').fill('renamed')
  await button(page, 'Удалить').click()
  await expect(heading(page)).toHaveText('Cloud kit')
  await expect(heading(other)).toContainText('Упс!')
})

test('a picture is refused, stored without any header of the panel, and removed', async ({ page, login }) => {
  await open(page, login, '/shop-images')
  const picture = page.getByAltText('Own picture')
  const chooser = page.getByRole('dialog').locator('input[type=file]')
  const apply = button(page, 'Применить изменения')
  await button(page, 'Edit').click()
  await chooser.setInputFiles({ ...png, name: 'big.png', buffer: Buffer.alloc(5 * 2 ** 20 + 1) })
  await seeToast(page, 'Файл слишком большой')
  await chooser.setInputFiles({ ...png, name: 'refused.png' })
  await apply.click()
  await seeToast(page, 'Не удалось изменить аватар')

  await chooser.setInputFiles({ ...png, name: 'me.PNG' })
  const upload = page.waitForRequest((sent) => sent.url().endsWith('/files/avatars'))
  await apply.click()
  const headers = Object.keys(await (await upload).allHeaders())
  expect(headers.filter((name) => /^(authorization|cookie|x-)/.test(name))).toEqual([])
  await expect(picture).toBeVisible()

  await page.reload()
  await expect(picture).toBeVisible()
  await button(page, 'Edit').click()
  await button(page, 'Сбросить на аватар по умолчанию').click()
  await apply.click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(picture).toBeHidden()
})

test('an order waits until the free days are given up, and then asks for the money', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 3 })
  await open(page, login)
  await button(page, 'В месяц').last().click()
  await expect(page.getByText('Итого').locator('..')).toContainText(/15\s000\s₽ в месяц/)

  await button(page, 'Create').click()
  await expect(page.getByRole('dialog')).toContainText('На вашем аккаунте доступно 3 дня бесплатного периода.')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()

  await control(request, 'rule', { login, method: 'FreeDaysServiceHttpClient.clear', status: 400 })
  await button(page, 'Create').click()
  await button(page, 'Подтвердить').click()
  await seeToast(page, 'При отмене бесплатного периода')
  expect(await calls(request, login, 'order')).toBe(0)

  await button(page, 'Подтвердить').click()
  await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toBeVisible()
  expect(await calls(request, login, 'order')).toBe(1)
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
