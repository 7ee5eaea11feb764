import type { APIRequestContext, Page } from '@playwright/test'
import { control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { lineEnd } from './screen'

const step = (page: Page) => page.locator('[st="domains-registration-person-form"]')
const field = (page: Page, label: string) => step(page).getByLabel(label, { exact: true })
const codeDialog = (page: Page) => page.getByRole('dialog', { name: 'Верификация' })
const summary = (page: Page) => page.getByRole('heading', { name: 'Подтверждение регистрации' })
const proceed = (page: Page) => step(page).getByRole('button', { name: 'Продолжить' }).click()

async function openStep(page: Page, login: string, fqdn: string) {
  await signIn(page, login, `/domains/register/${fqdn}`)
  await page.locator('[st="domains-reg-form"]').getByRole('button', { name: 'Продолжить' }).click()
}
async function choose(page: Page, label: string, option: string) {
  await expect(step(page)).toBeVisible()
  await step(page).getByRole('combobox', { name: label, exact: true }).press('Enter')
  await page.getByRole('option', { name: option, exact: true }).dispatchEvent('click')
}
async function pick(page: Page, label: string, typed: string) {
  await step(page).getByRole('combobox', { name: label, exact: true }).fill(typed)
  await page.getByRole('option', { name: new RegExp(typed) }).dispatchEvent('click')
}
async function fill(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values)) await field(page, label).fill(value)
}
async function order(page: Page, login: string, fqdn: string) {
  await page.getByRole('button', { name: 'Зарегистрировать домен' }).click()
  await seeToast(page, `Заявка на регистрацию домена ${fqdn} успешно добавлена`)
  await page
    .getByRole('tab', { name: 'Мои домены' })
    .or(page.getByRole('link', { name: 'Мои домены' }))
    .click()
  const row = page.getByRole('group', { name: fqdn, exact: true })
  await expect(row).toContainText('Ожидает регистрации')
  await endJobs(page.request, login)
  await expect(row).not.toContainText('Ожидает регистрации')
}
/** The field lists that a method of the person service was sent. */
async function sent(request: APIRequestContext, login: string, method: string) {
  const seen = await control(request, 'requests', { login, method: `PersonServiceHttpClient.${method}` })
  return seen.map(({ body }) =>
    Object.fromEntries((body as { field: Record<string, string>[] }).field.map(({ name, value }) => [name, value])),
  )
}

test('a new person: a refusal names its field, and the code creates him once', async ({ page, request, login }) => {
  await openStep(page, login, 'free-flat.ru')
  await choose(page, 'Тип персоны', 'Физическое лицо')
  await choose(page, 'Персона', 'Новая персона')
  await field(page, 'ФИО').fill('Щ')
  await field(page, 'ФИО').fill('')
  await step(page).getByRole('combobox', { name: 'Страна' }).click()
  await expect(step(page)).toContainText('Поле обязательно') // and moves the open list's field
  await page.getByRole('option', { name: 'Россия' }).hover()
  await page.mouse.wheel(0, 100)
  await expect(page.getByRole('option', { name: 'Самоа' })).toBeVisible()
  await page.keyboard.press('Escape')
  await pick(page, 'Адрес', 'Мясницкая')
  await fill(page, {
    ФИО: 'Щукина Юлия',
    Телефон: '+7 921 000 11 22',
    'E-mail': 'julia@mail.example',
    'Серия и номер паспорта': '0000 567890',
    'Дата выдачи': '02.03.2010',
    'Кем выдан': 'ОВД Арбат',
    'Дата рождения': '01.02.1990',
  })
  await proceed(page)
  await expect(step(page).getByText('Документ с такой серией не выдавался')).toBeVisible()
  await expect(field(page, 'Серия и номер паспорта')).toBeFocused()
  await fill(page, { 'Серия и номер паспорта': '1234 567890' })
  await proceed(page)

  const code = codeDialog(page).getByRole('textbox')
  await code.fill('12')
  await code.press('Enter')
  await expect(codeDialog(page).getByText('Код должен состоять из 4 цифр')).toBeVisible()
  await code.fill('9999')
  await expect(codeDialog(page).getByText('Введен некорректный код')).toBeVisible()
  const held = await holdReply(request, login, 'domainPersonVerifyConfirm')
  await code.pressSequentially('1234')
  await code.press('Enter')
  await held.asked()
  await held.release()
  await expect(summary(page)).toBeVisible()

  expect(await control(request, 'requests', { login, method: 'domainPersonVerifyConfirm' })).toHaveLength(2)
  const created = await sent(request, login, 'create')
  expect(created).toMatchObject([
    {
      person: 'new',
      'base_person-internationalName': 'Shchukina Iuliia',
      'base_person-postalCode': '101000',
      'base_person-internationalAddress': 'ul Miasnitskaia, d 26',
      'base_person-voice': '+79210001122',
      'russian_person-birthday': '1990-02-01',
    },
  ])
  expect(created[0]).not.toHaveProperty('russian_person-taxpayerNumber')

  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await fill(page, { 'Серия и номер паспорта': '1234 567891', 'Дата рождения': '02.02.1990' })
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  expect(await sent(request, login, 'create')).toHaveLength(1)
  await order(page, login, 'free-flat.ru')
})

