import type { Page } from '@playwright/test'
import { chooseInMenu, control, endJobs, expect, holdReply, seeToast, sent, signIn, test } from './provider'
import { button } from './screen'

const serverRows = (page: Page) => page.locator('[st=vps-backup-create-snapshot-icon]')
const snapshot = (page: Page, name: string) => page.locator(`li[data-snapshot-name="${name}"]`)

test('a snapshot is made once though its reply is lost, restored to another server and watched to its end', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/backup/snapshots')
  const dialog = page.getByRole('dialog')
  await button(page, 'Создать снапшот: blog').click()
  await expect(dialog.getByLabel('Описание')).toHaveValue('Snapshot-2')
  await expect(dialog).toContainText('Снапшот сервера, 30 ГБ')
  await control(request, 'rule', { login, method: 'SnapshotServiceHttpClient.create', lose: true })
  await button(dialog, 'Создать').click()
  await seeToast(page, 'Создание снапшота успешно запущено')
  await expect(snapshot(page, 'Snapshot-2')).toContainText('Создается')
  await expect(button(page, 'Недоступно в данный момент: blog')).toBeDisabled()
  await endJobs(request, login)

  await button(page, 'Восстановить: Snapshot-2').click()
  await dialog.locator('[st$=server-input]').fill('shop')
  await chooseInMenu(page, 'shop-api')
  await dialog.getByLabel('Введите название сервера').fill(' SHOP-api')
  await button(dialog, 'Восстановить').click()
  await expect(dialog.getByRole('checkbox')).toBeFocused()
  await dialog.getByRole('checkbox').check()
  await control(request, 'rule', {
    login,
    method: 'SnapshotServiceHttpClient.restore',
    code: 'CONFIGURATION_NOT_ENOUGH',
  })
  await button(dialog, 'Восстановить').click()
  await seeToast(page, 'Конфигурации сервера недостаточно')
  await control(request, 'rule', { login, method: 'SnapshotServiceHttpClient.restore', lose: true })
  await button(dialog, 'Восстановить').click()
  await seeToast(page, 'Восстановление из снапшота успешно запущено')

  await page.getByRole('link', { name: 'История заданий' }).click()
  await page.getByRole('button', { name: /Snapshot-2.*Выполняется/ }).click()
  await expect(dialog.getByRole('link', { name: 'shop-api' })).toBeVisible()
  await endJobs(request, login)
  await expect(dialog).toContainText('Выполнено')
})

test('every server is on some page; a snapshot is renamed, deleted, and made into a server', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/backup/snapshots')
  await expect(serverRows(page)).toHaveCount(29)
  await page.getByRole('button', { name: /страниц.* 2/ }).click()
  await expect(serverRows(page)).toHaveCount(6)
  await expect(page.getByText('old-shop')).toHaveCount(0)
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('OLD-s')
  await expect(serverRows(page)).toHaveCount(0)

  const dialog = page.getByRole('dialog')
  await button(page, 'Переименовать: Последний день').click()
  await dialog.getByRole('textbox').fill('Архив')
  await page.keyboard.press('Enter')
  await snapshot(page, 'Архив').waitFor()
  const { id } = (await sent(request, login, 'SnapshotServiceHttpClient.edit'))[0] as { id: string }
  await button(page, 'Восстановить: Архив').click()
  await button(dialog, 'Восстановить').click()
  await expect(page.getByText('Выбран снапшот old-shop')).toBeVisible()

  // A link to a snapshot sets the filter once.
  await page.goto(`/cloud/backup/snapshots/${id}`)
  const filter = page.getByRole('textbox', { name: 'Фильтр' })
  await expect(filter).toHaveValue('old-shop')
  await filter.fill('shop')
  await expect(serverRows(page)).toHaveCount(1)
  await expect(filter).toHaveValue('shop')
  await button(page, 'Удалить: Архив').click()
  await control(request, 'rule', { login, method: 'SnapshotServiceHttpClient.remove', lose: true })
  await button(dialog, 'Удалить').click()
  await seeToast(page, 'Снапшот удален')
  await expect(snapshot(page, 'Архив')).toHaveCount(0)
})

