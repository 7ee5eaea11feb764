/** FTP accounts, as somebody manages them who never touches the mouse. */
import type { Page } from '@playwright/test'
import { control, expect, holdReply, seeToast, signIn, test } from './provider'
import { barriersOn, lineStart } from './screen'

const focused = (page: Page) => page.locator(':focus')

/** Tab after Tab until the named thing has the focus. */
async function tabTo(page: Page, name: string | RegExp) {
  const wanted = page.getByRole('button', { name }).or(page.getByRole('combobox', { name }))
  for (let step = 0; step < 60; step++) {
    await page.keyboard.press('Tab')
    if (await focused(page).and(wanted).count()) return
  }
  throw new Error(`The keyboard does not lead to ${name}`)
}

async function openSection(page: Page, login: string) {
  await signIn(page, login, '/ftp')
  await expect(page.getByText(`${login}_admin`)).toBeVisible()
  await expect(page.getByLabel('Логин')).toBeFocused()
}

async function openCreation(page: Page) {
  await page
    .getByRole('button', { name: /^Создать FTP-аккаунт/ })
    .first()
    .click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByLabel('Логин')).toBeFocused()
  return dialog
}

test('an account for a new directory, from its creation to its end, by keyboard alone', async ({ page, login }) => {
  await openSection(page, login)
  await page.keyboard.type('docs')
  await tabTo(page, 'Сгенерировать пароль')
  await page.keyboard.press('Enter')

  // The directory: two levels from the menu, the third one typed.
  await tabTo(page, 'Путь к директории')
  const directories = page.getByRole('listbox', { name: 'Директории' })
  await expect(directories.getByRole('option', { name: 'backup' })).toBeVisible()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(directories.getByRole('option', { name: '2026' })).toBeVisible()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  await expect(focused(page)).toHaveValue('/backup/2026/')
  await page.keyboard.type('new')
  await page.keyboard.press('Enter')
  await expect(page.getByText(`Добавлен пользователь: ${login}_docs`)).toBeVisible()

  await tabTo(page, `Перейти к редактированию ${login}_docs`)
  await page.keyboard.press('Enter')
  const table = page.getByRole('region', { name: 'Список FTP аккаунтов' })
  await expect(table.getByRole('heading', { level: 3 })).toHaveText(['/backup/2026/new'])

  await tabTo(page, `Включить SSH: ${login}_docs`)
  await page.keyboard.press('Enter')
  await expect(focused(page)).toHaveAccessibleName(`Выключить SSH: ${login}_docs`)

  await tabTo(page, `Изменить пароль: ${login}_docs`)
  await page.keyboard.press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('textbox', { name: 'Пароль' })).toBeFocused()
  await page.keyboard.type('Docs!2026')
  await page.keyboard.press('Enter')
  await expect(dialog).toContainText('Пароль не может совпадать с именем пользователя')
  await page.keyboard.press('ControlOrMeta+A')
  await page.keyboard.type('Qw8!zzTop')
  await page.keyboard.press('Enter')
  await expect(dialog).toBeHidden()

  await tabTo(page, `Удалить: ${login}_docs`)
  await page.keyboard.press('Enter')
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Enter') // a second time: what can't be undone is not under the focus
  await tabTo(page, 'Удалить')
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(dialog).toBeHidden()
  await expect(table.getByText(`${login}_docs`)).toBeHidden()
  await expect(table.locator(':focus')).toHaveCount(1)
})

test('the login keeps its beginning, however the rest gets there', async ({ page, login }) => {
  await openSection(page, login)
  const field = page.getByLabel('Логин')
  const paste = async (text: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text)
    await page.keyboard.press('ControlOrMeta+V')
  }
  await page.keyboard.press('Backspace')
  await paste(`${login}_site`)
  await expect(field).toHaveValue('site')
  await page.keyboard.press(lineStart)
  await paste(` ${login}_my`)
  await expect(field).toHaveValue('mysite')
  await page.keyboard.press('ControlOrMeta+A')
  await paste(`${login}_${'x'.repeat(40)}`)
  await expect(field).toHaveValue('x'.repeat(40))
  await page.getByRole('button', { name: 'Добавить' }).click()
  await expect(page.getByText(`Максимум ${32 - `${login}_`.length} символов`)).toBeVisible()
})

