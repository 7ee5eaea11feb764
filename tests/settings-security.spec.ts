/** Password, second factor and passkeys: what the page says is what the sign-in then does. */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { totpCode } from '../demo-provider/account/totp'
import { callCount, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button } from './screen'

const path = '/settings/security/auth'
const applied = 'Настройки 2FA успешно применены'

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name })
const identity = (page: Page) => dialog(page, 'Подтвердите, что это вы')

const demandConfirmation = (page: Page, login: string, method: string, name: string[]) =>
  control(page.request, 'rule', {
    login,
    method,
    body: { error: { code: 'AUTH_VERIFICATION_REQUIRED', auth_verification_required_name: { name } } },
  })

async function confirmByPassword(page: Page) {
  await identity(page).getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await page.keyboard.press('Enter')
}

async function apply(page: Page, method: string) {
  await page.getByRole('radio', { name: method }).check()
  await button(page, 'Применить').click()
}

async function signInAnew(page: Page, login: string, password = 'demo-panel') {
  await page.goto('/logout')
  await page.getByLabel('Логин').fill(login)
  await page.getByLabel('Пароль', { exact: true }).fill(password)
  await button(page, 'Войти').click()
}

const stored = async (page: Page) => JSON.stringify(await page.context().storageState({ indexedDB: true }))

test('an authenticator app is connected, and its code opens the panel', async ({ page, login }) => {
  await signIn(page, login, path)
  await apply(page, 'TOTP')
  await confirmByPassword(page)
  const link = await page.getByRole('link', { name: 'QR-код' }).getAttribute('href')
  const secret = new URL(link!).searchParams.get('secret')!

  const code = page.getByRole('textbox', { name: 'Введите код из приложения' })
  await code.fill('000000')
  await expect(page.getByText('Неверный код')).toBeVisible()
  await expect(code).toHaveValue('')

  // The last digit and Enter send once; the codes come although they need a confirmation of their own.
  await demandConfirmation(page, login, 'getBackupCodes', ['2fa_totp'])
  const held = await holdReply(page.request, login, 'enableMethod')
  await page.keyboard.type(totpCode(secret))
  await page.keyboard.press('Enter')
  await held.release()
  await identity(page).getByLabel('Код подтверждения').fill(totpCode(secret))
  await expect(page.getByText('Одноразовые коды восстановления')).toBeVisible()
  expect(await callCount(page, login, 'enableMethod')).toBe(2)

  const download = page.waitForEvent('download')
  await button(page, 'Скачать TXT файл').click()
  expect((await download).suggestedFilename()).toBe('zorun-backup-codes.txt')
  const codes = (await readFile(await (await download).path(), 'utf8')).split('\n')
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText(codes.map((text, at) => `${at + 1}. ${text}`))
  await button(page, 'Я все сохранил').click()
  await expect(page.getByRole('radio', { name: /TOTP.*сейчас/ })).toBeChecked()
  expect(await stored(page)).not.toMatch(new RegExp(`${secret}|${codes[0]}`))

  await signInAnew(page, login)
  await expect(page.getByRole('heading', { name: 'Введите код аутентификации' })).toBeVisible()
  await page.keyboard.type(totpCode(secret))
  await expect(page).toHaveURL('/main')
})

test('an app counts as connected only when its own codes open the account', async ({ page, login }) => {
  await signIn(page, login, path)
  const laptop = await page.context().browser()!.newPage()
  await signIn(laptop, login, path)
  async function connect(device: Page) {
    const link = await device.getByRole('link', { name: 'QR-код' }).getAttribute('href')
    const code = totpCode(new URL(link!).searchParams.get('secret')!)
    await device.getByRole('textbox', { name: 'Введите код из приложения' }).fill(code)
  }
  // Both have a QR code on the screen.
  await apply(page, 'TOTP')
  await confirmByPassword(page)
  await expect(page.getByRole('link', { name: 'QR-код' })).toBeVisible() // the secret given last counts
  await apply(laptop, 'TOTP')
  await connect(laptop)
  await expect(laptop.getByText('Одноразовые коды восстановления')).toBeVisible()
  await connect(page)
  await seeToast(page, 'уже подключено другое приложение')
  await laptop.close()
})

