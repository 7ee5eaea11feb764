import type { Page } from '@playwright/test'
import { callCount, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button } from './screen'

const step = (page: Page, name: string) => page.getByRole('heading', { name, level: 1 })

/** Types login and password. */
async function enter(page: Page, login: string, password = 'demo-panel') {
  await page.goto('/login')
  await page.getByLabel('Логин').fill(login)
  await page.getByLabel('Пароль', { exact: true }).fill(password)
  await button(page, 'Войти').click()
}
async function chooseNewPassword(page: Page, password = 'a-better-one') {
  await page.getByLabel('Введите новый пароль').fill(password)
  await page.getByLabel('Повторите новый пароль').fill(password)
  await button(page, 'Сменить пароль').click()
}
const attempts = (page: Page, login: string) => callCount(page, login, 'AuthServiceHttpClient.auth')
const hasSession = async (page: Page) =>
  (await page.context().cookies()).some(({ name }) => name === '--zorun--auth-token')

test('a wrong password is said under its field, and the typed login stays', async ({ page, login }) => {
  await enter(page, login, 'wrong')
  await expect(page.getByText('Вы ввели некорректный логин или пароль.')).toBeVisible()
  await expect(page.getByLabel('Логин')).toHaveValue(login)
  await page.getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await expect(page.getByText('Вы ввели некорректный логин или пароль.')).toBeHidden()
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/main')
})

for (const kind of ['sms', 'email', 'totp'] as const)
  test(`${kind}: a wrong code is named, the right one opens the panel`, async ({ page, loginOf }) => {
    await enter(page, loginOf(kind))
    await expect(step(page, 'Введите код аутентификации')).toBeVisible()
    await page.keyboard.type('000000')
    await expect(page.getByText('Код аутентификации введён некорректно')).toBeVisible()
    await page.keyboard.type('123456')
    await expect(page).toHaveURL('/main')
  })

test('a browser that is too old for the panel opens the form all the same, and says so', async ({ page }) => {
  await page.addInitScript(() => void Reflect.deleteProperty(Array.prototype, 'toSorted'))
  // Nor can it read a file with a regular expression that looks behind.
  await page.route('**/*.js', async (route) => {
    const response = await route.fetch()
    if (/\(\?<[!=]/.test(await response.text())) await route.abort()
    else await route.fulfill({ response })
  })
  await page.goto('/login')
  await expect(page.getByRole('alert')).toContainText('Этот браузер устарел')
  await expect(page.getByLabel('Логин')).toBeVisible()
})

test('a browser that keeps nothing of the site opens the form, and says why nobody can sign in', async ({
  page,
  login,
}) => {
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('The operation is insecure.', 'SecurityError')
    }
    for (const name of ['localStorage', 'sessionStorage', 'BroadcastChannel'])
      Object.defineProperty(window, name, { get: refuse })
    Object.defineProperty(document, 'cookie', { get: () => '', set() {} })
  })
  const warning = page.getByText('Браузер не сохраняет файлы cookie')
  await page.goto('/login')
  await expect(warning).toHaveCount(1)
  await enter(page, login)
  await expect(warning).toHaveCount(2) // and by the button
})

test('a panel that does not open says that the account does; neither code nor password is sent again', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('sms')
  await enter(page, login)
  await expect(step(page, 'Введите код аутентификации')).toBeVisible()
  for (const [method, press] of [
    ['new_session', () => page.keyboard.type('123456')],
    ['getCustomer', () => button(page, 'Войти').click()],
  ] as const) {
    await control(page.request, 'rule', { login, method, status: 500 })
    await press()
    await seeToast(page, 'Вы вошли в аккаунт, но панель не открылась. Попробуйте ещё раз или выйдите из него.')
  }
  await button(page, 'Войти').click()
  await expect(page).toHaveURL('/main')
  expect(await attempts(page, login)).toBe(2)
})

test('a code whose answer is lost may be used up: a new one is offered at once', async ({ page, loginOf }) => {
  const login = loginOf('sms')
  await enter(page, login)
  await expect(step(page, 'Введите код аутентификации')).toBeVisible()
  await control(page.request, 'rule', { login, method: 'AuthServiceHttpClient.auth', lose: true })
  await page.keyboard.type('123456')
  await expect(page.getByText('если код уже не подойдёт, запросите новый')).toBeVisible()
  await button(page, 'Отправить код повторно').click()
  await expect(button(page, 'Отправить код повторно')).toBeHidden()
  await expect(page.getByLabel('Код подтверждения')).toBeFocused()
  await page.getByLabel('Код подтверждения').fill('123456')
  await expect(page).toHaveURL('/main')
})

test('who closes the step while the panel opens is not signed in', async ({ page, loginOf }) => {
  const login = loginOf('sms')
  await enter(page, login)
  const opening = await holdReply(page.request, login, 'new_session')
  await expect(step(page, 'Введите код аутентификации')).toBeVisible()
  await page.keyboard.type('123456')
  await opening.asked()
  await button(page, 'Вернуться ко входу').click()
  await expect(step(page, 'Войдите в панель управления')).toBeVisible()
  await opening.release()
  await expect.poll(() => callCount(page, login, 'AuthServiceHttpClient.logout')).toBe(1)
  expect(await hasSession(page)).toBe(false)
})

test('the sixth wrong code meets the limit', async ({ page, loginOf }) => {
  await enter(page, loginOf('sms'))
  const code = page.getByLabel('Код подтверждения')
  for (let attempt = 1; attempt <= 6; attempt++) {
    await expect(code).toHaveValue('') // a wrong code is cleared
    await code.pressSequentially('000000')
  }
  await expect(page.getByText('Превышено количество попыток ввода кода')).toBeVisible()
})

