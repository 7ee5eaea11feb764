import type { Locator, Page } from '@playwright/test'
import type { CreateVpsRequest } from '../src/service-definitions/vps.v1'
import { control, endJobs, expect, holdReply, pay, seeToast, signIn, test } from './provider'
import { button } from './screen'

const path = '/cloud/servers/create'
const create = (page: Page) => button(page, 'Создать сервер')
const nameField = (page: Page) => page.getByRole('textbox', { name: 'Название виртуального сервера' })
const summary = (page: Page) => page.getByRole('region', { name: 'Стоимость' })
const total = (page: Page) => summary(page).getByText('Итого').locator('..')
const sent = async (page: Page, login: string, method = 'createVps') =>
  (await control(page.request, 'requests', { login, method })).map(({ body }) => body as CreateVpsRequest)
const expectChosen = (page: Page, name: string | RegExp) =>
  expect(button(page, name)).toHaveAttribute('aria-pressed', 'true')

/** A menu closes when the page scrolls, which a click on an entry that is still sliding in would bring about. */
async function choose(select: Locator, entry: string | RegExp) {
  await select.press('Enter')
  await select.page().locator('.v-menu').getByText(entry).dispatchEvent('click')
}

async function arriveWith(page: Page, login: string, body: object, address?: string) {
  const value = encodeURIComponent(JSON.stringify([{ type: 'CloudVps', body }]))
  await page.context().addCookies([{ name: `${login}-pending-actions`, value, domain: 'localhost', path: '/' }])
  await signIn(page, login, address)
}

test('the price follows every choice, and one order goes out with all of them', async ({ page, request, login }) => {
  await signIn(page, login, `${path}?project_id=project-shop`)
  await button(page, 'В месяц').click()
  await expect(total(page)).toContainText(/480,00/)
  await page.locator('#app-card-wordpress').click()
  await seeToast(page, 'Конфигурация сервера изменена')
  await expect(summary(page)).toContainText(/2 ядра \/ 2 ГБ памяти \/ 30 ГБ NVME\s*720,00/)

  await button(page, 'Произвольная').click()
  await expect(create(page)).toBeEnabled()
  const calculation = await holdReply(request, login, 'getCalculation')
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowRight')
  await expect(create(page)).toBeDisabled()
  await calculation.release()
  await expect(total(page)).toContainText(/780,00/)

  await page.getByLabel('Подключить сервер к приватной сети').check()
  await expect(page.locator('#private-network-ip')).toHaveValue(/^10\./)
  await nameField(page).fill('Blog two')
  await nameField(page).press('Enter')
  const order = await holdReply(request, login, 'createVps')
  await create(page).dblclick()
  await order.release()
  await expect(page).toHaveURL('/cloud/servers/blog-two')
  expect(await sent(page, login)).toMatchObject([
    {
      configuration_params: { cpu_count: 2, memory: 2048, disk_size: 15_360 },
      configuration_group: 'normal_cpu',
      software: { variable: { zorun_fqdn: expect.stringMatching(/^site/), zorun_login: 'admin' } },
      project_id: 'project-shop',
      network_interfaces: [{ private: {} }, { public: { allocate_new: {} } }],
    },
  ])
})

test('sliders moved before their limits have come stay where they were put', async ({ page, request, login }) => {
  await signIn(page, login, path)
  // After any change the panel asks for the limits anew.
  await button(page, 'Добавить новый SSH-ключ').click()
  await page.getByLabel('Публичная часть вашего ключа').fill('ssh-ed25519 AAAAC3NzaC1 laptop')
  await button(page, 'Применить ключ').click()
  await expect(page.getByRole('dialog')).toBeHidden()

  const limits = await holdReply(request, login, 'getConfiguratorInfo')
  await button(page, 'Произвольная').click()
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowRight')
  await expect(summary(page)).toContainText('2 ядра')
  await limits.release()
  await expect(create(page)).toBeEnabled()
  await expect(summary(page)).toContainText('2 ядра')
})