test('recovery codes: refused, confirmed, read once more', async ({ page, loginOf }) => {
  const login = loginOf('totp')
  await signIn(page, login, path)
  await button(page, 'Показать коды восстановления').click()
  await identity(page).getByLabel('Код подтверждения').fill('000000')
  await expect(page.getByText('Некорректный код')).toBeVisible()
  await button(page, 'Ввести код восстановления').click()
  await expect(page.getByLabel('Код восстановления', { exact: true })).toBeFocused()
  await page.keyboard.type('zorun-4210')
  await control(page.request, 'rule', { login, method: 'verifyAuthentification', lose: true })
  await page.keyboard.press('Enter')
  await seeToast(page, 'мог быть принят')
  await identity(page).getByRole('button', { name: 'Подтвердить' }).click() // it is spent by now
  await expect(dialog(page, 'Список кодов восстановления').getByRole('listitem')).toHaveCount(9)
  expect(await callCount(page, login, 'getBackupCodes')).toBe(2)
})

test('a confirmation that is given up changes nothing; who has lost the method gets to the support', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('email')
  await signIn(page, login, path)
  await apply(page, 'Отключена')
  await identity(page).getByRole('button', { name: 'Закрыть' }).click()
  await expect(identity(page)).toBeHidden()
  await expect(page.getByRole('radio', { name: /Email.*сейчас/ })).toBeVisible()
  expect(await callCount(page, login, 'disableCurrentMethod')).toBe(1)

  await button(page, 'Применить').click()
  await button(page, 'Восстановить доступ').click()
  await button(page, 'Назад').last().click()
  await button(page, 'Восстановить доступ').click()
  await button(page, 'Написать в поддержку').click()
  await expect(page.locator('textarea').first()).toHaveValue(/^Здравствуйте!\n\nПрошу отключить/)
})

test('the paid method is ordered once however often it is pressed, and a lost reply is found out', async ({
  page,
  login,
}) => {
  await signIn(page, login, path)
  const held = await holdReply(page.request, login, 'enableMethod')
  await apply(page, 'SMS')
  await page.keyboard.press('Enter')
  await held.release()
  await confirmByPassword(page)
  await seeToast(page, applied)
  expect(await callCount(page, login, 'enableMethod')).toBe(2)

  await control(page.request, 'rule', { login, method: 'enableMethod', lose: true })
  await apply(page, 'Email')
  await seeToast(page, applied)
  await expect(page.getByRole('radio', { name: /Email.*сейчас/ })).toBeChecked()
})

test('a failed first load can be repeated; a method that is not available says why', async ({ page, loginOf }) => {
  const login = loginOf('free')
  await signIn(page, login, '/settings/security/ip')
  await expect(page.getByRole('radio', { name: 'Черный список' })).toBeChecked()
  await page.route('**/v1/2fa/methods', (route) => route.fulfill({ status: 400 }))
  await page.getByRole('link', { name: 'Аутентификация' }).click()
  await expect(page.getByText('Не удалось загрузить данные')).toBeVisible()
  await page.unrouteAll()
  await button(page, 'Повторить').click()
  await page.getByRole('radio', { name: 'SMS' }).check()
  // The methods load anew when the page is shown again; the choice stays.
  await page.getByRole('link', { name: 'Блокировка по IP' }).click()
  await expect(page.getByRole('radio', { name: 'Черный список' })).toBeVisible()
  const reload = page.waitForResponse('**/v1/2fa/methods')
  await page.getByRole('link', { name: 'Аутентификация' }).click()
  await (await reload).finished()
  await expect(page.getByText('Способ не входит в ваш тариф.')).toBeVisible()
  await expect(button(page, 'Применить')).toBeDisabled()
})

