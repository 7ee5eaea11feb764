/** A change has gone through and its reply has not arrived: the customer reads that it is done, and it is done once. */
import type { Locator, Page } from '@playwright/test'
import { callCount, chooseInMenu, control, expect, seeToast, setFeatures, signIn, test } from './provider'
import { act, button, press, pressInDialog } from './screen'

const dialog = (page: Page) => page.getByRole('dialog').last()

/** The change goes through, and its reply is cut off. */
const cutting =
  (page: Page, login: string) => async (method: string, trigger: Pick<Locator, 'click'>, told: string) => {
    await control(page.request, 'rule', { login, method, lose: true })
    await trigger.click()
    await seeToast(page, told)
  }

test('sites and their domains', async ({ page, login }) => {
  const cut = cutting(page, login)
  await signIn(page, login, '/sites')
  await button(page, 'Прикрепить домен: landing').click()
  await dialog(page).getByRole('combobox').and(page.locator('input')).fill(`promo-${login}.example`)
  await page.keyboard.press('Tab')
  await cut('linkDomain', button(dialog(page), 'Прикрепить'), 'Домен успешно прикреплен')
  await button(page, `Открепить домен: promo-${login}.example`).click()
  await cut('unlinkDomain', button(dialog(page), 'Открепить домен'), 'Домен успешно откреплен')
  await button(page, 'Удалить сайт: landing').click()
  await cut('deleteSite', button(dialog(page), 'Удалить сайт'), 'успешно удалён')
  await page.getByRole('combobox', { name: 'Имя сайта' }).fill('fresh')
  await page.keyboard.press('Escape')
  await cut('createSite', button(page, 'Создать сайт'), 'Сайт успешно добавлен')

  await button(page, `Настройки домена: blog-${login}.example`).click()
  await cut('forceHttps', page.getByRole('switch', { name: 'Редирект с HTTP на HTTPS' }), 'Изменения вступят в силу')
  await button(dialog(page), 'Закрыть').click()
  await button(page, `Профилировщик: blog-${login}.example`).click()
  await cut('enableProfiler', button(page, 'Включить профилировщик'), 'Профилировщик успешно включен')
  await cut('disableProfiler', button(page, 'Отключить профилировщик'), 'Профилировщик отключен')
})

test('FTP accounts: of a new one nothing is claimed, since its password may be another', async ({ page, login }) => {
  const cut = cutting(page, login)
  await signIn(page, login, '/ftp')
  await expect(page.getByText(`${login}_admin`)).toBeVisible()
  await page.getByLabel('Логин').fill('lost')
  await button(page, 'Сгенерировать пароль').click()
  await cut('createAccount', button(page, 'Добавить'), 'задайте ей новый пароль')
  await cut('enableSsh', button(page, `Включить SSH: ${login}_lost`), 'SSH')
  await button(page, `Удалить: ${login}_lost`).click()
  await cut('deleteAccount', button(dialog(page), 'Удалить'), 'удален')
})

test('settings that switch at once', async ({ page, login }) => {
  const cut = cutting(page, login)
  await control(page.request, 'customer', { login, isSshEnabled: false })
  await signIn(page, login, '/info/account')
  await cut('toggle_ssh_request', page.getByRole('switch', { name: 'SSH-доступ' }), 'SSH-доступ включен')
  await page.goto('/settings/appearance')
  await cut('upsertSetting', page.getByRole('main').getByRole('button', { name: /^По центру/ }), 'Настройки применены')
})

test('a ticket, and a reply that is sent again before anything could be looked up', async ({
  page,
  request,
  login,
}) => {
  const message = page.getByRole('textbox', { name: 'Сообщение' })
  await signIn(page, login, '/support')
  await page.getByRole('textbox', { name: 'Тема' }).fill('Пропал сайт')
  await message.fill('Помогите')
  await control(request, 'rule', { login, method: 'TicketServiceHttpClient.create', lose: true })
  await button(page, 'Создать тикет').click()
  await expect(page.getByRole('heading', { name: 'Тема: Пропал сайт' })).toBeVisible()

  const own = page.getByRole('article').filter({ hasText: 'Помогите', hasNotText: 'Спасибо' })
  await page.route(/\/v1\/helpdesk\/ticket\/\d+(\?|$)/, (route) => route.fulfill({ status: 500 }))
  await control(request, 'rule', { login, method: 'createPost', lose: true })
  await message.fill('Помогите')
  await button(page, 'Отправить').click()
  await seeToast(page, 'запрос мог быть принят')
  await page.unrouteAll({ behavior: 'wait' })
  await button(page, 'Отправить').click()
  await expect(message).toHaveValue('')
  await expect(own).toHaveCount(2)
  expect(await control(request, 'requests', { login, method: 'createPost' })).toHaveLength(1)

  await message.fill('Помогите ещё раз')
  await button(page, 'Отправить').click()
  await expect(own).toHaveCount(3)
})