test('a slow price is awaited, and the balance follows a licence that is charged at once', async ({
  page,
  request,
  login,
}) => {
  const price = await holdReply(request, login, 'getNetworkPricing')
  await signIn(page, login, `${path}/marketplace/software/calldesk`)
  await button(page.getByRole('dialog'), 'Выбрать').click()
  await expect(total(page)).toContainText('Узнаём цену')
  await price.release()
  await expect(total(page)).toContainText(/16,00/)
  await expect(summary(page)).toContainText(/Спишется сейчас:\s*1\s500,00/)
  await create(page).click()
  await expect(page.locator('header')).toContainText(/110\s980,50/)
})

test('with too little money: pay, and exactly one server comes', async ({ page, request, login }) => {
  await control(request, 'customer', { login, money: { balance: 1 } })
  await page.clock.install()
  await signIn(page, login, path)
  await nameField(page).fill('Paid')
  await create(page).click()
  const dialog = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await expect(dialog).toContainText(/не\sменее 16\sруб/)
  await pay(page, login, dialog.getByRole('button', { name: /^Оплатить/ }), () =>
    expect(page).toHaveURL('/cloud/servers/paid', { timeout: 500 }),
  )
  expect(await sent(page, login)).toHaveLength(2)
})

test('a lost reply leads to the new server, not to an older namesake or a second order', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, path)
  for (const [index, lose] of ([true, 'content'] as const).entries()) {
    await nameField(page).fill('Crimson Heron')
    await control(request, 'rule', { login, method: 'createVps', lose })
    await create(page).click()
    await expect(page).toHaveURL(`/cloud/servers/crimson-heron-${index + 2}`)
    expect(await sent(page, login)).toHaveLength(index + 1)
    await page.goto(path)
  }
})

test('an order that is overtaken by a switch of accounts is not sent', async ({ page, request, login, loginOf }) => {
  const next = loginOf('free')
  await signIn(page, login, path)
  await expect(page.getByRole('combobox', { name: 'Проект' })).not.toHaveValue('')
  await control(request, 'rule', { login, method: 'createVps', status: 0 })
  await create(page).click()
  await seeToast(page, 'запрос мог быть принят')
  // The next attempt looks for the first one's server before it orders.
  const namesakes = await holdReply(request, login, 'manage.ManageServiceHttpClient.getList')
  await create(page).click()
  await namesakes.asked()
  const arrival = await holdReply(request, next, 'getCustomer')
  await page.getByRole('button', { name: `Меню аккаунта ${login}` }).click()
  await page.getByTitle('Переключиться на аккаунт').filter({ hasText: next }).click()
  await arrival.asked()
  await namesakes.release()
  await arrival.release()
  await expect(page.getByRole('button', { name: `Меню аккаунта ${next}` })).toBeVisible()
  expect([await sent(page, login), await sent(page, next)].map(({ length }) => length)).toEqual([1, 0])
})

test('a private network that another tab has made meanwhile is taken, not made again', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'rule', { login, method: 'getNetworkInfo', body: {} })
  await signIn(page, login, path)
  await page.getByLabel('Подключить сервер к приватной сети').check()
  await expect(page.locator('#private-network-ip')).toHaveValue(/^10\./)
  expect(await sent(page, login, 'createPrivateNetwork')).toEqual([])
})

test('a server is ordered while its sliders have no limits, and nobody proposes a private address', async ({
  page,
  request,
  login,
}) => {
  await holdReply(request, login, 'getConfiguratorInfo')
  await holdReply(request, login, 'suggestPrivateAddress')
  await signIn(page, login, path)
  await page.getByLabel('Подключить сервер к приватной сети').check()
  await page.locator('#private-network-ip').fill('10.16.3.7')
  await create(page).click()
  await expect(page).not.toHaveURL(path)
  expect(await sent(page, login)).toMatchObject([
    { network_interfaces: [{ private: { specific: { address: '10.16.3.7' } } }, {}] },
  ])
})

