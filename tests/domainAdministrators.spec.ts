/** The administrators of domains: their contacts, their change by a statement, the orders. */
import type { Page } from '@playwright/test'
import {
  control,
  correctElsewhere,
  endJobs,
  expect,
  holdReply,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { button, field } from './screen'

const path = '/domains/administrator'
const row = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const order = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })
const switchToFullMode = (page: Page) => page.getByLabel('Изменить администратора домена').check()
const openOrders = (page: Page) => page.getByRole('tab', { name: 'Заявки на смену администратора' }).click()
const savedContacts = async (page: Page, login: string) =>
  (await sent(page, login, 'updatePersonControl')).at(-1) as { personIds: string[]; personParameters: object }

test('one phone for three domains with different e-mails leaves the e-mails alone', async ({ page, login }) => {
  await signIn(page, login, path)
  for (const name of [`studio-${login}.ru`, `renew-${login}.ru`, `пример-${login}.рф`])
    await row(page, name).getByRole('checkbox').check()
  await expect(row(page, `expired-${login}.ru`).getByRole('checkbox')).toBeDisabled()
  await expect(row(page, `global-${login}.com`).getByRole('checkbox')).toBeDisabled()
  await button(page, 'Редактировать').click()

  await expect(field(page, 'E-mail')).toHaveValue('')
  await field(page, 'E-mail').fill('one@for.all')
  await control(page.request, 'rule', { login, method: 'updatePersonControl', status: 500 })
  await button(page, 'Изменить').click()
  await seeToast(page, 'При отправке запроса')
  await field(page, 'E-mail').clear()
  await field(page, 'Телефон').fill('+7 999 000-11-22')
  await control(page.request, 'rule', { login, method: 'updatePersonControl', lose: true })
  await button(page, 'Изменить').click()
  await seeToast(page, 'Данные изменены')
  const { personIds, personParameters } = await savedContacts(page, login)
  expect(personIds).toHaveLength(3)
  expect(personParameters).toEqual({ phones: [{ country_code: 'RU', number: '+79990001122' }] })
  await button(page, `Редактировать: renew-${login}.ru`).click()
  await expect(field(page, 'Телефон')).toHaveValue('+79990001122')
  await expect(field(page, 'E-mail')).toHaveValue(`admin@renew-${login}.ru`)
})

test('a change of administrator is ordered once, though its reply is lost, and carried out', async ({
  page,
  request,
  login,
}) => {
  const name = `studio-${login}.ru`
  await signIn(page, login, `${path}?fqdn=${name}`)
  await switchToFullMode(page)
  await field(page, 'ФИО').fill('Орлов Пётр Ильич')
  await field(page, 'Телефон').clear()
  await button(page, 'Изменить').click()
  await expect(page.getByText('Проверьте правильность телефона')).toBeVisible()
  await expect(field(page, 'Телефон')).toBeFocused()
  await field(page, 'Телефон').fill('+79990001122')
  await button(page, 'Изменить').click()

  await expect(page.getByText('Пожалуйста, проверьте данные')).toBeVisible()
  await button(page, 'Назад').click()
  await expect(field(page, 'ФИО')).toHaveValue('Орлов Пётр Ильич')
  await button(page, 'Изменить').click()
  await correctElsewhere(page, `admin@${name}`, `new@${name}`)
  await button(page, 'Сформировать заявление').click()
  await seeToast(page, 'Данные тем временем изменили')
  await expect(page.getByText(`new@${name}`)).toBeVisible()
  await control(request, 'rule', { login, method: 'makeChangeOrder', lose: true })
  await button(page, 'Сформировать заявление').dblclick()
  await seeToast(page, 'Заявка на смену администратора успешно создана')
  expect(await sent(page, login, 'makeChangeOrder')).toMatchObject([
    {
      fqdn: [name],
      physical_person: {
        full_name: 'Орлов Пётр Ильич',
        identity_document: { identifier: '4012 345678' },
        contacts: { email: [`new@${name}`] },
      },
    },
  ])
  const statement = page.waitForEvent('popup')
  await page.getByRole('link', { name: 'Открыть заявление' }).click()
  await expect((await statement).getByRole('heading')).toHaveText('Заявление на смену администратора')

  await button(page, 'Вернуться в раздел управления персонами').click()
  await expect(page.getByRole('button', { name: /Орлов/ })).toBeHidden()
  await openOrders(page)
  await expect(order(page, name)).toContainText('Ожидает оформления')
  await endJobs(request, login)
  await endJobs(request, login)
  await page.reload()
  await expect(page.getByRole('button', { name: /Орлов/ })).toBeVisible()
})

