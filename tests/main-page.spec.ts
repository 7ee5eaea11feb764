import type { Page } from '@playwright/test'
import { control, endJobs, expect, seeToast, signIn, test } from './provider'
import { barriersOn } from './screen'

/** What the customer typed or was named stays in his own alphabet. */
const ownWords = /Климова|Вера|Андреевна|КВ/g

async function expectSound(page: Page) {
  expect(await barriersOn(page)).toEqual([])
  const overflow = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)
  expect(overflow, 'the page scrolls sideways').toBeLessThanOrEqual(0)
}

const accounts = [
  { kind: 'demo', ru: 'Файловый менеджер', en: 'File manager' },
  { kind: 'free', ru: 'Бесплатный хостинг', en: 'Free hosting' },
  { kind: 'blocked', ru: 'Аккаунт заблокирован', en: 'The account is blocked' },
  { kind: 'creating', ru: 'Ваш аккаунт создается', en: 'Your account is being created' },
  { kind: 'moving', ru: 'Мы переносим Ваш аккаунт', en: 'We are moving your account' },
  { kind: 'recovery', ru: 'Аккаунт находится в очереди', en: 'The account is waiting to be restored' },
  { kind: 'noemail', ru: 'Укажите email', en: 'Your email address' },
] as const
for (const { kind, ru, en } of accounts)
  test(`every kind of account has a sound home: ${kind}`, async ({ page, loginOf }) => {
    await signIn(page, loginOf(kind), '/main')
    await expect(page.getByText(ru).first()).toBeVisible()
    await expectSound(page)

    await page.setViewportSize({ width: 360, height: 780 })
    await page.emulateMedia({ colorScheme: 'dark' })
    await page.context().addCookies([{ name: 'zorun_language', value: 'en', domain: 'localhost', path: '/' }])
    await page.reload()
    await expect(page.getByText(en).first()).toBeVisible()
    await expectSound(page)
    const text = (await page.locator('body').innerText()).replace(ownWords, '')
    expect(text.match(/.*[а-яё].*/gi)).toBeNull()
  })

test('a page that waits for the account opens by itself', async ({ page, request, loginOf }) => {
  const login = loginOf('creating')
  await page.clock.install()
  await signIn(page, login, '/main')
  await expect(page.getByRole('heading', { name: 'Ваш аккаунт создается' })).toBeVisible()
  await endJobs(request, login)
  await page.clock.runFor(21_000)
  await expect(page.getByRole('link', { name: /Файловый менеджер/ })).toBeVisible()
})

test('an account that has moved to paid hosting gets its sections at once', async ({ page, request, loginOf }) => {
  const login = loginOf('free')
  const services = page.getByRole('link', { name: 'Услуги' })
  await page.clock.install()
  await signIn(page, login, '/main')
  await expect(page.getByRole('link', { name: /Файловый менеджер/ })).toBeVisible()
  await control(request, 'customer', { login, isMoving: true })
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Мы переносим Ваш аккаунт' })).toBeVisible()
  await expect(services).toHaveCount(0)
  await control(request, 'customer', { login, isMoving: false, plan: { group: 'hosting' } })
  await page.clock.runFor(21_000)
  await expect(services.first()).toBeVisible()
})

test('what a new customer had begun goes on by itself: once the account is made, and with the last acceptance', async ({
  page,
  request,
  loginOf,
}) => {
  const begin = (login: string, action: object) => {
    const value = encodeURIComponent(JSON.stringify([action]))
    return page.context().addCookies([{ name: `${login}-pending-actions`, value, domain: 'localhost', path: '/' }])
  }
  const fresh = loginOf('creating')
  await page.clock.install()
  await begin(fresh, { type: 'DomainRegistration', body: { fqdn: 'my-shop.ru' } })
  await signIn(page, fresh, '/')
  await expect(page.getByRole('heading', { name: 'Ваш аккаунт создается' })).toBeVisible()
  await endJobs(request, fresh)
  await page.clock.runFor(21_000)
  await expect(page.getByRole('heading', { name: 'my-shop.ru' })).toBeVisible()

  const newbie = loginOf('newbie')
  await begin(newbie, { type: 'DomainRegistration' })
  await signIn(page, newbie, '/')
  for (const title of ['Завершение регистрации', 'Завершение переоформления аккаунта']) {
    const dialog = page.getByRole('dialog').filter({ hasText: title })
    await dialog.getByRole('checkbox').check()
    await dialog.getByRole('button', { name: 'Подтвердить' }).click()
  }
  await expect(page).toHaveURL('/domains/register')
})