test('refusals are told where they can be mended, and retries make one private network', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('demo')
  await control(request, 'rule', { login, method: 'getNetworkInfo', body: {}, times: 9 })
  await signIn(page, login, path)
  await button(page, /Казахстан/).click()
  await page.getByLabel('Подключить сервер к приватной сети').check()
  await expect(page.locator('#private-network-ip')).toHaveValue(/^10\./)

  const address = page.locator('#private-network-ip')
  const prefix = (await address.inputValue()).replace(/\d+\.\d+$/, '')
  await address.press('ControlOrMeta+a')
  await address.press('Delete')
  await address.pressSequentially('3.7')
  await expect(address).toHaveValue(`${prefix}3.7`)

  const refuse = async (code: string) => {
    await control(request, 'rule', { login, method: 'createVps', code })
    await create(page).click()
  }
  await refuse('ADDRESS_ALREADY_RESERVED')
  await expect(page.getByText('IP-адрес уже используется')).toBeVisible()
  await refuse('INSUFFICIENT_FUNDS')
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await expect(button(payment, /^Оплатить/)).toBeVisible()
  await button(payment, 'Закрыть').click()
  await refuse('INTERNAL_ERROR')
  await seeToast(page, 'При создании сервера что-то пошло не так')
  await refuse('BLACKLISTED_PASSWORD')
  await expect(page.getByText('Пароль недостаточно надежен')).toBeVisible()
  expect(await sent(page, login, 'createPrivateNetwork')).toHaveLength(1)

  await button(page, 'Снапшоты').click()
  await create(page).click()
  await seeToast(page, 'Необходимо выбрать снапшот')
  expect(await sent(page, login)).toHaveLength(4)

  await button(page, 'ОС и приложения').click()
  await control(request, 'rule', { login, method: 'createVps', status: 401 })
  await create(page).click()
  await expect(page, 'an ended session is no failed order').toHaveURL(/\/login/)
})

test('the form outlasts the catalogue and a detour to the domains', async ({ page, login }) => {
  await signIn(page, login, `${path}/ru1_high_cpu_4_6_80`)
  await expect(page).toHaveURL(path)
  await nameField(page).fill('Kept')
  await page.locator('[st=show-all-apps-button]').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Разработка' }).click()
  await expect(page).toHaveURL(/category\/development/)
  await page.goBack()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(nameField(page)).toHaveValue('Kept')

  await page.locator('#app-card-wordpress').click()
  await page.getByLabel('Закрепить сервис в главном меню').uncheck()
  await choose(page.locator('[st=cloud-create-vps-solution-domain-input]'), 'Добавить домен')
  await button(page, 'Перейти в раздел Управление доменами').click()
  await expect(page).toHaveURL(/domains/)
  await page.goBack()
  await expect(nameField(page)).toHaveValue('Kept')
  await expectChosen(page, 'WordPress')
  await expectChosen(page, /^4 ядра CPU 5.1/)
  await expect(page.getByLabel('Закрепить сервис в главном меню')).not.toBeChecked()
})

test('a domain that is registered on the way ends up in the form', async ({ page, login }) => {
  await signIn(page, login, path)
  await nameField(page).fill('Kept')
  await page.locator('#app-card-wordpress').click()
  await choose(page.locator('[st=cloud-create-vps-solution-domain-input]'), 'Добавить домен')
  await button(page, 'Перейти в раздел Управление доменами').click()
  await page.locator('#input-domain-register-name').fill('пекарня.com')
  await page.locator('#input-domain-register-name').press('Enter')
  await button(page, 'Зарегистрировать домен').click()
  await button(page, 'Продолжить установку').click()
  await expect(nameField(page)).toHaveValue('Kept')
  await expect(page.locator('[st="cloud-create-vps-solution-domain-item-selected-пекарня.com"]')).toBeVisible()
})

