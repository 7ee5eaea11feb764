import type { Page } from '@playwright/test'
import { control, endJobs, expect, holdReply, pay, seeToast, sent, setFeatures, signIn, test } from './provider'
import { button, lineEnd } from './screen'

const nameField = (page: Page) => page.locator('#input-domain-register-name')
const nameForm = (page: Page) => page.getByRole('form', { name: 'Зарегистрировать домен' })
const summary = (page: Page) => page.getByRole('region', { name: 'Подтверждение регистрации' })
const finalPage = (page: Page) => page.getByRole('region', { name: /отправлен на регистрацию/ })
const back = (page: Page) => page.getByRole('button', { name: 'Назад' }).or(page.getByRole('link', { name: 'Назад' }))

async function enterName(page: Page, name: string) {
  await nameField(page).fill(name)
  await nameField(page).press('Enter')
}
/** Outside the national zones a saved person passes by itself. */
async function openSummary(page: Page, login: string, name: string) {
  await signIn(page, login, '/domains/register')
  await enterName(page, name)
  await expect(summary(page)).toContainText(name)
}
async function choose(page: Page, select: string, option: string | RegExp) {
  await page.getByRole('combobox', { name: select, exact: true }).press('Enter')
  await page.getByRole('option', { name: option }).first().dispatchEvent('click')
}
async function seeRegistered(page: Page, login: string, name: string) {
  await page.locator('[st="tab-domains-list"]').click()
  await page.getByRole('textbox', { name: 'Фильтр' }).fill(name)
  const row = page.getByRole('group', { name, exact: true })
  await expect(row).toContainText('Ожидает регистрации')
  await endJobs(page.request, login)
  await expect(row).not.toContainText('Ожидает регистрации')
}

const passport = { 'Дата выдачи': '02.03.2010', 'Кем выдан': 'ОВД Арбат', 'Дата рождения': '01.02.1990' }
const newPersons = {
  'bakery.ru': { ФИО: 'Щукина Юлия', 'Серия и номер паспорта': '1234 567890' },
  'bakery.su': { Фамилия: 'Щукина', Имя: 'Юлия', 'Серия и номер документа': '1234 567890' },
}
for (const [name, own] of Object.entries(newPersons))
  test(`${name} is registered for a new person with a confirmed phone`, async ({ page, login }) => {
    await signIn(page, login, '/domains/register')
    await enterName(page, name)
    await choose(page, 'Тип персоны', 'Физическое лицо')
    await choose(page, 'Персона', 'Новая персона')
    await page.getByRole('combobox', { name: 'Адрес', exact: true }).fill('Мясницкая')
    await page.getByRole('option', { name: /Мясницкая/ }).dispatchEvent('click')
    const values = { ...own, ...passport, Телефон: '+79210001122', 'E-mail': 'julia@mail.example' }
    for (const [label, value] of Object.entries(values))
      await page.getByRole('textbox', { name: label, exact: true }).fill(value)
    await button(page, 'Продолжить').click()
    await page.getByRole('textbox', { name: 'Код подтверждения' }).pressSequentially('1234')
    await expect(summary(page)).toContainText(/Щукина.*567890/s)
    await expect(summary(page)).toContainText('01.02.1990')
    await button(page, 'Зарегистрировать домен').click()
    await expect(finalPage(page)).toBeVisible()
    await seeRegistered(page, login, name)
  })