test('a free account without an address names one, and is asked once', async ({ page, request, loginOf }) => {
  const login = loginOf('noemail')
  await signIn(page, login, '/main')
  const dialog = page.getByRole('dialog', { name: 'Укажите email' })
  const field = dialog.getByLabel('E-Mail')
  const proceed = dialog.getByRole('button', { name: 'Продолжить' })

  await field.fill('no address')
  await proceed.click()
  await expect(dialog.getByText('Указан некорректный email')).toBeVisible()

  await control(request, 'rule', { login, method: 'updateInfo', code: 'INVALID_VALUE' })
  await field.fill(' vera@zorun.example ')
  await proceed.click()
  await expect(dialog.getByText('Недопустимое значение')).toBeVisible()

  await control(request, 'rule', { login, method: 'updateInfo', lose: true }) // stored all the same
  await proceed.dblclick()
  await expect(dialog).toBeHidden()
  await seeToast(page, 'Email успешно добавлен к вашему аккаунту')
  const sent = await control(request, 'requests', { login, method: 'updateInfo' })
  expect(sent.map(({ body }) => body)).toEqual([{ email: 'vera@zorun.example' }, { email: 'vera@zorun.example' }])
})

test('the SSH switch asks for what the customer sees', async ({ page, request, login }) => {
  await signIn(page, login, '/main')
  const ssh = page.getByRole('switch', { name: 'SSH-доступ' })
  await expect(ssh).not.toBeChecked()
  // Switched on elsewhere meanwhile: a mere "flip" would close it again.
  await control(request, 'customer', { login, isSshEnabled: true })
  await ssh.click()
  await expect(page.getByText('SSH-доступ включен')).toBeVisible()
  await expect(ssh).toBeChecked()
})

test('another account of the group is one click away; a lost picture is not reported as deleted', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/main')
  const menu = page.getByRole('button', { name: `Меню аккаунта ${login}` })
  await menu.click()
  const picture = Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  )
  await page.locator('input[type=file]').setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer: picture })
  const remove = page.getByRole('button', { name: 'Удалить' })
  await expect(remove).toBeVisible()
  // The stored picture shows while the service is silent.
  await control(request, 'rule', { login, method: 'getAvatar', hold: true })
  await page.reload()
  await expect(menu.locator('img')).toBeVisible()
  await menu.click()
  const other = page.getByTitle('Переключиться на аккаунт').filter({ hasText: 'free' })
  await expect(other).toBeVisible()
  await control(request, 'release', { login })
  await control(request, 'rule', { login, method: 'deleteAvatar', status: 500 })
  await remove.click()
  await expect(page.getByText('Что-то пошло не так')).toBeVisible()
  await expect(remove).toBeEnabled()
  await control(request, 'rule', { login, method: 'deleteAvatar', lose: true })
  await remove.click()
  await seeToast(page, 'Аватар удален')
  await expect(remove).toBeHidden()

  await other.click()
  await expect(page.getByRole('button', { name: /Меню аккаунта free/ })).toBeVisible()
  await expect(page.getByText('Бесплатный хостинг')).toBeVisible()
})

test('a failed switch is told on a phone too, and covers neither balance nor menu', async ({
  page,
  request,
  login,
}) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, login, '/main')
  await page.getByRole('button', { name: `Меню аккаунта ${login}` }).click()
  await control(request, 'rule', { login, method: 'switchUser', status: 500 })
  await page.getByTitle('Переключиться на аккаунт').filter({ hasText: 'free' }).click()
  await page.locator('.toast').getByRole('button', { name: 'Закрыть' }).click({ trial: true })
  const bottomOf = (selector: string) => page.locator(selector).evaluate((it) => it.getBoundingClientRect().bottom)
  const toastTop = () => page.locator('.toast').evaluate((it) => it.getBoundingClientRect().top)
  await expect.poll(async () => (await toastTop()) - (await bottomOf('.header-menu'))).toBeGreaterThan(0)

  await page.keyboard.press('Escape')
  await expect(page.locator('.header-menu')).toBeHidden()
  expect(await toastTop()).toBeGreaterThan(await bottomOf('header'))
})

test('after a switch from the main page the new account continues what it had begun', async ({ page, loginOf }) => {
  const [login, next] = [loginOf('demo'), loginOf('free')]
  await signIn(page, login, '/main')
  const value = encodeURIComponent(JSON.stringify([{ type: 'CmsOrder' }]))
  await page.context().addCookies([{ name: `${next}-pending-actions`, value, domain: 'localhost', path: '/' }])
  await page.getByRole('button', { name: `Меню аккаунта ${login}` }).click()
  await page.getByTitle('Переключиться на аккаунт').filter({ hasText: next }).click()
  await expect(page).toHaveURL(/\/support/)
})

test('after a switch from the main page a cloud account reaches its console', async ({ page, login, loginOf }) => {
  await signIn(page, login, '/main')
  await page.getByRole('button', { name: `Меню аккаунта ${login}` }).click()
  await page
    .getByTitle('Переключиться на аккаунт')
    .filter({ hasText: loginOf('cloud') })
    .click()
  await expect(page).toHaveURL(/\/cloud\//)
})

test('an address in other letters opens no page behind the back of the guard', async ({ page, login }) => {
  await signIn(page, login, '/pay/SUCCESS')
  await expect(page.getByText('Такой страницы не существует.')).toBeVisible()
})

test('an account that is not ready has its navigation also where the menu stands in the centre', async ({
  page,
  loginOf,
}) => {
  await page.setViewportSize({ width: 2560, height: 1000 })
  await signIn(page, loginOf('moving'), '/main')
  await expect(page.getByRole('main').getByRole('navigation')).toBeVisible()
})
