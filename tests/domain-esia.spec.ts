import type { Locator, Page } from '@playwright/test'
import { decodeTicketPayload } from '../src/core/links/ticketLink'
import {
  calls,
  control,
  correctElsewhere,
  endJobs,
  expect,
  holdReply,
  seeToast,
  setFeatures,
  signIn,
  test,
} from './provider'
import { button, press } from './screen'

const [person, company] = ['Климова Вера Андреевна', 'ООО "Ромашка"']
const start = 'Подтвердить через Госуслуги'
const heading = (page: Page, name: string) => page.getByRole('heading', { name })
const screen = (page: Page) => page.locator('[st=main-content-domains-page]')
const group = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const chooser = (page: Page) => heading(page, 'Выберите, от чьего имени продолжить')
const [reads, confirmations] = ['OperationServiceHttpClient.get', 'OperationServiceHttpClient.confirm']

async function enter(page: Page, login: string, path: string, features = 'esia') {
  await setFeatures(page, features)
  await page.clock.install()
  await signIn(page, login, path)
}

/** Skips the pauses between the panel's polls, but not so fast that it gives up a reply that a busy machine is late with. */
const pollUntil = (page: Page, shown: Locator) =>
  expect(async () => {
    await page.clock.fastForward(3000)
    expect(await shown.isVisible()).toBe(true)
  }).toPass({ intervals: [300] })

/** Signs in at the portal and lets the panel poll until the data are there. Gives the return address. */
async function passPortal(page: Page, account = 'Администратор') {
  await expect(heading(page, 'Демо-портал')).toBeVisible()
  const returning = page.waitForRequest(/\/domains\/callback\/esia\?/)
  await press(page, account)
  await page.waitForURL(/\/domains\/esia\/[^?]+$/)
  await pollUntil(page, screen(page).locator('h2'))
  return (await returning).url()
}
async function travel(page: Page, account?: string, startButton = start) {
  await screen(page).locator('[st=domains-esia-confirm]').filter({ hasText: startButton }).click()
  return passPortal(page, account)
}
async function openBind(page: Page, login: string, administrator = person) {
  await enter(page, login, '/domains/administrator')
  await group(page, administrator).getByRole('button', { name: start }).click()
}
async function orderDomain(page: Page, login: string, fqdn: string) {
  await enter(page, login, `/domains/register/${fqdn}`, 'esia,esia-required')
  await page.locator('[st="domains-reg-form"]').getByRole('button', { name: 'Продолжить' }).click()
  await press(page, 'Зарегистрировать домен')
}

test('a person is confirmed once, whichever door he comes back by, and then updates his data', async ({
  page,
  login,
}) => {
  await enter(page, login, '/domains')
  await press(page, 'Перейти к администраторам')
  await group(page, person).getByRole('button', { name: start }).click()
  await expect(page).toHaveTitle(/^Подтверждение администратора доменов через Госуслуги/)
  const returnAddress = await travel(page)
  const flowAddress = page.url()
  await expect(screen(page)).toContainText('4012 345678')
  await expect(button(page, 'Назад')).toBeHidden()
  expect(await page.evaluate(() => JSON.stringify([sessionStorage, localStorage]))).not.toContain('345678')
  await page.reload()
  await expect(button(page, 'Подтвердить')).toBeVisible()
  await page.goto(returnAddress)

  await control(page.request, 'rule', { login, method: confirmations, lose: 'content' })
  await button(page, 'Подтвердить').dblclick()
  await seeToast(page, 'Подтверждение администратора через Госуслуги успешно пройдено')
  await expect(group(page, person)).toContainText('Подтверждён через Госуслуги')
  expect(await page.evaluate(() => Object.keys(sessionStorage).join())).not.toContain('esia')
  await page.goto(returnAddress)
  await expect(page).toHaveURL('/domains')
  await page.goto(flowAddress)
  await seeToast(page, 'Эта операция уже подтверждена')
  expect(await calls(page, login, confirmations)).toHaveLength(1)

  await group(page, person).getByRole('button', { name: 'Обновить через Госуслуги' }).click()
  await travel(page, 'Администратор с организациями', 'Обновить через Госуслуги')
  await expect(screen(page)).toContainText('Паспорт РФ')
  await press(page, 'Обновить')
  await seeToast(page, 'Обновление данных администратора прошло успешно')
  await page.goto(`/domains/administrator?fqdn=studio-${login}.ru`)
  await expect(screen(page)).toContainText('ул. Садовая')
})

