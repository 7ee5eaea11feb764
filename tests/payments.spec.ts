import { expect, test, type APIRequestContext, type Page } from '@playwright/test'
import { control, signIn } from './provider'

test('a promised payment opens a blocked account, asked for once however often the button is pressed', async ({
  page,
  request,
}) => {
  const login = 'blocked61'
  await signIn(page, login, '/main')
  await expect(page.getByRole('link', { name: 'FTP' })).toBeHidden()
  await page.getByRole('button', { name: 'Обещанный платеж' }).click()

  const dialog = page.getByRole('dialog', { name: 'Обещанный платеж' })
  await expect(dialog).toContainText('В сумму платежа входит сумма задолженности')
  await dialog.getByRole('slider').press('ArrowLeft')
  await expect(dialog).toContainText(/1\s400\s₽ \(28\sдней хостинга\)/)
  await dialog.getByRole('button', { name: 'Воспользоваться' }).dblclick()

  await expect(page.getByRole('link', { name: 'FTP' })).toBeVisible()
  const asked = await control(request, 'requests', { login, method: 'request_promised_pay' })
  expect(asked.map(({ body }) => (body as { sum_pay: string }).sum_pay)).toEqual(['1400'])
})

/** An order that costs 2,519.50 roubles more than the account holds. */
async function openPaymentDialog(page: Page, login: string) {
  await page.context().addCookies([{ name: 'demo-features', value: 'dev/kit', domain: 'localhost', path: '/' }])
  await control(page.request, 'reset', { login })
  await signIn(page, login, '/main/order')
  await page.getByRole('button', { name: 'Order', exact: true }).click()
  const dialog = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await expect(dialog.getByRole('textbox', { name: 'Сумма' })).toHaveValue('2520')
  return dialog
}
const sentPayments = async (request: APIRequestContext, login: string) =>
  (await control(request, 'requests', { login, method: 'PaymentServiceHttpClient.create' })).map(({ body }) => body)

test('an order that money is short for goes out once, by itself, after the payment', async ({ page, request }) => {
  const login = 'demo62'
  const dialog = await openPaymentDialog(page, login)
  const opened = page.waitForEvent('popup')
  await dialog.getByRole('button', { name: /Оплатить 2\s520\s₽/ }).dblclick()
  const gateway = await opened
  await expect(gateway.getByText(/2\s520,00\s₽/)).toBeVisible()
  await gateway.getByRole('button', { name: 'Оплатить' }).click()

  await expect(dialog).toContainText(/Ожидаем зачисления:\s*2\s520\s₽/)
  await expect(page.getByText('Ordered: 1')).toBeVisible({ timeout: 20_000 })
  await expect(dialog).toBeHidden()
  expect(await sentPayments(request, login)).toMatchObject([{ amount: 2520, currency: 'RUB', source: 'CP_MODAL' }])
  expect(await control(request, 'requests', { login, method: 'SampleServiceHttpClient.order' })).toHaveLength(2)
})

test('a payment that takes long to begin still gets its gateway, and what goes wrong there is told', async ({
  page,
  request,
}) => {
  const login = 'demo63'
  const dialog = await openPaymentDialog(page, login)
  await control(request, 'rule', { login, method: 'PaymentServiceHttpClient.create', delay: 6000 })
  const opened = page.waitForEvent('popup')
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await (await opened).getByRole('button', { name: 'Отменить' }).click()

  await expect(dialog.getByRole('alert')).toContainText('Произошла ошибка при')
  await dialog.getByRole('button', { name: 'повторите попытку' }).click()
  await expect(dialog.getByRole('button', { name: /Оплатить 2\s520\s₽/ })).toBeEnabled()
})

test('a foreign sum is converted anew for every attempt, and never without a rate', async ({ page, request }) => {
  const login = 'demo64'
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByRole('button', { name: 'Украина' }).click()
  await dialog.getByRole('textbox', { name: 'Сумма' }).fill('100')
  const pay = dialog.getByRole('button', { name: /Оплатить 40\s₴/ })

  await control(request, 'rule', { login, method: 'PaymentServiceHttpClient.create', code: 'INVALID_AMOUNT' })
  await pay.click()
  await expect(page.getByText('Неправильная сумма')).toBeVisible()
  await control(request, 'rule', { login, method: 'getExchangeRates', body: { rate: [] } })
  await pay.click()
  await expect(page.getByText('Не удалось узнать курс валюты')).toBeVisible()
  // The rate is back, and the customer sees the sum before it is sent.
  await dialog.getByRole('button', { name: 'Оплатить', exact: true }).click()
  await pay.click()
  await expect(dialog).toContainText('Ожидаем зачисления')
  const sent = { amount: 40, currency: 'UAH' }
  expect(await sentPayments(request, login)).toMatchObject([sent, sent])
})

test('the QR code is gone as soon as the amount changes; once it is paid the order goes on', async ({
  page,
  context,
}) => {
  const dialog = await openPaymentDialog(page, 'demo65')
  await dialog.getByText('СБП (QR-код)').click()
  const code = dialog.getByRole('link', { name: 'Оплатить в приложении банка' })
  await expect(code).toBeVisible()
  const old = await code.getAttribute('href')
  await dialog.getByRole('textbox', { name: 'Сумма' }).press('End')
  await page.keyboard.type('0')
  expect(await code.count()).toBe(0)

  await expect(code).toBeVisible()
  expect(await code.getAttribute('href')).not.toBe(old)
  const opened = context.waitForEvent('page')
  await code.click()
  const bank = await opened
  await expect(bank.getByText(/25\s200,00\s₽/)).toBeVisible()
  await bank.getByRole('button', { name: 'Оплатить' }).click()
  await expect(page.getByText('Ordered: 1')).toBeVisible({ timeout: 25_000 })
})
