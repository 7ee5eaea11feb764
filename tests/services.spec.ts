/** The plan, what is billed beside it, the switch to paid hosting and the payment history. */
import type { Page } from '@playwright/test'
import type { Service } from '../src/service-definitions/cloud.v1'
import {
  chooseInMenu,
  control,
  endJobs,
  expect,
  holdReply,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { button } from './screen'

const price = (page: Page) => page.getByRole('status', { name: 'Стоимость' })
const sites = (page: Page) => page.getByRole('slider', { name: 'Сайты' })

async function openPlan(page: Page, login: string) {
  await signIn(page, login, '/services')
  await expect(price(page)).toContainText('46,50 ₽/день')
}

/** Lets the panel's own time pass until something has happened. */
const waitOut = (page: Page, happened: () => Promise<void>) =>
  expect(async () => {
    await page.clock.runFor(2_500)
    await happened()
  }).toPass({ intervals: [50] })

test('what is charged is what was shown, however slow or broken the pricing', async ({ page, request, login }) => {
  await openPlan(page, login)
  const slow = await holdReply(request, login, 'calculatePlanOptions')
  await sites(page).press('ArrowRight')
  await slow.asked()
  await expect(button(page, 'Изменить тариф')).toBeDisabled()

  await control(request, 'rule', { login, method: 'calculatePlanOptions', body: { error_code: 1 } })
  await sites(page).press('ArrowRight')
  await expect(price(page)).toContainText('Стоимость не рассчитана')
  await slow.release()
  await expect(button(page, 'Изменить тариф')).toBeDisabled()
  await button(page, 'Рассчитать').click()
  await expect(price(page)).toContainText(/49,70\s₽\/день.*Спишется сейчас: 3,20/)
  await expect(sites(page)).toHaveAttribute('aria-valuenow', '27')

  await button(page, 'Изменить тариф').dblclick()
  await seeToast(page, 'Состав тарифного плана успешно изменён')
  await expect(page.getByRole('banner')).toContainText('12 477,30')
  await expect(price(page)).toContainText('49,70 ₽/день')
  await expect(button(page, 'Изменить тариф')).toBeDisabled()
  expect(await sent(page, login, 'commitPlan')).toHaveLength(1)
})

test('steps are not added to a plan that has changed: by a lost reply, or elsewhere', async ({
  page,
  request,
  login,
}) => {
  await openPlan(page, login)
  await sites(page).press('ArrowRight')
  await control(request, 'rule', { login, method: 'commitPlan', lose: true })
  await button(page, 'Изменить тариф').click()
  await seeToast(page, 'Состав тарифного плана успешно изменён')
  await expect(page.getByRole('banner')).toContainText('12 478,90')
  await expect(price(page)).toContainText('48,10 ₽/день')
  await expect(button(page, 'Изменить тариф')).toBeDisabled()

  await sites(page).press('ArrowRight')
  await control(request, 'rule', { login, method: 'commitPlan', status: 500 })
  await button(page, 'Изменить тариф').click()
  await seeToast(page, 'запрос мог быть принят')
  await expect(sites(page)).toHaveAttribute('aria-valuenow', '26')
  await expect(price(page)).toContainText('48,10 ₽/день')

  await sites(page).press('ArrowRight')
  await expect(price(page)).toContainText('49,70 ₽/день')
  for (const method of ['calculatePlanOptions', 'getCurrentInfo']) {
    await control(request, 'rule', { login, method, body: {} })
    await button(page, 'Изменить тариф').click()
    await seeToast(page, 'Не удалось узнать цену')
    await expect(sites(page)).toHaveAttribute('aria-valuenow', '27')
  }

  await control(request, 'customer', { login, plan: { sites: 30 } })
  await button(page, 'Изменить тариф').click()
  await seeToast(page, 'Условия изменились')
  await expect(sites(page)).toHaveAttribute('aria-valuenow', '30')
  expect(await sent(page, login, 'commitPlan')).toHaveLength(2)
})

test('who adds to an old plan is not moved back to it', async ({ page, context, login }) => {
  await openPlan(page, login)
  const tab = await context.newPage()
  await openPlan(tab, login)
  await button(tab, 'Zorun Agency').click()
  await button(tab, 'Изменить тариф').click()
  await seeToast(tab, 'Состав тарифного плана успешно изменён')

  await button(page, 'Снять ограничение').click()
  await button(page, 'Подключить услугу').click()
  await seeToast(page, 'Условия изменились')
  await expect(page.getByRole('dialog')).toBeHidden() // it shows a price, too
  await expect(price(page)).toContainText('90,00 ₽/день')
  expect(await sent(page, login, 'commitPlan')).toHaveLength(1)
})

test('a Bitrix plan is scheduled for the night and cancelled', async ({ page, request, login }) => {
  await openPlan(page, login)
  await page.getByRole('tab', { name: '1С-Битрикс' }).click()
  await button(page, 'Изменить тариф').click()
  await page.getByLabel('Перенести ночью').check()
  await button(page, 'Продолжить').click()
  await seeToast(page, 'запланирован на 00:00 по МСК')
  await expect(page).not.toHaveURL(/services/)

  await openPlan(page, login)
  await expect(page.getByText('Запланирован переход на тариф Zorun Bitrix 1')).toBeVisible()
  await control(request, 'rule', { login, method: 'cancelSwitch', body: { error_code: 13 } })
  await button(page, 'Отменить переход').click()
  await seeToast(page, 'Отменить переход можно только с основного аккаунта')
  await button(page, 'Отменить переход').click()
  await expect(button(page, 'Zorun Pro')).toBeVisible()
  await expect(page.getByText('Запланирован переход')).toBeHidden()
})

test('unlimited sites, then a VIP plan', async ({ page, login }) => {
  await setFeatures(page, 'services-block-date')
  await page.clock.install()
  await openPlan(page, login)
  await button(page, 'Снять ограничение').click()
  await expect(page.getByRole('dialog')).toContainText(/71,50\s₽\/день.*Дата блокировки: \d\d\./)
  await button(page.getByRole('dialog'), 'Год').click()
  await expect(page.getByRole('dialog')).toContainText(/2\s145,00\s₽\s+в месяц при помесячной оплате/)
  await button(page, 'Подключить услугу').click()
  await expect(page.getByText('∞ Сайты')).toBeVisible()

  const noWayBack = page.getByText('Вернуться на обычный тариф в панели нельзя')
  await expect(noWayBack).toHaveCount(0)
  await page.getByRole('tab', { name: 'VIP-хостинг' }).click()
  await expect(noWayBack).toBeVisible()
  await button(page, 'Изменить тариф').click()
  await expect(page.getByText('Изменяем тарифный план...')).toBeVisible()
  await waitOut(page, () => expect(button(page, 'Zorun VIP 1')).toBeVisible({ timeout: 200 }))
  await expect(page.getByRole('tab')).toHaveCount(0)
})

test('a group costs the sum of its entries, for each period', async ({ page, request, login }) => {
  const server = (total_rate: number, total_hourly_rate: string) => ({
    type: 'vps',
    name: 'Сервер',
    total_rate,
    is_hourly: true,
    total_hourly_rate,
  })
  const non_plan_options = [
    server(1.68, '0.07'),
    server(0.26, '0.011'),
    { type: 'totp_auth', name: 'TOTP', total_rate: 1 },
  ]
  await control(request, 'rule', {
    login,
    method: 'getCurrentInfo',
    body: { availablePlans: [{ id: 42, is_current_plan: true, non_plan_options }] },
  })
  await signIn(page, login, '/services')
  const group = (name: string) => page.getByRole('group', { name, exact: true })
  await expect(group('VPS')).toContainText('1,94 ₽/день')
  for (const [period, cost] of [
    ['месяц', '58,20'],
    ['год', '708,10'],
    ['час', '0,09'],
  ]) {
    await page
      .getByText(/^Показывать стоимость за/)
      .first()
      .click()
    await chooseInMenu(page, `за ${period}`)
    await expect(group('VPS')).toContainText(`${cost} ₽/${period}`)
  }
  await expect(group('Сервисы аутентификации')).toContainText('1,00 ₽/день')

  await page.reload()
  await group('VPS').getByRole('button').click()
  await expect(group('VPS').getByRole('link').first()).toHaveAttribute('href', /^\/cloud\/servers\/./)
})

test('each cloud service is listed once, and leaves the list when it is removed', async ({ page, request, login }) => {
  await signIn(page, login, '/services')
  const billed = page.locator('[st=extra-services-supplemental]')
  const group = (name: string) => billed.getByRole('group', { name, exact: true })
  const titles = ['Облачные базы данных', 'Объектные хранилища S3', 'CDN-ресурсы', 'Сетевые диски']
  const links = async (name: string) => {
    await group(name).getByRole('button').click()
    await expect(group(name).getByRole('link').first()).toBeVisible()
    return group(name).getByRole('link').count()
  }
  const headers = { Authorization: `Bearer ${(await control(request, 'session', { login })).token}` }
  const services: Service[] = (await (await request.get('/v1/cloud', { headers })).json()).service
  const kinds = [/SQL/, /S_3/, /CDN/, /DRIVE/].map((kind) =>
    services.filter(({ type, price_day }) => kind.test(type) && price_day),
  )
  for (const [index, title] of titles.entries()) expect(await links(title), title).toBe(kinds[index]!.length)
  // 31 resources at 1,50 and their requests
  await expect(group('CDN-ресурсы')).toContainText(/48,90\s₽\/день.*shop-static 3\sГБ.*платных 240\s000/)
  await expect(group('CDN-ресурсы').getByRole('link').first()).toHaveAttribute('href', '/cloud/cdn/list/shop-static')

  const removed = kinds.map((own) => own.findLast(({ status }) => status === 'RUNNING')!)
  for (const { id } of removed) await request.delete(`/v1/cloud/${id}`, { headers })
  await control(request, 'rule', { login, method: 'getBalancerList', status: 400 })
  await page.reload()
  await expect(page.getByText('показаны не все платные услуги')).toBeVisible()
  await button(page, 'Повторить').click()
  await expect(group('Балансировщики нагрузки')).toBeVisible()
  for (const [index, title] of titles.entries()) expect(await links(title), title).toBe(kinds[index]!.length - 1)
})

test('free hosting switches to a paid plan, once the offer is accepted', async ({ page, request, loginOf }) => {
  const login = loginOf('free')
  await signIn(page, login, '/switchtopaid')
  await page.getByText('Zorun Site').click()
  await page.getByLabel('ФИО').fill('Вера Климова')
  await page.getByLabel('Email').fill('vera@mail.example')
  await button(page, 'Перейти на тариф').click()
  await expect(page.getByText('Чтобы продолжить, примите условия оферты')).toBeVisible()
  await page.getByRole('checkbox').check()

  const price = { month: 900, year: 9600 }
  const plan = [{ id: 41, name: 'Zorun Site', type: 'VIRTUAL_HOSTING', price }]
  await control(request, 'rule', { login, method: 'PlanServiceHttpClient.getList', body: { plan } })
  await button(page, 'Перейти на тариф').click()
  await seeToast(page, 'Цена изменилась')
  await expect(page.getByRole('radiogroup', { name: 'Тарифы' })).toContainText('800,00 ₽ в месяц')
  await expect(page.locator('form')).toContainText('900,00 ₽ в месяц')
  await button(page, 'Перейти на тариф').click()
  await seeToast(page, 'Цена изменилась') // as it was

  await control(request, 'rule', { login, method: 'switch', lose: true })
  await button(page, 'Перейти на тариф').dblclick()
  await seeToast(page, 'Ваш аккаунт будет переведен на виртуальный хостинг')
  await expect(page).toHaveURL('/main')
  expect(await sent(page, login, 'switch')).toEqual([
    { plan_name: 'Zorun Site', to_paid: { person_data: { full_name: 'Вера Климова', email: 'vera@mail.example' } } },
  ])
})

test('a cloud account waits for its hosting through a failed status request', async ({ page, request, loginOf }) => {
  const login = loginOf('cloud')
  await page.clock.install()
  await signIn(page, login, '/switchtopaid')
  await button(page, 'Перейти на тариф').click()
  await expect(page.getByText('Переходим на виртуальный хостинг...')).toBeVisible()
  await control(request, 'rule', { login, method: 'getStatus', status: 400 })
  await endJobs(request, login)
  await waitOut(page, () => expect(page).toHaveURL('/main', { timeout: 200 }))
  await page.locator('a[href="/ftp"]').first().click()
  await expect(page.getByRole('heading', { name: 'Управление FTP-аккаунтами' })).toBeVisible()
})

test('the payment history keeps a running balance and runs no markup', async ({ page, request, login }) => {
  await setFeatures(page, 'pay-tabs,payhistory')
  const month = (MONTH: number, SUM: number, COMMENT = '') => ({ MONTH, DATA: [{ DATE: ['03', '08'], SUM, COMMENT }] })
  const body = [
    { YEAR: 2026, MONTHS: [month(3, -50, '<b>Тариф</b><img src=x onerror="document.title=1">')] },
    { YEAR: 2025, MONTHS: [month(12, -30), month(1, 100)] },
  ]
  await control(request, 'rule', { login, method: 'getListPay', body })
  await signIn(page, login, '/pay')
  await page.getByRole('link', { name: 'Движения по счёту' }).click()
  await expect(page.locator('[st=pay-history-month-table-item]')).toHaveText(/08\.03\s*-50,00\s₽\s*Тариф/)
  await expect(page.locator('[onerror]')).toHaveCount(0)
  await button(page, '2025').click()
  await expect(page.locator('[st=pay-history-month-block]')).toHaveText([
    /Март.* 20,00/,
    /Декабрь.* 70,00/,
    /Январь.* 100,00/,
  ])
})