test('a person with organisations is offered none of them, and confirms nothing that is confirmed', async ({
  page,
  login,
}) => {
  await openBind(page, login)
  await travel(page, 'Администратор с организациями')
  await page.goBack()
  await passPortal(page, 'Администратор с организациями')

  const success = { info: { registry_user_info: { fio: person } } }
  const body = { status: 'APPROVED', operation_name: 'bind', success }
  await control(page.request, 'rule', { login, method: reads, body })
  await press(page, 'Подтвердить')
  await seeToast(page, 'Эта операция уже подтверждена')
  expect(await calls(page, login, confirmations)).toEqual([])
})

test('an organisation is chosen among others; one without a taxpayer number costs one more trip', async ({
  page,
  login,
}) => {
  await openBind(page, login, company)
  await travel(page, 'Администратор с организациями')
  await expect(screen(page).getByRole('listitem')).toHaveText([company, 'ООО "Василёк"'])
  await press(page, 'ООО "Василёк"')
  await passPortal(page, 'Администратор с организациями')
  await expect(heading(page, 'Данные не совпали')).toBeVisible()
  await press(page, 'Выбрать другого администратора')
  await press(page, 'ООО "Василёк"')
  await press(page, 'Выбрать другого администратора')
  await press(page, company)
  await passPortal(page, 'Администратор с организациями')
  await press(page, 'Подтвердить')

  await group(page, company).getByRole('button', { name: 'Обновить через Госуслуги' }).click()
  await travel(page, 'Человек с чужими организациями', 'Обновить через Госуслуги')
  await expect(heading(page, 'нет организации, являющейся администратором')).toBeVisible()
  await press(page, 'Попробовать ещё раз')
  await press(page, 'Организация без ИНН')
  await page.waitForURL(/\/domains\/esia\//)
  await pollUntil(page, heading(page, 'Демо-портал'))
  await passPortal(page, 'Организация без ИНН')
  await press(page, 'Обновить')
  await seeToast(page, 'Обновление данных администратора прошло успешно')
})

test('a registration offered at the person step is ordered once, left, and finished from the list', async ({
  page,
  login,
}) => {
  await enter(page, login, '/domains/register/new-shop.ru')
  await page.locator('[st="domains-reg-form"]').getByRole('button', { name: 'Продолжить' }).click()
  await press(page, 'Заполнить через Госуслуги')
  const renewal = page.getByRole('checkbox', { name: 'Продлевать домен автоматически' })
  const email = page.getByRole('group', { name: 'Emails' }).getByRole('textbox')
  await renewal.uncheck()
  await email.fill('shop@')
  await press(page, 'Назад')
  await press(page, 'Заполнить через Госуслуги')
  await expect(renewal).not.toBeChecked()
  await press(page, 'Зарегистрировать домен')
  await expect(screen(page)).toContainText('Указан некорректный email')
  await email.fill(' shop@mail.example ')
  await correctElsewhere(page, '+79215550110', '+79990001122')
  await press(page, 'Зарегистрировать домен')
  await seeToast(page, 'Данные тем временем изменили')
  await control(page.request, 'rule', { login, method: 'RegistrationServiceHttpClient.register', lose: true })
  await press(page, 'Зарегистрировать домен')
  await expect(button(page, start)).toBeVisible()
  const orders = await calls(page, login, 'RegistrationServiceHttpClient.register')
  expect(orders.map(({ body }) => body)).toMatchObject([
    {
      options: {
        parameters: [
          { key: 'contact_phone', value: '+79990001122' },
          { key: 'contact_email', value: 'shop@mail.example' },
        ],
      },
    },
  ])
  expect(orders[0]!.body).not.toHaveProperty('person_id')

  await page.goBack()
  await expect(button(page, 'Зарегистрировать домен')).toBeHidden()
  await page.goto('/domains')
  await group(page, 'new-shop.ru').getByRole('button', { name: 'Подтвердить' }).click()
  await travel(page)
  await expect(button(page, 'Войти в другой аккаунт Госуслуг')).toBeVisible()
  await press(page, 'Зарегистрировать')
  await seeToast(page, 'Заявка на регистрацию домена new-shop.ru успешно добавлена')
  await expect(page).toHaveURL('/domains/register')
})

test('Back leads to the identities, and a registration goes to the one that is shown', async ({ page, login }) => {
  const stateInForce = async () => ((await calls(page, login, reads)).at(-1)!.body as { state: string }).state
  await orderDomain(page, login, 'new-firm.ru')
  await travel(page, 'Администратор с организациями')
  const personal = await stateInForce()
  await press(page, company)
  await passPortal(page, 'Администратор с организациями')
  await expect(screen(page)).toContainText('7801234564')
  await page.goBack()
  await expect(chooser(page)).toBeVisible()
  await press(page, person)
  await expect(screen(page)).toContainText('4012 345678')
  expect(await stateInForce()).toBe(personal)

  await press(page, 'Выбрать другого администратора')
  await press(page, company)
  await expect(screen(page)).toContainText('7801234564')
  expect(await stateInForce()).toBe(`${personal}.0`)
  const reply = await holdReply(page.request, login, confirmations)
  await press(page, 'Зарегистрировать')
  await reply.asked()
  await page.goBack()
  await reply.release()
  await seeToast(page, 'Заявка на регистрацию домена new-firm.ru успешно добавлена')
  await endJobs(page.request, login)
  await page.goto('/domains/administrator?fqdn=new-firm.ru')
  await expect(screen(page)).toContainText(company)
})

test('nobody is confirmed who has signed in after the data were shown', async ({ page, context, login }) => {
  await orderDomain(page, login, 'new-shop.ru')
  await travel(page)
  const other = await context.newPage()
  await other.goto(page.url())
  await press(other, 'Войти в другой аккаунт Госуслуг')
  await passPortal(other, 'Другой человек')

  await press(page, 'Зарегистрировать')
  await seeToast(page, 'Данные из Госуслуг изменились')
  expect(await calls(page, login, confirmations)).toEqual([])
})

for (const kind of ['demo', 'company'] as const) {
  async function chooseAdministrator(page: Page) {
    if (kind === 'demo') return
    await press(page, company)
    await passPortal(page)
  }

  test(`a renewal waits for its administrator and is paid once: ${kind}`, async ({ page, loginOf }) => {
    const login = loginOf(kind)
    const row = group(page, `renew-${login}.ru`)
    await control(page.request, 'customer', { login, isDeveloper: true })
    await enter(page, login, '/domains')
    await row.getByRole('button', { name: 'Продлить' }).click()
    await page.locator('[st=domains-renew-submit]').click()
    await expect(heading(page, 'для продления домена')).toBeVisible()
    await press(page, 'Назад')
    await expect(row).toContainText('Требуется подтверждение администратора')
    await row.getByRole('button', { name: 'Продлить' }).click()
    await travel(page)
    await chooseAdministrator(page)
    await press(page, 'Продлить')
    await seeToast(page, `Заявка на продление домена renew-${login}.ru успешно создана`)
    await expect(row).not.toContainText('Требуется подтверждение')
    expect(await calls(page, login, 'RenewServiceHttpClient.renew')).toHaveLength(1)
  })

  test(`a domain is handed over: ${kind}`, async ({ page, loginOf }) => {
    const login = loginOf(kind)
    await enter(page, login, `/domains/administrator?fqdn=studio-${login}.ru`)
    await press(page, 'Сменить через Госуслуги')
    await button(page, 'Создать заявку').dblclick()
    await press(page, 'Скопировать ссылку')
    await seeToast(page, 'Скопировано')
    expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/\/ru\/domains\/esia\/change\/[\w-]{36}$/)
    expect(await calls(page, login, 'makeChangeOrder')).toHaveLength(1)

    await press(page, 'Назад')
    await endJobs(page.request, login)
    await page.getByRole('tab', { name: 'Заявки на смену администратора' }).click()
    await page.getByRole('listitem').filter({ hasText: 'studio' }).getByText('Подтвердите передачу').click()
    await expect(screen(page)).toContainText(kind === 'demo' ? person : company)
    await expect(screen(page)).toContainText('Россия, Москва, ул. Мясницкая, д. 12, стр. 2, кв. 31')
    await press(page, 'Подтвердить смену')
    await expect(button(page, start)).toBeVisible()
    await press(page, 'Назад')
    await press(page, 'Подтвердить смену')
    await travel(page)
    await press(page, 'Передать')
    await seeToast(page, 'Заявка на смену администратора отправлена')
  })
}

