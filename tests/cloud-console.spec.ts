import type { Locator, Page } from '@playwright/test'
import { calls, control, expect, holdReply, seeToast, setFeatures, signIn, test } from './provider'

const menu = (page: Page) => page.getByRole('navigation', { name: 'Облачные сервисы' })
const pinned = (page: Page) => menu(page).getByRole('group', { name: 'Закрепленные' }).getByRole('listitem')
const cards = (page: Page) => page.locator('main section li:has(.grip-element)')
const card = (page: Page, name: string) => cards(page).filter({ has: page.getByRole('link', { name, exact: true }) })
const services = (page: Page) => page.getByRole('region', { name: 'Сервисы' }).locator('li:has(img)')
const grip = (row: Locator) => row.locator('.grip-element')

async function centreOf(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** Carries a row over each of those above it, up to the first place. */
async function carryToTop(rows: Locator, from: number, moveTo: (point: { x: number; y: number }) => Promise<unknown>) {
  const text = (await rows.nth(from).textContent())!
  for (let place = from - 1; place >= 0; place--) {
    await expect(async () => {
      const { x, y } = await centreOf(grip(rows.nth(place))) // near an edge the menu scrolls by itself
      for (const offset of [8, 0, -8]) await moveTo({ x, y: y + offset })
      expect(await rows.nth(place).textContent()).toBe(text)
    }).toPass({ intervals: [50] })
  }
}

/** A menu takes no click while it opens, and the scrolling of a second try would close it. */
async function pick(entry: Locator) {
  await expect(entry).toHaveCSS('pointer-events', 'auto')
  await entry.click()
}

async function choose(page: Page, project: string, action: string) {
  await page.getByRole('button', { name: `Действия: ${project}`, exact: true }).click()
  await pick(page.locator('.v-menu').getByText(action))
}

test('three services are pinned, the last is dragged to the top, and the order stands', async ({ page, login }) => {
  await page.setViewportSize({ width: 1280, height: 1200 }) // the menu in sight as a whole: it scrolls under a carried row
  await signIn(page, login, '/cloud/projects/project-media?search=album-3')
  await expect(pinned(page).last()).toBeVisible()
  await expect(services(page)).toHaveCount(11)
  const before = await pinned(page).count()

  // The first reply is late: each pin still lands behind the one before it.
  const held = await holdReply(page.request, login, 'changePinned')
  for (const name of ['album-31', 'album-32', 'album-33'])
    await services(page).filter({ hasText: name }).getByRole('button', { name: 'Закрепить' }).click()
  await held.release()
  await expect(pinned(page)).toHaveCount(before + 3)
  await expect(pinned(page).last()).toContainText('album-33')
  const ranks = (await calls(page, login, 'changePinned')).map(
    ({ body }) => (body as { after_rank: string }).after_rank,
  )
  expect(new Set(ranks).size).toBe(3)

  const address = page.url()
  await grip(pinned(page).last()).hover()
  await page.mouse.down()
  await carryToTop(pinned(page), before + 2, ({ x, y }) => page.mouse.move(x, y))
  await page.mouse.up()
  await expect.poll(() => calls(page, login, 'updateServiceDisplayRank')).toHaveLength(1)
  expect(page.url()).toBe(address)
  // The server shop-api, which had no rank, is the last to be given one behind it.
  await expect.poll(() => calls(page, login, 'updateVpsDisplayRank')).toHaveLength(1)

  const second = await page.context().newPage()
  await second.goto(address)
  await expect(pinned(second).first()).toContainText('album-33')
  await expect(pinned(second)).toHaveText(await pinned(page).allTextContents())
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 360, height: 740 }, hasTouch: true, isMobile: true })

  test('the menu opens from the bottom bar, late pins push nothing away, and a finger orders them', async ({
    page,
    request,
    loginOf,
  }) => {
    const late = await holdReply(request, loginOf('cloud'), 'getDisplayRank')
    await signIn(page, loginOf('cloud'))
    await expect(page).toHaveURL(/\/cloud\/\w+\/list$/)
    const opener = page.getByRole('link', { name: 'Облако' })
    await opener.tap()
    const servers = menu(page).getByRole('link', { name: 'Виртуальные серверы' })
    await expect(servers).toBeVisible()
    const before = await servers.boundingBox()
    await late.release()
    await expect(pinned(page).last()).toContainText(/./)
    expect(await servers.boundingBox()).toEqual(before)
    await opener.tap()
    await expect(menu(page)).toBeHidden()
    await opener.tap()
    await expect(pinned(page)).toHaveCount(8)
    const place = (await pinned(page).allTextContents()).findIndex((text) => text.includes('shop-orders'))

    const device = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
      device.send('Input.dispatchTouchEvent', { type, touchPoints })
    await touch('touchStart', await centreOf(grip(pinned(page).nth(place))))
    await carryToTop(pinned(page), place, (point) => touch('touchMove', point))
    await touch('touchEnd')
    await expect.poll(() => calls(page, loginOf('cloud'), 'updateServiceDisplayRank')).toHaveLength(1)

    await pinned(page).filter({ hasText: 'shop-static' }).getByRole('button', { name: 'Открепить' }).tap()
    await expect(menu(page).getByText('shop-static')).toBeHidden()
    await menu(page).getByRole('link', { name: 'Магазин', exact: true }).tap()
    await expect(page.getByRole('heading', { name: 'Магазин' })).toBeVisible()
    await expect(menu(page)).toBeHidden()
  })

  test('"back" closes a menu of the bottom bar, not the order beneath', async ({ page, login }) => {
    await signIn(page, login, '/cloud/create')
    await page.locator('main a[href="/cloud/servers/create"]').tap()
    const name = page.getByRole('textbox', { name: 'Название виртуального сервера' })
    await name.fill('shop-new')
    const menus = { Облако: menu(page), Меню: page.getByRole('link', { name: 'Почта' }) }
    for (const [opener, opened] of Object.entries(menus)) {
      await page.getByRole('navigation', { name: 'Разделы' }).getByText(opener).tap()
      await expect(opened).toBeVisible()
      await page.goBack()
      await expect(opened).toBeHidden()
      await expect(name).toHaveValue('shop-new')
    }
  })

  test('a finger that scrolls past a slider changes no order, one that goes sideways does', async ({ page, login }) => {
    await signIn(page, login, '/cloud/network-drives/create')
    const slider = page.getByRole('slider')
    const device = await page.context().newCDPSession(page)
    async function swipe(across: number, down: number) {
      const { x, y } = await centreOf(page.locator('.v-slider-track'))
      const path = [0, 1, 2, 3, 4, 5].map((step) => ({ x: x + across * step, y: y + down * step }))
      for (const [step, point] of path.entries())
        await device.send('Input.dispatchTouchEvent', { type: step ? 'touchMove' : 'touchStart', touchPoints: [point] })
      await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
      return slider.getAttribute('aria-valuenow')
    }
    await expect.poll(() => swipe(10, 1)).not.toBe('10') // a banner that comes late moves the slider
    const chosen = await slider.getAttribute('aria-valuenow')
    await swipe(1, -20)
    await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0)
    await expect(slider).toHaveAttribute('aria-valuenow', chosen!)
  })
})