test('a name is chosen, ordered once with its options, and stands in the list', async ({ page, request, login }) => {
  await signIn(page, login, '/domains/register')
  await nameField(page).pressSequentially('Пекарня')
  await expect(page.getByRole('option')).toContainText(['пекарня.рф', 'пекарня.com', 'пекарня.org'])
  await page.getByRole('option', { name: /пекарня\s?\.com/ }).dispatchEvent('click')
  await choose(page, 'Период', '2 года')
  await expect(nameForm(page)).toContainText(/Стоимость регистрации: 3\s350/)
  expect(await sent(page, login, 'checkPremium')).toHaveLength(1)
  await button(page, 'Продолжить').click()

  await choose(page, 'Куда направить домен', /^shop-api/)
  await button(page, 'Изменить DNS-серверы').click()
  const server = (index: number) => page.getByRole('textbox', { name: `DNS ${index}:` })
  await server(1).fill('ns.пекарня.com')
  await page.getByRole('textbox', { name: 'IPv4-адрес' }).fill('198.51.100.7')
  await button(page, 'Сохранить').click()
  await expect(summary(page)).toContainText('ns.пекарня.com (198.51.100.7)')
  await back(page).click()
  await page.goBack() // the phone's way: one step, too
  await button(page, 'Продолжить').click()
  await expect(summary(page)).toContainText('ns.пекарня.com (198.51.100.7)')
  await button(page, 'Изменить DNS-серверы').click()
  await server(2).fill('unsaved.example')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()

  await control(request, 'customer', { login, money: { balance: 10_000 } })
  const reload = await holdReply(request, login, 'getCustomer')
  await button(page, 'Зарегистрировать домен').click()
  await reload.asked()
  await page.locator('button', { hasText: 'Зарегистрировать домен' }).dispatchEvent('click')
  await back(page).dispatchEvent('click')
  await reload.release()
  await expect(finalPage(page)).toContainText('пекарня.com')
  const orders = await sent(page, login, 'register')
  expect(orders).toMatchObject([
    { fqdn: 'xn--80ajpngj0i.com', period: 2, options: { auto_renew: true, a_record: '192.0.2.15' } },
  ])
  expect(JSON.stringify(orders)).toContain('{"server":"ns.xn--80ajpngj0i.com","ip":"198.51.100.7"}')
  expect(JSON.stringify(orders)).not.toContain('unsaved')

  await button(page, 'Редактировать DNS').click()
  await seeToast(page, 'Процесс регистрации занял больше времени')
  await seeRegistered(page, login, 'пекарня.com')
  await page.goBack()
  await button(page, 'Редактировать DNS').click()
  await expect(page).toHaveURL(/\/dns\/\d+/)
})

test('who is typed in one account stands in no registration of another', async ({ page, loginOf }) => {
  const other = loginOf('free')
  await signIn(page, loginOf('demo'), '/domains/register')
  await enterName(page, 'bakery.ru')
  await choose(page, 'Персона', 'Новая персона')
  const fullName = page.getByRole('textbox', { name: 'ФИО', exact: true })
  await fullName.fill('Щукина Юлия')
  await page.getByRole('button', { name: /^Меню аккаунта/ }).click()
  await page.getByTitle('Переключиться на аккаунт').filter({ hasText: other }).click()
  await expect(page.getByRole('button', { name: `Меню аккаунта ${other}` })).toBeVisible()
  await page.locator('[st="tab-domains-register"]').click()
  await enterName(page, 'flowers.ru')
  await expect(fullName).toHaveValue(/^Климова/) // the other account's own
})

test('only the newest premium check counts, and a press during it is not lost', async ({ page, request, login }) => {
  await signIn(page, login, '/domains/register')
  const late = await holdReply(request, login, 'checkPremium')
  await nameField(page).fill('plain.com')
  await nameField(page).blur()
  await late.asked()
  await nameField(page).fill('premium-shop.com')
  await nameField(page).blur()
  await expect(nameForm(page)).toContainText(/185\s000/)
  const answered = page.waitForResponse(/plain\.com\/premium/)
  await late.release()
  await answered
  await expect(button(page, 'Продолжить')).toBeDisabled()
  await enterName(page, 'https://www.unpriced.com/')
  await expect(nameForm(page)).toContainText('по запросу')

  await enterName(page, 'taken.com')
  await expect(nameForm(page)).toContainText('такой домен уже зарегистрирован')
  await expect(nameField(page)).toBeFocused()

  await control(request, 'rule', { login, method: 'checkPremium', code: 'RESPONSE_FAILED' })
  await nameField(page).fill('bakery.com')
  await button(page, 'Продолжить').click()
  await expect(summary(page)).toContainText('Указана ориентировочная стоимость')
  await back(page).click()
  await expect(page.getByRole('combobox', { name: 'Тип персоны' })).toBeVisible()
  await back(page).click()
  await expect(nameForm(page)).toBeVisible()
  await back(page).click()
  await expect(page).toHaveURL('/main')
})