test('an order is declined; a refusal keeps it', async ({ page, request, login }) => {
  await signIn(page, login, `${path}?orders=true`)
  const pending = order(page, `undelegated-${login}.ru`)
  await pending.getByRole('button', { name: 'Ожидает оформления' }).click()
  await control(request, 'rule', { login, method: 'cancelChangeOrder', body: { error: 'INTERNAL_ERROR' } })
  await button(page, 'Я не буду отправлять это заявление').click()
  await button(page, 'Хорошо').click()
  await seeToast(page, 'Ошибка отмены заявки')
  await page.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).click()

  await pending.getByRole('button', { name: 'Посмотреть заявку' }).click()
  await expect(page.getByText('домен не делегирован на серверы регистратора')).toBeVisible()
  await button(page, 'Я не буду отправлять это заявление').click()
  const held = await holdReply(request, login, 'cancelChangeOrder')
  await button(page, 'Хорошо').click()
  await held.asked()
  await page.keyboard.press('Escape')
  await held.release()
  await seeToast(page, 'Заявка успешна отклонена')
  await expect(order(page, `gift-${login}.ru`)).toContainText('Заявка обработана')
  await expect(pending).toBeHidden()

  await button(page, 'Срок истёк').click()
  await expect(button(page, `Убрать из списка: пример-${login}.рф`)).toBeVisible()
})

test('an order whose cancellation loses its reply is told as cancelled', async ({ page, request, login }) => {
  await signIn(page, login, `${path}?orders=true`)
  await order(page, `undelegated-${login}.ru`).getByRole('button', { name: 'Посмотреть заявку' }).click()
  await button(page, 'Я не буду отправлять это заявление').click()
  await control(request, 'rule', { login, method: 'cancelChangeOrder', lose: 'content' })
  await button(page, 'Хорошо').click()
  await seeToast(page, 'Заявка успешна отклонена')
})

test('structured record: a refused field gets the focus, and the document goes in two parts', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('cloud')
  await signIn(page, login, `${path}?fqdn=archive-${login}.su`)
  await switchToFullMode(page)
  await field(page, 'Фамилия').fill('Орлова')
  const number = field(page, 'Серия и номер документа')
  await number.fill('0012 345678')
  await button(page, 'Изменить').click()
  await expect(page.getByText('Некорректно заполнено поле')).toBeVisible()
  await expect(number).toBeFocused()

  await number.clear()
  await number.pressSequentially('1234 567890')
  await button(page, 'Изменить').click()
  await button(page, 'Сформировать заявление').click()
  await seeToast(page, /Ошибка создания заявки. Сменить администратора можно не чаще одного раза в 60 дней/)
  expect(await sent(page, login, 'makeChangeOrder')).toMatchObject([
    {
      physical_person: {
        person_name: { last_name: 'Орлова' },
        international_person_name: { last_name: 'Orlova' },
        identity_document: { series: '1234', number: '567890' },
      },
    },
  ])
  await button(page, 'Назад').click()
  await button(page, 'Назад').click()
  await expect(page.getByRole('button', { name: /^Климова Вера Андреевна/ })).toBeVisible()
})

test('a record that awaits normalization keeps its contacts', async ({ page, loginOf }) => {
  const login = loginOf('cloud')
  await signIn(page, login, `${path}?fqdn=unchecked-${login}.ru`)
  await expect(page.getByRole('link', { name: 'Исправить через поддержку' })).toBeVisible()
  await expect(field(page, 'Телефон')).toHaveValue('+79215550110')
  await field(page, 'E-mail').fill('new@mail.example')
  await button(page, 'Изменить').click()
  await seeToast(page, 'Данные изменены')
  const { personParameters } = await savedContacts(page, login)
  expect(personParameters).toEqual({ emails: ['new@mail.example'] })
})