test('orders are declined, cancelled and made anew; their old addresses do nothing', async ({ page, login }) => {
  await enter(page, login, '/domains/administrator?orders=true')
  await press(page, 'Подтвердите передачу')
  await expect(button(page, 'Подтвердить смену')).toBeVisible()
  const review = page.url()
  await page.goto(review.replace(/transfer\/[^/]+/, 'transfer/handover-own'))
  await seeToast(page, 'Заявка не найдена.')
  await press(page, 'Подтвердите передачу')
  await press(page, 'Отклонить заявку')
  await page.getByRole('dialog').getByRole('button', { name: 'Отклонить заявку' }).click()
  await seeToast(page, 'Заявка на смену администратора отклонена')
  await page.goto(review)
  await seeToast(page, 'Срок подтверждения администратора истек')

  await press(page, 'Ждём новые данные')
  await expect(button(page, 'Скопировать ссылку')).toBeEnabled()
  const order = page.url()
  await press(page, 'Отменить заявку')
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить заявку' }).click()
  await seeToast(page, 'Заявка на смену администратора отменена')
  await page.goto(order)
  await expect(button(page, 'Скопировать ссылку')).toBeDisabled()

  await press(page, 'Назад')
  await press(page, 'Срок истёк')
  await expect(screen(page)).toContainText('Срок действия предыдущей заявки истёк')
  await expect(page.getByText('Мои домены')).toBeHidden()
  await press(page, 'Назад')
  await press(page, 'Срок истёк')
  await control(page.request, 'rule', {
    login,
    method: 'makeChangeOrder',
    body: { error: 'ADMIN_CHANGE_COOLDOWN_ACTIVE_FOR_SU' },
  })
  await press(page, 'Создать заявку')
  await seeToast(page, 'не чаще одного раза в 60 дней')
  await expect(group(page, person)).toBeVisible()
})

