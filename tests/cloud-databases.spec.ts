import { chromium, type Page, type Route } from '@playwright/test'
import { launchOptions } from '../scripts/chromium.mjs'
import {
  callCount,
  chooseInMenu,
  control,
  endJobs,
  expect,
  holdReply,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { button, confirmRemoval, dialog, field } from './screen'

const list = '/cloud/databases'
const link = (page: Page, name: string) => page.getByRole('main').getByRole('link', { name, exact: true })
const status = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text })
const sizes = (page: Page) => page.getByRole('group', { name: 'Конфигурация' }).getByRole('button')
const sidebar = (page: Page) => page.getByRole('group', { name: 'Закрепленные' })

async function chooseVersion(page: Page, engine: string, version: string) {
  await page.locator('[st=selected-db-option]', { hasText: engine }).click()
  await chooseInMenu(page, `${engine} ${version}`)
  await expect(page.locator('.v-menu .v-list')).toBeHidden()
}

async function growToLargest(page: Page, login: string) {
  await link(page, 'Настройки').click()
  await button(page, 'Изменить').click()
  await expect(sizes(page).first()).toBeDisabled()
  await button(page, 'Применить конфигурацию').click()
  await button(dialog(page), 'Изменить конфигурацию').click()
  await seeToast(page, 'Конфигурация успешно изменена')
  await expect(button(page, 'Переименовать')).toBeVisible()
  await endJobs(page.request, login)
  await expect(page.getByText(/из 80\sГБ/)).toBeVisible()
}

test('PostgreSQL is ordered, filled, opened to the outside, enlarged and removed', async ({ page, request, login }) => {
  await signIn(page, login, `${list}/create`)
  await chooseVersion(page, 'PostgreSQL', '14')
  await sizes(page).last().click()
  await chooseVersion(page, 'PostgreSQL', '15')
  await button(page, 'Настройка параметров').click()
  const limit = field(page, 'temp_file_limit')
  await limit.fill('1,,5')
  await page.keyboard.press('Tab')
  await expect(limit).toHaveValue('1,5')
  await expect(page.getByText('Допускаются только целые числа')).toBeVisible()
  await field(page, 'random_page_cost').fill('1e+06')
  await field(page, 'log_line_prefix').focus() // left as it is
  await limit.fill(' 1 000 ')
  await limit.press('Enter')
  await expect(button(page, 'Свои параметры')).toBeVisible()

  await field(page, 'Имя пользователя').fill('postgres')
  await button(page, 'Создать базу данных').click()
  await expect(page.getByText('Данное имя зарезервировано')).toBeVisible()
  await field(page, 'Имя пользователя').fill('first')
  await control(request, 'rule', { login, method: 'CloudServiceHttpClient.create', lose: true })
  await button(page, 'Создать базу данных').click()
  await expect(page).toHaveURL(`${list}/cloud-database-5`)
  expect(await sent(page, login, 'CloudServiceHttpClient.create')).toMatchObject([
    {},
    {
      configuration_id: 'ru1_postgresql15_2',
      postgresql_params: {
        param: {
          temp_file_limit: '1000',
          max_connections: '200',
          random_page_cost: '1e+06',
          log_line_prefix: '%m [%p] ',
        },
      },
    },
  ])
  await endJobs(request, login)
  await expect(link(page, 'Правила и уведомления')).toBeVisible()
  await button(page, 'Закрепить').last().click()
  await expect(sidebar(page)).toContainText('Cloud database 5')

  await link(page, 'Управление БД').click()
  await link(page, 'Пользователи').click()
  await field(page, 'Имя пользователя').fill('app')
  await field(page, 'Пароль').fill(`p@ss/w#rd%41"'\\`)
  await button(page, 'Добавить пользователя').click()
  await seeToast(page, 'Пользователь app создан')
  await link(page, 'Базы данных').click()
  await field(page, 'Имя базы').fill('shop')
  await button(page.getByRole('form'), 'Создать').click()
  await button(page, 'Действия: shop').click()
  await chooseInMenu(page, 'Доступы')
  await page.getByRole('tab', { name: 'Node.js' }).click()
  await expect(dialog(page)).toContainText("postgres://app:p%40ss%2Fw%23rd%2541%22'%5C@")
  await button(dialog(page), 'Закрыть').click()

  await button(page, 'Назад').click()
  await growToLargest(page, login)
  await link(page, 'Настройки').click()
  await field(page, 'IP-адрес или подсеть').fill('203.0.113.7')
  await button(page, 'Добавить').click()
  await expect(button(page, 'Удалить: 203.0.113.7')).toBeVisible()

  await button(page, 'Удалить').click()
  for (const method of ['CloudServiceHttpClient.remove', 'CloudServiceHttpClient.get'])
    await control(request, 'rule', { login, method, body: {} }) // doesn't say that it is gone
  await confirmRemoval(page, 'Cloud database 5')
  await seeToast(page, 'Что-то пошло не так')
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Облачный сервис Cloud database 5 успешно удален')
  await expect(page).toHaveURL('/cloud/servers/list')
  await expect(sidebar(page)).not.toContainText('Cloud database 5')
})