test('a copy is browsed past a late reply, and one folder is restored', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/backup')
  await page.locator('[st=cloud-backup-item-blog] a').first().click()
  await button(page, 'var').waitFor()
  const late = await holdReply(request, login, 'getBackupFileList')
  await button(page, 'etc').click()
  await late.asked()
  await button(page, '..').click()
  await button(page, 'var').click()
  await late.release()

  await button(page, 'log').click()
  await page.getByText('access-1.log').waitFor()
  await page.getByRole('checkbox', { name: 'Выбрать все' }).click()
  await expect(page.getByText('Выбрано директорий: 0, файлов: 50.')).toBeVisible()
  await button(page, 'Снять выбор').click()
  await button(page, '..').click()
  await page.getByRole('checkbox', { name: 'www' }).check()
  await button(page, 'Восстановить').click()

  const dialog = page.getByRole('dialog')
  const consent = dialog.getByRole('checkbox', { name: /на сервере blog/ })
  await consent.waitFor()
  await button(dialog, 'Восстановить').click()
  await expect(dialog).toContainText('Подтвердите восстановление')
  await consent.check()
  await button(dialog, 'Восстановить').click()
  await seeToast(page, 'Восстановление данных успешно запущено')
  expect(await sent(request, login, 'restoreFile')).toMatchObject([{ path: ['/var/www'], affect_live: false }])
})

test('the history tells which files failed and why, also when one of its sources fails', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'rule', { login, method: 'getAllRestores', status: 400 })
  await signIn(page, login, '/cloud/backup/history')
  await expect(page.getByText('Часть заданий загрузить не удалось.')).toBeVisible()
  const dialog = page.getByRole('dialog')
  await page.getByRole('button', { name: /Выполнено частично/ }).click()
  await expect(dialog.getByText('/etc/hosts')).toBeVisible()
  await expect(dialog.getByRole('button', { name: /Закончилось место.*6 файлов/, expanded: false })).toBeVisible()
  await button(dialog, 'Ок').click()

  await page.getByRole('button', { name: /old-mysql/ }).click()
  await expect(dialog).toContainText('Восстановление базы данных')
  await expect(dialog.getByRole('link')).toHaveCount(0)
})

test('a used challenge is renewed; a download is queued', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/backup')
  await page.getByLabel('По SSH-ключу').check()
  await page.getByLabel('IPv4-адрес сервера').fill('203.0.113.77')
  async function sign(signature: string, answer: string) {
    await page.getByLabel('Подпись из файла').fill(signature)
    await button(page, 'Подтвердить доступ').click()
    await seeToast(page, answer)
  }
  await page.getByLabel('Подпись из файла').fill('-----BEGIN OPENSSH PRIVATE KEY-----')
  await button(page, 'Подтвердить доступ').click()
  await expect(page.getByText('Это приватный ключ')).toBeVisible()
  await sign('wrong', 'не подходят')
  await sign('BEGIN SSH SIGNATURE', 'уже использована')
  await sign('BEGIN SSH SIGNATURE', 'подтверждён')

  await button(page, 'Скачать').first().click()
  await control(request, 'rule', { login, method: 'createDownloadOrder', code: 'INVALID_PATH_LIST' })
  await button(page, 'Создать ссылку').click()
  await seeToast(page, 'Некорректный список файлов')
  await button(page, 'Создать ссылку').click()
  await expect(page.getByRole('dialog')).toContainText(/Заявка №\d+/)
})

test('a snapshot asks for money that is short, and a blocked account gets none', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/backup/snapshots')
  await button(page, 'Создать снапшот: blog').click()
  await control(request, 'rule', { login, method: 'SnapshotServiceHttpClient.create', code: 'INSUFFICIENT_FUNDS' })
  await button(page, 'Создать').click()
  await expect(page.getByRole('dialog')).toHaveCount(2)

  await control(request, 'customer', { login, blocked: 'money', money: { balance: -1 } })
  await page.reload()
  await expect(button(page, 'Недоступно для заблокированного аккаунта: blog')).toBeDisabled()
})