test('expired, stop-listed, locked and unknown domains', async ({ page, login }) => {
  await signIn(page, login, `${path}?fqdnList=nobody.ru&fqdnList=expired-${login}.ru`)
  await expect(page.getByText('Срок регистрации домена истёк')).toBeVisible()
  await expect(button(page, 'Изменить')).toBeHidden()
  await button(page, 'Назад').click()
  await button(page, `Редактировать: stop-${login}.ru`).click()
  await expect(page.getByText('Домен был внесен в стоп-лист')).toBeVisible()
  await expect(page.getByLabel('Изменить администратора домена')).toBeHidden()

  await page.goto(`${path}?fqdn=prohibited-${login}.ru`)
  await expect(row(page, `prohibited-${login}.ru`)).toContainText('заблокировано')
  await expect(button(page, `Редактировать: prohibited-${login}.ru`)).toBeHidden()
})

test("a row's menu closes on the second press, and orders a paper", async ({ page, login }) => {
  await setFeatures(page, 'domain-documents')
  await signIn(page, login, path)
  const menu = button(page, `Действия: studio-${login}.ru`)
  const paper = page.getByText('Заказать ваучер')
  await menu.click()
  await expect(paper).toBeVisible()
  await menu.click({ force: true }) // the open menu covers the page
  await expect(paper).toBeHidden()
  await menu.click()
  await paper.dispatchEvent('click')
  await expect(page.getByRole('dialog', { name: 'Заказать ваучер' })).toBeVisible()
})

test('the domain list leads here, and the kept tab leaves other tabs their address', async ({ page, login }) => {
  await signIn(page, login, path)
  await expect(row(page, `studio-${login}.ru`)).toBeVisible()
  await page.getByRole('link', { name: 'Мои домены' }).click()
  await expect(page.getByRole('form', { name: 'Добавить домен или поддомен' })).toBeVisible()
  await field(page, 'Фильтр').fill(`пример-${login}`)
  await button(page, `Действия: пример-${login}.рф`).click()
  await page.getByText('Изменить данные администратора').dispatchEvent('click')
  await expect(button(page, 'Изменить')).toBeVisible()
  await expect(page).toHaveURL(path)

  await page.getByRole('link', { name: 'Мои домены' }).click()
  await expect(page).toHaveURL('/domains')
  await button(page, 'Назад').click()
  await expect(page).not.toHaveURL('/domains')
})

test('a hidden administrator is unlocked by a code; a wrong one raises no toast', async ({ page, login }) => {
  await signIn(page, login, path)
  await button(page, `Получить доступ: held-${login}.online`).click()
  await button(page, 'Получить доступ').click()
  for (const [code, answer] of [
    ['12', 'Код должен состоять из 4 цифр'],
    ['4321', 'Введен некорректный код'],
    ['1234', 'Доступ к управлению персоной домена разблокирован'],
  ] as const) {
    await field(page, 'Введите код').fill(code)
    await button(page, 'Проверить код').click()
    await expect(page.getByRole('dialog')).toContainText(answer)
  }
  await expect(page.locator('[st=v-notification]')).toHaveCount(0)
  await button(page, 'Редактировать персону').click()
  await expect(page.getByRole('region', { name: 'Администратор домена' })).toContainText('ООО "Ромашка"')
})

test('a name with a hidden administrator is added after the code', async ({ page, login }) => {
  await signIn(page, login, '/domains')
  const form = page.getByRole('form', { name: 'Добавить домен или поддомен' })
  await form.getByRole('combobox', { name: 'Домены и поддомены' }).and(page.locator('input')).fill('hidden-shop.ru')
  await form.locator('[type=submit]').click()
  await button(page, 'Получить доступ').click()
  await field(page, 'Введите код').fill('1234')
  await button(page, 'Проверить код').click()
  await button(page, 'Продолжить').click()
  await form.locator('[type=submit]').click()
  await seeToast(page, 'hidden-shop.ru успешно добавлен')
})

