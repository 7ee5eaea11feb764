/** The addresses and the network drives of servers. */
import type { Page } from '@playwright/test'
import {
  callCount,
  chooseInMenu,
  control,
  endJobs,
  expect,
  holdReply,
  pay,
  seeToast,
  sent,
  signIn,
  test,
} from './provider'
import { act, button, confirmRemoval, dialog } from './screen'

const rows = (page: Page) => page.locator('main section ul.panel > li')
const row = (page: Page, name: string) => rows(page).filter({ has: page.getByText(name, { exact: true }) })

async function confirm(page: Page, name: string) {
  await button(dialog(page), name).click()
  await expect(dialog(page)).toBeHidden()
}
async function confirmByName(page: Page, name: string) {
  await confirmRemoval(page, name)
  await expect(dialog(page)).toBeHidden()
}

test.describe('drives', () => {
  async function openTab(page: Page, login: string, slug: string) {
    await signIn(page, login, `/cloud/servers/${slug}`)
    await page.getByRole('tab', { name: 'Сетевые диски' }).click()
  }

  test('one is made for a server, enlarged, detached, attached and removed', async ({ page, request, login }) => {
    await openTab(page, login, 'blog')
    await button(page, 'Создать сетевой диск').click()
    await dialog(page).getByRole('textbox', { name: 'Имя диска' }).fill('media')
    await confirm(page, 'Создать диск')
    await endJobs(request, login)
    await expect(row(page, 'media')).toContainText('Запущен')

    await act(page, 'media', 'Изменить размер диска')
    await expect(button(page, 'Применить')).toBeDisabled()
    await button(page, 'Увеличить').click()
    await control(request, 'rule', { login, method: 'resize', lose: true })
    await confirm(page, 'Применить')
    expect(await sent(request, login, 'resize')).toMatchObject([{ size: 20 }])
    await endJobs(request, login)
    await expect(row(page, 'media')).toContainText(/Запущен\s*20 ГБ/)

    await act(page, 'media', 'Отключить от сервера')
    await confirm(page, 'Отключить')
    await endJobs(request, login)
    await expect(row(page, 'media')).toContainText(/Не подключен.*₽ в день/s)
    // What can't be attached is paid for all the same, and can be deleted here.
    await expect(row(page, 'Quarterly reports archive')).toContainText(/Выключен.*12\s₽ в день/s)

    await act(page, 'riga-media', 'Подключить к серверу')
    await seeToast(page, 'расположены в разных регионах')
    await act(page, 'media', 'Подключить к серверу')
    await expect(row(page, 'media')).not.toContainText('Не подключен')
    await control(request, 'rule', { login, method: 'CloudServiceHttpClient.remove', lose: true })
    await act(page, 'media', 'Удалить')
    await expect(dialog(page)).toContainText('подключен к серверу blog')
    await confirmByName(page, 'media')
    await expect(row(page, 'media')).toHaveCount(0)
  })

  test('a detached one reads so while the back end still calls it attached', async ({ page, request, login }) => {
    await openTab(page, login, 'crimson-heron')
    await control(request, 'rule', { login, method: 'unmount', body: { network_drive: { size: 100 } } })
    await act(page, 'uploads', 'Отключить от сервера')
    const reloaded = page.waitForResponse(/mounted_resource/)
    await confirm(page, 'Отключить')
    await reloaded
    await button(page, 'Действия: uploads').click()
    await expect(page.locator('.v-list-item--disabled')).toContainText('Изменить размер диска')
    await expect(row(page, 'uploads')).toContainText('Отключение диска')
  })

  test('one from the create menu is billed, and found also where the section is closed', async ({ page, login }) => {
    await signIn(page, login, '/cloud/create')
    await page.getByRole('link', { name: /^Сетевой диск/ }).click()
    await page.getByRole('textbox', { name: 'Имя диска' }).fill('media')
    await page.keyboard.press('Enter')
    await expect(row(page, 'media')).toContainText('Не подключен')
    await page.route('**/config.js', async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, body: `${await response.text()}\nwindow.ZORUN_CONFIG.cloudSections = []` })
    })
    await page.goto('/services')
    await button(page, 'Сетевые диски 6').click()
    await page.getByRole('link', { name: /media 10\sГБ/ }).click()
    await act(page, 'media', 'Удалить')
    await confirmByName(page, 'media')
    await expect(row(page, 'media')).toHaveCount(0)
  })

  test('one that the balance cannot pay for takes no free days', async ({ page, request, loginOf }) => {
    const login = loginOf('freedays')
    await control(request, 'customer', { login, money: { balance: 1 } })
    await signIn(page, login, '/cloud/network-drives/create')
    await button(page, 'Создать диск').click()
    await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toBeVisible()
  })

  test('the list attaches one to a server of its region and keeps a long name', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/network-drives')
    const name = 'Quarterly reports archive'
    await act(page, name, 'Переименовать диск')
    await confirm(page, 'Применить')
    await act(page, name, 'Переименовать диск')
    await dialog(page).getByRole('textbox').fill('?')
    await button(page, 'Применить').click()
    await expect(dialog(page)).toContainText('должно состоять из букв или цифр')
    await button(page, 'Применить').click()
    await dialog(page).getByRole('textbox').fill('reports')
    await confirm(page, 'Применить')
    await expect(row(page, 'reports')).toBeVisible()

    await act(page, 'reports', 'Переименовать диск')
    await dialog(page).getByRole('textbox').fill('unheard')
    await control(request, 'rule', { login, method: 'CloudServiceHttpClient.update', lose: true })
    await confirm(page, 'Применить')
    const names = await sent(request, login, 'CloudServiceHttpClient.update')
    expect(names.map(({ display_name }) => display_name)).toEqual(['?', 'reports', 'unheard', 'unheard'])

    await act(page, 'riga-media', 'Подключить к серверу')
    await expect(dialog(page).locator('.v-select')).toContainText('riga')
    await confirm(page, 'Применить')
    await expect(row(page, 'riga-media')).not.toContainText('Не подключен')

    await act(page, 'spare', 'Удалить')
    const attached = { service: { network_drive: { mounted_resource: { service_id: 'elsewhere' } } } }
    await control(request, 'rule', { login, method: 'CloudServiceHttpClient.get', body: attached })
    await confirmRemoval(page, 'spare')
    await expect(dialog(page)).toContainText('подключен к серверу и пропадёт у него')
    expect(await callCount(request, login, 'CloudServiceHttpClient.remove')).toBe(0)
  })

  test('after a removal the keyboard goes on with the next one', async ({ page, login }) => {
    await signIn(page, login, '/cloud/network-drives')
    await act(page, 'spare', 'Удалить')
    await confirmByName(page, 'spare')
    await expect(button(page, 'Действия: riga-media')).toBeFocused()
  })
})

