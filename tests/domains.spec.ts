/** The domain list: adding, renewing, handing over and deleting. */
import type { Page } from '@playwright/test'
import { control, endJobs, expect, holdReply, pay, seeToast, sent, signIn, test } from './provider'
import { dialog, lookAway, pressInDialog } from './screen'

const row = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const namesField = (page: Page) => page.getByRole('combobox', { name: 'Домены и поддомены' }).and(page.locator('input'))
const addForm = (page: Page) => page.getByRole('form', { name: 'Добавить домен или поддомен' })

async function find(page: Page, name: string) {
  await page.getByRole('textbox', { name: 'Фильтр' }).fill(name)
  return row(page, name)
}
async function act(page: Page, name: string, action: string) {
  await (await find(page, name)).getByRole('button', { name: /^Действия/ }).click()
  // A real click would scroll after a menu that is still finding its place, and scrolling closes it.
  await page.locator('.v-menu .v-list-item', { hasText: action }).dispatchEvent('click')
}
async function openRenewal(page: Page, name: string) {
  await (await find(page, name)).getByRole('button', { name: /Продлить/ }).click()
  return page.getByRole('dialog', { name: 'Продление домена' })
}
async function choosePeriod(page: Page, period: string) {
  await dialog(page).locator('.v-select').click()
  await page.getByRole('option', { name: period }).click()
}
async function paste(page: Page, text: string) {
  await namesField(page).focus()
  await page.evaluate((text) => navigator.clipboard.writeText(text), text)
  await page.keyboard.press('ControlOrMeta+V')
}

test('a Cyrillic domain is added with a site, gets a subdomain, and both are deleted', async ({ page, login }) => {
  await signIn(page, login, '/domains')
  await namesField(page).pressSequentially('Ромашка.')
  await page.getByRole('option', { name: 'ромашка.рф' }).click()
  await addForm(page).getByRole('button', { name: 'Добавить' }).click()
  await seeToast(page, 'ромашка.рф успешно добавлен')

  await (await find(page, 'ромашка.рф')).getByRole('button', { name: /^Добавить поддомен/ }).click()
  await expect(namesField(page)).toHaveValue('.ромашка.рф')
  await expect(namesField(page)).toHaveJSProperty('selectionStart', 0)
  await lookAway(page)
  await page.keyboard.type('блог')
  await addForm(page).getByRole('button', { name: 'Добавить' }).click()
  await seeToast(page, 'блог.ромашка.рф успешно добавлен')
  expect(await sent(page, login, 'addDomain')).toMatchObject([{ linkType: 'each_new_site' }, {}])

  await row(page, 'ромашка.рф')
    .getByRole('button', { name: /^Добавить поддомен/ })
    .click()
  await expect(namesField(page)).toHaveValue('.ромашка.рф')
  await namesField(page).press('f')
  await namesField(page).press('Backspace')
  await paste(page, 'https://Форум.ромашка.рф/') // the ending that waits is not added once more
  await expect(addForm(page).locator('.v-chip')).toHaveText(['форум.ромашка.рф'])
  await paste(page, 'ромашка.рф')
  await page.keyboard.type('f')
  for (let n = 0; n < 4; n++) await page.keyboard.down('Backspace') // a held key ends with the text
  await page.keyboard.up('Backspace')
  await expect(addForm(page).locator('.v-chip')).toHaveText(['форум.ромашка.рф', 'ромашка.рф'])

  await row(page, 'блог.ромашка.рф')
    .getByRole('button', { name: /^Удалить поддомен/ })
    .click()
  await dialog(page).getByRole('button', { name: 'Удалить поддомен' }).click()
  await expect(row(page, 'блог.ромашка.рф')).toBeHidden()
  await act(page, 'ромашка.рф', 'Удалить домен')
  await dialog(page).getByRole('button', { name: 'Удалить домен' }).click()
  await expect(page.getByText('Ничего не найдено')).toBeVisible()
})