test('a refused order keeps its choices, and goes on after a payment', async ({ page, request, login }) => {
  await page.clock.install()
  await openSummary(page, login, 'bakery.com')
  await page.getByRole('checkbox', { name: 'Продлевать домен автоматически' }).uncheck()
  await control(request, 'rule', { login, method: 'register', code: 'INVALID_NS' })
  await button(page, 'Зарегистрировать домен').click()
  await seeToast(page, 'Некорректные параметры NS.')

  await control(request, 'customer', { login, money: { balance: 0 } })
  await button(page, 'Зарегистрировать домен').click()
  await pay(page, login, button(page, /^Оплатить 1\s560/), () => expect(finalPage(page)).toBeVisible({ timeout: 500 }))
  expect(await sent(page, login, 'register')).toMatchObject(Array(3).fill({ options: { auto_renew: false } }))
  await button(page, 'Зарегистрировать ещё один домен').click()
  await expect(nameField(page)).toHaveValue('')
})

test('a spent bonus is not paid for unasked, and a lost reply is no failure', async ({ page, request, login }) => {
  await openSummary(page, login, 'bakery.online')
  await expect(summary(page)).toContainText('бесплатно')
  await control(request, 'customer', { login, bonusDomains: { online: 0, radix: 0 } })
  await button(page, 'Зарегистрировать домен').click()
  await expect(summary(page)).toContainText('Стоимость регистрации: 290')
  expect(await sent(page, login, 'register')).toEqual([])

  await expect.poll(() => control(request, 'sockets', { login })).not.toEqual([])
  await control(request, 'customer', { login, bonusDomains: { online: 1 } }) // earned by a payment in another tab
  await control(request, 'event', { login, name: 'customer.cp.cache.generate' })
  await expect(summary(page)).toContainText('бесплатно')

  await control(request, 'rule', { login, method: 'register', lose: true })
  await button(page, 'Зарегистрировать домен').click()
  await expect(finalPage(page)).toBeVisible()
})

test('a gift can be refused, renamed when it is taken, and comes with the order', async ({ page, request, login }) => {
  await control(request, 'customer', { login, promotions: ['giftStore'] })
  await signIn(page, login, '/domains/register/first.ru')
  await expect(page).toHaveURL('/domains/register')
  await expect(nameForm(page)).toContainText('+ first.store')
  await button(page, 'Подробности акции').click()
  await button(page, 'Отказаться от участия').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(nameForm(page)).not.toContainText('first.store')

  await nameField(page).fill('bakery.ru')
  await control(request, 'rule', { login, method: 'isRegisterAvailable', body: {} })
  await control(request, 'rule', { login, method: 'isRegisterAvailable', body: { is_registered: true } })
  await button(page, 'Продолжить').click()
  const gift = page.getByRole('textbox', { name: 'Домен в подарок' })
  await expect(gift).toBeFocused()
  await expect(nameForm(page)).toContainText('Домен уже занят. Выберите другой домен в зоне .STORE')
  await gift.fill('my-bakery.store')
  await gift.press('Enter')
  await expect(nameForm(page)).toBeHidden()
  await button(page, 'Продолжить').click()
  await page.getByRole('textbox', { name: 'Код подтверждения' }).pressSequentially('1234')
  await button(page, 'Изменить DNS-серверы').click()
  const servers = page.getByRole('dialog', { name: 'Редактирование DNS' }).getByRole('textbox')
  await expect(servers).toHaveCount(6)
  for (const index of [0, 1]) await servers.nth(index).fill(`ns${index}.other.ru`)
  await button(page, 'Сохранить').click()
  await button(page, 'Удалить и сохранить').click()
  await button(page, 'Изменить DNS-серверы').click()
  await expect(servers).toHaveCount(2) // those of the provider have gone
  for (const server of await servers.all()) await server.clear()
  await button(page, 'Сохранить').click()
  await expect(summary(page)).toContainText('Домен не будет делегирован')
  await button(page, 'Зарегистрировать домен').click()
  await seeToast(page, 'Заявка на регистрацию домена my-bakery.store успешно добавлена')
  const options = { parameters: [{ key: 'promoDomain', value: 'my-bakery.store' }] }
  const order = { fqdn: 'bakery.ru', private_person: false, ns_server: [], options }
  expect(await sent(page, login, 'register')).toMatchObject([order])
})