test('a server from a snapshot; another region drops the snapshot', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'SnapshotServiceHttpClient.getAll', status: 500 })
  await signIn(page, login, path)
  await button(page, 'Снапшоты').click()
  await button(page, 'Повторить').click()
  const snapshot = page.locator('[st=cloud-create-page-snapshot-item]', { hasText: 'Crimson Heron' }).first()
  await snapshot.click()
  await button(page, /Казахстан/).click()
  await button(page, /Россия/).click()
  await expect(snapshot).toHaveAttribute('aria-pressed', 'false')
  await snapshot.click()
  await create(page).click()
  await seeToast(page, 'Запущено создание VPS')
  const [order] = await sent(page, login)
  expect([order.software, order.snapshot_id]).toEqual([undefined, expect.any(String)])
})

test('another region offers a size and processor that it sells, and tells what has changed', async ({
  page,
  login,
}) => {
  await signIn(page, login, `${path}/ru1_high_cpu_4_6_80`)
  await button(page, /Казахстан/).click()
  await seeToast(page, 'Конфигурация сервера изменена: CPU 3-3.3 GHz')
  await expect(summary(page)).toContainText('1 ядро / 1 ГБ памяти / 10 ГБ NVME')
  await button(page, /Россия/).click()
  await expect(button(page, 'Произвольная')).toBeVisible()
  await page.goto(`${path}/snapshot/gone`)
  await seeToast(page, 'Снапшот удален или еще не готов')
  await page.goto(`${path}/lv1_normal_cpu_4_6_80`)
  await seeToast(page, /В регионе Латвия.* нельзя создать сервер/)
  expect(await sent(page, login)).toEqual([])
})

test('a domain is checked again once it may have been mended', async ({ page, request, login }) => {
  await signIn(page, login, path)
  await page.locator('#app-card-wordpress').click()
  await expect(page.getByText('Бесплатный технический домен')).toBeVisible()
  const body = { error: { domain_error: 'WRONG_NS_RECORD' } }
  await control(request, 'rule', { login, method: 'checkSoftwareRequirements', body })
  await choose(page.locator('[st=cloud-create-vps-solution-domain-input]'), `архив-${login}.рф`)
  const trouble = page.getByText('домен необходимо сначала')
  await expect(trouble).toBeVisible()
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await expect(trouble).toBeHidden()
})

test('the address names an image: the region and the disk follow it', async ({ page, request, login }) => {
  const images = [{ id: '7', name: 'golden', region: 'kz1', status: 'CREATED', disk_size_bytes: String(50 * 2 ** 30) }]
  const method = 'image.ManageServiceHttpClient.getList'
  await control(request, 'rule', { login, method, body: { images } })
  await signIn(page, login, `${path}/image/7`)
  await expectChosen(page, /^golden/)
  await expect(page).toHaveURL(path)
  await create(page).click()
  await expect
    .poll(() => sent(page, login))
    .toMatchObject([{ image_id: '7', region: 'kz1', configuration_id: 'kz1_normal_cpu_4_6_80' }])
})

test('an order begun before signing in fills the form; free days go only for one that can be paid', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 3, money: { balance: 3 } })
  const configuration = { params: { cpuCores: 3, memorySize: 5120, diskSize: 51_200 } }
  await arriveWith(page, login, { software: { id: '105' }, regionId: 'ru1', configuration, unattendedInstall: true })
  await expect(summary(page)).toContainText('3 ядра / 5 ГБ памяти / 50 ГБ')
  await expectChosen(page, 'Docker')
  await create(page).click()
  await expect(page.getByRole('dialog')).toContainText('Пополнение баланса')
  await button(page.getByRole('dialog'), 'Закрыть').click()
  await control(request, 'customer', { login, money: { balance: 300 } })
  await create(page).click()
  await expect(page.getByRole('dialog')).toContainText('отмену бесплатного периода')
  expect(await sent(page, login)).toEqual([])
  await button(page.getByRole('dialog'), 'Закрыть').click()

  await control(request, 'rule', { login, method: 'getCalculation', code: 'TEMPORARILY_UNAVAILABLE' })
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowRight')
  await seeToast(page, 'Конфигурация сервера изменена')
})