test('MySQL is ordered, gets a database and an access, is enlarged and removed', async ({ page, request, login }) => {
  await signIn(page, login, `${list}/create`)
  await field(page, 'Название сервиса').fill('wiki')
  const held = await holdReply(request, login, 'CloudServiceHttpClient.create')
  await button(page, 'Создать базу данных').dblclick()
  await held.release()
  await expect(page).toHaveURL(`${list}/wiki`)
  expect(await sent(page, login, 'CloudServiceHttpClient.create')).toMatchObject([{ configuration_id: 'ru1_mysql8_2' }])
  await endJobs(request, login)
  await expect(page.getByRole('region', { name: 'Подключение' })).toContainText('добавить хотя бы один доступ')

  await link(page, 'Управление БД').click()
  await field(page, 'Имя базы').fill('articles')
  await field(page, 'Пароль').fill('qwerty123')
  await button(page.getByRole('form'), 'Добавить').click()
  await expect(page.getByText('Пароль недостаточно надежен')).toBeVisible()
  await button(page, 'Сгенерировать пароль').click()
  await page.evaluate(() => navigator.clipboard.writeText('Own!pass1'))
  await field(page, 'Пароль').click()
  await page.keyboard.press('ControlOrMeta+v')
  await expect(field(page, 'Пароль')).toHaveValue('Own!pass1')
  await button(page.getByRole('form'), 'Добавить').click()
  await button(page, 'Добавить доступ: articles').click()
  await page.getByLabel('Единый доступ для различных IP-адресов').check()
  await field(dialog(page), 'Пароль').fill('Any!where1')
  await button(dialog(page), 'Добавить').click()
  await seeToast(page, 'Доступ для articles добавлен')
  await page.getByRole('button', { name: /^articles/ }).click()
  await button(page, 'Удалить доступ: articles@localhost').click()
  await button(dialog(page), 'Удалить').click()
  await expect(page.getByText(/^articles@/)).toHaveText(['articles@%'])

  await button(page, 'Назад').click()
  await button(page.getByRole('region', { name: 'Подключение' }), 'Скопировать').click()
  await seeToast(page, 'Параметры подключения скопированы')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
    /^database = articles\s+username = articles\s+password = Any!where1\s+host = [\w.]+:3306$/,
  )
  await growToLargest(page, login)

  await button(page, 'Назад').click()
  await button(page, 'Действия: wiki').click()
  await chooseInMenu(page, 'Удалить')
  await confirmRemoval(page, 'wiki')
  await expect(link(page, 'wiki')).toBeHidden()
  await field(page, 'Название или IP').fill('.db.zorun')
  await expect(page.getByRole('region', { name: 'Список баз данных' }).getByRole('link')).toHaveText([
    'analytics',
    'media-index',
  ])
})

test('what was chosen before signing in is preselected, once; what is no longer sold is told of', async ({
  page,
  login,
}) => {
  async function arriveWith(id: string) {
    const value = encodeURIComponent(JSON.stringify([{ type: 'CloudPostgresql', body: { configuration: { id } } }]))
    await page.context().addCookies([{ name: `${login}-pending-actions`, value, domain: 'localhost', path: '/' }])
    await signIn(page, login)
  }
  await arriveWith('gone')
  await seeToast(page, 'Выбранной базы данных больше нет в продаже')
  await arriveWith('ru1_postgresql14_3')
  await expect(page.getByRole('form', { name: 'PostgreSQL' })).toContainText('PostgreSQL 14')
  await expect(sizes(page).last()).toHaveAttribute('aria-pressed', 'true')
  await button(page, 'Назад').click()
  await page.getByRole('link', { name: /^База данных/ }).click()
  await expect(page.getByRole('form', { name: 'MySQL' })).toBeVisible()
})