test('a category is pinned, a failed move holds up no later one, a folded group stays so', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects')
  const management = menu(page).getByRole('group', { name: 'Управление' })
  const category = management.getByRole('listitem').filter({ hasText: 'Проекты' })
  await expect(category.getByRole('link')).toHaveAttribute('aria-current', 'page')
  await category.hover()
  await category.getByRole('button', { name: 'Закрепить' }).click()
  await expect(pinned(page).last()).toHaveText('Проекты')

  await management.getByRole('button', { name: 'Управление' }).click()
  await expect(category).toBeHidden()

  await control(page.request, 'rule', { login, method: 'updateDisplayRank', body: {} })
  await grip(pinned(page).last()).focus()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowUp')
  await expect.poll(() => calls(page, login, 'updateDisplayRank')).toHaveLength(2)

  await page.reload()
  await expect(pinned(page).nth(-3)).toHaveText('Проекты')
  await expect(management.getByRole('button', { name: 'Управление' })).toHaveAttribute('aria-expanded', 'false')
})

test('a database moves into a new project, and to the default one when that is removed', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/list')
  await page.getByRole('button', { name: /^Создать проект/ }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Создать', exact: true }).click()
  await expect(dialog.getByText('Поле обязательно для заполнения')).toBeVisible()
  await dialog.getByLabel('Название проекта').fill('  Новый   склад ')
  await dialog
    .locator('[type=file]')
    .setInputFiles({ name: 'refused.png', mimeType: 'image/png', buffer: Buffer.from('x') })
  await dialog.getByRole('button', { name: 'Создать', exact: true }).click()
  await seeToast(page, 'Не удалось добавить аватар')
  await seeToast(page, 'Проект успешно создан')
  await expect(page.locator('h1')).toHaveText('Новый склад') // the list has no room for it
  await page.getByText('Назад').click()

  await card(page, 'Магазин').getByRole('link').click()
  await services(page).filter({ hasText: 'shop-orders' }).getByRole('button', { name: 'Сменить проект' }).click()
  await dialog.getByPlaceholder('Название проекта').fill('склад')
  await expect(page.getByRole('option')).toHaveText(['Новый склад'])
  await pick(page.getByRole('option'))
  await dialog.getByRole('button', { name: 'Сменить проект' }).click()
  await expect(services(page).filter({ hasText: 'shop-orders' })).toBeHidden()
  await expect(pinned(page).filter({ hasText: 'shop-orders' })).toContainText('Новый склад')

  await page.getByText('Назад').click()
  await page.getByPlaceholder('Фильтр по названию и описанию проекта').fill('Новый')
  await expect(card(page, 'Новый склад')).toContainText('1 БД')
  await card(page, 'Новый склад').getByRole('link').click()
  await expect(page.locator('h1')).toHaveText('Новый склад')
  await choose(page, 'Новый склад', 'Удалить')
  await expect(dialog).toContainText('Вы действительно хотите удалить проект Новый склад?')
  await dialog.getByRole('button', { name: 'Удалить' }).click()
  await expect(page).toHaveURL('/cloud/projects/list')
  await expect(pinned(page).filter({ hasText: 'shop-orders' })).toContainText('Общий проект')
  await card(page, 'Общий проект').getByRole('link').click()
  await page.getByPlaceholder('Фильтр', { exact: true }).fill('shop-orders')
  await expect(services(page)).toHaveText([/shop-orders/])
})