for (const [fate, lose] of [
  ['is lost', true],
  ['is empty', 'content'],
] as const)
  test(`the list shows a domain as added, handed over, taken back and deleted although every reply ${fate}`, async ({
    page,
    request,
    login,
    loginOf,
  }) => {
    const name = `lost-${login}.ru`
    await signIn(page, login, '/domains')
    await expect(await find(page, `renew-${login}.ru`)).toBeVisible()
    for (const method of ['addDomain', 'createMoveOrder', 'cancelMoveOrder', 'deleteDomain'])
      await control(request, 'rule', { login, method, lose })
    await namesField(page).fill(name)
    await addForm(page).getByRole('button', { name: 'Добавить' }).click()
    await seeToast(page, 'домены могли быть добавлены')

    await act(page, name, 'Передать на другой аккаунт')
    await dialog(page).getByRole('textbox').fill(loginOf('cloud'))
    await page.keyboard.press('Enter')
    await expect(row(page, name)).toContainText('Передаётся на другой аккаунт')
    await dialog(page).getByRole('button', { name: 'Закрыть' }).click()
    await row(page, name).getByRole('button', { name: 'Отменить передачу' }).click()
    await expect(row(page, name)).not.toContainText('Передаётся на другой аккаунт')

    await act(page, name, 'Удалить домен')
    await dialog(page).getByRole('button', { name: 'Удалить домен' }).click()
    await expect(row(page, name)).toBeHidden()
    await expect(page.getByText('При отправке запроса')).toBeHidden()
  })

test('typed and pasted names count once, and the refused ones stay with their reasons', async ({ page, login }) => {
  await page.setViewportSize({ width: 360, height: 740 }) // here the field loses a line when it is left
  await signIn(page, login, '/domains')
  const nonsense = 'nonsense-that-has-no-zone-at-all'
  await namesField(page).pressSequentially('a.ru, b')
  await expect(namesField(page)).toHaveValue('b')
  await namesField(page).press('Backspace')
  await paste(page, `HTTPS://A.ru/, a.ru\nrenew-${login}.ru limit-a.ru ${nonsense}`)
  const chips = addForm(page).locator('.v-chip')
  await expect(chips).toHaveText(['a.ru', `renew-${login}.ru`, 'limit-a.ru', nonsense])
  await addForm(page).getByRole('button', { name: 'Добавить' }).click()
  await expect(page.getByRole('dialog', { name: 'Превышено количество сайтов' })).toContainText('limit-a.ru')
  await expect(page.locator('.v-chip')).toHaveText([`renew-${login}.ru`, 'limit-a.ru', nonsense])
  await expect(page.getByText(`renew-${login}.ru — уже добавлен`)).toBeVisible()
  await expect(page.getByText(`${nonsense} — не может быть добавлен`)).toBeVisible()
})

test('more than 100 names are not sent', async ({ page, login }) => {
  await signIn(page, login, '/domains')
  await paste(page, Array.from({ length: 101 }, (_, index) => `a${index}.ru`).join(' '))
  await page.keyboard.press('Enter')
  await expect(page.getByText('Одновременно можно добавить не более 100')).toBeVisible()
  expect(await sent(page, login, 'addDomain')).toEqual([])
})

test('with too little money: pay, and one renewal follows, as it was shown', async ({ page, request, login }) => {
  await control(request, 'customer', { login, money: { balance: 0 } })
  await page.clock.install()
  await signIn(page, login, '/domains')
  const renewal = await openRenewal(page, `renew-${login}.ru`)
  await expect(renewal.getByText('Бесплатно')).toBeVisible()

  const late = await holdReply(request, login, 'getPrice')
  await choosePeriod(page, '5 лет')
  await late.asked()
  await expect(renewal.getByRole('button', { name: 'Продлить' })).toBeDisabled()
  await choosePeriod(page, '2 года')
  await expect(renewal.getByText(/840,00/)).toBeVisible()
  await late.release()
  await renewal.getByRole('button', { name: 'Продлить' }).click()

  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  const goOn = payment.getByRole('button', { name: 'Продолжить' }) // for those who don't wait until it goes by itself
  await pay(page, login, payment.getByRole('button', { name: /^Оплатить/ }), async () => {
    if (await goOn.isVisible()) await goOn.click({ timeout: 500 })
    await expect(payment).toBeHidden({ timeout: 500 })
  })
  await seeToast(page, 'Заявка на продление домена успешно отправлена')
  await endJobs(request, login)
  await expect(row(page, `renew-${login}.ru`)).toContainText('Регистратор: Zorun')

  await expect((await openRenewal(page, `global-${login}.com`)).getByText(/1\s790,00/)).toBeVisible()
  const order = { fqdn: `renew-${login}.ru`, period: 2, pay_type: { value: 'BALANCE' } }
  expect(await sent(page, login, 'renew')).toEqual([order, order]) // the first was refused
})

