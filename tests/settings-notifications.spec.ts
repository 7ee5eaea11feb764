import type { Page } from '@playwright/test'
import { control, expect, holdReply, pay, seeToast, signIn, test } from './provider'

const contacts = '/settings/info/contacts'
const switchOf = (page: Page, name: string) => page.getByRole('switch', { name })

test('switches flipped against a slow back end, one save refused, are after a reload as the screen said', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, contacts)
  const names = ['о средствах', 'о дополнительных', 'о состоянии', 'Маркетинговые', 'Звуковые', 'Push', 'PHP сессий']
  const read = () => Promise.all(names.map((name) => switchOf(page, name).isChecked()))
  const before = await read()
  const preferences = await holdReply(request, login, 'updatePreferences')
  const browser = await holdReply(request, login, 'setBrowserSettings')
  await control(request, 'rule', { login, method: 'updatePreferences', code: 'CODE_UNSPECIFIED' })

  for (const name of names) await switchOf(page, name).click()
  expect(await read()).toEqual(before.map((isOn) => !isOn))
  await Promise.all([preferences.release(), browser.release()])

  await expect(page.locator('.v-switch--loading')).toHaveCount(0)
  const allButTheSecond = before.map((isOn, index) => (index === 1 ? isOn : !isOn))
  await expect.poll(read).toEqual(allButTheSecond)
  await seeToast(page, 'Что-то пошло не так')
  await page.reload()
  expect(await read()).toEqual(allButTheSecond)
})

test('the bot is added through its link; a refused change keeps what is connected', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, contacts)
  const invitation = page.getByRole('link', { name: 'Открыть бота в Telegram' })
  await expect(switchOf(page, 'Не дублировать')).toBeDisabled()
  await page.getByRole('button', { name: 'Добавить в группу' }).click()
  const link = (await invitation.getAttribute('href'))!
  await expect.poll(() => control(request, 'sockets', { login })).toMatchObject([{ logins: 1 }])
  await request.get(link)
  await expect(switchOf(page, 'Получать уведомления')).toBeChecked()

  await control(request, 'rule', { login, method: 'setSmsSettings', lose: true })
  await switchOf(page, 'Не дублировать').click()
  await expect(switchOf(page, 'Не дублировать')).toBeChecked()
  await expect(page.getByText('При отправке запроса')).toHaveCount(0)

  await control(request, 'rule', { login, method: 'setTelegramSettings', body: {} })
  await switchOf(page, 'Получать уведомления').click()
  await seeToast(page, 'Что-то пошло не так')
  await expect(switchOf(page, 'Получать уведомления')).toBeChecked()

  await control(request, 'rule', { login, method: 'removeTelegramUser', body: {} })
  await page.getByRole('button', { name: 'Удалить: Дежурные' }).click()
  const dialog = page.getByRole('dialog', { name: 'Удаление подключений' })
  await expect(dialog).toContainText(/Пользователь Дежурные <\d+> будет отключен/)
  await dialog.getByRole('button', { name: 'Удалить' }).click()
  await expect.poll(() => control(request, 'requests', { login, method: 'removeTelegramUser' })).toHaveLength(1)
  await dialog.getByRole('button', { name: 'Закрыть' }).click()

  await control(request, 'rule', { login, method: 'regenerateTelegramInviteLink', lose: true })
  await page.getByRole('button', { name: 'Отвязать всех' }).click()
  await dialog.getByRole('button', { name: 'Удалить' }).click()
  await expect(page.getByRole('link', { name: 'подключите бота' })).toBeVisible()
  await expect(invitation).not.toHaveAttribute('href', link)
})

test('emergency SMS without money: a closed payment leaves it off, a paid one asks again', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, money: { balance: 6 } })
  await page.clock.install()
  await signIn(page, login, contacts)
  const emergency = switchOf(page, 'Экстренные оповещения')
  const question = page.getByRole('dialog', { name: 'Экстренные уведомления по СМС' })
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })

  await emergency.click()
  await question.getByRole('button', { name: 'Включить' }).click()
  await payment.getByRole('button', { name: 'Закрыть' }).click()
  await expect(question).toBeHidden()
  await expect(emergency).not.toBeChecked()

  await emergency.click()
  await question.getByRole('button', { name: 'Включить' }).click()
  await pay(page, login, payment.getByRole('button', { name: /^Оплатить/ }), () =>
    expect(payment).toContainText('Платеж успешно завершён', { timeout: 500 }),
  )
  await payment.getByRole('button', { name: 'Закрыть' }).click()
  await expect(payment).toBeHidden()
  await question.getByRole('button', { name: 'Включить' }).click()
  await expect(question).toBeHidden()
  await expect(emergency).toBeChecked()

  await emergency.click()
  await question.getByRole('button', { name: 'Закрыть' }).click()
  await expect(emergency).toBeChecked()
})

test('emergency SMS whose reply is lost are reported as they stand', async ({ page, request, login }) => {
  await signIn(page, login, contacts)
  const emergency = switchOf(page, 'Экстренные оповещения')
  const enable = page.getByRole('button', { name: 'Включить', exact: true })
  await emergency.click()
  await control(request, 'rule', { login, method: 'setEmergencySms', status: 0 })
  await enable.click()
  await seeToast(page, 'мог быть принят')
  await control(request, 'rule', { login, method: 'setEmergencySms', lose: true })
  await enable.click()
  await seeToast(page, 'Статус СМС оповещения успешно изменен')
  await expect(enable).toBeHidden()
  await expect(emergency).toBeChecked()
})

test('the tenth extra address is the last, and none is added twice', async ({ page, loginOf }) => {
  await signIn(page, loginOf('company'), contacts)
  const add = page.getByRole('button', { name: 'Добавить', exact: true })
  const field = page.getByRole('textbox', { name: 'Дополнительный email' })
  const known = await page
    .getByRole('button', { name: /^Удалить: / })
    .first()
    .getAttribute('aria-label')
  await add.click()
  await field.fill(known!.replace('Удалить: ', '').toUpperCase())
  await field.press('Enter')
  await expect(page.getByText('Этот email уже добавлен')).toBeVisible()
  await field.fill(' tenth@mail.example ')
  await page.getByRole('button', { name: 'Добавить email адрес' }).click()
  await seeToast(page, 'Email добавлен')
  await expect(add).toBeHidden()

  await page.getByRole('button', { name: 'Удалить: tenth@mail.example' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(add).toBeVisible()
})