test('after an expired password the form signs in by itself, once', async ({ page, loginOf }) => {
  await enter(page, loginOf('expired'))
  await chooseNewPassword(page)
  await expect(page).toHaveURL('/main')
  expect(await attempts(page, loginOf('expired'))).toBe(2) // the old password, the new one
})

test('not so when the customer goes elsewhere first', async ({ page, loginOf }) => {
  await page.clock.install()
  await enter(page, loginOf('expired'))
  await expect(step(page, 'Задайте пароль')).toBeVisible()
  // Within the half second, however slow this machine is.
  await page.evaluate(() => {
    const leave = () => document.querySelector<HTMLElement>('[st=login-form-forgot-password-link]')?.click()
    new MutationObserver(leave).observe(document.body, { childList: true, subtree: true })
  })
  await chooseNewPassword(page)
  await expect(step(page, 'Восстановление пароля')).toBeVisible()
  await page.clock.runFor(1000)
  await expect(step(page, 'Восстановление пароля')).toBeVisible()
  expect(await attempts(page, loginOf('expired'))).toBe(2)
})

test('a forgotten password is replaced, also when the reply is lost; leaving a step cancels its request', async ({
  page,
  login,
}) => {
  await page.goto(`/login?login=${login}`)
  await button(page, 'Забыли пароль?').click()
  const sending = await holdReply(page.request, login, 'send_unverified_code')
  const isCancelled = page.waitForEvent('requestfailed')
  await button(page, 'Восстановить доступ').click()
  await sending.asked()
  await button(page, 'Вернуться ко входу').click()
  expect((await isCancelled).url()).toContain('send_unverified_code')
  await button(page, 'Забыли пароль?').click()
  await button(page, 'Восстановить доступ').click()
  await expect(page.getByText('Мы отправили код подтверждения на почту')).toBeVisible()
  await expect(page.locator('[st=v-notification]')).toHaveCount(0)
  expect(await control(page.request, 'requests', { login, method: 'send_unverified_code' })).toHaveLength(2)

  const code = page.getByLabel('Введите код')
  await code.pressSequentially('00000000')
  await expect(page.getByText('Неверный код')).toBeVisible()
  await code.fill('12345678')
  await control(page.request, 'rule', { login, method: 'change_password', lose: true })
  await chooseNewPassword(page) // who looks whether it holds signs in with it
  await expect(page).toHaveURL('/main')
})

test('a passkey opens the panel; a cancelled prompt leaves the form usable', async ({ page, login }) => {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('WebAuthn.enable')
  const { authenticatorId } = await devTools.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
    },
  })
  await signIn(page, login)
  await expect(page).toHaveURL('/main')
  const reply = await page.evaluate(async () => {
    const post = async (path: string, body: object) => {
      const headers = { 'content-type': 'application/json' }
      return (await fetch(path, { method: 'POST', headers, body: JSON.stringify(body) })).json()
    }
    const { session_id, creation_options } = await post('/v1/auth/passkey/registration/start', {})
    const publicKey = PublicKeyCredential.parseCreationOptionsFromJSON(creation_options)
    const made = (await navigator.credentials.create({ publicKey })) as PublicKeyCredential
    return post('/v1/auth/passkey/registration/finish', { session_id, registration_response: made.toJSON() })
  })
  expect(reply).toHaveProperty('passkey')

  await page.goto('/logout')
  await devTools.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: false })
  await button(page, 'Войти с помощью Passkey').click()
  await expect(page.getByText('Вход с помощью Passkey не выполнен.')).toBeVisible()
  await devTools.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: true })
  await button(page, 'Войти с помощью Passkey').click()
  await expect(page).toHaveURL('/main')
})

test('of three photos only the one that is refused is dropped', async ({ page, loginOf }) => {
  await enter(page, loginOf('sms'))
  await button(page, 'Восстановить доступ').click()
  await page.getByLabel('Новый номер телефона').fill('+7 921 000-00-01')
  const photo = (name: string) => ({ name, mimeType: 'image/jpeg', buffer: Buffer.alloc(9000) })
  await page.getByLabel('Выбрать фото').setInputFiles([photo('face.jpg'), photo('refused.png'), photo('passport.jpg')])
  await expect(page.getByText('Не удалось загрузить файл refused.png')).toBeVisible()
  await page.locator('[st=v-notification-close]').click()
  await expect(page.getByRole('listitem')).toHaveText([/face\.jpg/, /passport\.jpg/])
  await button(page, 'Получить код').click()
  // Only the answer is lost: the request is with the provider, and a second one would be refused.
  await control(page.request, 'rule', { login: loginOf('sms'), method: 'create_selfie', lose: true })
  await page.getByLabel('Введите код из SMS').pressSequentially('12345678')
  await expect(page.getByText('Заявка успешно отправлена.')).toBeVisible()
  await expect(step(page, 'Войдите в панель управления')).toBeVisible()
})

test('the sign-out waits for nobody: the session leaves the device at once', async ({ page, login }) => {
  await signIn(page, login)
  await expect(page).toHaveURL('/main')
  const { asked } = await holdReply(page.request, login, 'AuthServiceHttpClient.logout')
  await page.goto('/logout')
  await asked()
  expect(await hasSession(page)).toBe(false)
  await expect(page).toHaveURL('/login')
})
