import type { Page } from '@playwright/test'
import { calls, chooseInMenu, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, clipboard, dialog } from './screen'

const tab = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
const amount = (page: Page) => page.getByRole('textbox', { name: 'Сумма к выплате' })
const orders = async (page: Page, login: string) =>
  (await calls(page, login, 'createPayoutOrder')).map(({ body }) => body)

async function prepare(page: Page, sum: string) {
  await amount(page).clear()
  await amount(page).pressSequentially(sum)
  await button(page, 'Заказать выплату').click()
}

async function confirm(page: Page, total: RegExp, toast = 'Выплата успешно создана.') {
  await expect(dialog(page).locator('dl > div', { hasText: 'Итого к выплате' })).toHaveText(total)
  await button(dialog(page), 'Заказать').click()
  await seeToast(page, toast)
  await expect(dialog(page)).toBeHidden()
}

test('the partner takes his link and the code of a banner', async ({ page, login }) => {
  await signIn(page, login, '/partnership')
  await page.getByRole('button', { name: /zorun\.example\/p\d+/ }).click()
  await seeToast(page, 'Ссылка успешно скопирована')
  const [, code] = /^https:\/\/zorun\.example\/p(\d+)$/.exec(await clipboard(page))!

  await page.getByRole('link', { name: /Рекламные материалы/ }).click()
  const preview = button(page, 'Показать код').first()
  await expect(preview.locator('img')).toHaveJSProperty('naturalWidth', 100)
  await preview.click()
  await button(dialog(page), 'Скопировать код').click()
  await seeToast(page, 'Код баннера успешно скопирован')
  expect(await clipboard(page)).toContain(
    `<a href="https://zorun.example/?id=${code}" target="_blank"><img src="http://localhost`,
  )
})

test('a site is added, verified at the second attempt and removed', async ({ page, login }) => {
  await signIn(page, login, '/partners/sites')
  await expect(tab(page, 'http://пример.рф')).toBeVisible()
  const address = page.getByRole('textbox', { name: 'Адрес сайта' })
  await address.fill('blog.example')
  await address.press('Enter')
  await expect(page.getByText('Сайт уже существует на данном аккаунте')).toBeVisible()
  await address.fill('shop.example')
  await address.press('Enter')
  await button(dialog(page), 'Подтвердить').click()
  await seeToast(page, 'Контрольный файл не найден на сайте')
  await button(dialog(page), 'Подтвердить').click()
  const row = page.getByRole('listitem').filter({ hasText: 'http://shop.example' })
  await expect(row.getByText('Подтвержден', { exact: true })).toBeVisible()
  await row.getByRole('button', { name: /Удалить/ }).click()
  await button(dialog(page), 'Удалить').click()
  await expect(row).toBeHidden()
})

test('statistics recover from a failure, follow the dates and link to web addresses only', async ({
  page,
  request,
  login,
}) => {
  for (const method of ['getTrafficChart', 'getMoneyChart'])
    await control(request, 'rule', { login, method, status: 400 })
  await signIn(page, login, '/partners/stats')
  await expect(button(page, 'Повторить')).toHaveCount(2)
  await page.getByLabel('Начало периода').click()
  await dialog(page).getByText('15', { exact: true }).click()
  await button(page, 'Пересчитать').click()
  await expect(page.locator('canvas')).toHaveCount(2)
  await expect
    .poll(async () => (await calls(page, login, 'getMoneyChart')).at(-1)!.url)
    .toMatch(/date_interval\.date_from=\d+-\d+-15&/)

  await page.getByRole('tab', { name: 'Детальная статистика' }).click()
  await page.getByRole('button', { name: /forum\.example/ }).click()
  await expect(page.getByText('javascript:alert(1)')).toBeVisible()
  await expect(page.locator('a[href^=javascript]')).toHaveCount(0)
  await page.getByText('по партнерской ссылке').click()
  await expect(page.getByRole('button', { name: /forum\.example/ })).toBeHidden()
})

test("a client's page shows his transactions, and asks for nobody else's when it is left", async ({ page, login }) => {
  await signIn(page, login, '/partners')
  await tab(page, 'bakery').click()
  const rows = page.locator('[st=partners-clients-row]')
  await expect(rows).toHaveCount(25)
  for (const [number, count] of [
    ['2', 1],
    ['1', 25],
  ] as const) {
    await control(page.request, 'rule', { login, method: 'findTransactions', body: {} })
    await page.locator('.zui-pagination').getByText(number).click()
    await button(page, 'Повторить').click()
    await expect(rows).toHaveCount(count)
  }
  await page.getByText('Назад').click()
  await tab(page, 'atelier').click()
  await expect(page.getByText('Нет транзакций для отображения')).toBeVisible()
  expect(await calls(page, login, 'findTransactions')).toHaveLength(6)
  await page.goto('/partners/clients/transactions/nobody')
  await expect(page.getByText('Реферал с таким ID не найден.')).toBeVisible()
})

