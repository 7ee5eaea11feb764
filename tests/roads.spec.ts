/** What a customer does across sections, by clicking alone: each section must know at once what the others did. */
import type { Locator, Page } from '@playwright/test'
import { russianDay } from '../demo-provider/server/dates'
import { chooseInMenu, control, endJobs, expect, pay, seeToast, signIn, test } from './provider'
import { act, button, dialog, field, pressInDialog } from './screen'

const link = (within: Page | Locator, name: string | RegExp) => within.getByRole('link', { name, exact: true })
const row = (page: Page, text: string | RegExp) => page.locator('main li').filter({ hasText: text }).last()

async function confirm(page: Page, name: string) {
  await pressInDialog(page, name)
  await expect(dialog(page)).toBeHidden()
}
async function search(page: Page, select: string, entry: string) {
  const input = page.getByRole('combobox', { name: select, exact: true })
  await input.click()
  await input.fill(entry)
  await expect(page.getByRole('option').last()).toContainText(entry)
  await chooseInMenu(page, entry)
}

let loads: number
test.beforeEach(({ page }) => {
  loads = 0
  page.on('load', () => loads++)
})
// A second page load would hide a list that has not heard of a change.
test.afterEach(() => expect(loads).toBe(1))

test('on a phone, a new domain gets a CMS, a certificate, a mailbox and a job; a copy is restored', async ({
  page,
  request,
  login,
}) => {
  const domain = `bakery-${login}.com`
  async function openTile(name: RegExp) {
    await link(page, 'Хостинг').click()
    await link(page, name).click()
  }
  const listed = page.getByRole('group', { name: domain, exact: true })
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, login, '/main')

  await link(page, 'Домены').click()
  await link(page, 'Регистрация доменов').click()
  await page.locator('#input-domain-register-name').fill(domain)
  await page.keyboard.press('Enter')
  await page.getByLabel('Выпустить бесплатный SSL-сертификат').uncheck()
  await button(page, 'Зарегистрировать домен').click()
  await expect(link(page, /^Баланс: 110\s920,50/)).toBeVisible()
  await endJobs(request, login)

  await openTile(/^Установка CMS/)
  await button(page, 'WordPress').click()
  await search(page, 'Домен', domain)
  await field(page, 'Название сайта').fill('Bakery')
  await field(page, 'Логин администратора').fill('editor')
  await field(page, 'Пароль администратора').fill('Secret-2026')
  await button(page, 'Установить').click()
  await confirm(page, 'Хорошо')
  await endJobs(request, login)
  await seeToast(page, 'CMS WordPress успешно установлена')

  await link(page, 'Домены').click()
  await expect(page.getByRole('form', { name: 'Добавить домен или поддомен' })).toBeVisible()
  await field(page, 'Фильтр').fill(domain)
  await act(page, domain, 'SSL-сертификат')
  await control(request, 'rule', { login, method: 'setLetsencryptSsl', lose: true })
  await button(page, 'Установить').click()
  await seeToast(page, 'Заявка на выпуск сертификата')
  await endJobs(request, login)
  await link(page, 'Домены').click()
  await field(page, 'Фильтр').fill(domain)
  await expect(listed.getByRole('img', { name: "Установлен SSL Let's Encrypt" })).toBeVisible()

  await act(page, domain, 'Почта')
  await page.getByLabel('Имя почтового ящика').fill('info')
  await page.getByLabel('Пароль почтового ящика').fill('Winter-2026')
  await button(page, 'Создать').click()
  await expect(link(page, `info@${domain}`)).toBeVisible()

  await link(page, 'Хостинг').click()
  await expect(link(page, /^Сайты.*9 из 25/)).toBeVisible()
  await expect(link(page, /^MySQL.*6 баз/)).toBeVisible()
  await link(page, /^Crontab/).click()
  await page.locator('[st=select-crontab-command-template]').click()
  await chooseInMenu(page, 'PHP 8.3')
  await page.getByLabel('Команда', { exact: true }).click()
  for (const name of [domain, 'public_html', 'index.php']) await page.getByRole('option', { name }).click()
  await button(page, 'Добавить задание').click()
  await expect(row(page, `php8.3 ~/${domain}/public_html/index.php`)).toBeVisible()

  await openTile(/^Резервные копии Резервные/)
  await expect(button(page, domain)).toBeVisible()
  await page.locator('[st=backup_copy_select]').click()
  await chooseInMenu(page, russianDay(-1))
  await expect(button(page, domain)).toBeHidden()
  await page.getByRole('checkbox', { name: 'landing' }).check()
  await button(page, 'Восстановить').click()
  await confirm(page, 'Восстановить')
  await seeToast(page, 'Идет восстановление')
})

