/** The papers that an accountant needs: files, reconciliation, orders by post, the electronic exchange. */
import type { Page } from '@playwright/test'
import { chooseInMenu, control, expect, holdReply, seeToast, sent, signIn, test } from './provider'
import { button, dialog } from './screen'

const boxes = (page: Page) => page.locator('[st=checkbox-document-papers-doc]')

async function openOrder(page: Page, login: string) {
  await signIn(page, login, '/document')
  for (const index of [0, 1, 2]) await boxes(page).nth(index).check()
  await button(page, 'Отправить почтой (3)').click()
}

test('three papers are ordered once, although the list fails to reload, and the order is cancelled', async ({
  page,
  request,
  login,
}) => {
  await openOrder(page, login)
  await dialog(page).getByRole('combobox', { name: 'Адрес доставки' }).fill('  Псков, ул. Ленина, 1 ')
  await dialog(page).getByLabel('Сохранить как почтовый адрес').check()
  await dialog(page).getByLabel('Сохранить как почтовый адрес').press('Enter') // orders nothing
  await control(request, 'rule', { login, method: 'getDocuments', status: 400, times: 3 })
  await button(page, 'Заказать').dblclick()
  await seeToast(page, 'Заказ на документы успешно создан')
  await expect(dialog(page)).toBeHidden()
  expect(await sent(page, login, 'createOrder')).toMatchObject([
    { item: { length: 3 }, address: 'Псков, ул. Ленина, 1', save_address: true },
  ])
  await page.getByLabel('Выбрать все').check()
  await expect(button(page, 'Отправить почтой (30)')).toBeVisible()

  await page.getByRole('link', { name: 'История заказов' }).click()
  await button(page, /^Информация о заказе.*27$/).click()
  await expect(dialog(page).getByRole('link', { name: /без печати/ })).toHaveCount(3)
  await expect(dialog(page).getByRole('link', { name: /с печатью/ })).toHaveCount(0)
  await button(page, 'ОК').click()
  for (const [id, outcome] of [
    [27, 'Заявка успешно отменена'],
    [26, 'Заявку отменить не удалось'],
  ] as const) {
    await button(page, new RegExp(`^Отменить заявку.*${id}$`)).click()
    await button(page, 'Отменить заявку').click()
    await seeToast(page, outcome)
    await expect(dialog(page)).toBeHidden()
  }
  await expect(page.getByRole('listitem').filter({ hasText: /№\s27/ })).toContainText('Отменен')
})

test('who leaves while an order is on its way is told of it, and finds nothing picked', async ({
  page,
  request,
  login,
}) => {
  await openOrder(page, login)
  const order = await holdReply(request, login, 'createOrder')
  await button(page, 'Заказать').click()
  await order.asked()
  await dialog(page).getByRole('link', { name: 'История заказов' }).click()
  await expect(dialog(page)).toBeHidden()
  await order.release()
  await seeToast(page, 'Заказ на документы успешно создан')
  await page.goBack()
  await expect(boxes(page).first()).not.toBeChecked()
})

test('what another device has done since, an order or a corrected address, is told before papers are paid for', async ({
  page,
  browser,
  login,
}) => {
  const address = 'Псков, ул. Ленина, 1'
  await openOrder(page, login)
  await dialog(page).getByLabel('Сохранить как почтовый адрес').check()
  const device = await (await browser.newContext()).newPage()
  await openOrder(device, login)
  await dialog(device).getByRole('combobox', { name: 'Адрес доставки' }).fill(address)
  await dialog(device).getByLabel('Сохранить как почтовый адрес').check()
  await button(device, 'Заказать').click()
  await seeToast(device, 'Заказ на документы успешно создан')
  await device.context().close()

  await control(page.request, 'rule', { login, method: 'getDocuments', delay: 2000 }) // a slow line
  await button(page, 'Заказать').click()
  await seeToast(page, 'Данные тем временем изменили')
  await button(page, 'Заказать').click()
  await seeToast(page, 'уже заказана с другого устройства')
  expect(await sent(page, login, 'createOrder')).toHaveLength(1)
  await button(page, 'Заказать').click()
  await seeToast(page, 'Заказ на документы успешно создан')
  expect(await sent(page, login, 'createOrder')).toMatchObject([{ address }, { address }])
})

test('papers are posted in the order in which the dialog shows them', async ({ page, login }) => {
  await signIn(page, login, '/document')
  await page.getByLabel('Выбрать все').check()
  await button(page, 'Отправить почтой (30)').click()
  const shownIds = async () =>
    (await dialog(page).getByRole('listitem').allInnerTexts())
      .flatMap((text) => /№\s\S+-(\d+)/.exec(text)?.[1] ?? [])
      .map(Number)
  await expect.poll(shownIds).toHaveLength(25)
  const first = await shownIds()
  await dialog(page).getByRole('navigation').getByText('2', { exact: true }).click()
  await expect.poll(shownIds).toHaveLength(5)
  const shown = [...first, ...(await shownIds())]
  await button(page, 'Заказать').click()
  await seeToast(page, 'Заказ на документы успешно создан')
  expect(await sent(page, login, 'createOrder')).toMatchObject([{ item: shown.map((id) => ({ id })) }])
  await expect(page.getByLabel('Выбрать все')).toBeDisabled() // all are on their way
})