for (const [size, regionId, configuration, notice] of [
  ['a fixed one', 'kz1', { id: 'gone' }, 'Выбранной конфигурации больше нет в продаже'],
  [
    'a free one',
    'kz1',
    { params: { cpuCores: 3, memorySize: 5120, diskSize: 51_200 } },
    'Конфигурация сервера изменена',
  ],
  [
    'too large',
    'ru1',
    { params: { cpuCores: 32, memorySize: 32_768, diskSize: 51_200 } },
    'Конфигурация сервера изменена',
  ],
  [
    'with too little memory for its cores',
    'ru1',
    { params: { cpuCores: 5, memorySize: 2048, diskSize: 51_200 } },
    'Конфигурация сервера изменена',
  ],
] as const)
  test(`a size chosen before signing in that is not sold is not replaced without a word: ${size}`, async ({
    page,
    login,
  }) => {
    await arriveWith(page, login, { software: { id: 106 }, regionId, configuration, unattendedInstall: true })
    await seeToast(page, notice)
    expect(await sent(page, login)).toEqual([])
  })

test.describe('a server chosen before signing in', () => {
  const body = {
    software: { id: 106 },
    regionId: 'ru1',
    configuration: { id: 'ru1_normal_cpu_2_4_40' },
    unattendedInstall: true,
  }
  const size = '2 ядра / 4 ГБ памяти / 40 ГБ'

  test('outlasts a failed load, once, and no longer orders itself', async ({ page, request, login }) => {
    await control(request, 'rule', { login, method: 'getAvailableConfiguration', status: 400 })
    await arriveWith(page, login, body)
    await button(page, 'Повторить').click()
    await expect(summary(page)).toContainText(size)
    await expect(create(page)).toBeEnabled()
    await page.reload()
    await expect(summary(page)).toContainText('1 ядро')
    expect(await sent(page, login)).toEqual([])
  })

  test('waits for its form also while a new customer accepts the offer', async ({ page, request, loginOf }) => {
    const login = loginOf('newbie')
    const offer = await holdReply(request, login, 'getAvailableConfiguration')
    await arriveWith(page, login, body)
    for (const title of ['Завершение регистрации', 'Завершение переоформления аккаунта']) {
      const dialog = page.getByRole('dialog').filter({ hasText: title })
      await dialog.getByRole('checkbox').check()
      await button(dialog, 'Подтвердить').click()
    }
    await expect(page.getByRole('dialog')).toBeHidden()
    await offer.release()
    await expect(summary(page)).toContainText(size)
  })

  test('fills the form also for who comes past the main page, which then orders no second one', async ({
    page,
    login,
  }) => {
    await arriveWith(page, login, body, path)
    await expect(summary(page)).toContainText(size)
    await expect(create(page)).toBeEnabled()
    await page.goto('/')
    await expect(page).toHaveURL('/main')
    expect(await sent(page, login)).toEqual([])
  })
})

test('a failed load shows the error page, not a form', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'getAvailableConfiguration', status: 400, times: 9 })
  await signIn(page, login, path)
  await expect(page.getByRole('heading', { name: 'Раздел временно недоступен' })).toBeVisible()
  await expect(create(page)).toBeHidden()
})