test('the offer for one rouble is taken, free days are given up, and the fifth database is the last', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('freedays')
  await control(page.request, 'rule', { login, method: 'Cloud1Ruble2022ServiceHttpClient.init', lose: true })
  await signIn(page, login, `${list}/create?activateCloud1RublePromo=true&project_id=project-shop`)
  await expect(page).toHaveURL(`${list}/create?project_id=project-shop`)
  await expect(sizes(page).first()).toBeDisabled()
  await expect(sizes(page).last()).toContainText('за 3 месяца')
  const seePayment = () => expect(button(dialog(page), /^Оплатить 16\s₽/)).toBeVisible()
  await control(page.request, 'customer', { login, money: { balance: 30 } })
  await button(page, 'Создать базу данных').click()
  await seePayment() // a day's full price must be there before the free days go
  await button(dialog(page), 'Закрыть').click()
  await control(page.request, 'customer', { login, money: { balance: 100 } })
  await button(page, 'Создать базу данных').click()
  await expect(button(dialog(page), 'Подтвердить')).toBeVisible()
  await control(page.request, 'customer', { login, money: { balance: 30 } }) // spent on another device
  const refusal = { mysql_error: { code: 'INSUFFICIENT_FUNDS' } }
  await control(page.request, 'rule', { login, method: 'CloudServiceHttpClient.create', body: refusal })
  await button(dialog(page), 'Подтвердить').click()
  await seePayment()
  await button(dialog(page), 'Закрыть').click()
  await button(page, 'Создать базу данных').click()
  await seeToast(page, 'Запущено создание')
  const extra = JSON.stringify({ 'transfer-db': [`${login}_blog`, `${login}_shop`] })
  const orders = await sent(page, login, 'CloudServiceHttpClient.create')
  expect(orders.at(-1)).toMatchObject({ extra, project_id: 'project-shop' })
  expect(orders).toHaveLength(2)
  await expect(page.getByRole('main')).toContainText('0 ₽ в день')

  await page.goto(`${list}/create`)
  const form = page.getByRole('form', { name: 'MySQL' })
  await expect(form).toContainText('Достигнут лимит облачных баз данных')
  await expect(button(page, 'Создать базу данных')).toBeDisabled()

  // A page that could not count them finds out on the press, before it asks for free days.
  await control(page.request, 'customer', { login, freeDays: 7 })
  const count = /\/v1\/cloud\?.*limit=1(&|$)/
  let failed = 0
  await page.route(count, (route) => route.abort().then(() => failed++))
  await page.reload()
  await expect.poll(() => failed, 'all its tries').toBe(4)
  await expect(button(page, 'Создать базу данных')).toBeEnabled()
  await page.unroute(count)
  await button(page, 'Создать базу данных').click()
  await expect(form).toContainText('Достигнут лимит облачных баз данных')
  await expect(form.locator('[inert]')).toHaveCount(0) // the order has ended
})

test('an offer that has ended since the page was opened orders nothing at the full price, nor at a new later one', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('freedays')
  await control(page.request, 'customer', { login, freeDays: 0 })
  await page.clock.install()
  await signIn(page, login, `${list}/create?activateCloud1RublePromo=true`)
  await expect(sizes(page).last()).toContainText('за 3 месяца')
  const cost = page.getByRole('form', { name: 'MySQL' }).getByRole('definition')
  const raisePrice = async (route: Route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replaceAll('"price_day":46', '"price_day":60') })
  }
  await page.route('**/v1/cloud/configuration*', raisePrice)
  await page.clock.fastForward('03:00') // younger prices are not read again
  await button(page, 'Создать базу данных').click()
  await seeToast(page, 'Цена изменилась')
  await expect(cost).toHaveText(['1 ₽ за 3 месяца', '60 ₽ в день'])

  await page.unroute('**/v1/cloud/configuration*')
  await control(page.request, 'customer', { login, userNotice: { cloud1Ruble2022Promo: 'ended' } })
  await page.clock.fastForward('03:00')
  await button(page, 'Создать базу данных').click()
  await seeToast(page, 'Цена изменилась')
  await expect(cost).toHaveText('46 ₽ в день')
  expect(await callCount(page, login, 'CloudServiceHttpClient.create')).toBe(0)
})