test("somebody else's state reaches nobody, and no flow confirms another's operation", async ({ page, login }) => {
  await openBind(page, login)
  await expect(heading(page, 'Почему требуется подтверждение')).toBeVisible()
  const flow = page.url()
  await press(page, start)
  await expect(heading(page, 'Демо-портал')).toBeVisible()
  await page.goto('/domains/callback/esia?code=own.1&state=foreign')
  await expect(page).toHaveURL('/domains')
  await page.goto(`${flow}?code=own.1&state=foreign`)
  await expect(button(page, start)).toBeEnabled()
  await expect(page).toHaveURL(flow)
  expect(JSON.stringify((await calls(page, login, reads)).map(({ body }) => body))).not.toContain('own.1')

  await page.goto('/domains/esia/bind/handover-own')
  await expect(page.getByText('404')).toBeVisible()
  const success = { state: 's', esia_url: 'http://portal.example/' }
  await control(page.request, 'rule', {
    login,
    method: reads,
    body: { status: 'NEW', operation_name: 'bind', success },
  })
  await page.goto(flow)
  await expect(button(page, start)).toBeDisabled()
})

test('each failure has its screen and a way on', async ({ page, login }) => {
  await openBind(page, login)
  await page.locator('[st=domains-esia-confirm]').click()
  await press(page, 'Отказать в доступе')
  await expect(heading(page, 'Данные не получены')).toBeVisible()
  await press(page, 'Попробовать ещё раз')
  await passPortal(page, 'Неподтверждённая учётная запись')
  await expect(heading(page, 'Учетная запись Госуслуг не подтверждена')).toBeVisible()
  await press(page, 'Попробовать ещё раз')
  await passPortal(page, 'Данные не приходят')
  await expect(heading(page, 'Данные не получены')).toBeVisible()
  const polls = (await calls(page, login, reads)).filter(({ url }) => url.includes('endless'))
  expect(polls).toHaveLength(40)
})

