import type { APIRequestContext, Locator, Page } from '@playwright/test'
import { callCount, control, endJobs, expect, holdReply, seeToast, setFeatures, signIn, test } from './provider'
import { lineEnd } from './screen'

const order = (page: Page) => page.getByRole('button', { name: 'Order', exact: true }).click()

test('the ways to pay stand there although prices, payers and the bound card are silent', async ({ page, login }) => {
  const spare = ['PaymentServiceHttpClient.calculate', 'getPayers', 'RecurringServiceHttpClient.getInfo']
  for (const method of spare) await control(page.request, 'rule', { login, method, hold: true, times: 9 })
  await setFeatures(page, 'auto-payment,dev/kit')
  await control(page.request, 'customer', { login, money: { balance: 0 } })
  await signIn(page, login, '/pay')
  await expect(page.getByRole('main').locator('a[href*="/type/"]').first()).toBeVisible()
  await page.goto('/main/order')
  await order(page)
  await expect(page.getByRole('dialog').getByRole('button', { name: /^Оплатить/ })).toBeEnabled()
})

test('prices and payers that come late fill what the customer has left empty', async ({ page, request, loginOf }) => {
  const login = loginOf('cloud')
  await setFeatures(page, 'dev/kit')
  const price = await holdReply(request, login, 'PaymentServiceHttpClient.calculate')
  await signIn(page, login, '/pay/ru/type/card')
  const amount = page.getByRole('combobox', { name: 'Итого к оплате:' })
  await expect(amount).toHaveValue('')
  await price.release()
  await expect(amount).toHaveValue('640')

  await page.goto('/main/order')
  await page.getByLabel('Linked account').fill(login)
  const [debt, payers] = [
    await holdReply(request, login, 'PaymentServiceHttpClient.calculate'),
    await holdReply(request, login, 'getPayers'),
  ]
  await page.getByRole('button', { name: 'Top up' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('button', { name: 'Оплатить', exact: true })).toBeVisible()
  await dialog.getByText('Квитанция в банке').click()
  await debt.release()
  await payers.release()
  await expect(dialog.getByRole('textbox', { name: 'Сумма' })).toHaveValue('640')
  await expect(dialog.getByLabel('ФИО плательщика')).not.toHaveValue('')
})

test('ways to pay that fail once the page is left cover no other page', async ({ page, request, login }) => {
  await signIn(page, login, '/dns')
  await control(request, 'rule', { login, method: 'PaymentServiceHttpClient.getMethods', status: 404, hold: true })
  await page.locator('a[href="/pay"]').first().click()
  await expect(page).toHaveURL('/pay')
  await page.goBack()
  const failure = page.waitForResponse('**/v1/payment/method')
  await control(request, 'release', { login })
  await (await failure).finished()
  await expect(page.getByRole('heading', { name: 'Управление DNS' })).toBeVisible()
})

test('a promised payment opens a blocked account, asked for once however often the button is pressed', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('blocked')
  await control(request, 'customer', { login, money: { balance: -1500 } })
  await signIn(page, login, '/main')
  await expect(page.getByRole('link', { name: 'FTP' })).toBeHidden()
  await page.getByRole('button', { name: 'Обещанный платеж' }).click()

  const dialog = page.getByRole('dialog', { name: 'Обещанный платеж' })
  await expect(dialog).toContainText('В сумму платежа входит сумма задолженности')
  const slider = dialog.getByRole('slider', { name: 'Сумма платежа' })
  await slider.press('Home')
  await expect(dialog).toContainText(/Вся сумма уйдёт на долг 1\s500,00\s₽/)
  await slider.press('End')
  await slider.press('ArrowLeft')
  const promise = /([\d\s]+)\s₽ \(6\sдней хостинга\)/
  await expect(dialog).toContainText(promise)
  const sum = promise.exec(await dialog.innerText())![1]!.replace(/\s/g, '')
  await dialog.getByRole('button', { name: 'Воспользоваться' }).dblclick()

  await expect(page.getByRole('link', { name: 'FTP' })).toBeVisible()
  await seeToast(page, 'Получен обещанный платеж')
  const asked = await control(request, 'requests', { login, method: 'request_promised_pay' })
  expect(asked.map(({ body }) => (body as { sum_pay: string }).sum_pay)).toEqual([sum])
})