test('a version that is sold since the page was opened does not take the place of the chosen one', async ({
  page,
  login,
}) => {
  await signIn(page, login, `${list}/create`)
  const chosen = page.getByRole('form', { name: 'MySQL' })
  await expect(chosen).toContainText('MySQL 8.0')
  await page.route('**/v1/cloud/configuration*', async (route) => {
    const response = await route.fetch()
    const offers = ((await response.json()) as { configuration: { id: string; mysql84?: object }[] }).configuration
    const newer = offers.flatMap(({ mysql84, ...offer }) =>
      mysql84 ? { ...offer, id: 'newer', mysql84: { ...mysql84, version: '9.0', display_version: '9.0' } } : [],
    )
    await route.fulfill({ response, json: { configuration: [...offers, ...newer] } })
  })
  await button(page, 'Создать базу данных').click()
  await seeToast(page, 'Запущено создание')
  expect(await sent(page, login, 'CloudServiceHttpClient.create')).toMatchObject([{ configuration_id: 'ru1_mysql8_2' }])
})

test('what was changed elsewhere survives: addresses, parameters and a password', async ({
  page,
  browser,
  baseURL,
  login,
}) => {
  const other = await browser.newPage({ baseURL, locale: 'ru-RU', reducedMotion: 'reduce' })
  const openBoth = (path: string) =>
    Promise.all([page, other].map((tab) => signIn(tab, login, `${list}/analytics/${path}`)))

  await openBoth('manage/role')
  for (const tab of [page, other]) await button(tab, 'Редактировать: reporter').click()
  await button(other, 'Изменить пароль').click()
  await field(other, 'Новый пароль').fill('N3w!secret')
  await button(other, 'Сохранить изменения').click()
  await seeToast(other, 'Настройки роли reporter изменены')
  async function toggleParent(name: string) {
    await dialog(page).locator('.v-select__menu-icon').click()
    await chooseInMenu(page, name)
    await page.keyboard.press('Escape')
    await expect(page.getByRole('listbox')).toBeHidden()
  }
  await toggleParent('guest')
  await button(page, 'Сохранить изменения').click()
  await expect(page.getByText('Невозможно выполнить наследование')).toBeVisible()
  await toggleParent('guest')
  await expect(page.getByText('Невозможно выполнить наследование')).toBeHidden()
  await button(page, 'Сохранить изменения').click()
  await seeToast(page, 'Настройки роли reporter изменены')
  expect((await sent(page, login, 'updateRole')).at(-1)).toMatchObject({ password: 'N3w!secret' })

  await openBoth('settings')
  await expect(button(page, 'Удалить: 198.51.100.0/24')).toBeVisible()
  for (const [tab, address] of [
    [other, '203.0.113.1'],
    [page, '203.0.113.2'],
  ] as const) {
    await field(tab, 'IP-адрес или подсеть').fill(address)
    await button(tab, 'Добавить').click()
    await expect(button(tab, `Удалить: ${address}`)).toBeVisible()
  }
  await expect(button(page, 'Удалить: 203.0.113.1')).toBeVisible()

  async function saveParam(tab: Page, name: string, value: string) {
    await button(tab, 'Настройка параметров').click()
    await field(tab, name).fill(value)
    await button(tab, 'Сохранить').click()
    await button(tab, 'Применить изменения и перезагрузить').click()
  }
  await saveParam(other, 'timezone', 'UTC')
  await expect(other).toHaveURL(`${list}/analytics`)
  await endJobs(page.request, login)
  await expect(status(other, 'Запущен')).toBeVisible()
  await button(page, 'Настройка параметров').click()
  await expect(field(page, 'timezone')).toHaveValue('UTC')
  await page.keyboard.press('Escape')
  await control(page.request, 'rule', { login, method: 'setConfig', body: { error: { code: 'INVALID_STATE' } } })
  await saveParam(page, 'max_connections', '7')
  await seeToast(page, 'Операция недоступна в данный момент')
  const held = await holdReply(page.request, login, 'setConfig')
  await saveParam(page, 'max_connections', '7') // still there to be sent
  await expect(button(page, 'Настройка параметров')).toBeDisabled()
  await held.release()
  await seeToast(page, 'Параметры сервиса баз данных analytics успешно изменены')
  expect((await sent(page, login, 'setConfig')).at(-1)).toMatchObject({
    param: { timezone: 'UTC', max_connections: '7' },
  })
  await other.close()
})