test('a refusal stands where it can be mended, and the form keeps what was typed', async ({ page, login }) => {
  await openSection(page, login)
  const form = page.getByRole('form', { name: 'Создание FTP-аккаунта' })
  const add = form.getByRole('button', { name: 'Добавить' })
  await form.getByLabel('Логин').fill('admin')
  await form.getByRole('button', { name: 'Сгенерировать пароль' }).click()
  await add.click()
  await expect(form).toContainText('Запись с таким логином уже создана')

  await form.getByLabel('Логин').fill('admin2')
  await form.getByLabel('Путь к директории').fill('/мой сайт')
  await add.click()
  await expect(form).toContainText('Путь к директории может содержать символы английского алфавита')
  expect(await control(page.request, 'requests', { login, method: 'createAccount' })).toEqual([])

  await form.getByLabel('Путь к директории').fill('/.service/x')
  await add.click()
  await expect(form).toContainText('Невозможно использовать данную директорию')

  await form.getByLabel('Путь к директории').fill('/')
  for (const [code, text] of [
    ['OUT_OF_LIMIT', 'Превышено максимальное количество FTP-аккаунтов'],
    ['NEVER_HEARD_OF', 'Что-то пошло не так'],
  ]) {
    await control(page.request, 'rule', { login, method: 'createAccount', code })
    await add.click()
    await seeToast(page, text)
  }
  await expect(form.getByLabel('Логин')).toHaveValue('admin2')
})

test('slow answers: an account is made once, and the list that began before it does not hide it', async ({
  page,
  login,
}) => {
  const list = await holdReply(page.request, login, 'findAll')
  const creation = await holdReply(page.request, login, 'createAccount')
  await signIn(page, login, '/ftp')
  const form = page.getByRole('form', { name: 'Создание FTP-аккаунта' })
  await form.getByLabel('Логин').fill('fast')
  await form.getByRole('button', { name: 'Сгенерировать пароль' }).click()
  await list.asked()
  await form.getByRole('button', { name: 'Добавить' }).dblclick()
  await creation.release()
  await expect(page.getByText(`Перейти к редактированию ${login}_fast`)).toBeVisible()
  await list.release()
  await expect(page.getByText(`${login}_admin`)).toBeVisible()
  await expect(page.getByText(`${login}_fast`, { exact: true })).toBeVisible()
  expect(await control(page.request, 'requests', { login, method: 'createAccount' })).toHaveLength(1)
})