test('only the confirmed phone is saved', async ({ page, request, login }) => {
  await openStep(page, login, 'free-phone.ru')
  await proceed(page)
  const held = await holdReply(request, login, 'domainPersonVerifyConfirm')
  await codeDialog(page).getByRole('textbox').pressSequentially('1234')
  await held.asked()
  await codeDialog(page).getByRole('button', { name: 'Закрыть' }).click()
  await expect(codeDialog(page)).toBeHidden()
  await fill(page, { Телефон: '+79990000002' })
  await held.release()
  await proceed(page)
  await expect(codeDialog(page)).toContainText('+79990000002')
  await codeDialog(page).getByRole('textbox').pressSequentially('1234')
  await expect(codeDialog(page).getByText('Время действия кода истекло')).toBeVisible()
  expect(await sent(request, login, 'update')).toEqual([])
})

test('going back loses neither the name, the half-filled person nor the options', async ({ page, login }) => {
  const name = page.locator('#input-domain-register-name')
  const back = () => page.getByRole('button', { name: 'Назад' }).click()
  const renewal = page.getByRole('checkbox', { name: 'Продлевать домен автоматически' })
  await openStep(page, login, 'free-tpyo.com')
  await renewal.uncheck()
  await back()
  await proceed(page)
  await expect(renewal).not.toBeChecked()

  await back()
  await choose(page, 'Тип персоны', 'Физическое лицо')
  await fill(page, { ФИО: 'Щукина Юлия', 'ФИО латиницей': 'Julia Shchukina' })
  await step(page).getByLabel('Установить Private Person').uncheck()
  await back()
  await expect(name).toHaveValue('free-tpyo.com')
  await name.fill('free-typo.su')
  await name.press('Enter')
  await expect(field(page, 'Фамилия')).toHaveValue('Щукина')
  await expect(field(page, 'Серия и номер документа')).toHaveValue('') // the saved person's, whom she was typed over
  await back()
  await name.fill('free-typo.com')
  await name.press('Enter')
  await expect(step(page)).toContainText('free-typo.com')
  await expect(field(page, 'ФИО')).toHaveValue('Щукина Юлия')
  await expect(field(page, 'ФИО латиницей')).toHaveValue('Julia Shchukina')
  await expect(step(page).getByLabel('Установить Private Person')).not.toBeChecked()
  await fill(page, {
    Адрес: 'Маросейка, 1',
    Индекс: '101000',
    Регион: 'Москва',
    Город: 'Москва\u200B',
    Телефон: '+79990000001',
    'E-mail': 'julia@mail.example',
  })
  await proceed(page)
  await expect(renewal).not.toBeChecked()
})

test('who is typed over another leaves him as he was saved, and has none of his papers in the next zone', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('free')
  await openStep(page, login, 'free-over.com')
  await expect(field(page, 'ФИО')).toHaveValue('Климова Вера Андреевна')
  await fill(page, {
    ФИО: 'Рябов Олег Юрьевич',
    Адрес: 'Маросейка, 1',
    Индекс: '101000',
    Регион: 'Москва',
    Город: 'Москва',
  })
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await fill(page, { ФИО: 'Щукина Юлия Олеговна' }) // another tab may have registered a domain for the first
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  expect(await sent(request, login, 'create')).toHaveLength(2)
  expect(await sent(request, login, 'update')).toEqual([])

  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await page.getByRole('button', { name: 'Назад' }).click()
  await page.locator('#input-domain-register-name').fill('free-over.su')
  await page.locator('#input-domain-register-name').press('Enter')
  await expect(field(page, 'Фамилия')).toHaveValue('Щукина')
  await expect(field(page, 'Серия и номер документа')).toHaveValue('')
  await expect(field(page, 'Дата рождения')).toHaveValue('')
})