test('only a project that is counted as empty goes without a question', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/list')
  await expect(card(page, 'Песочница')).toContainText(/Кроме серверов и дисков: 0\s₽ в день/)
  await expect(pinned(page).last()).toBeVisible()
  await expect(page.getByRole('button', { name: 'Загрузить еще 20 проектов' })).toBeVisible()
  await expect(page.getByRole('status').filter({ hasText: 'Загрузка...' })).toHaveCount(0)

  // The cards further down are still asking for their own services.
  await page.route(/\/v1\/cloud\?.*project-empty/, (route) => route.fulfill({ status: 400 }), { times: 1 })
  await choose(page, 'Песочница', 'Удалить')
  await expect(page.getByRole('dialog')).toContainText('Удаление проекта')
  await page.keyboard.press('Escape')
  await expect(page.locator('.v-overlay__content:visible, .v-overlay__scrim')).toHaveCount(0)

  await choose(page, 'Песочница', 'Удалить')
  await seeToast(page, 'Проект успешно удален')
  await expect(card(page, 'Песочница')).toBeHidden()
  await page.goto('/cloud/projects/project-empty')
  await expect(page.getByText('Такого проекта не существует')).toBeVisible()
})

test('a project is renamed and unpinned on its page, and the sidebar follows', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/project-shop')
  await choose(page, 'Магазин', 'Редактировать')
  await page.getByRole('dialog').getByLabel('Название').fill('Лавка ')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: 'Лавка' })).toBeVisible()
  await expect(pinned(page).filter({ hasText: 'shop-orders' })).toContainText('Лавка')
  await page.locator('main section').getByRole('button', { name: 'Открепить' }).first().click()
  await seeToast(page, 'Проект успешно откреплен')
  await expect(menu(page).getByRole('link', { name: 'Лавка', exact: true })).toBeHidden()
})

test('a project with nothing but a server or a drive asks before it goes', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/project-empty')
  await expect(page.getByText('Кроме серверов и дисков: 0')).toBeVisible()
  await expect(page.getByText('Нет данных для отображения')).toBeVisible()
  await expect(pinned(page).last()).toBeVisible()
  for (const [method, body] of [
    ['ManageServiceHttpClient.getList', { vps: [{ id: 'server', project_id: 'project-empty' }] }],
    ['CloudServiceHttpClient.getList', { service: [{ id: 'drive', type: 'NETWORK_DRIVE' }] }],
  ] as const) {
    await control(page.request, 'rule', { login, method, body })
    await choose(page, 'Песочница', 'Удалить')
    await expect(page.getByRole('dialog')).toContainText('Удаление проекта')
    await page.keyboard.press('Escape')
    await expect(page.locator('.v-overlay__content:visible, .v-overlay__scrim')).toHaveCount(0)
  }
})