test('the create dialog stays while it sends, and shows the refusal', async ({ page, login }) => {
  await openSection(page, login)
  const dialog = await openCreation(page)
  await dialog.getByLabel('Логин').fill('docs')
  await dialog.getByRole('textbox', { name: 'Пароль' }).fill('Docs!2026')
  await dialog.getByLabel('Путь к директории').click()
  await expect(page.getByRole('listbox')).toBeVisible()
  await page.mouse.dblclick(5, 300, { delay: 100 }) // closes the list alone
  const reply = await holdReply(page.request, login, 'createAccount')
  await dialog.getByRole('button', { name: 'Добавить' }).click()
  await reply.asked()
  await page.keyboard.press('Escape')
  await page.mouse.click(5, 300)
  await expect(dialog.getByRole('button', { name: 'Закрыть' })).toBeDisabled()
  await reply.release()
  await expect(dialog).toContainText('Пароль не может совпадать с именем пользователя')
  await expect(dialog.getByRole('textbox', { name: 'Пароль' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
})

test("on a slow computer the first field doesn't call back who types in the next one", async ({ page, login }) => {
  await openSection(page, login)
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 10_000)
  const dialog = await openCreation(page)
  await page.clock.runFor(10) // in the moment of its making a field takes no typing
  const password = dialog.getByRole('textbox', { name: 'Пароль' })
  await password.pressSequentially('Docs!')
  await page.clock.runFor(100)
  await page.keyboard.type('2026')
  await expect(password).toHaveValue('Docs!2026')
})

test("on a phone the focus returns from a sheet to the row's menu", async ({ page, login }) => {
  await page.setViewportSize({ width: 360, height: 800 })
  await openSection(page, login)
  const menu = page.getByRole('button', { name: `Действия: ${login}_admin` })
  await menu.click()
  await page.locator('[st=ftp-table-change-account-password-button]').press('Enter')
  await expect(page.getByRole('dialog').getByRole('textbox')).toBeFocused()
  await expect(page.locator('html')).toHaveClass(/scroll-blocked/) // a moment later: nobody closes it sooner
  await page.keyboard.press('Escape')
  await expect(menu).toBeFocused()
})

test("at 400 % the page stands still while the arrow keys go through a row's menu", async ({ page, login }) => {
  await page.setViewportSize({ width: 320, height: 200 })
  await openSection(page, login)
  await page.getByRole('button', { name: `Действия: ${login}_admin` }).press('Enter')
  const entries = page.getByRole('menuitem')
  await expect(entries.first()).toBeVisible()
  const top = await page.evaluate(() => scrollY)
  for (const entry of await entries.all()) {
    await page.keyboard.press('ArrowDown')
    await expect(entry).toBeFocused()
  }
  expect(await page.evaluate(() => scrollY)).toBe(top) // or its button moves, and the menu closes
})

test('of 5,000 accounts those near the screen are drawn, and each can be reached', async ({ page, login }) => {
  const ftp_account = Array.from({ length: 5000 }, (_, id) => ({
    id,
    login: `user_${id}`,
    home_path: `/zone${Math.floor(id / 100)}`,
  }))
  await page.route('**/v1/ftp/list/all*', (route) => route.fulfill({ json: { ftp_account } }))
  await signIn(page, login, '/ftp')
  const table = page.getByRole('region', { name: 'Список FTP аккаунтов' })
  const account = (id: number) => table.getByText(`user_${id}`, { exact: true })
  const scrollTo = (top: number) => page.evaluate((y) => window.scrollTo(0, y), top)
  const firstDirectory = table.getByRole('button', { name: '/zone0', exact: true })
  await firstDirectory.click()
  await expect(account(0)).toBeHidden()

  await expect(async () => {
    await scrollTo(1e6)
    await expect(account(4999)).toBeInViewport({ timeout: 1000 })
  }).toPass()
  expect(await table.getByRole('listitem').count()).toBeLessThan(80)

  // A dialog holds the page still: the rows behind it stay, and the focus comes back to its row.
  const change = table.getByRole('button', { name: 'Изменить пароль: user_4990' })
  await change.click()
  await expect(page.getByRole('dialog').getByRole('textbox')).toBeFocused()
  await expect(account(4999)).toBeInViewport()
  await page.keyboard.press('Escape')
  await expect(change).toBeFocused()

  await scrollTo(0)
  await expect(firstDirectory).toHaveAttribute('aria-expanded', 'false')
  await expect(change).toBeFocused()
  await table.getByRole('textbox', { name: 'Фильтр' }).fill('user_2500')
  await expect(account(2500)).toBeInViewport()
})

test('the switch for the whole account asks for the state that the customer wants', async ({ page, login }) => {
  await openSection(page, login)
  const ssh = page.getByRole('switch', { name: 'SSH-доступ' })
  await expect(ssh).not.toBeChecked()
  await control(page.request, 'customer', { login, isSshEnabled: true }) // in another tab
  await ssh.click()
  await seeToast(page, 'SSH-доступ включен')
  await expect(ssh).toBeChecked()
})

test('everybody can read and operate the section, in both themes', async ({ page, login }) => {
  await openSection(page, login)
  const check = async () => expect(await barriersOn(page)).toEqual([])
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme })
    await page.getByLabel('Путь к директории').focus()
    await expect(page.getByRole('option').first()).toBeVisible()
    await check()
    const dialog = await openCreation(page)
    await dialog.getByRole('button', { name: 'Добавить' }).click()
    await check()
    await page.keyboard.press('Escape')
    await expect(dialog).toBeHidden()
  }
})