test('a page that fails leaves the way back to the others, also by keyboard', async ({ page, login }) => {
  await signIn(page, login, '/partners/clients/transactions')
  const rows = page.locator('[st=partners-clients-row]')
  await expect(rows).toHaveCount(30)
  await control(page.request, 'rule', { login, method: 'findTransactions', body: {} })
  await button(page, 'Страница 1, текущая').press('ArrowRight')
  await expect(button(page, 'Повторить')).toBeVisible()
  await page.keyboard.press('ArrowLeft')
  await expect(rows).toHaveCount(30)
})

test('a payout of each kind holds what was typed and tells what is left of it', async ({ page, login }) => {
  await signIn(page, login, '/payout')
  await expect(amount(page)).toHaveValue('3420,75')
  await prepare(page, '100.5')
  await confirm(page, /100,50/)

  await tab(page, 'На аккаунт реферала').click()
  await page.locator('[st=payout-account-referral]').click()
  await chooseInMenu(page, 'florist')
  await button(page, 'Заказать выплату').click()
  await confirm(page, /100,50/)

  await tab(page, 'На ЮMoney').click()
  await expect(page.getByText('Минимальная сумма')).toBeVisible()
  await prepare(page, '1000')
  await confirm(page, /651,00/)

  await tab(page, 'Вывод на счет').click()
  await page.locator('[st=button-payout-bill-submit]').click()
  await confirm(page, /669,23/)
  await expect(page.getByText(/Доступно: 1\s219,75/)).toBeVisible()
  expect(await orders(page, login)).toEqual([
    { amount: 100.5, self: {} },
    { amount: 100.5, referral: { identifier: 'florist' } },
    { amount: 1000, yandex: {} },
    { amount: 1000, bank: {} },
  ])

  const spentElsewhere = { method: 'PartnerServiceHttpClient.getInfo', body: { partner_balance: 200.5 } }
  await control(page.request, 'rule', { login, ...spentElsewhere })
  await prepare(page, '5000')
  await confirm(page, /3\s346,15/, 'Недостаточно средств на балансе.')
  await expect(page.getByText(/Доступно: 200,50/)).toBeVisible()
})

test('a payout names the wallet that another device has bound meanwhile', async ({ page, request, login }) => {
  await signIn(page, login, '/payout/yandex')
  await expect(amount(page)).toBeVisible()
  const wallet = { account: '410019876543210', status: 'IDENTIFIED', identified: true }
  await control(request, 'rule', { login, method: 'getPaymentSystemSettings', body: { yandex: { wallet } } })
  await prepare(page, '200')
  await expect(dialog(page)).toContainText(wallet.account)
})

test('a client whose login was typed gets the payout, not the one offered before or a namesake', async ({
  page,
  request,
  login,
}) => {
  const referral = ['atelier', 'florist', 'old-studio', 'studio'].map((client) => ({ login: client }))
  await control(request, 'rule', { login, method: 'getAvailableReferralList', body: { referral } })
  await signIn(page, login, '/payout/account')
  const client = page.locator('[st=payout-account-referral]')
  for (const { typed, expected, key } of [
    { typed: 'Studio', expected: 'studio', key: 'Tab' },
    { typed: 'atelier', expected: 'atelier', key: 'Enter' },
    { typed: 'florist', expected: 'florist' }, // the list is still open
  ]) {
    await client.click()
    await client.fill(typed)
    await expect(page.getByRole('option').first()).toHaveText(expected)
    if (key) await client.press(key)
    await button(page, 'Заказать выплату').click()
    await expect(dialog(page).getByText(expected, { exact: true })).toBeVisible()
    await button(dialog(page), 'Закрыть').click()
    await expect(dialog(page)).toBeHidden()
  }
})

test('neither a double press nor a lost reply makes a second payout', async ({ page, request, login }) => {
  await signIn(page, login, '/payout/self')
  const reply = await holdReply(request, login, 'createPayoutOrder')
  await prepare(page, '200')
  await button(dialog(page), 'Заказать').dblclick()
  await reply.asked()
  await reply.release()
  await seeToast(page, 'Выплата успешно создана.')
  await expect(page.getByText(/Доступно: 3\s220,75/)).toBeVisible()
  await expect(dialog(page)).toBeHidden()

  await control(request, 'rule', { login, method: 'createPayoutOrder', lose: true })
  await button(page, 'Заказать выплату').click()
  await confirm(page, /200,00/)
  await expect(page.getByText(/Доступно: 3\s020,75/)).toBeVisible()
  expect(await orders(page, login)).toHaveLength(2)
})