test('a renewal whose reply is lost counts; one that is forbidden signs nobody out', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/domains')
  const renew = (await openRenewal(page, `global-${login}.com`)).getByRole('button', { name: 'Продлить' })
  await control(request, 'rule', { login, method: 'loadDomains', body: {} }) // it doesn't tell whether he has renewed already
  await renew.click()
  await seeToast(page, 'заказ не отправлен')
  await control(request, 'rule', { login, method: 'renew', lose: true })
  await renew.click()
  await seeToast(page, 'Заявка на продление домена успешно отправлена')
  expect(await sent(page, login, 'renew')).toHaveLength(1)

  await control(request, 'rule', { login, method: 'renew', status: 403 })
  await (await openRenewal(page, `expired-${login}.ru`)).getByRole('button', { name: 'Продлить' }).click()
  await seeToast(page, 'Продление домена недоступно для вашего аккаунта')
  await expect(await find(page, `global-${login}.com`)).toContainText('Идёт продление')
})

test('without the zones no domain can be renewed: the list says so and asks for them again', async ({
  page,
  login,
}) => {
  await control(page.request, 'rule', { login, method: 'ZoneServiceHttpClient.findAll', status: 400 })
  await signIn(page, login, '/domains')
  const missing = page.getByRole('alert').filter({ hasText: 'Не удалось загрузить данные о продлении' })
  await missing.getByRole('button', { name: 'Повторить' }).click()
  await expect(await openRenewal(page, `expired-${login}.ru`)).toBeVisible()
  await expect(missing).toBeHidden()
})

test('automatic renewal is switched although the reply is lost, and a link shows the domains that have it', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/domains')
  await control(page.request, 'rule', { login, method: 'setAutoRenew', lose: true })
  await (await find(page, `renew-${login}.ru`)).getByRole('switch').click()
  await seeToast(page, 'Автопродление включено')
  await page.goto('/domains?showDomainsWithAutoRenew')
  await expect(page.getByRole('region', { name: 'Список доменов' }).getByRole('group')).toContainText([
    `renew-${login}.ru`,
    `studio-${login}.ru`,
  ])
  await expect(page.getByRole('switch')).toHaveCount(2)
  await expect(page).toHaveURL('/domains')
})

test('a domain is handed over, and taken back', async ({ page, request, login, loginOf }) => {
  const name = `пример-${login}.рф`
  await control(request, 'customer', { login, contactEmail: `Office@mail.${name}` })
  await signIn(page, login, '/domains')
  await act(page, name, 'Передать на другой аккаунт')
  await expect(dialog(page)).toContainText(`На Office@mail.${name} приходят коды для входа`)
  const receiver = dialog(page).getByRole('textbox')
  await receiver.fill('nobody')
  await receiver.press('Enter')
  await expect(dialog(page).getByText('Вы указали несуществующий логин')).toBeVisible()

  await control(request, 'rule', { login, method: 'createMoveOrder', body: { error: 8 } })
  await receiver.fill(` ${loginOf('cloud')} `)
  await receiver.press('Enter')
  await seeToast(page, 'Что-то пошло не так')
  await pressInDialog(page, 'Передать')
  await expect(dialog(page)).toHaveCount(0)
  await expect(row(page, name)).toContainText(`Передаётся на другой аккаунт: ${loginOf('cloud')}`)
  await row(page, name).getByRole('button', { name: 'Отменить передачу' }).click()
  await expect(row(page, name)).toContainText('Регистратор: Zorun')
  await act(page, name, 'Передать на другой аккаунт')
  await expect(receiver).toHaveValue(loginOf('cloud'))
})