test('who looks for an order without an answer, finds nothing yet and comes back buys no second one', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/cloud/network-drives/create')
  await control(page.request, 'rule', { login, method: 'CloudServiceHttpClient.create', status: 504 })
  await button(page, 'Создать диск').click()
  await seeToast(page, 'запрос мог быть принят')
  await page.getByRole('main').getByRole('link', { name: 'Сетевые диски' }).click()
  await page.waitForURL('**/list')
  await page.goBack() // to a form with another name
  await button(page, 'Создать диск').click()
  await seeToast(page, 'ещё проверяется')
  await page.reload()
  await button(page, 'Создать диск').click()
  await seeToast(page, 'Прошлый запрос мог быть принят')
  expect(await callCount(page, login, 'CloudServiceHttpClient.create')).toBe(1)
})

test('projects, rule sets, and the names of servers and snapshots', async ({ page, login }) => {
  async function lose(method: string, trigger: Pick<Locator, 'click'>, done: string) {
    await control(page.request, 'rule', { login, method, lose: true })
    await trigger.click()
    await seeToast(page, done)
  }
  await signIn(page, login, '/cloud/projects/list')
  await expect(page.getByText('Кроме серверов и дисков')).toHaveCount(19) // the figures' requests hold up all others
  await button(page, /^Создать проект/).click()
  await dialog(page).getByLabel('Название проекта').fill('Клиент 21') // an older one of that name, on a later page, is no sign of success
  await lose('ProjectServiceHttpClient.create', button(dialog(page), 'Создать'), 'Проект успешно создан')
  expect(await callCount(page.request, login, 'ProjectServiceHttpClient.create')).toBe(1)
  await page.goto('/cloud/projects/list')
  await act(page, 'Магазин', 'Удалить')
  await lose('ProjectServiceHttpClient.remove', button(dialog(page), 'Удалить'), 'Проект успешно удален')

  await page.goto('/cloud/databases')
  await button(page, 'Сменить проект: shop-orders').click()
  await dialog(page).getByRole('combobox').and(page.locator('input')).click()
  await page.getByRole('option', { name: 'Медиа' }).click()
  await lose('bindProject', button(dialog(page), 'Сменить проект'), 'Данные успешно изменены')

  await page.goto('/cloud/monitoring')
  await button(page, 'Создать набор правил мониторинга').click()
  await dialog(page).getByLabel('Название').fill('Потеря')
  await button(page, 'Добавить правило').click()
  await chooseInMenu(page, 'Загрузка CPU')
  await dialog(page).getByLabel('Значение').fill('90')
  await lose('createPolicy', button(dialog(page), 'Создать'), 'создан успешно')
  await button(page, 'Удалить: Потеря').click()
  await lose('deletePolicy', button(dialog(page), 'Удалить'), 'Набор правил уведомлений удален')

  await page.goto('/cloud/servers/shop-api')
  await button(page, 'Изменить название и аватар').click()
  await dialog(page).getByLabel('Название', { exact: true }).fill('renamed')
  await lose('updateInfo', button(dialog(page), 'Применить изменения'), 'Данные успешно изменены')

  await page.goto('/cloud/backup/snapshots')
  await button(page, /^Переименовать: /)
    .first()
    .click()
  await dialog(page).getByRole('textbox').fill('Архив')
  await control(page.request, 'rule', { login, method: 'SnapshotServiceHttpClient.edit', lose: true })
  await button(dialog(page), 'Применить').click()
  await expect(page.getByText('Архив', { exact: true })).toBeVisible()
})

test('storages and CDN resources', async ({ page, login }) => {
  async function lose(method: string, trigger: Pick<Locator, 'click'>, done: string) {
    await control(page.request, 'rule', { login, method, lose: true })
    await trigger.click()
    await seeToast(page, done)
  }
  await signIn(page, login, '/cloud/s3/documents/settings')
  await lose('changePublic', page.getByRole('switch', { name: 'Публичный доступ' }), 'доступны всем')
  await lose('enableFtp', page.getByRole('switch', { name: 'FTP/SFTP доступ' }), 'FTP/SFTP доступ включен')

  await page.goto('/cloud/cdn/list/blog/settings')
  await page.getByRole('combobox', { name: 'Поддомены' }).last().fill(`client9.studio-${login}.ru`)
  await lose('changeResourceDomains', button(page, 'Сохранить'), 'Домен успешно изменён') // the name is not ended yet
  await lose('changeSetting', page.getByRole('switch', { name: 'HTTP/3' }), 'Настройки успешно изменены')
})

