import type { Page } from '@playwright/test'
import {
  control,
  correctElsewhere,
  expect,
  holdReply,
  pay,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { press } from './screen'

const code = 'Zorun-2026'
const names = (page: Page) => page.getByRole('combobox', { name: 'Домены', exact: true })
const tab = (page: Page) => page.getByRole('form', { name: 'Перенести домены на обслуживание в Zorun' })
const dialog = (page: Page) => page.getByRole('dialog', { name: 'Перенос домена', exact: true })
const accepted = (page: Page) => page.getByRole('dialog', { name: 'Заявка на перенос домена принята' })
const field = (page: Page, name: string) => dialog(page).getByRole('textbox', { name, exact: true })

async function ask(page: Page, text: string) {
  await names(page).pressSequentially(text)
  await press(tab(page), 'Перенести')
}
async function enter(page: Page, login: string, text: string) {
  await signIn(page, login, '/domains/transfer-zorun')
  await ask(page, text)
}
async function giveCode(page: Page, text = code) {
  await field(page, 'Auth-code').fill(text)
  await field(page, 'Auth-code').press('Enter')
}

test('a national domain is transferred once, also when its code is refused at the last step', async ({
  page,
  request,
  login,
}) => {
  await enter(page, login, 'Taken-Shop.ru/')
  await expect(dialog(page)).toContainText('Бесплатно (доступно 1 бонусный перенос)')
  await giveCode(page, 'short')
  await expect(dialog(page)).toContainText('От 6 до 32 символов')
  await giveCode(page, 'wrong code')
  await expect(dialog(page)).toContainText('Неверный Auth-code')
  await giveCode(page, ` ${code} \u200B`)
  await expect(field(page, 'Дата рождения')).toHaveValue('14.03.1988')
  await expect(field(page, 'Auth-code')).toBeDisabled()

  await control(request, 'rule', { login, method: 'check', code: 'ORDER_EXISTS' }) // the one that was just made
  await control(request, 'rule', { login, method: 'fillReceiveOrder', code: 'INVALID_AUTH_CODE' })
  await press(dialog(page), 'Перенести')
  await expect(dialog(page)).toContainText('Неверный Auth-code')
  await expect(field(page, 'Auth-code')).toBeFocused()

  const held = await holdReply(request, login, 'fillReceiveOrder')
  await press(dialog(page), 'Перенести')
  await held.asked()
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await held.release()
  await expect(accepted(page)).toContainText('taken-shop.ru')

  const orders = await sent(request, login, 'createReceiveOrder')
  expect(orders).toHaveLength(3)
  expect(orders[2]).toEqual({ fqdn: 'taken-shop.ru', auth_code: code, pay_type: { value: 'BONUS' } })
  const fills = await sent(request, login, 'fillReceiveOrder')
  expect(fills).toHaveLength(2)
  expect(fills[1]!.order_id).not.toBe(fills[0]!.order_id)
  expect(fills[1]!.person).toEqual({
    full_name: 'Климова Вера Андреевна',
    birth_date: '14.03.1988',
    location: 'Россия, 190000, Санкт-Петербург, Санкт-Петербург, ул. Почтамтская, д. 9, кв. 4',
    credential_data: 'Паспорт: 4012 345678 20.05.2014 ТП № 7 ОУФМС России',
  })
})

test('with too little money the transfer goes on after the payment, with all that was typed', async ({
  page,
  request,
  login,
}) => {
  await page.clock.install()
  await enter(page, login, 'taken-shop.com')
  await giveCode(page)
  await expect(dialog(page).getByRole('heading', { name: 'Данные администратора' })).toBeFocused()
  await dialog(page).getByRole('radio', { name: 'Юридическое лицо' }).check()
  await expect(field(page, 'Название организации')).toHaveValue('ООО "Ромашка"')
  await field(page, 'Город').fill('Тверь')
  await expect(dialog(page)).toContainText(/Стоимость переноса: 1\s790/)
  await correctElsewhere(page, 'Ромашка', 'Василёк')
  await press(dialog(page), 'Перенести')
  await seeToast(page, 'Данные тем временем изменили')

  await control(request, 'rule', { login, method: 'check', body: { success: { balance: { price: 1990 } } }, times: 9 })
  await press(dialog(page), 'Перенести')
  await seeToast(page, 'Цена изменилась')

  await control(request, 'customer', { login, money: { balance: 0 } })
  await press(dialog(page), 'Перенести')
  const payButton = page.getByRole('button', { name: /^Оплатить 1\s990/ })
  await expect(payButton).toBeVisible()
  await pay(page, login, payButton, () => expect(accepted(page)).toBeVisible({ timeout: 500 }))

  expect(await sent(request, login, 'createReceiveOrder')).toMatchObject([{ pay_type: { value: 'BALANCE' } }])
  const international_legal = { company: 'ООО "Василёк"', city: 'Тверь', international_city: 'Tver' }
  const fill = { private_person: true, international_legal }
  expect(await sent(request, login, 'fillReceiveOrder')).toMatchObject([fill, fill])
})

test('a field that the registrar refuses is marked, and a lost reply is no failed transfer', async ({
  page,
  request,
  login,
}) => {
  await enter(page, login, 'taken-shop.online')
  await giveCode(page)
  await expect(dialog(page).getByRole('checkbox', { name: 'Установить Private Person' })).toBeDisabled()
  const error = { code: 'INVALID_PERSON', message: '{"zipcode":"wrong"}' }
  await page.route('**/receive/person', (route) => route.fulfill({ json: { error } }), { times: 1 })
  await press(dialog(page), 'Перенести')
  await expect(dialog(page)).toContainText('Проверьте правильность заполнения поля')
  await expect(field(page, 'Почтовый индекс')).toBeFocused()

  await field(page, 'ФИО').fill('Ли Ян') // he gets nothing of the one whom he replaces
  await correctElsewhere(page, '190000', '188800')
  await control(request, 'customer', { login, money: { balance: 10_000 } })
  await control(request, 'rule', { login, method: 'fillReceiveOrder', lose: true })
  await press(dialog(page), 'Перенести')
  await expect(accepted(page)).toBeVisible()
  const international_person = { full_name: 'Ли Ян', zipcode: '190000' }
  expect(await sent(request, login, 'fillReceiveOrder')).toMatchObject([{ international_person }])
})

test("a row's action transfers its domain for a person typed anew", async ({ page, request, login }) => {
  await signIn(page, login, '/domains')
  await page.getByRole('button', { name: new RegExp(`Действия.*outside-${login}`) }).click()
  await page.getByText('Перенести в Zorun', { exact: true }).dispatchEvent('click')
  await giveCode(page)
  await dialog(page).getByRole('combobox', { name: 'Персона' }).press('Enter')
  await page.getByRole('option', { name: 'Другая персона' }).dispatchEvent('click')
  await press(dialog(page), 'Перенести')
  await expect(field(page, 'ФИО')).toBeFocused()
  const typed = {
    ФИО: 'Ли Ян',
    'Почтовый индекс': '170000',
    'Область / край / штат': 'Тверская',
    Город: 'Тверь',
    'Улица, дом, квартира': 'Мира, 1',
    'Дата рождения': '01021990',
    'Серия и номер документа': '1234567890',
    'Дата выдачи': '03.04.2010',
    'Кем выдан': 'ОВД',
  }
  for (const [label, text] of Object.entries(typed)) await field(page, label).pressSequentially(text)
  await press(dialog(page), 'Перенести')
  await press(accepted(page), 'Хорошо')
  expect(await sent(request, login, 'fillReceiveOrder')).toMatchObject([
    { person: { birth_date: '01.02.1990', credential_data: 'Паспорт: 1234 567890 03.04.2010 ОВД' } },
  ])
  await expect(page.getByText('Идёт перенос в Zorun')).toHaveCount(2)
})

test('names that cannot simply be transferred each get their answer', async ({ page, request, login }) => {
  const answers = [
    ['nodot', 'Некорректный домен'],
    ['stop-shop.ru', 'Перенос невозможен - домен находится в стоп-листе'],
    [`studio-${login}.ru`, 'Домен уже под нашим обслуживанием'],
    ['a.ru,b.ru', 'Для переноса нескольких доменов одновременно необходимо написать тикет'],
    ['alien-shop.ru', 'находится на другом аккаунте'],
    ['free-shop.com', 'свободно, зарегистрируйте его прямо сейчас'],
    ['premium-shop.com', 'После переноса домен будет продлен на год'],
  ]
  const chips = tab(page).locator('.v-chip__close')
  await signIn(page, login, '/domains/transfer-zorun')
  for (const [text, answer] of answers) {
    await ask(page, text!)
    await expect(page.getByText(answer!)).toBeVisible()
    const shown = page.getByRole('dialog')
    if (await shown.count()) await shown.getByRole('button', { name: 'Закрыть' }).first().click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    while (await chips.count()) await chips.first().click()
  }
  expect(await sent(request, login, 'addDomain')).toMatchObject([{ list: ['premium-shop.com'] }])
  await ask(page, 'limit-shop.ru')
  await seeToast(page, 'При добавлении домена произошла ошибка')
  await enter(page, login, 'expiring-shop.ru')
  await giveCode(page)
  await expect(dialog(page)).toContainText('Продлите домен у текущего регистратора')
})

test('a customer from abroad is led to his domains', async ({ page, request, login }) => {
  await control(request, 'customer', { login, country: 'de' })
  await signIn(page, login, '/domains/transfer-zorun')
  await expect(page).toHaveURL('/domains')
})

test('where the administrator confirms by letter, the auth code is all that is asked', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, isDeveloper: true })
  await setFeatures(page, 'esia')
  await enter(page, login, 'taken-shop.ru')
  await giveCode(page)
  await seeToast(page, 'Подтвердите её по ссылке в письме')
  await expect(dialog(page)).toBeHidden()
  expect(await sent(request, login, 'fillReceiveOrder')).toMatchObject([{ simplify: false }])
})

test('a bonus that was spent meanwhile asks for no payment: the price shows, and is paid from the balance', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'rule', { login, method: 'getWhoisByFqdn', status: 504 }) // as whois often does
  await enter(page, login, 'taken-shop.ru')
  await giveCode(page)
  await expect(field(page, 'Дата рождения')).toBeVisible()
  await control(request, 'customer', { login, bonusDomains: { ru: 0 } })
  await control(request, 'rule', { login, method: 'check', code: 'ORDER_EXISTS', times: 9 }) // the one that was just made
  await correctElsewhere(page, '4012 345678', '4099 111222') // each change is told, never one behind the other
  await press(dialog(page), 'Перенести')
  await seeToast(page, 'Данные тем временем изменили')
  await press(dialog(page), 'Перенести')
  await seeToast(page, 'Бонусный домен уже использован')
  await expect(dialog(page)).toContainText(/Стоимость переноса: 420/)

  await press(dialog(page), 'Перенести')
  await expect(accepted(page)).toBeVisible()
  const orders = await sent(request, login, 'createReceiveOrder')
  expect(orders).toMatchObject([{ pay_type: { value: 'BONUS' } }, { pay_type: { value: 'BALANCE' } }])
})