test('of several incoming domains only the failed one is asked for again', async ({ page, request, login }) => {
  await signIn(page, login, '/domains')
  await control(request, 'rule', { login, method: 'acceptMoveOrder', status: 500 })
  const notice = page.getByRole('region', { name: 'Вам передали домены' })
  await notice.getByRole('button', { name: 'Получить' }).click()
  await seeToast(page, 'При отправке запроса')
  await expect(notice).toContainText('передал домен')
  await notice.getByRole('button', { name: 'Получить' }).click()
  await seeToast(page, 'Домены добавлены')
  await expect(notice).toBeHidden()
  expect(await sent(page, login, 'acceptMoveOrder')).toHaveLength(3)
  await expect(await find(page, `подарок-${login}.рф`)).toBeVisible()
  await expect(await find(page, `gift-${login}.ru`)).toContainText('Передаётся на другой аккаунт')
})

for (const [domain, link, button, method, done] of [
  ['transfer-{}.ru', 'Отменить перенос', 'Отменить перенос', 'cancelTransferOrder', 'Операция успешно выполнена'],
  ['pending-{}.ru', 'Отменить заявку', 'Отменить заявку', 'cancel', /Регистрация домена .* отменена/],
  ['held-{}.online', 'Подробнее', 'Отправить письмо', 'resendVerification', 'Письмо отправлено!'],
] as const)
  test(`${method}: an unknown refusal is no success`, async ({ page, request, login }) => {
    await signIn(page, login, '/domains')
    await (await find(page, domain.replace('{}', login))).getByRole('button', { name: link }).click()
    await control(request, 'rule', { login, method, code: '_' })
    await dialog(page).getByRole('button', { name: button }).click()
    await seeToast(page, 'Что-то пошло не так')
    await dialog(page).getByRole('button', { name: button }).click()
    await expect(page.getByText(done)).toBeVisible()
  })

test('the AuthInfo code is asked of support, after a check where the data are under review', async ({
  page,
  login,
}) => {
  const fqdn = `renew-${login}.ru`
  const body = [{ fqdn, person: { is_normalized: 0 } }]
  await control(page.request, 'rule', { login, method: 'loadPersonControls', body })
  await signIn(page, login, '/domains')
  await act(page, fqdn, 'Получить AuthInfo-code')
  await dialog(page).getByRole('link', { name: 'Обратиться в поддержку' }).click()
  await expect(page.locator('textarea').first()).toHaveValue(new RegExp(`Домен: ${fqdn}`))
})

test.describe('in New York', () => {
  test.use({ timezoneId: 'America/New_York' })

  test('a domain that ends on the provider’s today has not expired', async ({ page, login }) => {
    const date_expire = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
    const body = [{ id: 1, fqdn: 'today.ru', tld_id: 1, date_expire }]
    await control(page.request, 'rule', { login, method: 'loadDomains', times: 5, body })
    await signIn(page, login, '/domains')
    await expect(row(page, 'today.ru')).toContainText(`до ${date_expire.split('-').reverse().join('.')}`)
  })
})

test('among 1,000 domains only those near the screen are drawn', async ({ page, loginOf }) => {
  await signIn(page, loginOf('agency'), '/domains')
  const rows = page.getByRole('region', { name: 'Список доменов' }).getByRole('group')
  await expect(rows.first()).toBeVisible()
  expect(await rows.count()).toBeLessThan(60)
})

test('a dialog left open does not renew again what another tab has renewed', async ({ page, request, login }) => {
  const name = `global-${login}.com`
  await control(request, 'customer', { login, money: { balance: 10_000 } })
  await signIn(page, login, '/domains')
  const forgotten = await openRenewal(page, name)
  const other = await page.context().newPage()
  await other.goto('/domains')
  await (await openRenewal(other, name)).getByRole('button', { name: 'Продлить' }).click()
  await seeToast(other, 'Заявка на продление домена успешно отправлена')
  await endJobs(request, login)

  await forgotten.getByRole('button', { name: 'Продлить' }).click()
  await seeToast(page, 'Домен уже продлён или продлевается')
  expect(await sent(page, login, 'renew')).toHaveLength(1)
})

test('a move that was made shows in its row, even when the reload fails', async ({ page, request, login, loginOf }) => {
  const name = `renew-${login}.ru`
  await signIn(page, login, '/domains')
  await act(page, name, 'Передать на другой аккаунт')
  await control(request, 'rule', { login, method: 'getMoveOrders', status: 500, times: 20 })
  await dialog(page).getByRole('textbox').fill(loginOf('cloud'))
  await page.keyboard.press('Enter')
  await expect(row(page, name)).toContainText('Передаётся на другой аккаунт')
})