test('what the customer calls a database', async ({ page, login }) => {
  async function loseSilently(method: string, field: string | RegExp, text: string, submit: string) {
    await control(page.request, 'rule', { login, method, lose: 'content' })
    await dialog(page).getByRole('textbox', { name: field }).fill(text)
    await button(dialog(page), submit).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect(page.getByText(text, { exact: true })).toBeVisible()
  }
  await signIn(page, login)
  for (const path of ['shop-orders', 'analytics']) {
    await page.goto(`/cloud/databases/${path}/manage`)
    await page.getByRole('main').getByText('Комментарий:').first().locator('..').getByRole('button').click()
    await loseSilently('updateDb', 'Введите комментарий', 'Заказы за год', 'Изменить')
  }
})

test('a reply with nothing in it proves no removal: what is told as deleted is no longer looked after', async ({
  page,
  login,
}) => {
  async function failBlindly(method: string, lookUp: string, trigger: () => Promise<unknown>, told: string) {
    await control(page.request, 'rule', { login, method, status: 500 })
    await control(page.request, 'rule', { login, method: lookUp, body: {} })
    await trigger()
    await seeToast(page, told)
    await expect(dialog(page)).toBeVisible()
  }
  await signIn(page, login, '/sites/ip')
  await button(page, 'Удалить IP-адрес 198.51.100.90').click()
  const removeAddress = () => press(page, 'Удалить')
  await failBlindly('IpServiceHttpClient.delete', 'IpServiceHttpClient.getList', removeAddress, 'что-то пошло не так')

  await page.goto('/cloudservices/redis')
  await press(page, 'Отключить')
  const disable = () => pressInDialog(page, 'Отключить')
  await failBlindly('RedisServiceHttpClient.delete', 'RedisServiceHttpClient.get', disable, 'мог быть принят')
})

test('what no screen has words for is told as a doubt, and not as a failure', async ({ page, login }) => {
  await signIn(page, login)
  for (const [path, method, action] of [
    ['/cloud/servers/stopped', 'startVps', 'Включить'],
    ['/cloud/servers/archived', 'unarchive', 'Включить'], // it costs money from then on
  ]) {
    await page.goto(path!)
    await control(page.request, 'rule', { login, method: method!, lose: true })
    await button(page, action!).first().click()
    await seeToast(page, 'запрос мог быть принят')
  }
})

test('after an order without an answer the balance on the screen is the true one', async ({ page, login }) => {
  await setFeatures(page, 'domain-documents')
  await control(page.request, 'customer', { login, money: { balance: 1000 } })
  await signIn(page, login, '/domains')
  await expect(page.getByRole('banner')).toContainText('000,00')
  await act(page, `studio-${login}.ru`, 'Заказать сертификат о регистрации')
  await control(page.request, 'rule', { login, method: 'createServiceOrder', lose: true })
  await pressInDialog(page, 'Заказать')
  await seeToast(page, 'заказ мог быть принят')
  await expect(page.getByRole('banner')).toContainText('500,00', { timeout: 1 }) // it stands there by then
})

test('only what a press has made counts as its result', async ({ page, browser, login }) => {
  await signIn(page, login, '/cloud/servers/restarting')
  await press(page, 'Перезагрузить')
  await dialog(page).getByText('Принудительная перезагрузка').click()
  await control(page.request, 'rule', { login, method: 'resetVps', status: 500 })
  await pressInDialog(page, 'Перезагрузить') // the server hangs in a restart already
  await seeToast(page, 'Подтверждения нет')

  const colleague = await (await browser.newContext()).newPage()
  for (const [device, rule] of [
    [page, 'Загрузка CPU'],
    [colleague, 'Использование памяти'],
  ] as const) {
    await signIn(device, login, '/cloud/monitoring')
    await button(device, 'Создать набор правил мониторинга').click() // both get the same name
    await button(device, 'Добавить правило').click()
    await chooseInMenu(device, rule)
    await dialog(device).getByLabel('Значение').fill('80')
  }
  await pressInDialog(colleague, 'Создать')
  await seeToast(colleague, 'создан успешно')
  await control(page.request, 'rule', { login, method: 'createPolicy', status: 500 })
  await pressInDialog(page, 'Создать')
  await seeToast(page, 'Что-то пошло не так')
})