test("a project's page follows another tab, and a change whose reply is lost", async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/project-shop')
  await expect(page.getByRole('heading', { name: 'Магазин' })).toBeVisible()
  const second = await page.context().newPage()
  await second.goto(page.url())

  await control(page.request, 'rule', { login, method: 'ProjectServiceHttpClient.update', lose: true })
  await choose(second, 'Магазин', 'Редактировать')
  await second.getByRole('dialog').getByLabel('Название').fill('Лавка')
  await second.keyboard.press('Enter')
  for (const tab of [second, page]) await expect(tab.locator('h1')).toHaveText('Лавка')

  await second.reload()
  await choose(second, 'Лавка', 'Удалить')
  await second.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(page.getByText('Такого проекта не существует')).toBeVisible()
  await expect(pinned(page).filter({ hasText: 'shop-orders' })).toContainText('Общий проект')
})

test('a new page starts at its top; the way back and a reload lead to the old place', async ({ page, login }) => {
  const offset = () => page.evaluate(() => Math.round(scrollY))
  // What comes in above by parts of a pixel moves the page along.
  const isBack = async () => Math.abs((await offset()) - 600) < 5
  await signIn(page, login, '/cloud/projects/project-media')
  await expect(services(page)).toHaveCount(20)
  await expect(pinned(page).first()).toBeVisible() // the menu scrolls to its entry, but not the page
  expect(await offset()).toBe(0)
  await page.evaluate(() => scrollTo(0, 600))
  await expect.poll(isBack).toBe(true)
  await pinned(page).getByRole('link', { name: 'Мониторинг' }).dispatchEvent('click')
  await expect(page.locator('[data-rule-active]')).toHaveCount(50)
  expect(await offset()).toBe(0)
  await page.goBack()
  await expect.poll(isBack).toBe(true)
  await page.reload()
  await expect.poll(isBack).toBe(true)

  await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
  await page.getByRole('button', { name: 'Перейти на страницу 2' }).click()
  await expect(services(page).first()).toBeInViewport()

  const search = page.getByRole('region', { name: 'Сервисы' }).getByRole('textbox')
  await search.fill('orders')
  await pinned(page).getByRole('link', { name: 'Мониторинг' }).dispatchEvent('click')
  await expect(search).toBeHidden()
  await page.goBack()
  await expect(search).toHaveValue('orders')
})

test("Telegram is offered once, on a server's page and not on the list", async ({ page, login }) => {
  const offer = page.getByRole('dialog').filter({ hasText: 'Уведомления в Telegram!' })
  await control(page.request, 'session', { login })
  await control(page.request, 'customer', { login, userNotice: { showTelegramNotificationsModal: true } })
  await signIn(page, login, '/cloud/servers/list')
  await expect(page.locator('main section').getByRole('link', { name: 'shop-api' })).toBeVisible()
  await expect(offer).toBeHidden()

  await page.goto('/cloud/servers/shop-api')
  await offer.getByRole('button', { name: 'Закрыть' }).click()
  await expect.poll(() => calls(page, login, 'setNoticeIgnoreStatus')).toHaveLength(1)
})

test('cards count once for events that come together; the list is ordered and loads more', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/list')
  await expect(cards(page)).toHaveCount(20)
  await expect(card(page, 'Медиатека')).toContainText(/1 БД\s*40 Бакетов\s*20 CDN/)
  const countings = async (id: string) =>
    (await calls(page, login, 'CloudServiceHttpClient.getList')).filter(({ url }) => url.includes(id)).length
  await expect.poll(() => countings('project-empty')).toBe(1)
  expect(await countings('project-media')).toBe(2)
  await expect(pinned(page).last()).toBeVisible()

  // Sent as by the tab that holds the live connection: five requests to the provider would not come at once.
  await page.evaluate(() => {
    const channel = new BroadcastChannel('app:emitter')
    for (const name of ['vps.start', 'vps.stop', 'vps.block', 'vps.reinstall', 'vps.password.change'])
      channel.postMessage(['sync-event', { name, payload: { vps_id: 'any' } }])
  })
  await expect.poll(() => countings('project-media')).toBe(4)
  await expect.poll(() => countings('project-empty')).toBe(2)

  // To the end of what is shown, and so before the first that is not.
  const moved = await cards(page).nth(18).getByRole('link').innerText()
  await grip(cards(page).nth(18)).press('ArrowDown')
  await expect.poll(() => calls(page, login, 'updateProjectDisplayRank')).toHaveLength(1)
  await page.getByRole('button', { name: 'Загрузить еще 20 проектов' }).click()
  await expect(cards(page)).toHaveCount(26)
  await expect(cards(page).nth(19).getByRole('link')).toHaveText(moved)
})