test('a payout whose outcome stayed unknown is not made again by the next attempt; an equal one is no proof of it', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/payout/self')
  await prepare(page, '200')
  await confirm(page, /200,00/)
  await control(request, 'rule', { login, method: 'createPayoutOrder', status: 500 })
  await button(page, 'Заказать выплату').click()
  await confirm(page, /200,00/, 'Что-то пошло не так')
  expect(await orders(page, login)).toHaveLength(2)

  await prepare(page, '201')
  await page.route('**/v1/partner/payout', async (route) => {
    await route.fetch()
    await page.route('**/v1/partner/payout/search', (later) => later.fulfill({ status: 400 }))
    await route.abort()
  })
  await confirm(page, /201,00/, 'запрос мог быть принят')
  await page.unrouteAll()
  await button(page, 'Заказать выплату').click()
  await confirm(page, /201,00/, 'Прошлый запрос принят')
  await expect(page.getByText(/Доступно: 3\s019,75/)).toBeVisible()
  expect(await orders(page, login)).toHaveLength(3)
})

test('the automatic payout is locked while it saves, and goes back when that fails', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/payout')
  const box = page.getByRole('checkbox', { name: /Разрешить списывать/ })
  const reply = await holdReply(request, login, 'setAutoPayoutStatus')
  await box.click()
  await expect(box).toBeDisabled()
  await reply.release()
  await expect(box).toBeEnabled()
  await control(request, 'rule', { login, method: 'setAutoPayoutStatus', status: 400 })
  await box.click()
  await seeToast(page, 'Не удалось изменить настройки платежей.')
  await expect(box).toBeChecked()
  await control(request, 'rule', { login, method: 'setAutoPayoutStatus', lose: true })
  await box.click()
  await seeToast(page, 'Настройка платежей изменена.')
  await expect(box).not.toBeChecked()
})

test('an organisation is paid in full, and binds and removes a wallet', async ({ page, loginOf }) => {
  const login = loginOf('company')
  await signIn(page, login, '/payout/bill')
  await expect(tab(page, 'Шаблон УПД с НДС')).toBeVisible()
  await prepare(page, '1000')
  await confirm(page, /1\s000,00/)

  await tab(page, 'На ЮMoney').click()
  const [binding] = await Promise.all([page.context().waitForEvent('page'), tab(page, 'Привязать кошелек').click()])
  await expect(binding.getByRole('heading')).toHaveText('Кошелек привязан')
  await binding.close()
  await control(page.request, 'rule', { login, method: 'refreshPaymentSystem', lose: 'content' })
  await page.evaluate(() => dispatchEvent(new Event('focus')))
  await button(page, 'Проверить снова').click()
  await expect(amount(page)).toBeVisible()
  await button(page, 'Удалить привязку кошелька ЮMoney').click()
  await button(dialog(page), 'Удалить').click()
  await expect(tab(page, 'Привязать кошелек')).toBeVisible()
})

test('what fails to load closes neither the balance nor the other ways of payout', async ({ page, request, login }) => {
  for (const method of ['getContract', 'getAvailableReferralList'])
    await control(request, 'rule', { login, method, status: 400 })
  await signIn(page, login, '/payout/self')
  await expect(amount(page)).toHaveValue('3420,75')
  await tab(page, 'На аккаунт реферала').click()
  await expect(amount(page)).toHaveCount(0)
  await button(page, 'Повторить').click()
  await expect(amount(page)).toBeVisible()
})

test('only the whole login of a client who can be paid names a receiver', async ({ page, login }) => {
  await signIn(page, login, '/payout/account')
  const client = page.getByRole('combobox', { name: 'Аккаунт клиента' })
  for (const typed of ['nobody', 'lorist']) {
    await client.fill(typed)
    await client.press('Tab')
    await button(page, 'Заказать выплату').click()
    await expect(page.getByText(`Клиенту ${typed} нельзя перевести деньги`)).toBeVisible()
    await expect(dialog(page)).toBeHidden()
  }
  await client.fill('florist')
  await client.press('Tab')
  await button(page, 'Заказать выплату').click()
  await expect(dialog(page)).toContainText('florist')
})