test('a saved person passes unseen outside the national zones', async ({ page, request, login }) => {
  const held = await holdReply(request, login, 'PersonServiceHttpClient.update')
  await openStep(page, login, 'free-pass.com')
  await held.asked()
  await expect(step(page)).toBeHidden()
  await held.release()
  await expect(summary(page)).toBeVisible()
})

test('an address corrected for one zone goes to the next, also after a visit to another account', async ({
  page,
  login,
  loginOf,
}) => {
  await openStep(page, login, 'first.su')
  await fill(page, { 'E-mail': 'new@mail.example' })
  await proceed(page)
  await codeDialog(page).getByRole('textbox').pressSequentially('1234')
  await expect(summary(page)).toBeVisible()
  await openStep(page, loginOf('short'), 'theirs.com')
  await expect(summary(page)).toBeVisible()
  await openStep(page, login, 'second.com')
  await expect(field(page, 'E-mail')).toHaveValue('new@mail.example')
})

test('a form that stands open undoes nothing that another tab or device corrects in its person', async ({
  page,
  context,
  browser,
  request,
  login,
}) => {
  await openStep(page, login, 'free-old.ru')
  await fill(page, { 'E-mail': 'typed@mail.example' })
  const other = await context.newPage()
  await openStep(other, login, 'free-new.ru')
  await fill(other, { Адрес: 'ул. Новая, д. 7' })
  await proceed(other)
  await codeDialog(other).getByRole('textbox').pressSequentially('1234')
  await expect(summary(other)).toBeVisible()
  await expect(field(page, 'Адрес')).toHaveValue('ул. Новая, д. 7')
  await expect(field(page, 'E-mail')).toHaveValue('typed@mail.example')

  const device = await (await browser.newContext()).newPage()
  await openStep(device, login, 'free-far.su') // whose fields are others
  await fill(device, { КПП: '780201001' })
  await proceed(device)
  await expect(summary(device)).toBeVisible()
  await control(request, 'rule', { login, method: 'PersonServiceHttpClient.findAll', lose: 'content' })
  await proceed(page)
  await seeToast(page, 'При отправке запроса произошла ошибка')
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  expect(await sent(request, login, 'create')).toEqual([])
  expect((await sent(request, login, 'update')).at(-1)).toMatchObject({
    'russian_legal-kppNumber': '780201001',
    'base_legal-securityEmail': 'typed@mail.example',
  })

  await device.getByRole('button', { name: 'Изменить', exact: true }).click()
  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await fill(page, { Адрес: 'ул. Дальняя, д. 8' })
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  await proceed(device)
  await expect(device.getByRole('definition').filter({ hasText: 'ул. Дальняя, д. 8' })).toBeVisible()
})

test('a zone with restrictions offers its own citizens; hidden refusals are still told', async ({
  page,
  request,
  login,
}) => {
  await openStep(page, login, 'free-steppe.kz')
  await expect(field(page, 'ФИО')).toHaveValue('Ахметова Алия')
  await expect(step(page).getByText('действуют региональные ограничения')).toBeVisible()
  // Nothing of this city is left in Latin letters.
  await fill(page, { Город: '東京', 'Регион сервера': 'Алматы', 'Город сервера': 'Алматы', 'Адрес сервера': 'Абая, 1' })
  await proceed(page)
  await seeToast(page, 'Что-то пошло не так. Пожалуйста, обратитесь в техническую поддержку.')
  expect(await sent(request, login, 'update')).toEqual([])
})