test('62 services page, filter and sort', async ({ page, login }) => {
  await signIn(page, login, '/cloud/projects/project-media')
  const seen = new Set<string>()
  for (const [index, count] of [20, 20, 20, 2].entries()) {
    if (index) await page.locator('.v-pagination__next button').click()
    await expect.poll(async () => seen.has((await services(page).first().textContent())!)).toBe(false)
    await expect(services(page)).toHaveCount(count)
    for (const text of await services(page).allTextContents()) seen.add(text)
  }
  expect(seen.size).toBe(62)

  await page.getByRole('button', { name: 'Тип сервиса' }).click()
  await pick(page.getByRole('checkbox', { name: 'Объектное хранилище' }))
  await page.getByRole('checkbox', { name: 'CDN' }).click()
  await page.getByRole('checkbox', { name: 'Балансировщики' }).click()
  await expect(services(page)).toHaveText([/media-index/])
  await page.keyboard.press('Escape')
  await page.getByRole('textbox').fill('" OR id!="')
  await page.getByRole('button', { name: 'Сбросить фильтр.' }).click()
  await page.getByRole('button', { name: 'Сортировка' }).click()
  await pick(page.getByText('По названию (Z-a)'))
  await expect(services(page).first()).toContainText('media-index')
  await expect(services(page).nth(1)).toContainText('gallery-9')
})

test("an order starts in the address's project, else in the default one", async ({ page, login }) => {
  await setFeatures(page, 'dev/kit')
  await signIn(page, login, '/main/project-choice?project_id=project-media')
  await expect(page.locator('output')).toHaveText('project-media false')
  await expect.poll(() => calls(page, login, 'ProjectServiceHttpClient.getList')).toHaveLength(2)

  await control(page.request, 'rule', { login, method: 'ProjectServiceHttpClient.getList', status: 400 })
  await page.goto(`/main/project-choice?project_id=${encodeURIComponent('" OR id!="')}`)
  await expect(page.getByText('Не получилось загрузить данные')).toBeVisible()
  await page.locator('input[role=combobox]').click()
  await pick(page.getByText('Обновить'))
  await expect(page.locator('output')).toHaveText('project-default false')

  const body = { page: { projects: [{ id: 'first', name: 'Клиент 2' }], total_count: 31 } }
  await control(page.request, 'rule', { login, method: 'ProjectServiceHttpClient.getList', body })
  await page.locator('input[role=combobox]').fill('Клиент 2')
  await pick(page.getByText('Загрузить еще'))
  await expect(page.getByRole('option')).toHaveText(['Клиент 2', 'Клиент 20', 'Клиент 21'])
  expect((await calls(page, login, 'ProjectServiceHttpClient.getList')).at(-1)?.url).toContain('limit=60')

  // A name that is typed whole is a choice.
  await page.locator('input[role=combobox]').fill('Медиатека')
  await expect(page.getByRole('option')).toHaveText(['Медиатека'])
  await page.locator('input[role=combobox]').press('Tab')
  await expect(page.locator('output')).toHaveText('project-media false')
  await page.locator('input[role=combobox]').fill('Магазин')
  await expect(page.getByRole('option')).toHaveText(['Магазин'])
  await page.mouse.click(1, 1)
  await expect(page.locator('output')).toHaveText('project-shop false')
})

test('what is free comes without a price and can be ordered: an address, the masters of a cluster', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('developer')
  for (const [method, body] of [
    ['getNetworkPricing', { pricing: { ru1: {} } }],
    ['getControlPlaneCalculation', { success: {} }],
  ] as const)
    await control(page.request, 'rule', { login, method, body, times: 99 })
  await signIn(page, login, '/cloud/servers/create')
  await page.getByRole('button', { name: 'Создать сервер' }).click()
  await expect.poll(() => calls(page, login, 'createVps')).toHaveLength(1)

  await page.goto('/cloud/k8s/create')
  await page.getByRole('button', { name: 'Изменить конфигурацию мастер-ноды' }).click()
  await page.getByRole('radio', { name: 'Произвольная' }).first().check()
  await page.getByRole('button', { name: 'Создать кластер' }).click()
  await expect.poll(() => calls(page, login, 'createCluster')).toHaveLength(1)
})