/** The bank's window, for whose money the dialog waits. */
async function goToBank(dialog: Locator) {
  const opened = dialog.page().waitForEvent('popup')
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await expect(dialog).toContainText('Ожидаем зачисления')
  return opened
}

/** An order that costs 2,519.50 roubles more than the account holds. */
async function openPaymentDialog(page: Page, login: string) {
  await setFeatures(page, 'dev/kit')
  await page.clock.install()
  await control(page.request, 'customer', { login, money: { balance: 12_480.5 } })
  await signIn(page, login, '/main/order')
  await order(page)
  const dialog = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await expect(dialog.getByRole('textbox', { name: 'Сумма' })).toHaveValue('2520')
  return dialog
}
/** The bank credits the money, the dialog asks for it again and says that it is there. */
async function expectOrderAfterCrediting(page: Page, login: string) {
  await endJobs(page.request, login)
  await expect(async () => {
    await page.clock.runFor(3000)
    await expect(page.getByText('Ordered: 1')).toBeVisible({ timeout: 500 })
  }).toPass()
}
const create = 'PaymentServiceHttpClient.create'
const sentPayments = async (request: APIRequestContext, login: string) =>
  (await control(request, 'requests', { login, method: create })).map(({ body }) => body)

test('an order that money is short for goes out once, by itself, after the payment', async ({
  page,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  const opened = page.waitForEvent('popup')
  await dialog.getByRole('button', { name: /Оплатить 2\s520\s₽/ }).dblclick()
  const gateway = await opened
  await expect(gateway.getByText(/2\s520,00\s₽/)).toBeVisible()
  await gateway.getByRole('button', { name: 'Оплатить' }).click()

  await expect(dialog).toContainText(/Ожидаем зачисления:\s*2\s520\s₽/)
  await page.evaluate(() => (window.requestAnimationFrame = () => 0)) // he looks at another tab: nothing more is drawn here
  await expectOrderAfterCrediting(page, login)
  await expect(dialog).toBeHidden()
  expect(await sentPayments(request, login)).toMatchObject([{ amount: 2520, currency: 'RUB', source: 'CP_MODAL' }])
  expect(await control(request, 'requests', { login, method: 'SampleServiceHttpClient.order' })).toHaveLength(2)
})

test('a gateway that leads back to the order closes its window: the order goes out where it was begun', async ({
  page,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  // A bank may send this header: its window then forgets who has opened it.
  await page.context().route('**/gateway/pay', async (route) => {
    const response = await route.fetch()
    const headers = { ...response.headers(), 'cross-origin-opener-policy': 'same-origin' }
    await route.fulfill({ response, headers })
  })
  const gateway = await goToBank(dialog)
  await gateway.getByRole('button', { name: 'Оплатить' }).waitFor()
  expect(await gateway.evaluate(() => window.opener)).toBeNull()
  await gateway.evaluate(() => location.assign('/main/order'))
  await expect.poll(() => gateway.isClosed()).toBe(true)
})

test('a phone that drops the page during the payment drops the order, and tells its owner alone', async ({
  page,
  login,
  loginOf,
}) => {
  await setFeatures(page, 'dev/kit')
  await control(page.request, 'customer', { login, money: { balance: 0 } })
  const lose = async (next: string) => {
    await signIn(page, login, '/main/order')
    await order(page)
    await page.getByRole('dialog', { name: 'Пополнение баланса' }).waitFor()
    await page.goto('about:blank') // the open page would load itself anew for the other account
    await signIn(page, next, '/main/order')
    await page.getByRole('button', { name: 'Order', exact: true }).waitFor()
  }
  await lose(loginOf('cloud'))
  await expect(page.getByText('Заказ не отправлен')).toBeHidden()
  await lose(login)
  await seeToast(page, 'Заказ не отправлен')
  await control(page.request, 'customer', { login, money: { balance: 30_000 } })
  await order(page)
  await expect(page.getByText('Ordered: 1')).toBeVisible()
  await expect(page.getByText('Заказ не отправлен')).toBeHidden() // he would repeat it once more
})

test('who has paid in his bank hears of it, although the phone has dropped the page', async ({
  page,
  context,
  login,
}) => {
  await signIn(page, login, '/pay/ru/type/sbp')
  const link = page.getByRole('link', { name: 'Оплатить в приложении банка' })
  await expect(link).toHaveAttribute('href', /gateway/)
  const bank = await context.newPage()
  await bank.goto((await link.getAttribute('href'))!)
  await bank.getByRole('button', { name: 'Оплатить' }).click()
  await endJobs(page.request, login)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Платеж успешно завершён' })).toBeVisible()
})

test('a payment that takes long to begin still gets its gateway, and what goes wrong there is told', async ({
  page,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  // In real time: after five seconds the browser no longer counts a new window as the click's.
  await control(request, 'rule', { login, method: create, delay: 6000 })
  const cancel = (await goToBank(dialog)).getByRole('button', { name: 'Отменить' })
  await cancel.waitFor()
  await page.clock.runFor(11_000)
  await cancel.click()

  await expect(dialog.getByRole('alert')).toContainText('Произошла ошибка при')
  await dialog.getByRole('button', { name: 'повторите попытку' }).click()
  await expect(dialog.getByRole('button', { name: /Оплатить 2\s520\s₽/ })).toBeEnabled()
  await expect(dialog.getByText('Если вы уже оплатили')).toBeHidden() // he has cancelled it
})

test('a foreign sum is converted anew for every attempt, and never without a rate', async ({
  page,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('ЮMoney').click()
  const rates = await holdReply(request, login, 'getExchangeRates')
  const balance = await holdReply(request, login, 'getBalance')
  await dialog.getByRole('button', { name: 'Украина' }).click()
  await dialog.getByRole('textbox', { name: 'Сумма' }).fill('100')
  await dialog.getByRole('button', { name: 'Оплатить', exact: true }).click()
  const pay = dialog.getByRole('button', { name: /Оплатить 40\s₴/ })
  await rates.release()
  await expect(pay).toBeAttached()
  await balance.release()
  await seeToast(page, 'Проверьте сумму') // it was not there when he pressed
  await dialog.getByRole('button', { name: 'Россия' }).click()
  await expect(dialog.getByRole('radio', { name: 'ЮMoney' })).toBeChecked()
  await dialog.getByRole('button', { name: 'Украина' }).click()

  await control(request, 'rule', { login, method: create, code: 'INVALID_AMOUNT' })
  await pay.click()
  await expect(page.getByText('Неправильная сумма')).toBeVisible()
  await control(request, 'rule', { login, method: 'getExchangeRates', body: { rate: [] } })
  await pay.click()
  await seeToast(page, 'Не удалось узнать курс валюты')
  // The rate is back, and the customer sees the sum before it is sent.
  await dialog.getByRole('button', { name: 'Оплатить', exact: true }).click()
  await pay.click()
  await expect(dialog).toContainText('Ожидаем зачисления')
  const sent = { amount: 40, currency: 'UAH' }
  expect(await sentPayments(request, login)).toMatchObject([sent, sent])
  await dialog.getByRole('button', { name: 'Закрыть' }).click()
  await seeToast(page, 'Заказ не отправлен')
})

test('the QR code is gone as soon as the amount changes; once it is paid the order goes on', async ({
  page,
  context,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('СБП (QR-код)').click()
  const code = dialog.getByRole('link', { name: 'Оплатить в приложении банка' })
  await expect(code).toBeInViewport({ ratio: 1 })
  const old = await code.getAttribute('href')
  await dialog.getByRole('textbox', { name: 'Сумма' }).press(lineEnd)
  await page.keyboard.type('0')
  expect(await code.count()).toBe(0)

  await expect(code).toBeVisible()
  expect(await code.getAttribute('href')).not.toBe(old)
  const opened = context.waitForEvent('page')
  await code.click()
  const bank = await opened
  await expect(bank.getByText(/25\s200,00\s₽/)).toBeVisible()
  await bank.getByRole('button', { name: 'Оплатить' }).click()
  await expectOrderAfterCrediting(page, login)
})

test('while a linked card is charged the dialog stays, and the order waits for the confirmation', async ({
  page,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('Привязанная карта').click()
  await control(request, 'rule', { login, method: create, code: 'LINKED_CARD_CHARGING_FAILED' })
  const pay = dialog.getByRole('button', { name: /^Оплатить/ })
  await dialog.getByRole('textbox', { name: 'Сумма' }).press('Enter') // hides a phone's keyboard, and charges nobody
  await pay.press('Enter')
  await seeToast(page, 'Не удалось завершить оплату привязанной картой')
  expect(await sentPayments(request, login)).toHaveLength(1)
  await expect(pay).toBeFocused()

  const charge = await holdReply(request, login, create)
  const status = await holdReply(request, login, 'getStatus')
  await pay.click()
  await expect(dialog.getByRole('button', { name: 'Закрыть' })).toBeDisabled()
  // An answered charge is no doubtful one, not even while the form fades.
  await page.evaluate(() => {
    const isDoubted = () => document.querySelector('[role=dialog]')?.textContent?.includes('Ответ банка не получен')
    const look = () => isDoubted() && (document.title = 'doubted')
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true })
  })
  await charge.release()
  await expect(dialog).toContainText('Ожидаем зачисления')
  expect(await page.title()).not.toBe('doubted')
  expect(await control(request, 'requests', { login, method: 'order' })).toHaveLength(1)

  await control(request, 'rule', { login, method: 'order', code: 'INSUFFICIENT_FUNDS' })
  await status.release()
  await seeToast(page, 'Платеж выполнен, но средств для заказа пока не хватает')
  await expect(dialog).toBeHidden()
})

test('a linked card whose answer is lost stays locked until the balance is read; money that is there brings the order', async ({
  page,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('Привязанная карта').click()
  const pay = dialog.getByRole('button', { name: /^Оплатить/ })
  await control(request, 'rule', { login, method: create, status: 500 })
  await pay.click()
  await expect(dialog.getByRole('alert')).toContainText('Ответ банка не получен')
  await expect(pay).toBeDisabled()
  await dialog.getByText('Банковская карта').click()
  await expect(dialog.getByRole('alert')).toContainText('Если вы уже оплатили')
  await dialog.getByText('Привязанная карта').click()
  await dialog.getByRole('button', { name: 'Проверить баланс' }).click()
  await expect(dialog.getByRole('alert')).toContainText('Деньги пока не поступили')
  // The warning comes again in a new dialog, also after he has chosen his own account among the linked ones.
  for (const again of ['Top up', 'Order']) {
    await dialog.getByRole('button', { name: 'Закрыть' }).click()
    await page.getByLabel('Linked account').fill(login)
    await page.getByRole('button', { name: again, exact: true }).click()
    await dialog.getByText('Привязанная карта').click()
    await expect(dialog.getByRole('alert')).toContainText('Деньги пока не поступили')
  }

  await control(request, 'rule', { login, method: create, status: 500, hold: true })
  await pay.click()
  await expect.poll(() => callCount(request, login, create)).toBe(2)
  await control(request, 'customer', { login, money: { balance: 15_000.2 } }) // a service has been charged meanwhile
  await control(request, 'event', { login, name: 'customer.cp.cache.generate' }) // the page sees the money before the answer
  await expect(page.getByText(/15\s000,20\s₽/).first()).toBeAttached()
  await control(request, 'release', { login })
  await expect(page.getByText('Ordered: 1')).toBeVisible()
})

test('a linked card that is being charged is known in another tab and after a new sign-in; money from elsewhere is not paid again', async ({
  page,
  context,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  const linkedCard = dialog.getByText('Привязанная карта')
  await linkedCard.click()
  const other = await context.newPage()
  await other.goto('/main/order')
  await order(other)
  await other.getByText('Привязанная карта').click()

  const charge = await holdReply(request, login, create)
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await charge.asked()
  await expect(other.getByRole('alert')).toContainText('Ответ банка не получен')
  await control(request, 'customer', { login, money: { balance: 12_480.5 } }) // the bank takes its time
  await page.goto('/logout')
  await page.waitForURL('/login')
  await signIn(page, login, '/main/order')
  await order(page)
  await linkedCard.click()
  await expect(dialog.getByRole('alert')).toContainText('Деньги пока не поступили')

  await control(request, 'customer', { login, money: { balance: 30_000 } })
  await control(request, 'rule', { login, method: 'getBalance', delay: 2000 }) // a slow line
  await dialog.getByText('Банковская карта').click()
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await expect(page.getByText('Ordered: 1')).toBeVisible()
  expect(await sentPayments(request, login)).toHaveLength(1)
})

test('an order whose page was reloaded before its answer is told of before the next one', async ({
  page,
  request,
  login,
}) => {
  await setFeatures(page, 'dev/kit')
  await signIn(page, login, '/main/order')
  const reply = await holdReply(request, login, 'order')
  await order(page)
  await reply.asked()
  await page.reload()
  await order(page)
  await seeToast(page, 'мог быть принят')
  expect(await control(request, 'requests', { login, method: 'order' })).toHaveLength(1)
  await order(page)
  await expect(page.getByText('Ordered: 1')).toBeVisible()
})

test('whoever leaves a payment that was begun is told that the order was not sent', async ({ page, login }) => {
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('СБП (QR-код)').click()
  await expect(dialog.getByRole('link', { name: 'Оплатить в приложении банка' })).toBeVisible()
  await page.clock.runFor(11_000) // time enough to scan and pay
  await dialog.getByText('Банковская карта').click()
  await expect(dialog).toContainText('Если вы уже оплатили')
  await dialog.getByRole('button', { name: 'Закрыть' }).click()
  await seeToast(page, 'Если вы уже оплатили')
  await page.clock.runFor(20_000)
  await seeToast(page, 'Если вы уже оплатили') // until he has closed it

  await page.reload()
  await order(page)
  await expect(dialog).toContainText('Если вы уже оплатили')
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await expect(dialog).toContainText('Ожидаем зачисления')
  await dialog.getByRole('button', { name: 'Выберите другой способ' }).click()
  await page.clock.runFor(11_000) // the bank's window is still open
  await expect(dialog).toContainText('Если вы уже оплатили')
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await expect(dialog).toContainText('Ожидаем зачисления')
  await page.evaluate('CP.$app.$router.push("/ftp")')
  await seeToast(page, 'Заказ не отправлен. Повторите его')
})

for (const method of [create, 'getStatus'])
  test(`a linked card whose dialog is taken away while it is charged is told of (${method})`, async ({
    page,
    request,
    login,
  }) => {
    const dialog = await openPaymentDialog(page, login)
    await dialog.getByText('Привязанная карта').click()
    const reply = await holdReply(request, login, method)
    await dialog.getByRole('button', { name: /^Оплатить/ }).click()
    await reply.asked()
    await page.evaluate('CP.$app.$router.push("/ftp")')
    await expect(dialog).toBeHidden()
    await reply.release()
    await seeToast(page, 'Платеж отправлен')
    expect(await control(request, 'requests', { login, method: 'order' })).toHaveLength(1)
  })

for (const isOpen of [false, true])
  test(`money that comes after its dialog was closed brings the order once the next one ${isOpen ? 'warns of it' : 'opens'}`, async ({
    page,
    request,
    login,
  }) => {
    const dialog = await openPaymentDialog(page, login)
    const bank = await goToBank(dialog)
    await dialog.getByRole('button', { name: 'Закрыть' }).click()
    const methods = await holdReply(request, login, 'getMethods')
    await order(page)
    await methods.asked() // an order that finds the money needs no dialog
    if (isOpen) {
      await methods.release()
      await page.clock.runFor(11_000)
      await expect(dialog).toContainText('Если вы уже оплатили')
    }
    await bank.getByRole('button', { name: 'Оплатить' }).click()
    await endJobs(request, login)
    if (!isOpen) await methods.release()
    await expect(page.getByText('Ordered: 1')).toBeVisible()
    expect(await sentPayments(request, login)).toHaveLength(1)
  })

for (const balance of [{ status: 500 }, { lose: 'content' as const }])
  test(`an earlier payment is told of where the balance doesn't show it (${Object.keys(balance)[0]})`, async ({
    page,
    request,
    login,
  }) => {
    const dialog = await openPaymentDialog(page, login)
    await goToBank(dialog)
    await expect(dialog).toContainText('Ожидаем зачисления')
    await dialog.getByRole('button', { name: 'Закрыть' }).click()
    await control(request, 'rule', { login, method: 'getStatus', body: { status: 'CONFIRMED' }, times: 9 })
    await control(request, 'rule', { login, method: 'getBalance', ...balance, times: 9 })
    await page.getByRole('button', { name: 'Order', exact: true }).click()
    await seeToast(page, 'Платеж выполнен, средства зачислены')
  })

test('money that two tabs wait for brings the order of the one that has paid', async ({
  page,
  context,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  const bank = await goToBank(dialog)
  const other = await context.newPage()
  await other.goto('/main/order')
  await order(other)
  await page.clock.runFor(11_000)
  await expect(other.getByRole('alert')).toContainText('Если вы уже оплатили')
  await bank.getByRole('button', { name: 'Оплатить' }).click()
  await expectOrderAfterCrediting(page, login)
  await seeToast(other, 'Платеж выполнен, средства зачислены')
  expect(await control(request, 'requests', { login, method: 'order' })).toHaveLength(3)
})

test('a linked card is free again once its bank has refused, also after the dialog was closed', async ({
  page,
  request,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  const location = { payment_id: 77, method: 'NONE' }
  await control(request, 'rule', { login, method: create, body: { location } })
  await dialog.getByText('Привязанная карта').click()
  await dialog.getByRole('button', { name: /^Оплатить/ }).click()
  await expect(dialog).toContainText('Ожидаем зачисления')
  await dialog.getByRole('button', { name: 'Закрыть' }).click()

  await control(request, 'rule', { login, method: 'getStatus', body: { status: 'CANCELED' }, times: 9 })
  await control(request, 'rule', { login, method: 'getBalance', status: 500, times: 9 })
  await order(page)
  await dialog.getByText('Привязанная карта').click()
  await expect(dialog.getByRole('button', { name: /^Оплатить/ })).toBeEnabled()
  await expect(dialog.getByRole('alert')).toBeHidden()
})

test('a QR code that is paid after another method was chosen still brings the order', async ({
  page,
  context,
  login,
}) => {
  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('СБП (QR-код)').click()
  const opened = context.waitForEvent('page')
  await dialog.getByRole('link', { name: 'Оплатить в приложении банка' }).click()
  await dialog.getByText('Банковская карта').click()
  await (await opened).getByRole('button', { name: 'Оплатить' }).click()
  await expectOrderAfterCrediting(page, login)
})

test('a tile pays in its own currency, and who has left the form is taken to no gateway', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/pay')
  await page.getByRole('link', { name: 'Безналичный способ (Украина)' }).click()
  await page.getByRole('combobox', { name: 'Итого к оплате:' }).fill('1000')
  const creation = await holdReply(request, login, create)
  const opened = page.waitForEvent('popup')
  await page.getByRole('button', { name: /^Получить/ }).click()
  const bill = await opened
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Россия' })).toBeVisible()
  await creation.release()
  await expect.poll(() => bill.isClosed()).toBe(true)
  expect(await sentPayments(request, login)).toMatchObject([{ amount: 1000, currency: 'UAH' }])
})

test('a receipt names its payer as another device has corrected him, once he has been shown', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/pay/ru/type/receipt')
  await page.getByLabel('Адрес плательщика').fill('Псков, ул. Ленина, 1')
  await control(request, 'customer', { login, fullName: 'Климова-Орлова Вера' })
  const press = () => page.getByRole('button', { name: /^Получить/ }).click()
  await press()
  await seeToast(page, 'Данные тем временем изменили')
  expect(await sentPayments(request, login)).toEqual([])
  await press()
  const receipt = { name: 'Климова-Орлова Вера', address: 'Псков, ул. Ленина, 1' }
  await expect.poll(() => sentPayments(request, login)).toMatchObject([{ receipt }])

  const dialog = await openPaymentDialog(page, login)
  await dialog.getByText('Квитанция в банке').click()
  await expect(dialog.getByLabel('Адрес плательщика')).not.toHaveValue('')
  await dialog.getByLabel('ФИО плательщика').fill('Орлов Пётр')
  await control(request, 'customer', { login, postalAddress: 'Псков, ул. Мира, 2' })
  const opened = page.waitForEvent('popup')
  await press()
  await seeToast(page, 'Данные тем временем изменили')
  await expect.poll(async () => (await opened).isClosed()).toBe(true)
  expect(await sentPayments(request, login)).toHaveLength(1)
  await control(request, 'rule', { login, method: 'getPayers', body: {} })
  await press()
  const corrected = { name: 'Орлов Пётр', address: 'Псков, ул. Мира, 2' }
  await expect.poll(() => sentPayments(request, login)).toMatchObject([{ receipt }, { receipt: corrected }])
})

const languages = {
  ru: { amount: 'Итого к оплате:', pay: /^(Оплатить|Получить)/, bank: 'Оплатить в приложении банка', back: 'Назад' },
  en: { amount: 'Total to pay:', pay: /^(Pay|Get)/, bank: "Pay in your bank's app", back: 'Back' },
}
for (const language of ['ru', 'en'] as const)
  test(`on a phone every method's form can be filled in and sent (${language})`, async ({ page, context, login }) => {
    const texts = languages[language]
    await page.setViewportSize({ width: 360, height: 740 })
    const device = await context.newCDPSession(page)
    await device.send('Emulation.setTouchEmulationEnabled', { enabled: true })
    await context.addCookies([{ name: 'zorun_language', value: language, domain: 'localhost', path: '/' }])
    await context.route('**/gateway/pay*', (route) => route.fulfill({ status: 204 })) // the page stays
    await signIn(page, login, '/pay')
    const tiles = page.getByRole('main').locator('a[href*="/type/"]')
    await expect(tiles).toHaveCount(13)

    for (let index = 0; index < 13; index++) {
      await tiles.nth(index).click()
      await page.getByRole('combobox', { name: texts.amount }).fill('500')
      const address = page.url()
      expect(await page.evaluate(() => document.documentElement.scrollWidth), address).toBe(360)
      const sent = context.waitForEvent('request', (asked) => asked.url().includes('/gateway/pay'))
      if (address.endsWith('sbp')) await page.getByRole('link', { name: texts.bank }).click()
      else await page.getByRole('button', { name: texts.pay }).click()
      await sent
      await page.getByRole('button', { name: texts.back }).click()
    }
    await device.detach() // or the next test, which gets the same page, has a touch screen too
  })

/** A payment without the address of its gateway. */
const nowhere = { location: { payment_id: 1 } }

test('the gateway leads back to the payment section, which says how it went', async ({ page, loginOf }) => {
  await control(page.request, 'rule', { login: loginOf('cloud'), method: 'activate', status: 0 })
  await signIn(page, loginOf('cloud'), '/pay?bonus=15&x=1')
  await expect(page).toHaveURL('/pay?x=1')
  await expect.poll(() => callCount(page, loginOf('cloud'), 'activate')).toBe(2)
  await page.getByRole('link', { name: 'Банковская карта' }).first().click()
  const amount = page.getByRole('combobox', { name: 'Итого к оплате:' })
  await expect(amount).toHaveValue('640')
  await amount.fill('777')
  await page.getByRole('checkbox', { name: 'Сформировать закрывающие документы' }).check()
  const pay = page.getByRole('button', { name: 'Оплатить банковской картой' })
  // Not by a rule: the QR code beside the form orders a payment of its own, and may come first.
  await page.route('**/v1/payment', async (route) => {
    if (!route.request().postData()?.includes('payselection')) return route.fallback()
    await route.fulfill({ response: await route.fetch(), json: nowhere })
  })
  await pay.click()
  await expect(page.getByText('Не удалось перейти к оплате')).toBeVisible()
  await page.unroute('**/v1/payment')
  await pay.dblclick()
  await expect(page.getByRole('button', { name: 'Отменить' })).toBeVisible()
  await page.goBack()
  await seeToast(page, 'Если вы уже оплатили') // until the money is there, the panel goes on asking for it
  await expect(amount).toHaveValue('777')
  await expect(page.getByRole('checkbox', { name: 'Сформировать закрывающие документы' })).toBeChecked()
  await expect(pay).toHaveText(/777\s₽/)
  await page.goForward()
  await page.getByRole('button', { name: 'Оплатить', exact: true }).click()

  await expect(page.getByRole('heading', { name: 'Платеж успешно завершён' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'К созданию VPS' })).toBeVisible()
  await expect(page.getByText('Закрывающие документы формируются')).toBeVisible()
  const sent = await sentPayments(page.request, loginOf('cloud'))
  const order = { amount: 777, account_type: 'ORG', source: 'CP_PAY' }
  expect(sent.filter((payment) => 'payselection' in (payment as object))).toMatchObject([order, order])
})

test('a linked account is topped up from here; when it refuses, the own session goes on', async ({
  page,
  login,
  loginOf,
}) => {
  await page.clock.install()
  await setFeatures(page, 'dev/kit')
  await signIn(page, login, '/main/order')
  await page.getByLabel('Linked account').fill(loginOf('cloud'))
  const refusal = { login: loginOf('cloud'), method: 'getBalance', status: 401 }
  await control(page.request, 'rule', refusal)
  await page.getByRole('button', { name: 'Top up' }).click()
  await expect(page.getByText(`Нет доступа к аккаунту ${loginOf('cloud')}`)).toBeVisible()

  await control(page.request, 'rule', { ...refusal, hold: true })
  await page.getByRole('button', { name: 'Top up' }).click()
  await expect.poll(() => callCount(page, loginOf('cloud'), 'getBalance')).toBe(2)
  await page.clock.runFor(3000)
  const dialog = page.getByRole('dialog', { name: 'Пополнение баланса аккаунта' })
  await expect(dialog.getByRole('textbox', { name: 'Сумма' })).toBeVisible()
  await control(page.request, 'release', { login: loginOf('cloud') })
  await dialog.getByRole('button', { name: /^3 месяца/ }).click()
  await dialog.getByText('Привязанная карта').click()
  const pay = dialog.getByRole('button', { name: /Оплатить 1\s920\s₽/ })
  // Money that has come from elsewhere is not taken for a charge that has failed.
  await control(page.request, 'customer', { login: loginOf('cloud'), money: { balance: 900_000 } })
  await control(page.request, 'rule', { login, method: create, status: 500 })
  await pay.click()
  await dialog.getByRole('button', { name: 'Проверить баланс' }).click()
  await expect(dialog.getByRole('alert')).toContainText('Деньги пока не поступили')
  await pay.dblclick()
  await expect(dialog).toBeHidden()
  const payment = { amount: 1920, customer_identifier: loginOf('cloud') }
  expect(await sentPayments(page.request, login)).toMatchObject([payment, payment])
})

test('a payment dialog above another one has its own title and recipient', async ({
  page,
  request,
  login,
  loginOf,
}) => {
  await setFeatures(page, 'dev/kit')
  await control(request, 'customer', { login, money: { balance: 12_480.5 } })
  await signIn(page, login, '/main/order')
  await page.getByLabel('Linked account').fill(loginOf('cloud'))
  await order(page)
  await expect(page.getByRole('textbox', { name: 'Сумма' })).toBeVisible()
  await page.locator('button', { hasText: 'Top up' }).dispatchEvent('click')
  const dialog = page.getByRole('dialog', { name: 'Пополнение баланса аккаунта' })
  await dialog.getByText('Привязанная карта').click()
  await dialog.getByRole('button', { name: /^Оплатить \d/ }).click()
  await expect(dialog).toBeHidden()
  expect(await sentPayments(request, login)).toMatchObject([{ customer_identifier: loginOf('cloud') }])
})

test('a page that stays open goes on asking for what a year costs, but for a sum that is being paid', async ({
  page,
  request,
  login,
}) => {
  await page.clock.install()
  await signIn(page, login, '/pay/ru/type/bill')
  const amount = page.getByRole('combobox', { name: 'Итого к оплате:' })
  await expect(amount).toHaveValue(/\d/)
  const earlier = await amount.inputValue()
  const bill = await holdReply(request, login, create)
  await page.getByRole('button', { name: /^Получить счёт/ }).click()
  await bill.asked()
  const priced = page.waitForResponse(/calculator/)
  await control(request, 'customer', { login, dailyRate: 200 }) // a larger plan, ordered elsewhere
  await page.clock.fastForward(301_000) // `runFor` would let the toast run out as well
  await priced
  await expect(amount).toHaveValue(earlier)
  await bill.release()
  await seeToast(page, 'Стоимость услуг изменилась')
  expect(Number(await amount.inputValue())).toBeGreaterThan(2 * Number(earlier))
  await expect(page.getByText('1 год хостинга')).toBeVisible()
})

test('money that arrives replaces no QR code: it may have paid this one', async ({ page, request, context, login }) => {
  await control(request, 'customer', { login, money: { balance: -500 } })
  await page.clock.install()
  await signIn(page, login, '/pay/ru/type/sbp')
  const link = page.getByRole('link', { name: 'Оплатить в приложении банка' })
  await expect(link).toHaveAttribute('href', /gateway/)
  const codes = await callCount(page, login, create)
  const bank = await context.newPage()
  await bank.goto((await link.getAttribute('href'))!)
  await bank.getByRole('button', { name: 'Оплатить' }).click()
  await endJobs(request, login)
  await expect(async () => {
    await page.clock.runFor(2000)
    await expect(page.getByRole('heading', { name: 'Платеж успешно завершён' })).toBeVisible({ timeout: 200 })
  }).toPass({ intervals: [200] })
  expect(await callCount(page, login, create)).toBe(codes)
})
