import type { Page } from '@playwright/test'
import { control, expect, holdReply, pay, seeToast, signIn, test } from './provider'

const rowOf = (page: Page, login: string) => page.getByRole('main').getByRole('listitem').filter({ hasText: login })
const press = (page: Page, action: string, login: string) =>
  page.getByRole('button', { name: `${action}: ${login}` }).click()

test('an account is linked, switched to, topped up, renamed and removed while it is signed in', async ({
  page,
  request,
  loginOf,
}) => {
  const [main, other] = [loginOf('agency'), loginOf('email')]
  await page.clock.install()
  await signIn(page, main, '/multiaccounts')
  await expect(page.getByText('Нет подключенных аккаунтов')).toBeVisible()
  const form = page.getByRole('form', { name: 'Добавить аккаунт' })
  const add = form.getByRole('button', { name: 'Добавить аккаунт' })
  await form.getByLabel('Логин').fill(`${other} `) // by a phone's keyboard
  await form.getByLabel('Пароль').fill('wrong')
  await add.click()
  await expect(form.getByText('Неверный логин или пароль')).toHaveCount(2)
  await form.getByLabel('Пароль').fill(' demo-panel ')
  await add.click()
  await form.getByLabel('Код аутентификации').fill('999999')
  await add.click()
  await expect(form.getByText('Некорректный код аутентификации')).toBeVisible()
  await form.getByLabel('Код аутентификации').fill('123456')
  await add.click()
  await seeToast(page, `Аккаунт ${other} добавлен к группе`)
  await expect(form.getByLabel('Код аутентификации')).toBeHidden()

  await press(page, 'Переключиться на аккаунт', other)
  await expect(rowOf(page, other)).toHaveAttribute('aria-current', 'true')

  await press(page, 'Пополнить', other)
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Сумма' }).fill('1000')
  const thanks = dialog.getByRole('button', { name: 'Понятно, спасибо' })
  await pay(page, other, dialog.getByRole('button', { name: /^Оплатить/ }), () =>
    expect(thanks).toBeVisible({ timeout: 500 }),
  )
  await thanks.click()
  await expect(rowOf(page, other)).toContainText(/13\s480,50/)

  await press(page, 'Переименовать', other)
  await dialog.getByLabel('Псевдоним', { exact: true }).fill('Почта')
  await dialog.getByRole('button', { name: 'Переименовать' }).click()
  await expect(rowOf(page, other)).toContainText('Почта')

  const removal = await holdReply(request, main, 'detachFromGroup')
  await press(page, 'Удалить', other)
  await dialog.getByRole('button', { name: 'Удалить' }).click()
  await removal.asked()
  await expect(dialog).toContainText(`убрать аккаунт ${other} из группы`)
  await removal.release()
  await seeToast(page, 'Аккаунт успешно удален из группы')
  await expect(page).toHaveURL(/\/multiaccounts/)
  await expect(page.getByText('Нет подключенных аккаунтов')).toBeVisible()
  await expect(page.getByRole('banner')).toContainText(main)
})

test('a top-up goes on once the changed password is confirmed; a European account pays on its own page', async ({
  page,
  login,
  loginOf,
}) => {
  await signIn(page, login, '/multiaccounts')
  await press(page, 'Пополнить', loginOf('sms'))
  const dialog = page.getByRole('dialog', { name: 'Изменение пароля' })
  const confirm = dialog.getByRole('button', { name: 'Подтвердить новый пароль' })
  await dialog.getByLabel('Пароль', { exact: true }).fill('old')
  await confirm.click()
  await expect(dialog).toContainText('Неверный пароль')
  await dialog.getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await confirm.click()
  await dialog.getByLabel('Код аутентификации').fill('123456')
  await confirm.click()
  await page.getByRole('dialog', { name: 'Пополнение баланса' }).getByRole('button', { name: 'Закрыть' }).click()
  await expect(rowOf(page, loginOf('sms'))).not.toContainText('Подтвердить доступ')

  await press(page, 'Пополнить', loginOf('abroad'))
  await expect(page).toHaveURL(/\/pay/)
  await expect(page.getByRole('banner')).toContainText(loginOf('abroad'))
})

test('a refused removal keeps the row, and one whose reply is lost does not', async ({
  page,
  request,
  login,
  loginOf,
}) => {
  await signIn(page, login, '/multiaccounts')
  await control(request, 'rule', { login, method: 'detachFromGroup', code: 'INTERNAL_ERROR' })
  await control(request, 'rule', { login, method: 'detachFromGroup', lose: true })
  await press(page, 'Удалить', loginOf('free'))
  const remove = page.getByRole('dialog').getByRole('button', { name: 'Удалить' })
  await remove.click()
  await seeToast(page, 'Что-то пошло не так')
  await expect(rowOf(page, loginOf('free'))).toBeVisible()
  await remove.click()
  await seeToast(page, 'Аккаунт успешно удален из группы')
  await expect(rowOf(page, loginOf('free'))).toBeHidden()
  await expect(remove).toBeHidden()
})