test('the paperless statement opens in the window that the click has opened', async ({ page, request, login }) => {
  await signIn(page, login, path)
  await page.getByRole('tab', { name: 'Безбумажное переоформление' }).click()
  await field(page, 'ФИО').fill('Климова Вера Андреевна')
  await field(page, 'Серия и номер паспорта').fill('4012 345678')
  await field(page, 'Дата выдачи паспорта').fill('2014-05-20')
  await field(page, 'Кем выдан документ').fill('ОУФМС России')
  await field(page, 'Дата рождения').fill('1988-03-14')
  await field(page, 'Телефон администратора').clear()
  await field(page, 'Телефон администратора').pressSequentially('+7 (999) 000-11-22')

  const held = await holdReply(request, login, 'createPaperlessOrder')
  const opening = page.waitForEvent('popup')
  await button(page, 'Сформировать заявление').click()
  const window = await opening
  await expect(window.getByText('Страница открывается')).toBeVisible()
  await held.release()
  await expect(window.getByRole('heading')).toHaveText('Заявление на безбумажное переоформление')
  expect(await sent(page, login, 'createPaperlessOrder')).toMatchObject([
    { phone: '+79990001122', identity_document_data: { identity_document_issued_date: '2014-05-20' } },
  ])
})

test('a passport corrected on another device is shown before the paperless statement is made', async ({
  page,
  login,
}) => {
  await signIn(page, login, path)
  await page.getByRole('tab', { name: 'Безбумажное переоформление' }).click()
  await field(page, 'Телефон администратора').fill('+79990001122')
  await correctElsewhere(page, '4012 345678', '4099 111222')
  await button(page, 'Сформировать заявление').click()
  await seeToast(page, 'Данные тем временем изменили')
  await expect(field(page, 'Серия и номер паспорта')).toHaveValue('4099 111222')
  await button(page, 'Сформировать заявление').click()
  await seeToast(page, 'успешно сформировано')
  expect(await sent(page, login, 'createPaperlessOrder')).toMatchObject([
    { phone: '+79990001122', identity_document_serial: '4099 111222' },
  ])
})

test('a new organisation takes over, with its legal address for letters', async ({ page, loginOf }) => {
  const login = loginOf('cloud')
  await signIn(page, login, `${path}?fqdn=shop-${login}.ru`)
  await switchToFullMode(page)
  await page.locator('.v-select', { hasText: 'Тип персоны' }).click()
  await page.getByRole('option', { name: 'Юридическое лицо' }).dispatchEvent('click') // scrolling would close the menu
  await page.getByRole('combobox', { name: 'Название организации' }).fill('Северный')
  await page.getByRole('option', { name: /Северный ветер/ }).dispatchEvent('click')
  await expect(field(page, 'КПП')).toHaveValue('780101001')
  await button(page, 'Заполнить адрес по полям').click()
  for (const [label, value] of Object.entries({
    Регион: 'Омская область',
    Город: 'Омск',
    Дом: '5',
    'Почтовый индекс': '644000',
    'Административный телефон': '+79990001122',
    'Административный email': 'boss@mail.example',
    Телефон: '+79990001133',
    'E-mail': 'office@mail.example',
  }))
    await field(page, label).fill(value)
  await button(page, 'Изменить').click()
  await button(page, 'Сформировать заявление').click()
  await seeToast(page, 'Заявка на смену администратора успешно создана')
  const address = { country_code: 'RU', city: 'Омск', postal_code: '644000' }
  const contacts = {
    post_address: address,
    international_post_address: { country_code: 'RU', city: 'Omsk' },
    administrative_phone: { country_code: 'RU', number: '+79990001122' },
  }
  expect(await sent(page, login, 'makeChangeOrder')).toMatchObject([
    { legal_entity: { full_name: 'ООО "Северный ветер"', legal_address: address, contacts } },
  ])

  await button(page, 'Назад').click()
  await button(page, 'Назад').click()
  await button(page, `Редактировать: shop-${login}.ru`).click()
  await expect(page.getByLabel('Изменить администратора домена')).not.toBeChecked() // what was sent isn't unfinished
})