test('a passkey is added, opens the panel, and confirms its own removal', async ({ page, login }) => {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('WebAuthn.enable')
  await devTools.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
    },
  })
  await signIn(page, login, path)
  await button(page, 'Управление ключами').click()
  await button(page, 'Добавить ключ').click()
  await seeToast(page, 'Ключ успешно добавлен')
  await button(page, 'Добавить ключ').click()
  await seeToast(page, 'Данный ключ уже добавлен')
  await button(page, 'Изменить комментарий: Passkey').click()
  await page.getByLabel('Комментарий', { exact: true }).fill('Ноутбук')
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Комментарий изменен')

  await page.goto('/logout')
  await button(page, 'Войти с помощью Passkey').click()
  await expect(page).toHaveURL('/main')

  await page.goto(path)
  await expect(page.getByText('Добавлен 1 ключ')).toBeVisible()
  await button(page, 'Управление ключами').click()
  await button(page, 'Удалить: Ноутбук').click()
  await button(page, 'Удалить').click()
  await expect(button(page, 'Подтвердить с помощью Passkey')).toBeVisible()
  await control(page.request, 'rule', { login, method: 'deletePasskey', lose: true })
  await button(page, 'Подтвердить с помощью Passkey').click()
  await seeToast(page, 'Ключ успешно удален')
  await expect(dialog(page, 'Управление ключами').getByText('Нет ключей')).toBeVisible()
})

test('a changed password opens the panel, and the history shows both', async ({ page, login }) => {
  const openHistory = () => page.getByRole('link', { name: 'История', exact: true }).click()
  await signIn(page, login, '/settings/password')
  await openHistory()
  await expect(page.getByText('Создан сайт blog')).toBeVisible()
  await page.goBack()
  await button(page, 'Изменить пароль').click()
  const old = page.getByLabel('Старый пароль:', { exact: true })
  await old.fill('not-this-one')
  await button(page, 'Сгенерировать пароль').click()
  const password = await page.getByLabel('Подтвердите новый пароль:').inputValue()
  await page.keyboard.press('Enter')
  await seeToast(page, 'Произошла ошибка: Старый пароль введён некорректно')
  await old.fill('demo-panel')
  await control(page.request, 'rule', { login, method: 'changePassword', lose: 'content' })
  await page.keyboard.press('Enter')
  await seeToast(page, 'Пароль успешно изменен.')
  await expect(page.getByLabel('Подтвердите новый пароль:')).toHaveValue('')
  await expect(button(page, 'Скопировать созданный пароль')).toBeVisible() // nobody else knows it
  await page.keyboard.press('Escape')
  await openHistory()
  await expect(page.getByText('Изменён пароль аккаунта')).toBeVisible()

  // Seen before the sign-in, the journal must not come from the cache after it.
  await page.goto('/settings/history/stats')
  await expect(page.getByText('Успешный вход')).toHaveCount(1)
  await signInAnew(page, login, password)
  await expect(page).toHaveURL('/main')
  await page.goto('/settings/history')
  await expect(page.getByText('Изменён пароль аккаунта')).toBeVisible()
  await page.getByRole('link', { name: 'Статистика входов' }).click()
  await expect(page.getByText('Успешный вход')).toHaveCount(2)
})

test('a forgotten password is replaced with a code from an SMS; a used one costs a new code', async ({
  page,
  login,
}) => {
  async function choose(password: string) {
    await page.getByLabel('Код подтверждения').fill('12345678')
    await expect(page.getByLabel('Новый пароль:', { exact: true })).toBeFocused()
    await page.keyboard.type(password)
    await page.getByLabel('Подтвердите новый пароль:').fill(password)
    await button(page, 'Сменить пароль').click()
  }
  await signIn(page, login, path)
  await button(page, 'Изменить пароль').click()
  await button(page, 'Не помню старый пароль').click()
  await button(page, 'Отправить код').click()
  await expect(page.getByLabel('Код подтверждения')).toBeFocused()
  await page.keyboard.type('1234567')
  await button(page, 'Проверить код').click()
  await expect(page.getByText('Код введён неверно')).toBeVisible()
  await control(page.request, 'rule', { login, method: 'change_password', body: { error: true, code: -40 } })
  await control(page.request, 'rule', { login, method: 'change_password', body: { error: true, code: -30 } })
  await choose('an-earlier-one')
  await seeToast(page, 'Закройте окно и начните заново')
  await button(page, 'Сменить пароль').click()
  await seeToast(page, 'Этот пароль уже был использован ранее')
  await control(page.request, 'rule', { login, method: 'change_password', lose: true })
  await choose('a-better-one')
  await seeToast(page, 'Пароль успешно изменён')
  expect(await callCount(page, login, 'send_pass_code')).toBe(2)

  await signInAnew(page, login, 'a-better-one')
  await expect(page).toHaveURL('/main')
})