test('a service that another device has moved meanwhile is moved back to the project that the page shows', async ({
  page,
  context,
  login,
}) => {
  const other = await context.newPage()
  await signIn(page, login, list)
  await other.goto(list)
  for (const tab of [page, other]) await button(tab, 'Сменить проект: shop-orders').click()
  for (const [tab, project] of [
    [other, 'Медиа'],
    [page, 'Магазин'],
  ] as const) {
    await dialog(tab).getByRole('combobox').and(tab.locator('input')).click()
    await chooseInMenu(tab, project)
    await button(dialog(tab), 'Сменить проект').click()
    await seeToast(tab, 'Данные успешно изменены')
  }
  expect(await callCount(page, login, 'bindProject')).toBe(2)
  await other.close()
})

test('a size that the service has got from another device is not ordered again', async ({ page, context, login }) => {
  const other = await context.newPage()
  await signIn(page, login, `${list}/analytics/settings`)
  await other.goto(`${list}/analytics/settings`)
  for (const tab of [page, other]) {
    await button(tab, 'Изменить').click()
    await button(tab, 'Применить конфигурацию').click()
  }
  await button(other, 'Изменить конфигурацию').click()
  await expect(other).toHaveURL(`${list}/analytics`)
  await endJobs(page.request, login)
  await expect(page.getByRole('main')).toContainText('Текущая конфигурация2')
  await button(page, 'Изменить конфигурацию').click()
  await seeToast(page, 'Конфигурация успешно изменена')
  expect(await callCount(page, login, 'changeConfiguration')).toBe(1) // a second would restart it for nothing
})

test('a free database stays free at a larger size', async ({ page, loginOf }) => {
  const login = loginOf('databases')
  await signIn(page, login, `${list}/trial/settings`)
  await button(page, 'Изменить').click()
  await expect(sizes(page).last()).toContainText('92 ₽ 0 ₽')
  await button(page, 'Применить конфигурацию').click()
  await expect(dialog(page)).toContainText('0 ₽ в день')
  await button(dialog(page), 'Изменить конфигурацию').click()
  await seeToast(page, 'Конфигурация успешно изменена')
  await endJobs(page.request, login)
  await expect(page.getByRole('main')).toContainText(/из 30\sГБ/)
  await expect(page.getByRole('main')).toContainText('0 ₽ в день')
})

test('after a lost reply the same is sent again, or told as possible where that would make a second one', async ({
  page,
  request,
  login,
}) => {
  const lose = (method: string) => control(request, 'rule', { login, method, lose: true })
  await signIn(page, login, `${list}/shop-orders/manage`)
  await page.getByRole('button', { name: /^orders/ }).click()
  await button(page, 'Изменить пароль: orders@%').click()
  await field(page, 'Новый пароль').fill('N3w!secret')
  await control(request, 'rule', { login, method: 'changeAccessPassword', status: 500 })
  await button(dialog(page), 'Изменить').click()
  await expect(page.locator('[st=v-notification]')).toBeVisible()
  await lose('changeAccessPassword')
  await button(dialog(page), 'Изменить').click()
  await seeToast(page, 'Пароль изменен')
  await field(page, 'Имя базы').fill('articles')
  await field(page, 'Пароль').fill('Art1cles!')
  await lose('createDb')
  await button(page.getByRole('form'), 'Добавить').click()
  await seeToast(page, 'запрос мог быть выполнен')
  await button(page, 'Удалить БД: articles').click()
  await lose('removeDb')
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'База данных articles удалена')

  await page.goto(`${list}/analytics/manage/db`)
  await button(page, 'Отчёты за месяц').click()
  await dialog(page).getByRole('textbox').fill('Отчёты за год')
  await lose('updateDb')
  await page.keyboard.press('Enter')
  await expect(button(page, 'Отчёты за год')).toBeVisible()

  await page.goto(`${list}/analytics/manage/role`)
  await button(page, 'Удалить роль: guest').click()
  await control(request, 'rule', { login, method: 'removeRole', body: {} })
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Что-то пошло не так')
  await lose('removeRole')
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Пользователь guest удален')

  await page.goto(`${list}/analytics/settings`)
  await button(page, 'Удалить: 198.51.100.0/24').click()
  await lose('updateRemoteAccess')
  await button(dialog(page), 'Удалить').click()
  await expect(dialog(page)).toBeHidden()
  await expect(button(page, 'Удалить: 198.51.100.0/24')).toBeHidden()
})