test('a server is paid for, equipped, watched and found among the services; its drive and snapshot outlive it', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('cloud')
  const menu = page.getByRole('navigation', { name: 'Облачные сервисы' })
  await control(request, 'customer', { login, money: { balance: 1 } })
  await page.clock.install()
  await signIn(page, login, '/main')

  await link(page, 'Создать сервер').click()
  await field(page, 'Название виртуального сервера').fill('Bakery')
  await button(page, 'Создать сервер').click()
  await pay(page, login, button(dialog(page), /^Оплатить/), () =>
    expect(page).toHaveURL('/cloud/servers/bakery', { timeout: 500 }),
  )
  await endJobs(request, login)
  await confirm(page, 'Я скопировал(а) доступы')

  await button(page, 'Добавить IP: Bakery').click()
  await chooseInMenu(page, 'Публичный IP-адрес')
  await confirm(page, 'Подключить')
  await expect(button(page, '198.51.100.201')).toBeVisible()
  await page.getByRole('tab', { name: 'Сетевые диски' }).click()
  await button(page, 'Создать сетевой диск').click()
  await field(page, 'Имя диска').fill('recipes')
  await confirm(page, 'Создать диск')
  await endJobs(request, login)
  await expect(row(page, 'recipes')).toContainText('Запущен')

  await link(menu, 'Мониторинг').first().click()
  await button(page, 'Создать набор правил мониторинга').click()
  await page.getByLabel('Название').fill('Пекарня')
  await search(page, 'Привязанные сервисы', 'Bakery')
  await dialog(page).getByRole('heading').click()
  await button(page, 'Добавить правило').click()
  await chooseInMenu(page, 'Загрузка CPU')
  await page.getByLabel('Значение').fill('80')
  await confirm(page, 'Создать')
  await button(page, /^Пекарня/).click()
  await expect(link(page.locator('[st="cloud-monitoring-ruleset-Пекарня"]'), 'Bakery')).toBeVisible()

  await link(menu, 'Бэкапы').click()
  await link(page, 'Снапшоты').click()
  await button(page, 'Создать снапшот: Bakery').click()
  await confirm(page, 'Создать')
  await endJobs(request, login)

  await link(page, 'Услуги').click()
  await button(page, /^VPS \d/).click()
  await link(page.getByRole('group', { name: 'VPS', exact: true }), 'Bakery').click()
  await page.locator('main a[href="/cloud/servers/bakery/settings"]').click()
  await button(page, 'Удалить').click()
  await field(page, 'Название сервера:').fill('Bakery')
  await dialog(page).getByRole('checkbox').check()
  await confirm(page, 'Удалить VPS')
  await expect(link(page, 'blog')).toBeVisible()
  await expect(link(page, /^Bakery/)).toHaveCount(0)

  await link(menu, 'Сетевые диски').click()
  await expect(row(page, 'recipes')).toContainText('Не подключен')
  await link(menu, 'Бэкапы').click()
  await link(page, 'Снапшоты').click()
  await expect(page.locator('main')).toContainText(/Bakery\s*1 снапшот\s*Сервер удален/)
  await link(page, 'Услуги').click()
  await button(page, /^VPS \d/).click()
  await expect(link(page, 'blog')).toBeVisible()
  await expect(link(page, 'Bakery')).toHaveCount(0)
})

test('in English, a database, a bucket and its CDN go into a new project, and stay pinned when it is removed', async ({
  page,
  request,
  login,
}) => {
  const menu = page.getByRole('navigation', { name: 'Cloud services' })
  const pinned = link(menu.getByRole('group', { name: 'Pinned' }), /^(orders|photos|front) /)
  async function openProject() {
    await link(menu, 'Projects').click()
    await page.getByPlaceholder('Filter by project').fill('Bakery')
    await link(page, 'Bakery').click()
    await expect(page.locator('h1')).toHaveText('Bakery')
  }
  await page.context().addCookies([{ name: 'zorun_language', value: 'en', domain: 'localhost', path: '/' }])
  await signIn(page, login, '/main')

  await link(page, 'Cloud').click()
  await link(menu, 'Projects').click()
  await button(page, /^Create project/).click()
  await field(page, 'Project name').fill('Bakery')
  await confirm(page, 'Create')

  await openProject()
  await link(page, 'Create').click()
  await link(page, /^Database/).click()
  await field(page, 'Service name').fill('orders')
  await button(page, 'Create database').click()
  await expect(page.getByRole('heading', { name: 'orders', exact: true })).toBeVisible()
  await endJobs(request, login)
  await button(page, 'Pin').last().click()

  await openProject()
  await link(page, 'Create').click()
  await link(page, /^Object storage S3/).click()
  await page.getByRole('radio', { name: /^Public/ }).check()
  await field(page, 'Name').fill('photos')
  await page.getByLabel('Pin the service to the main menu').check()
  await button(page, 'Create bucket').click()
  await endJobs(request, login)

  await link(page, 'Connect').click()
  await expect(page.getByRole('combobox', { name: 'Bucket', exact: true })).toHaveValue('photos')
  await field(page, 'Name').fill('front')
  await search(page, 'Project', 'Bakery')
  await page.getByLabel('Pin the service to the main menu').check()
  await button(page, 'Create CDN resource').click()
  await expect(pinned).toHaveText([/orders\s*Bakery/, /photos\s*Bakery/, /front\s*Bakery/])

  await openProject()
  await expect(page.locator('main')).toContainText(/1 DB\s*1 bucket\s*1 CDN/)
  await button(page, 'Actions: Bakery').click()
  await chooseInMenu(page, 'Delete')
  await confirm(page, 'Delete')
  await expect(page).toHaveURL('/cloud/projects/list')
  await expect(pinned).toHaveText([/Общий проект/, /Общий проект/, /Общий проект/])
})

test("a server's software leads to its page in the catalogue", async ({ page, login }) => {
  await signIn(page, login, '/cloud/servers/blog?extra=installed-software')
  await link(page, 'Больше информации в каталоге приложений').click()
  await expect(dialog(page).getByRole('region', { name: 'WordPress' })).toContainText('Первые шаги')
})

test('free hosting is offered no link that would turn it away', async ({ page, loginOf }) => {
  await signIn(page, loginOf('free'), '/sites')
  await link(page, 'Изменить тариф').click()
  await expect(page).toHaveURL('/switchtopaid')
  await link(page, 'Домены').click()
  await expect(link(page, /DNS/).nth(1)).toBeAttached()
  await expect(page.locator('a[href$="/ssl"]')).toHaveCount(0)
})
