/** Mail: domains, mailboxes, their settings and imports. */
import type { Page } from '@playwright/test'
import { callCount, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { button } from './screen'

const outsidePassword = process.env.DEMO_PASSWORD ?? 'demo-panel'
const toggle = (page: Page, name: string) => page.getByRole('switch', { name, exact: true })
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true })
const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true })

async function openDomain(page: Page, login: string, name: string) {
  await signIn(page, login, '/mail')
  await page.getByRole('textbox', { name: 'Фильтр' }).fill(name)
  await page.getByRole('link', { name }).click()
  await expect(page.getByRole('heading', { name: 'Почтовые ящики', exact: true })).toBeVisible()
}

test('a mailbox from its creation to its end', async ({ page, request, login }) => {
  const address = `sales@магазин-${login}.рф`
  await openDomain(page, login, `магазин-${login}.рф`)
  await field(page, 'Имя почтового ящика').fill('Sales')
  await field(page, 'Пароль почтового ящика').fill('simple')
  await button(page, 'Создать').click()
  await expect(page.getByText('Пароль слишком простой')).toBeVisible()
  await field(page, 'Пароль почтового ящика').fill('Winter-2026')
  await button(page, 'Создать').click()
  await link(page, `Перейти к настройке ${address}`).click()

  await toggle(page, 'Спам фильтр').click()
  await expect(toggle(page, 'Спам фильтр')).toBeChecked()
  await toggle(page, 'Автоответчик').click()
  await field(page, 'Текст автоответа').fill('Мы в отпуске')
  await expect(toggle(page, 'Спам фильтр')).toBeDisabled()
  await toggle(page, 'Перенаправление').click()
  await field(page, 'Перенаправлять на адрес').fill(` ${address.toUpperCase()}`)
  await button(page, 'Добавить').click()
  await expect(page.getByText('Невозможно перенаправить письма')).toBeVisible()
  await field(page, 'Перенаправлять на адрес').fill('boss@other.example')
  await button(page, 'Добавить').click()
  await button(page, 'Применить').click() // the text has outlived the other switch
  await seeToast(page, 'Автоответ добавлен')
  await page.reload()
  await expect(field(page, 'Текст автоответа')).toHaveValue('Мы в отпуске')
  await button(page, 'Удалить почтовый ящик: boss@other.example').click()
  await expect(page.getByText('Нет данных для отображения')).toBeVisible()

  await button(page, 'Назад').click()
  await link(page, `Настроить синхронизацию почтового ящика: ${address}`).click()
  await field(page, 'Пароль ящика').fill('Winter-2026')
  await field(page, 'Пароль').fill('wrong')
  await field(page, 'E-mail адрес').fill('old@other.example')
  await page.keyboard.press('Enter') // before its server is known
  await expect(page.getByText('Неверный логин или пароль')).toHaveCount(2)
  await field(page, 'Пароль').fill(outsidePassword)
  await button(page, 'Проверить').click()
  await button(page, 'Добавить').click()
  await expect(page.getByText('В процессе')).toBeVisible()
  await expect(field(page, 'E-mail адрес')).toHaveValue('')
  const checks = await control(request, 'requests', { login, method: 'checkImapLogin' })
  expect(checks.map(({ body }) => body)).toMatchObject(Array(2).fill({ imap_address: 'imap.other.example' }))
  await endJobs(request, login)
  await button(page, 'Настройки: old@other.example').click()
  await field(page, 'Пароль для e-mail').fill(outsidePassword)
  await field(page, 'Директория').fill('Old')
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Папка: Old')).toBeVisible()
  await expect(page.getByText('В процессе')).toBeHidden()
  await button(page, 'Удалить: old@other.example').click()
  await button(page, 'Удалить').click()
  await expect(page.getByText('Нет данных для отображения')).toBeVisible()

  // The window is there before the token: later the browser would block it.
  await button(page, 'Назад').click()
  const token = await holdReply(request, login, 'createAuthToken')
  const [webmail] = await Promise.all([
    page.waitForEvent('popup'),
    button(page, `Открыть почтовый ящик: ${address}`).click(),
  ])
  await token.release()
  await expect(webmail.getByRole('listitem').filter({ hasText: 'auth_token' })).toBeVisible()
  await expect(webmail).toHaveURL(/\/webmail\/index\.php$/)

  await page.goto('/main')
  const tile = page.getByRole('main').getByRole('link', { name: /Почта/ })
  await expect(tile).toContainText('2,5')
  await tile.click()
  await page.getByRole('link', { name: `магазин-${login}.рф` }).click()
  await button(page, `Удалить почтовый ящик: ${address}`).click()
  await button(page, 'Удалить').click()
  await seeToast(page, 'Email успешно удален.')
  await expect(link(page, address)).toBeHidden()
  await button(page, 'Назад').click()
  await expect(page.getByRole('heading', { name: 'Почтовые домены' })).toBeVisible()
  await button(page, 'Назад').click()
  await expect(tile).toContainText('2,3')
})

