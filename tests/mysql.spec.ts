import type { Page } from '@playwright/test'
import { callCount, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, clipboard } from './screen'

const card = (page: Page, name: string) => page.getByRole('article', { name })

test('a database is created, opened to a host, given a new password, measured and removed', async ({ page, login }) => {
  const name = `${login}_new`
  const dialog = page.getByRole('dialog')
  await signIn(page, login, '/mysql')
  const form = page.getByRole('form', { name: 'Создание базы данных' })
  await form.getByRole('textbox', { name: 'Имя базы' }).fill('new')
  await form.getByRole('textbox', { name: 'Пароль' }).fill('weakling')
  await page.keyboard.press('Enter')
  await expect(form).toContainText('Пароль должен содержать')
  await form.getByRole('textbox', { name: 'Пароль' }).fill('Sturdy-77')
  await page.keyboard.press('Enter')
  await seeToast(page, `База данных ${name} создана`)

  await button(page, `Добавить доступ: ${name}`).click()
  await dialog.getByRole('button', { name: 'localhost' }).click()
  await dialog.getByRole('textbox', { name: 'Пароль' }).fill('Sturdy-78')
  await page.keyboard.press('Enter')
  await expect(dialog).toContainText('Доступ уже существует')
  await dialog.getByRole('textbox', { name: 'IP-адрес или домен' }).fill('2001:db8::5')
  await page.keyboard.press('Enter')
  await expect(card(page, name)).toContainText('2001:db8::5')
  await expect(dialog).toBeHidden()

  await button(page, `Изменить пароль: ${name}@2001:db8::5`).click()
  await dialog.getByRole('textbox', { name: 'Новый пароль' }).fill('Sturdy-79')
  await page.keyboard.press('Enter')
  await seeToast(page, 'Пароль изменен')
  await expect(dialog).toBeHidden()

  await button(page, `Статистика: ${name}`).click()
  await expect(dialog).toContainText('Кол-во SELECT-запросов')
  await dialog.getByRole('tab', { name: 'Размер' }).click()
  await expect(dialog).toContainText('Размер базы данных')
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()

  await button(page, `Удалить БД: ${name}`).click()
  await button(page, 'Удалить').click()
  await expect(card(page, name)).toHaveCount(0)
})

test('phpMyAdmin opens on the click and gets its password in a form; without a saved one it is asked for', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/mysql')
  const held = await holdReply(request, login, 'getLocalAccessPassword')
  const [opened] = await Promise.all([
    page.waitForEvent('popup'),
    button(page, `Открыть phpMyAdmin: ${login}_shop`).click(),
  ])
  await held.release()
  await expect(opened.getByText('pma_password')).toBeVisible()
  expect(new URL(opened.url()).search).toBe('')
  await opened.close()

  await button(page, `Открыть phpMyAdmin: ${login}_stat`).click()
  await expect(page.getByRole('dialog')).toContainText('Введите пароль для доступа к')
  await expect(page.getByRole('dialog').getByRole('checkbox')).toHaveCount(0)
})

test('a refused removal keeps the access', async ({ page, request, login }) => {
  await signIn(page, login, '/mysql')
  await control(request, 'rule', { login, method: 'LegacyMysqlClient.dropAccess', body: { error_code: 1 } })
  const opener = button(page, `Удалить доступ: ${login}_shop@%`)
  await opener.dblclick() // the second click falls beside the dialog, and must not close it
  await expect(button(page, 'Удалить')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(button(page, 'Удалить')).toHaveCount(0)
  await opener.focus()
  await page.keyboard.down('Enter')
  await expect(button(page, 'Удалить')).toBeVisible()
  await page.keyboard.down('Enter') // still held: it has opened the question and must not answer it
  await page.keyboard.up('Enter')
  expect(await callCount(page, login, 'dropAccess')).toBe(0)
  await button(page, 'Удалить').click()
  await seeToast(page, 'Не удалось удалить доступ')
  await button(page, 'Удалить').click()
  await seeToast(page, 'Доступ % удален')
  await expect(card(page, `${login}_shop`)).not.toContainText('с любого адреса')
})

test('an account at its limits is told so and sees what takes the room; its last password can be copied', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('trouble')
  await signIn(page, login, '/mysql')
  await expect(button(page, 'Добавить')).toBeDisabled()
  await button(page, 'Самые большие базы и таблицы').last().click()
  await expect(page.getByRole('dialog')).toContainText(`${login}_shop`)
  await page.keyboard.press('Escape')

  await button(page, `Удалить БД: ${login}_test`).click()
  await button(page, 'Удалить').click()
  await page.getByRole('textbox', { name: 'Имя базы' }).fill('last')
  await button(page, 'Сгенерировать пароль').click()
  const password = await page.getByRole('textbox', { name: 'Пароль' }).inputValue()
  await button(page, 'Добавить').click()
  await page.getByText('Скопировать созданный пароль').click()
  await expect.poll(() => clipboard(page)).toBe(password)
  await expect(button(page, 'Добавить')).toBeDisabled()
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 360, height: 740 }, hasTouch: true, isMobile: true })

  test('a double tap on the last entry of a menu only asks, although the red button rises there', async ({
    page,
    login,
  }) => {
    await signIn(page, login, '/mysql')
    const menu = button(page, `Действия: ${login}_shop`)
    await menu.evaluate((element) => scrollBy(0, element.getBoundingClientRect().top - 470))
    await menu.tap()
    const entry = page.locator('.v-menu.v-overlay--active .v-list-item').filter({ hasText: 'Удалить БД' })
    await expect(entry).not.toHaveCSS('pointer-events', 'none')
    const { x, y, width, height } = (await entry.boundingBox())!
    const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
    // However slow the machine, by the device's clock the second tap comes at once.
    await page.evaluate(() => Object.defineProperty(Event.prototype, 'timeStamp', { value: 1 }))
    await tap()
    const confirm = button(page.getByRole('dialog'), 'Удалить')
    const underFinger = () =>
      page.evaluate(
        ([left, top]) => document.elementFromPoint(left!, top!)?.closest('button')?.innerText,
        [x + width / 2, y + height / 2],
      )
    await expect.poll(underFinger).toBe('Удалить')
    await tap()
    await expect(confirm).toBeVisible()
    expect(await callCount(page, login, 'dropDb')).toBe(0)
  })
})