test('a failed poll ends nothing, and whose data differ gets to the support', async ({ page, login }) => {
  await openBind(page, login)
  await page.locator('[st=domains-esia-confirm]').click()
  await expect(heading(page, 'Демо-портал')).toBeVisible()
  const first = await holdReply(page.request, login, reads)
  await press(page, 'Другой человек')
  await first.asked()
  await control(page.request, 'rule', { login, method: reads, status: 500 })
  await first.release() // of the polls that follow one fails, and ends nothing
  await pollUntil(page, page.getByRole('row', { name: /Не совпадает/ }).first())
  await expect(page.getByRole('row', { name: /Не совпадает/ })).toHaveCount(2)
  await press(page, 'Написать в поддержку')
  await expect(page.getByRole('textbox', { name: 'Тема' })).toHaveValue(/данные не совпали/)
  await expect(page.locator('textarea').first()).toHaveValue(/ФИО - Соколов Игорь Петрович/)
})

test('what can no longer be confirmed says why and leads on', async ({ page, login }) => {
  await enter(page, login, '/domains/esia/bind/bind-limited')
  await seeToast(page, 'Лимит попыток подтверждения исчерпан')
  await expect(button(page, 'Написать в поддержку')).toBeVisible()
  await page.goto('/domains/esia/renew/renew-revoked')
  await seeToast(page, 'Срок подтверждения администратора истек')
  await expect(page).toHaveURL('/domains')
})

test('a ticket gets the passport from the operation, and never through the address', async ({ page, login }) => {
  await enter(page, login, '/domains/esia/renew/renew-stranger')
  const tickets: string[] = []
  page.on('framenavigated', (frame) => tickets.push(...new URL(frame.url()).searchParams.getAll('prefilledTicket')))
  await press(page, 'Написать в поддержку')
  await expect(page.locator('textarea').first()).toHaveValue(/Серия и номер паспорта - 4509 112233/)
  expect(decodeTicketPayload(tickets[0]!)).not.toMatch(/Соколов|112233|1988/)
})

test('a long list of domains is sorted and searched in its dialog', async ({ page, login }) => {
  await enter(page, login, '/domains/esia/bind/bind-own')
  await press(page, 'и ещё 9')
  const dialog = page.getByRole('dialog', { name: 'Домены администратора' })
  await expect(dialog.getByRole('listitem').first()).toHaveText(`sample1-${login}.ru`)
  await dialog.getByRole('textbox').fill(' SAMPLE7 ')
  await expect(dialog.getByRole('listitem')).toHaveText([`sample7-${login}.ru`])
  await dialog.getByRole('textbox').fill('nothing')
  await expect(dialog).toContainText('Домен не найден')
})

test('with the feature off nothing of it shows', async ({ page, login }) => {
  await signIn(page, login, '/domains/esia/bind/bind-own')
  await expect(page).toHaveURL('/domains/administrator')
  await expect(screen(page)).toContainText(person)
  await expect(screen(page)).not.toContainText('Госуслуг')
  expect(await calls(page, login, reads)).toEqual([])
})