test('a gift whose promotion is over is not ordered, nor told of as ordered', async ({ page, request, login }) => {
  await control(request, 'customer', { login, promotions: ['giftStore'] })
  await signIn(page, login, '/domains/register/bakery.ru')
  await expect(nameForm(page)).toContainText('+ bakery.store')
  await button(page, 'Продолжить').click()
  await expect(nameForm(page)).toBeHidden()
  await button(page, 'Продолжить').click()
  await page.getByRole('textbox', { name: 'Код подтверждения' }).pressSequentially('1234')
  await expect(summary(page)).toContainText('bakery.store')
  await control(request, 'customer', { login, promotions: [] })
  await button(page, 'Зарегистрировать домен').click()
  await seeToast(page, 'домена bakery.store в подарок не будет')
  await expect(summary(page)).not.toContainText('bakery.store')
  expect(await sent(page, login, 'register')).toEqual([])
})

test('a bonus zone waits for its name before the dot', async ({ page, login }) => {
  await signIn(page, login, '/domains/register')
  await button(page, '.online').click()
  await expect(nameField(page)).toHaveValue('.online')
  await expect(nameField(page)).toHaveJSProperty('selectionStart', 0)
  await page.keyboard.type('bakery')
  await expect(nameField(page)).toHaveValue('bakery.online')
})

test('a registration begun before signing in goes on by itself, up to the order', async ({ page, login }) => {
  const value = encodeURIComponent(
    JSON.stringify([{ type: 'DomainRegistration', body: { fqdn: 'xn--80ajpngj0i.com' } }]),
  )
  await page.context().addCookies([{ name: `${login}-pending-actions`, value, domain: 'localhost', path: '/' }])
  await signIn(page, login)
  await expect(summary(page)).toContainText('пекарня.com')
  expect(await sent(page, login, 'register')).toEqual([])
})

test('a paper document is ordered after its payment, and the next form waits', async ({ page, request, login }) => {
  await page.clock.install()
  await setFeatures(page, 'domain-documents')
  await control(request, 'customer', { login, money: { balance: 0 } })
  await signIn(page, login, '/domains')
  async function open() {
    await page.getByRole('button', { name: new RegExp(`Действия.*studio-${login}`) }).click()
    await page.getByText('Заказать сертификат о регистрации').last().dispatchEvent('click')
  }
  const dialog = page.getByRole('dialog', { name: 'Заказать сертификат о регистрации' })
  await open()
  await choose(page, 'Получатель', 'Новая персона')
  await dialog.getByRole('textbox', { name: 'ФИО' }).pressSequentially('Семёнов')
  await button(page, 'Заказать').click()
  await expect(dialog).toContainText('не менее двух слов')
  await dialog.getByRole('textbox', { name: 'ФИО' }).press(lineEnd)
  await page.keyboard.type(' Пётр') // the blank stays, though the message goes with it
  await button(page, 'Заказать').click()
  await expect(dialog.getByRole('textbox', { name: 'Почтовый индекс' })).toBeFocused()
  await page.keyboard.type('170100')
  await dialog.getByRole('textbox', { name: 'Почтовый адрес' }).fill('Тверь, ул. Мира, д. 1')
  await button(page, 'Заказать').click()
  await pay(page, login, button(page, /^Оплатить 500/), () =>
    expect(dialog).toContainText('Заказ принят', { timeout: 500 }),
  )
  await button(page, 'Готово').click()
  await expect(dialog).toBeHidden()

  await open()
  await control(request, 'rule', { login, method: 'createServiceOrder', lose: 'content' })
  await button(page, 'Заказать').click()
  await seeToast(page, 'заказ мог быть принят')
  const orders = await sent(page, login, 'createServiceOrder')
  expect(orders).toHaveLength(3)
  expect(JSON.stringify(orders[1])).toContain('Семёнов Пётр')
})

test('a cloud customer returns to an empty form, and is offered no site', async ({ page, request, login }) => {
  await openSummary(page, login, 'bakery.com') // first: an account that begins on the cloud plan has no saved person
  await control(request, 'customer', { login, plan: { group: 'cloud' }, money: { balance: 5000 } })
  await button(page, 'Зарегистрировать домен').click()
  await expect(nameField(page)).toBeVisible()
  await expect(nameField(page)).toHaveValue('')

  await enterName(page, 'bakery.org')
  await page.getByRole('combobox', { name: 'Куда направить домен', exact: true }).press('Enter')
  await expect(page.getByRole('option', { name: 'Никуда не направлять' })).toBeVisible()
  await expect(page.getByRole('option', { name: /Создать новый сайт/ })).toBeHidden()
})