test('short money asks for a payment; a lost reply makes no second order', async ({ page, request, login }) => {
  await control(request, 'customer', { login, money: { balance: 10 } })
  await openOrder(page, login)
  await button(page, 'Заказать').click()
  await page.getByRole('dialog', { name: 'Пополнение баланса' }).getByRole('button', { name: 'Закрыть' }).click()
  await expect(dialog(page).first()).toContainText('Стоимость: 1 150,00')

  await control(request, 'customer', { login, money: { balance: 2_000 } })
  await control(request, 'rule', { login, method: 'createOrder', lose: true })
  await control(request, 'rule', { login, method: 'getOrders', delay: 0, times: 2 }) // before the order
  await control(request, 'rule', { login, method: 'getOrders', status: 400 })
  await button(page, 'Заказать').click()
  await seeToast(page, 'запрос мог быть принят')
  await dialog(page).getByRole('combobox', { name: 'Адрес доставки' }).fill('Псков, ул. Ленина, 1')
  await button(page, 'Заказать').click()
  await seeToast(page, 'Прошлый запрос принят')
  expect(await sent(page, login, 'createOrder')).toHaveLength(2)
})

test('the subscription shows what is in effect', async ({ page, request, login }) => {
  await signIn(page, login, '/document')
  const choice = page.locator('.v-select')
  async function choose(period: string) {
    await choice.click()
    await chooseInMenu(page, period)
  }
  await expect(choice).toContainText('не производится')
  await choose('раз в год')
  await button(page, 'Закрыть').click()
  await expect(choice).toContainText('не производится')

  await choose('раз в месяц')
  await control(request, 'rule', { login, method: 'getSettings', status: 400 })
  await button(page, 'Заказать').click()
  await seeToast(page, 'Подписка успешно подключена')
  await expect(choice).toContainText('раз в месяц')
  await choose('не производится')
  await button(page, 'Отключить').click()
  await seeToast(page, 'Подписка успешно отключена')
  expect(await sent(page, login, 'setPostalSubscriptionStatus')).toEqual([
    { enabled: true, type: 'MONTH' },
    { enabled: false, type: 'MONTH' },
  ])

  await control(request, 'rule', { login, method: 'setEmailSubscriptionStatus', status: 400 })
  await page.getByLabel('Высылать копии документов').click()
  await seeToast(page, 'При отправке запроса')
  await expect(page.getByLabel('Высылать копии документов')).not.toBeChecked()
})

test('what would be paid for in vain is told before the order', async ({ page, request, login }) => {
  await control(request, 'customer', { login, postalAddress: '' })
  await signIn(page, login, '/document')
  await page.locator('.v-select').click()
  await chooseInMenu(page, 'раз в месяц')
  await expect(dialog(page)).toContainText('Сначала сохраните почтовый адрес')
  await expect(button(page, 'Заказать')).toBeDisabled()
  await button(page, 'Закрыть').click()

  await page.getByRole('checkbox', { name: 'Выбрать все' }).check()
  await expect(page.getByText('Из них скрыто фильтром')).toBeHidden()
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('-42')
  await expect(page.getByText('Из них скрыто фильтром: 29')).toBeVisible()
})

test('files: a linked act, and a reconciliation as a download or a ticket', async ({ page, request, login }) => {
  const isPdf = async (path: string | null) => (await (await page.request.get(path!)).text()).startsWith('%PDF')
  await signIn(page, login, '/document')
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('Счет № 2023-2 ноябрь')
  await button(page, /^Счет №/).click()
  const act = dialog(page).getByRole('link', { name: /без печати: Акт/ })
  expect(await isPdf(await act.getAttribute('href'))).toBe(true)
  await button(page, 'ОК').click()

  const ask = dialog(page).getByRole('button', { name: 'Сформировать акт' })
  async function openAnew() {
    await page.keyboard.press('Escape')
    await expect(dialog(page)).toBeHidden()
    await button(page, 'Сформировать акт').click()
  }
  await openAnew()
  await ask.click()
  expect(await isPdf(await page.getByRole('link', { name: 'Скачать акт' }).getAttribute('href'))).toBe(true)

  await openAnew()
  await control(request, 'rule', { login, method: 'requestReconciliationAct', code: 'ACTS_PROCESSING' })
  await ask.click()
  await expect(dialog(page)).toContainText('ещё формируются')
  await expect(ask).toBeDisabled()

  await control(request, 'rule', { login, method: 'getAvailablePeriods', body: { period: [{ year: [2024] }] } })
  await openAnew()
  await ask.click()
  await expect
    .poll(() => sent(page, login, 'requestReconciliationAct'))
    .toContainEqual({ year: 2024, organization_id: 0 })
  await seeToast(page, 'Выбран неверный период') // until then the dialog can't be closed

  await openAnew()
  await dialog(page).getByText('ООО «Зорун»').click()
  await chooseInMenu(page, 'Зорун Хостинг')
  await ask.click()
  await page.getByRole('link', { name: 'Перейти к тикету' }).click()
  await expect(page.getByText('Прошу подготовить акт сверки.').last()).toBeVisible()
})

test('electronic documents are filtered by type and found by status', async ({ page, login }) => {
  await signIn(page, login, '/document/digital')
  const rows = page.getByRole('listitem').filter({ hasText: '№' })
  await expect(rows).toHaveCount(25)
  await button(page, 'Показать').click()
  await page.getByLabel('Счет-фактуры').check()
  await page.getByLabel('УПД', { exact: true }).check()
  await expect(rows).toHaveCount(5)
  await page.keyboard.press('Escape')
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('упд подписан')
  await expect(rows).toHaveText([/УПД.*Подписан/])
})