test('what is not there ends on the error page', async ({ page, login }) => {
  await signIn(page, login, '/mail/999')
  await expect(page.getByText('Такой домен не зарегистрирован')).toBeVisible()
  await page.goto(`/mail/nobody@shop-${login}.example/synchronization`)
  await expect(page.getByText('Такой почтовый ящик не зарегистрирован')).toBeVisible()
})

test('a password is changed while the other settings are silent; these fail, are told of, and come after all', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'rule', { login, method: 'getDomainParams', hold: true })
  await control(request, 'rule', { login, method: 'getMailboxSettings', hold: true, status: 400 })
  await signIn(page, login, `/mail/orders@shop-${login}.example/settings`)
  await field(page, 'Новый пароль').fill('Winter-2026')
  await button(page, 'Изменить').click()
  await seeToast(page, 'Пароль успешно изменен')
  await expect(toggle(page, 'Автоответчик')).toBeHidden()
  await control(request, 'release', { login })
  await button(page, 'Повторить').click()
  await expect(toggle(page, 'Автоответчик')).toBeVisible()
})

test('the late settings of a mailbox that was left reach no other', async ({ page, request, login }) => {
  const late = await holdReply(request, login, 'getMailboxSettings')
  await signIn(page, login, `/mail/orders@shop-${login}.example/settings`)
  await late.asked()
  await button(page, 'Назад').click()
  await expect(page).toHaveURL('/mail')
  await page.getByRole('link', { name: `shop-${login}.example` }).click()
  await link(page, `director@shop-${login}.example`).click()
  await field(page, 'Новый пароль').fill('Winter-2026')
  await late.release()
  await button(page, 'Изменить').click()
  await seeToast(page, 'Пароль успешно изменен')
  await expect(toggle(page, 'Перенаправление')).not.toBeChecked()
  expect(await control(request, 'requests', { login, method: 'changePassword' })).toMatchObject([
    { body: { mailbox: 'director' } },
  ])
})

test('the domain mail is reset and set; a removal stands although the reload fails', async ({
  page,
  request,
  login,
}) => {
  const info = `info@shop-${login}.example`
  await openDomain(page, login, `shop-${login}.example`)
  await button(page, 'Изменить').click()
  await button(page, 'Сбросить').click()
  await expect(page.getByRole('heading', { name: 'Сброс почты домена' })).toBeVisible()
  await button(page, 'Сбросить').click()
  await expect(page.getByText('не указана')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, 'Изменить').click()
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Почта домена успешно установлена')

  await link(page, info).click()
  await toggle(page, 'Перенаправление').click()
  await seeToast(page, 'Перенаправление не может быть включено')
  await button(page, 'Назад').click()
  await button(page, `Удалить почтовый ящик: ${info}`).click()
  await control(request, 'rule', { login, method: 'getDomains', status: 400 })
  await button(page, 'Удалить').click()
  await seeToast(page, 'E-mail удалён, но не удалось обновить')
  await expect(link(page, info)).toBeHidden()
  await expect(page.getByText('не указана')).toBeVisible()
})

test('mail that goes elsewhere is brought back, from the zone as it is by then', async ({ page, request, login }) => {
  await openDomain(page, login, `global-${login}.com`)
  await expect(page.getByText('направлена на сторонний сервер')).toBeVisible()
  const reads = () => callCount(request, login, 'getAllRecords')
  const before = await reads()
  await button(page, 'Направить почту к нам').click()
  await expect(page.getByRole('dialog').getByRole('listitem').first()).toHaveText('MX 10 mx.other-host.example.')
  expect(await callCount(request, login, 'updateZone')).toBe(0)
  await button(page, 'Удалить записи и направить').click()
  await expect(page.getByText('Почта направлена на наш сервер')).toBeVisible()
  expect(await reads()).toBeGreaterThan(before)
  await link(page, 'Управление записями DNS').click()
  await expect(page.getByText('mx1.zorun.example').first()).toBeVisible()
  await expect(page.getByText('mx.other-host.example')).toBeHidden()
})

test('of 9,999 forwards only those in view are drawn, and no more are taken', async ({ page, loginOf }) => {
  await signIn(page, loginOf('agency'), '/mail/news@client1.example/settings')
  await expect(field(page, 'Перенаправлять на адрес')).toBeDisabled()
  expect(await page.locator('[st=forward-mail-table-element]').count()).toBeLessThan(100)
  await button(page, 'Удалить почтовый ящик: reader1@other-host.example').press('Enter')
  // The keyboard goes on there, but not on the next button: that would delete as well.
  await expect(page.getByRole('listitem').filter({ hasText: 'reader2@other-host.example' })).toBeFocused()
  await field(page, 'Перенаправлять на адрес').pressSequentially('last@other.example\u200E')
  await button(page, 'Добавить').click()
  await seeToast(page, 'Адрес last@other.example добавлен')
  await expect(page.getByText('Достигнуто максимальное кол-во')).toBeVisible()
})