test.describe('addresses', () => {
  async function add(page: Page, server: string, kind: string, choice?: string) {
    await button(page, `Добавить IP: ${server}`).click()
    await chooseInMenu(page, kind)
    if (!choice) return
    await dialog(page).locator('.v-select').click()
    await chooseInMenu(page, choice)
  }

  test('the pages leave out no server', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/network')
    const servers = rows(page).locator('a[href^="/cloud/servers/"]')
    await expect(servers).toHaveCount(9)
    await expect(row(page, 'Свободные адреса')).toContainText(/198.51.100.201.*150\s₽ в месяц.*Бесплатно/s)
    await expect(row(page, 'Балансировщик shop-front').getByRole('button')).toHaveText([
      '198.51.100.50',
      '10.16.15.250',
    ])
    await expect(page.getByRole('link', { name: 'напишите в поддержку' })).toHaveAttribute('href', /prefilledTicket/)
    await page.locator('.v-pagination__item').getByText('2').click()
    await expect(servers).toHaveCount(10)
    const asked = await control(request, 'requests', { login, method: 'ManageServiceHttpClient.getList' })
    expect(asked.map(({ url }) => url).join()).toContain('offset=9&limit=10')
  })

  test('a subnet goes from one server to another, though a reply is lost', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/network')
    const subnet = '2001:db8:c::/64'
    await control(request, 'rule', { login, method: 'detachIpAddress', lose: true })
    await button(page, `Отвязать IPv6-подсеть: ${subnet}`).click()
    await confirm(page, 'Отвязать')
    await expect(row(page, 'Свободные адреса')).toContainText(subnet)
    await add(page, 'blog', 'IPv6-подсеть', subnet)
    await confirm(page, 'Подключить')
    await expect(row(page, 'blog')).toContainText(subnet)
  })

  test('a dialog that has grown old takes nothing from another server', async ({ page, context, request, login }) => {
    const unlink = (tab: Page) => button(tab, 'Отвязать IPv6-подсеть: 2001:db8:c::/64').click()
    await signIn(page, login, '/cloud/network')
    await unlink(page)
    const other = await context.newPage()
    await other.goto('/cloud/network')
    await unlink(other)
    await confirm(other, 'Отвязать')
    await button(dialog(page), 'Отвязать').click()
    await seeToast(page, 'уже удален или перенесен')
    expect(await sent(request, login, 'detachIpAddress')).toHaveLength(1)

    await page.reload()
    await add(page, 'blog', 'IPv6-подсеть', '2001:db8:c::/64')
    await add(other, 'shop-api', 'IPv6-подсеть', '2001:db8:c::/64')
    await confirm(other, 'Подключить')
    await button(dialog(page), 'Подключить').click()
    await seeToast(page, 'уже удален или перенесен')
    expect(await sent(request, login, 'attachIpAddress')).toHaveLength(1)
  })

  test('a lost reply buys one address, and the next meets the limit', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/servers/blog')
    await add(page, 'blog', 'Публичный IP-адрес', 'Новый IPv4')
    await expect(dialog(page)).toContainText(/5\s₽ в день/)
    await control(request, 'rule', { login, method: 'orderIpAddress', lose: true })
    await confirm(page, 'Подключить')
    await expect(page.getByText(/^\s*Публичный IPv4/)).toHaveCount(2)
    expect(await sent(request, login, 'orderIpAddress')).toHaveLength(1)

    await add(page, 'blog', 'Публичный IP-адрес', 'Новый IPv4')
    await button(page, 'Подключить').click()
    await seeToast(page, 'достигнут лимит IP-адресов')
  })

  test('a new address can be ordered while the free ones are unknown', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/servers/blog')
    await control(request, 'rule', { login, method: 'getNetworkInfo', status: 500, times: 9 })
    await add(page, 'blog', 'Публичный IP-адрес', 'Новый IPv4')
    await expect(dialog(page)).toContainText('Не удалось узнать, есть ли на аккаунте свободные адреса')
    await confirm(page, 'Подключить')
    await expect(page.getByText(/^\s*Публичный IPv4/)).toHaveCount(2)
  })

  test('while nobody tells the price of a new address, a free one is attached', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/servers/blog')
    await holdReply(request, login, 'getNetworkPricing')
    await add(page, 'blog', 'Публичный IP-адрес', 'Новый IPv4')
    await expect(dialog(page)).toContainText('Узнаём цену')
    await dialog(page).locator('.v-select').click()
    await chooseInMenu(page, '198.51.100.201')
    await confirm(page, 'Подключить')
    await seeToast(page, '198.51.100.201 успешно подключен')
  })

  test('after a payment for a month, one address comes', async ({ page, request, login }) => {
    await control(request, 'customer', { login, money: { balance: 1 } })
    await page.clock.install()
    await signIn(page, login, '/cloud/servers/blog')
    await add(page, 'blog', 'Публичный IP-адрес', 'Новый IPv4')
    await button(page, 'Подключить').click()
    const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
    await expect(payment).toContainText(/Оплатить 149\s₽/)
    await page.setViewportSize({ width: 360, height: 740 })
    await pay(page, login, payment.getByRole('button', { name: /^Оплатить/ }), () =>
      expect(page.getByText(/^\s*Публичный IPv4/)).toHaveCount(2, { timeout: 500 }),
    )
    expect(await sent(request, login, 'orderIpAddress')).toHaveLength(2)
  })

  test('the command stays when its address has left the table', async ({ page, login }) => {
    await signIn(page, login, '/cloud/network?search=silent')
    await button(page, 'Отвязать IPv6-подсеть: 2001:db8:a12::/64').click()
    await button(dialog(page), 'Отвязать').click()
    await expect(row(page, 'silent-agent')).not.toContainText('2001:')
    await expect(dialog(page)).toContainText('ip -6 addr del 2001:db8:a12::1/64 dev eth0')
    await confirm(page, 'Перезагрузить сервер')
    await seeToast(page, 'Адрес отключится после запуска')
  })

  test('a private network is made once, and an address is checked by its mask', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/servers/riga')
    const held = await holdReply(request, login, 'createPrivateNetwork')
    await add(page, 'riga', 'Приватный IP-адрес')
    await held.asked()
    await page.setViewportSize({ width: 360, height: 740 })
    await held.release()
    const field = dialog(page).getByRole('textbox')
    await expect(field).toHaveValue('10.18.0.2')
    await field.fill('10.18.16.7')
    await button(page, 'Подключить').click()
    await expect(dialog(page)).toContainText('Необходимо ввести IP в формате 10.18.0.1')
    await field.fill('10.18.15.7')
    await confirm(page, 'Подключить')
    await expect(page.getByText('10.18.15.7', { exact: true })).toBeVisible()
    expect(await sent(request, login, 'createPrivateNetwork')).toHaveLength(1)
  })

  test('a lost reply makes no second private network', async ({ page, request, login }) => {
    await signIn(page, login, '/cloud/servers/riga')
    await control(request, 'rule', { login, method: 'createPrivateNetwork', lose: true })
    await add(page, 'riga', 'Приватный IP-адрес')
    await expect(dialog(page).getByRole('textbox')).toHaveValue('10.18.0.2')
  })

  test('of two private addresses the chosen one goes', async ({ page, login }) => {
    await signIn(page, login, '/cloud/network?search=high-freq')
    await button(page, 'Удалить IP-адрес: 10.17.0.4').click()
    await confirmByName(page, 'high-freq')
    await expect(row(page, 'high-freq')).not.toContainText('10.17.0.4')
    await expect(row(page, 'high-freq')).toContainText('10.16.1.4')
  })

  test('the only address stays, and the last public one asks for the name', async ({ page, login }) => {
    await signIn(page, login, '/cloud/network?search=2001:')
    await button(row(page, 'ipv6-only'), /^Удалить IP-адрес/).click({ force: true })
    await seeToast(page, 'необходим хотя бы один IP-адрес')
    await button(row(page, 'no-metrics'), /^Удалить IP-адрес: 2001/).click()
    await confirmByName(page, 'no-metrics')
    await expect(row(page, 'no-metrics')).toBeHidden()
  })
})