test('normalized person: the document goes in two parts, and address fields open when wrong', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('free')
  await control(request, 'customer', { login, fullName: 'Алиев Рашид Гасан оглы' })
  await openStep(page, login, 'free-parts.su')
  await expect(field(page, 'Отчество')).toHaveValue('Гасан оглы')
  await field(page, 'Серия и номер документа').clear()
  await field(page, 'Серия и номер документа').pressSequentially('1234 567890')
  await fill(page, {
    'Дата рождения': '01.02.1990',
    'Кем выдан': 'ОВД Арбат',
    'Дата выдачи': '02.03.2010',
    Телефон: '+79990000001',
  })
  await expect(field(page, 'Регион')).toBeHidden()
  await proceed(page)
  await expect(field(page, 'Регион')).toBeFocused()
  await pick(page, 'Адрес', 'Маросейка')
  await expect(field(page, 'Регион')).toBeHidden()
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  expect(await sent(request, login, 'create')).toMatchObject([
    {
      'normalized_person-idSeries': '1234',
      'normalized_person-idNumber': '567890',
      'normalized_person-birthday': '1990-02-01',
      'normalized_person-internationalStreet': 'ul Maroseika',
    },
  ])

  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await fill(page, { 'Серия и номер документа': 'N12345678' })
  await choose(page, 'Тип документа', 'Документ иностранного гражданина')
  await proceed(page)
  await expect(page.getByRole('definition').filter({ hasText: 'N12345678' })).toBeVisible()
  expect(await sent(request, login, 'update')).toMatchObject([{ 'normalized_person-idNumber': 'N12345678' }])

  await openStep(page, login, 'free-whole.ru')
  await fill(page, { 'Серия и номер паспорта': '1234 567890' })
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  expect((await sent(request, login, 'update'))[1]).toMatchObject({ 'russian_person-idType': 'Паспорт' })
})

test('a sole trader and a private person of one name are two persons, and a typed flat is sent', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('free')
  await openStep(page, login, 'free-trader.su')
  await choose(page, 'Тип персоны', 'ИП')
  await pick(page, 'Адрес', 'Маросейка')
  await step(page).getByRole('combobox', { name: 'Адрес' }).press(lineEnd)
  await step(page).getByRole('combobox', { name: 'Адрес' }).pressSequentially(', кв 12')
  await fill(page, {
    ИНН: '5001 0073 2259',
    'Дата рождения': '01.02.1990',
    'Серия и номер документа': '1234 567890',
    'Кем выдан': 'ОВД Арбат',
    'Дата выдачи': '02.03.2010',
    Телефон: '+79990000001',
  })
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await choose(page, 'Тип персоны', 'Физическое лицо')
  await expect(field(page, 'ИНН')).toBeHidden()
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  const created = await sent(request, login, 'create')
  expect(created).toMatchObject([
    { 'normalized_person-taxpayerNumber': '500100732259', 'normalized_person-flat': '12' },
    { 'normalized_person-flat': '12' },
  ])
  expect(created[1]).not.toHaveProperty('normalized_person-taxpayerNumber')
  expect(await sent(request, login, 'update')).toEqual([])

  await page.getByRole('button', { name: 'Изменить', exact: true }).click()
  await choose(page, 'Персона', 'ИП Климова Вера Андреевна')
  await expect(field(page, 'ИНН')).toHaveValue('500100732259')
  await choose(page, 'Персона', 'Климова Вера Андреевна')
  await expect(field(page, 'ИНН')).toBeHidden()
  await choose(page, 'Тип персоны', 'ИП')
  await choose(page, 'Персона', 'Новая персона')
  await choose(page, 'Персона', 'Климова Вера Андреевна')
  await expect(field(page, 'ИНН')).toHaveValue('')
})

test('normalized organisation: the lookup spares what was typed; letters go to the legal address', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('company')
  let answer = () => {}
  const typed = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/suggest/party', (route) => typed.then(() => route.continue()))
  await openStep(page, login, 'free-firm.su')
  await step(page).getByRole('combobox', { name: 'Название организации' }).fill('ООО "Своё имя"')
  answer()
  await expect(field(page, 'ИНН')).toHaveValue('7801234564')
  await pick(page, 'Адрес', 'Мясницкая')
  await fill(page, { Телефон: '+79990000001' })
  await control(request, 'rule', { login, method: 'PersonServiceHttpClient.create', lose: 'content' })
  await proceed(page)
  await expect(summary(page)).toBeVisible()
  expect(await sent(request, login, 'create')).toMatchObject([
    {
      'normalized_legal-org': 'ООО "Своё имя"',
      'normalized_legal-legalHouse': '26',
      'normalized_legal-house': '26',
      'normalized_legal-internationalCity': 'g Moskva',
    },
  ])
  await order(page, login, 'free-firm.su')
})