test('a restore order leads to its database, whose page offers notifications by Telegram', async ({ page, login }) => {
  await signIn(page, login, '/cloud/backup/history')
  await page.getByRole('button', { name: /^analytics.*Выполнено/ }).click()
  await dialog(page).getByRole('link', { name: 'analytics' }).click()
  await expect(page).toHaveURL(`${list}/analytics`)
  await expect(dialog(page)).toBeHidden()
  await control(page.request, 'customer', { login, userNotice: { showTelegramNotificationsModal: true } })
  await setFeatures(page, 'telegram-notifications-modal')
  await page.reload()
  await expect(dialog(page)).toContainText('Telegram')
})

test('a renamed service keeps its page; one that is busy or unknown admits nobody', async ({ page, login }) => {
  await signIn(page, login, list)
  await link(page, 'analytics').click()
  await button(page, 'Показать пароль').click()
  await button(page, 'Переименовать').click()
  await field(page, 'Название').fill('Cloud database 5')
  await button(page, 'Применить изменения').click()
  await expect(page).toHaveURL(`${list}/cloud-database-5`)
  await expect(page.getByText('C0llect&keep')).toBeVisible()

  await page.goto(`${list}/media-index/manage`)
  await expect(page).toHaveURL('/cloud/servers/list')
  await page.goto(`${list}/uploads/settings`)
  await expect(page.getByText('Такой облачной базы не существует')).toBeVisible()
})

test('a web tool is there as soon as it has been installed', async ({ page, request, loginOf }) => {
  const login = loginOf('databases')
  await signIn(page, login, `${list}/no-owners`)
  await expect(link(page, 'Управление БД')).toBeVisible()
  await expect(button(page, 'Adminer')).toBeHidden()
  await page.route(/\/v1\/cloud\?/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replace('webui_installing', 'was_installing') })
  })
  await expect.poll(() => control(request, 'sockets', { login })).not.toEqual([])
  await control(request, 'event', { login, name: 'cloud.postgresql.software.installed' })
  await expect(button(page, 'Adminer')).toBeVisible()
})

test('the web tools open after a slow reply, although the browser blocks late windows', async ({ baseURL, login }) => {
  const browser = await chromium.launch({ ...launchOptions, ignoreDefaultArgs: ['--disable-popup-blocking'] })
  const page = await browser.newPage({ baseURL, locale: 'ru-RU' })
  async function openTool(name: string) {
    const [tool] = await Promise.all([page.waitForEvent('popup'), button(page, name).click()])
    return tool
  }
  await signIn(page, login, list)
  await control(page.request, 'rule', { login, method: 'getDbList', delay: 6_000 })
  const adminer = await openTool('Adminer: analytics')
  await expect(adminer.getByRole('listitem')).toHaveText([
    'uid',
    'db',
    'username',
    'auth[password]',
    'auth[username]',
    'auth[db]',
  ])
  expect(adminer.url()).not.toContain('Rep0rts')
  await adminer.close()
  const phpMyAdmin = await openTool('phpMyAdmin: shop-orders')
  await expect(phpMyAdmin.getByRole('listitem')).toHaveText(['uid', 'db', 'pma_username', 'pma_password'])
  await browser.close()
})

test('/adminer signs in without a session, and only to a host of the provider', async ({ page }) => {
  const bridge = (url: string) =>
    `/adminer#${new URLSearchParams({ url, db: 'shop', username: 'me', password: 'a&b#c' })}`
  await page.route('https://*.example/**', (route) => route.fulfill({ body: route.request().postData() ?? '' }))
  await page.goto(bridge('https://db1.db.zorun.example/'), { waitUntil: 'commit' })
  await expect(page.getByText('auth%5Bdb%5D=shop&auth%5Busername%5D=me&auth%5Bpassword%5D=a%26b%23c')).toBeVisible()
  await page.goto(bridge('https://evil.example/'), { waitUntil: 'commit' })
  await expect(page).toHaveURL('/login')
})