test('the drive block makes a drive of the size shown, once, and the address preselects it', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, path)
  const select = page.locator('[st=cloud-servers-create-network-drives-select]')
  await expect(create(page)).toBeVisible()
  await expect(select).toBeHidden()
  await select.evaluate((field) => (field.closest<HTMLElement>('[data-cloud-card]')!.style.display = ''))
  await choose(select, 'Создать сетевой диск')
  await page.getByRole('textbox', { name: 'Имя диска' }).fill('archive')
  await control(request, 'rule', { login, method: 'CloudServiceHttpClient.create', lose: true })
  await page.getByRole('slider', { name: 'Размер диска' }).press('ArrowRight')
  await button(page, 'Создать диск').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(await sent(page, login, 'CloudServiceHttpClient.create')).toMatchObject([
    { network_drive_params: { size: 20 } },
  ])

  await choose(select, 'archive')
  await expect(page.getByText('Выбрано 1/5')).toBeVisible()
  await control(request, 'rule', { login, method: 'createVps', code: 'SERVICE_DISABLED' })
  await page.keyboard.press('Escape')
  await create(page).click()
  await seeToast(page, 'Создание VPS временно недоступно')
  const [{ disk_configuration }] = await sent(page, login)

  await page.goto(`${path}?network_drive_id=${disk_configuration![0].network_disk.uuid}&kept=1`)
  await expect(summary(page)).toContainText(/Сетевой NVME диск, 20 ГБ\s*8,00/)
  await expect(page).toHaveURL(`${path}?kept=1`)
  await button(page, /Казахстан/).click()
  await expect(summary(page)).not.toContainText('Сетевой')
  await seeToast(page, 'Сетевой диск archive к серверу не подключится')

  // For want of one reading no server is ordered without its drive.
  await control(request, 'rule', { login, method: 'CloudServiceHttpClient.get', status: 400 })
  await page.goto(`${path}?network_drive_id=${disk_configuration![0].network_disk.uuid}`)
  await button(page, 'Повторить').click()
  await expect(summary(page)).toContainText('Сетевой')
  // Another device has taken it meanwhile.
  await control(request, 'rule', { login, method: 'CloudServiceHttpClient.get', body: {} })
  await create(page).click()
  await seeToast(page, 'Сетевой диск archive к серверу не подключится')
  await expect(summary(page)).not.toContainText('Сетевой')
  expect(await sent(page, login)).toHaveLength(1)
})

test('a drive that could not be attached is not ordered again', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/network-drives/create?mount=gone')
  await button(page, 'Создать диск').click()
  await seeToast(page, 'Ресурс не найден')
  await control(request, 'rule', { login, method: 'mount', body: { network_drive: { size: 10 } } })
  await button(page, 'Подключить диск').click()
  await seeToast(page, 'Сетевой диск подключен к VPS')
  expect(await sent(page, login, 'CloudServiceHttpClient.create')).toHaveLength(1)
})

test('from the empty list to a running WordPress server, whose root password is shown once', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, hasCreatedServer: false })
  await signIn(page, login, '/cloud/servers/list')
  await page.locator('[st=cloud-servers-list-create]').click()
  await page.locator('#app-card-wordpress').click()
  await expect(page.getByText('Бесплатный технический домен')).toBeVisible()
  await create(page).click()
  const access = page.getByRole('dialog', { name: 'Доступы к серверу' })
  await expect(access).toContainText('ssh root@')
  await expect(access).toContainText((await sent(page, login))[0].password!)
  await button(page, 'Я скопировал(а) доступы').click()
  await expect(page.getByText('Создание', { exact: true })).toBeVisible()
  await endJobs(request, login)
  await expect(page.getByText('Запущен', { exact: true })).toBeVisible()
  await page.reload()
  await expect(page.getByText('Запущен', { exact: true })).toBeVisible()
  await expect(access).toBeHidden()
  expect(await sent(page, login)).toHaveLength(1)
})

test('an unattended order makes one server, even with a reload in the middle', async ({ page, request, login }) => {
  const order = await holdReply(request, login, 'createVps')
  const configuration = { id: 'ru1_normal_cpu_2_4_40' }
  await arriveWith(page, login, { software: { id: 106 }, regionId: 'ru1', configuration, unattendedInstall: true })
  await order.asked()
  await page.goto('/')
  await order.release()
  await page.goto(path)
  await expect(create(page)).toBeEnabled()
  expect(await sent(page, login)).toMatchObject([{ configuration_id: configuration.id, software: { id: 106 } }])
})

test('high contrast shows what is chosen and what is on', async ({ page, login }) => {
  await page.emulateMedia({ forcedColors: 'active' })
  await signIn(page, login, '/cloud/servers/create')
  await expect(button(page, 'Россия, Санкт-Петербург')).toHaveCSS('outline-style', 'solid')
  await expect(button(page, 'Казахстан, Астана')).toHaveCSS('outline-style', 'none')
  await expect(page.locator('.v-switch__thumb').first()).toHaveCSS('background-color', 'rgb(0, 0, 0)')
})
