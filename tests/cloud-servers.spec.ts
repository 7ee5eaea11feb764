/** The list of virtual servers, a server's page and their dialogs. */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { callCount, chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, clipboard, dialog } from './screen'

const getList = 'ManageServiceHttpClient.getList'
const listPath = '/cloud/servers/list'

const heading = (page: Page) => page.getByRole('heading', { level: 1 })
const rows = (page: Page) => page.locator('[st=cloud-vps-card]')
const row = (page: Page, name: string) => rows(page).filter({ has: page.getByRole('link', { name, exact: true }) })
const status = (page: Page) => page.locator('[data-server-status]').getByRole('status').first()
const goTo = (page: Page, path: string) =>
  page.evaluate(
    `void document.querySelector('[data-v-app]').__vue_app__.config.globalProperties.$router.push('${path}')`,
  )

test('the list costs one request and one for pictures, lets only the newest search count and keeps its view', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud')
  await expect(rows(page)).toHaveCount(30)
  const asked = await control(request, 'requests', { login, method: getList })
  expect(asked.filter((call) => JSON.stringify(call).includes('date_create'))).toHaveLength(1)
  // The sidebar asks for its own.
  expect(await callCount(request, login, 'getAvatarList')).toBeLessThanOrEqual(2)

  const search = page.getByRole('textbox', { name: 'Название или IP' })
  const held = await holdReply(request, login, getList)
  await search.fill('astana')
  await held.asked()
  await search.fill('shop')
  await expect(rows(page)).toHaveText([/shop-api/])
  await held.release()
  await button(page, 'Карточки').click()
  await expect(rows(page)).toHaveText([/shop-api/])

  await search.fill('" OR id!="')
  await button(page, 'Сбросить фильтр.').click()
  await expect(rows(page)).toHaveCount(30)
  await page.reload()
  await expect(button(page, 'Список')).toBeVisible()

  await row(page, 'Crimson Heron').getByLabel('Все IP-адреса').click()
  await chooseInMenu(page, /::1$/)
  await expect.poll(() => clipboard(page)).toMatch(/::1$/)
  await row(page, 'blog').click({ position: { x: 5, y: 5 } })
  await expect(heading(page)).toHaveText('blog')
})

test('a shutdown names its price, is sent once, and shows in the other tab, which starts the server again', async ({
  page,
  context,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/servers/blog')
  const other = await context.newPage()
  await other.goto(listPath)
  await expect(row(other, 'blog')).toContainText('Запущен')

  await button(page, 'Выключить').click()
  await expect(dialog(page)).toContainText(/VPS в архиве, 30 ГБ\s*\d+,\d\d\s₽ в день/)
  await page.getByLabel('Принудительное выключение').check()
  const held = await holdReply(request, login, 'stopVps')
  await button(dialog(page), 'Выключить').click()
  await held.asked()
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await held.release()
  await expect(dialog(page)).toBeHidden()
  expect(await callCount(request, login, 'stopVps')).toBe(1)
  await endJobs(request, login)
  await expect(status(page)).toHaveText('Выключен')

  await control(request, 'rule', { login, method: 'startVps', code: 'INVALID_STATE' })
  await button(other, 'Включить: blog').click()
  await seeToast(other, 'Не удалось запустить сервер. Запуск сервера уже выполняется')
  await button(other, 'Включить: blog').click()
  await expect(row(other, 'blog')).toContainText('Сервер запускается') // else the wait for the archive would end
  await endJobs(request, login)
  await expect(status(page)).toHaveText('Запущен')
  await expect(row(other, 'blog')).toContainText('Запущен')
})

test('an archive whose price is unknown does not look free', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'getArchivedVpsPricing', status: 400 })
  await signIn(page, login, '/cloud/servers/blog')
  await button(page, 'Выключить').click()
  await expect(dialog(page)).toContainText(/Всего вместе с архивом\s*Цена неизвестна/)
  await expect(dialog(page)).not.toContainText('VPS в архиве')
})

test('restart, rescue mode and the way out of the archive', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/servers/blog')
  await button(page, 'Перезагрузить').click()
  await page.getByLabel('Принудительная перезагрузка').check()
  await button(dialog(page), 'Перезагрузить').click()
  await endJobs(request, login)
  expect(await callCount(request, login, 'resetVps')).toBe(1)

  await expect(dialog(page)).toBeHidden()
  await expect(status(page)).toHaveText('Запущен')
  await button(page, 'Действия').click()
  await chooseInMenu(page, 'Rescue-режим')
  await control(request, 'rule', { login, method: 'startRescue', lose: true })
  await button(page, 'Включить Rescue-режим').click()
  await endJobs(request, login)
  await expect(status(page)).toHaveText('Rescue-режим')

  await button(page, 'Действия').click()
  await chooseInMenu(page, 'Создать образ')
  await button(dialog(page), 'Создать образ').click()
  await dialog(page).getByLabel('Выключить Rescue-режим').waitFor()
  await button(dialog(page), 'Создать образ').click()
  await seeToast(page, 'Он появится в разделе «Образы»')
  expect(await callCount(request, login, 'createImage')).toBe(1)

  await goTo(page, '/cloud/servers/archived')
  await button(page, 'Включить').click()
  await expect(status(page)).toHaveText('Разархивирование')
  expect(await callCount(request, login, 'startVps')).toBe(0)
})

test('what a server does not allow is not offered', async ({ page, login }) => {
  await signIn(page, login, listPath)
  await expect(rows(page)).toHaveCount(30)
  const offers = {
    stopped: ['Включить'],
    unarchiving: [],
    creating: [],
    restarting: ['Перезагрузить', 'Файловый менеджер', 'Открыть терминал'],
    installing: ['Файловый менеджер', 'Открыть терминал'],
    'host-down': [],
    'ipv6-only': ['Перезагрузить', 'Выключить', 'Открыть терминал'],
  }
  for (const [slug, offered] of Object.entries(offers)) {
    await goTo(page, `/cloud/servers/${slug}`)
    await expect(heading(page)).toHaveText(slug)
    const actions = /^(Включить|Перезагрузить|Выключить|Файловый менеджер|Открыть терминал)$/
    await expect(button(page, actions)).toHaveText(offered)
  }
})

test('an open question is withdrawn when another tab has made it pointless', async ({
  page,
  context,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/servers/blog')
  await button(page, 'Перезагрузить').click()
  const other = await context.newPage()
  await other.goto('/cloud/servers/blog')
  await button(other, 'Выключить').click()
  await expect(dialog(other)).toContainText('Через 24 часа')
  await button(dialog(other), 'Выключить').click()
  await endJobs(request, login)
  await expect(button(dialog(page), 'Перезагрузить')).toBeDisabled()
})

test('nothing of one server stays when the next opens, not even its late reply', async ({ page, request, login }) => {
  const drives = await holdReply(request, login, 'getMounts')
  await signIn(page, login, '/cloud/servers/blog')
  await drives.asked()
  await button(page, 'Перезагрузить').click()
  await expect(dialog(page)).toContainText('blog')
  const held = await holdReply(request, login, getList)
  await goTo(page, '/cloud/servers/panel')
  await held.asked()
  await expect(dialog(page)).toBeHidden()
  await goTo(page, '/cloud/servers/riga')
  await expect(heading(page)).toHaveText('riga')
  expect(await page.getByText('Не удалось загрузить').count()).toBe(0)
  await held.release()
  await button(page, 'Перезагрузить').click()
  await expect(dialog(page)).toContainText('riga')

  await control(request, 'rule', { login, method: getList, status: 400 })
  await goTo(page, '/cloud/servers/blog')
  await button(page, 'Повторить').click()
  await expect(heading(page)).toHaveText('blog')
  await page.goto(`/cloud/servers/${encodeURIComponent('x" OR slug!="x')}`)
  await expect(heading(page)).toContainText('Такого облачного сервиса не существует')
})

test('a new name reaches the address and the sidebar; a picture is refused, stored without the session, and removed', async ({
  page,
  login,
}) => {
  const png = { mimeType: 'image/png', buffer: readFileSync('public/assets/img/common/404-error.png') }
  const picture = page.locator('[data-server-status] img.rounded-full')
  const chooser = dialog(page).locator('input[type=file]')
  const [edit, apply] = [button(page, 'Изменить название и аватар'), button(page, 'Применить изменения')]
  await signIn(page, login, '/cloud/servers/shop-api')
  await edit.click()
  await chooser.setInputFiles({ ...png, name: 'big.png', buffer: Buffer.alloc(5 * 2 ** 20 + 1) })
  await seeToast(page, 'Файл слишком большой')
  await chooser.setInputFiles({ ...png, name: 'refused.png' })
  await apply.click()
  await seeToast(page, 'Не удалось изменить аватар')

  const name = dialog(page).getByLabel('Название', { exact: true })
  await name.fill('---')
  await apply.click()
  await expect(dialog(page)).toContainText('как минимум 1 букву или 1 цифру')
  await name.fill('renamed')
  await chooser.setInputFiles({ ...png, name: 'me.PNG' })
  const upload = page.waitForRequest((sent) => sent.url().endsWith('/files/avatars'))
  await apply.click()
  const headers = Object.keys(await (await upload).allHeaders())
  expect(headers.filter((header) => /^(authorization|cookie|x-)/.test(header))).toEqual([])
  await expect(page).toHaveURL('/cloud/servers/renamed')
  await expect(page.locator('aside').getByRole('link', { name: 'renamed' })).toHaveAttribute('href', /renamed$/)
  await expect(picture).toBeVisible()

  await page.reload()
  await expect(picture).toBeVisible()
  await edit.click()
  await button(page, 'Сбросить на аватар по умолчанию').click()
  await apply.click()
  await expect(dialog(page)).toBeHidden()
  await expect(picture).toBeHidden()
})

test('the file manager’s window opens with the click, long before its address is known', async ({
  page,
  context,
  request,
  login,
}) => {
  await context.route('**/fm/**', (route) => route.fulfill({ body: 'files' }))
  await signIn(page, login, '/cloud/servers/no-file-manager')
  await button(page, 'Файловый менеджер').click()
  const held = await holdReply(request, login, 'changeSshAccess')
  const [opened] = await Promise.all([page.waitForEvent('popup'), button(page, 'Разрешить доступ').click()])
  await held.release()
  await opened.waitForURL(/\/fm\//)
  expect(decodeURIComponent(opened.url())).toMatch(
    /\/fm\/{"type":"sftp","path":"\/","host":"[\d.]+","server_id":".+","user":"root"}$/,
  )
  await expect(dialog(page)).toBeHidden()

  await page.goto('/cloud/servers/silent-agent?extra=fm-access')
  await button(page, 'Разрешить доступ').click()
  await expect(dialog(page)).toContainText('ssh-ed25519')
  await expect.poll(() => context.pages().length).toBe(2)
})

test('the SSH address is remembered, but only as one of the server’s own', async ({ page, context, login }) => {
  await signIn(page, login, '/cloud/servers/shop-api')
  await button(page, 'Адрес для подключения').click()
  await chooseInMenu(page, '10.16.0.2')
  await expect.poll(() => clipboard(page)).toBe('ssh root@10.16.0.2')
  await page.reload()
  await expect(button(page, 'ssh root@10.16.0.2')).toBeVisible()

  const cookie = (await context.cookies()).find(({ name }) => name.startsWith('activeSshAddress_'))!
  await context.addCookies([{ ...cookie, value: 'evil.example' }])
  await page.reload()
  await expect(button(page, /^ssh root@[\d.]+$/)).toBeVisible()
})

test('page and address open the software’s dialogs: details, a module’s ticket, another licence', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/servers/blog?extra=installed-software')
  await expect(page.getByRole('link', { name: 'Перейти к ПО' })).toHaveAttribute('href', /^https:\/\/blog\./)
  await button(page, 'vera@mail.example').click()
  await expect.poll(() => clipboard(page)).toBe('vera@mail.example')
  await expect(page.getByText('/var/www/wordpress')).toBeHidden()
  await button(page, 'Где лежат файлы').press('Enter')
  await expect(page.getByText('/var/www/wordpress')).toBeVisible()

  await goTo(page, '/cloud/servers/panel?extra_action=change-license&new_license_id=99')
  await seeToast(page, 'Указанная лицензия не найдена')
  await goTo(page, '/cloud/servers/panel?extra_action=change-license&new_license_id=12')
  await expect(dialog(page)).toContainText(/10\s₽ в день.*HostDesk Pro\s*30\s₽ в день/s)
  await button(page, 'Подтвердить').click()
  await seeToast(page, 'Тип лицензии успешно изменен')
  await goTo(page, '/cloud/servers/panel?extra_action=change-license&new_license_id=12')
  await seeToast(page, 'Эта лицензия уже действует на сервере')
  expect(await callCount(request, login, 'changeLicensePlan')).toBe(1)
  await goTo(page, '/cloud/servers/panel?extra_action=change-license&license_id=11&new_license_id=14')
  await seeToast(page, 'Указанная лицензия не найдена') // the server has given up licence 11
  await expect(page).toHaveURL('/cloud/servers/panel')

  await button(page, 'Сменить лицензию').click()
  await expect(dialog(page)).toContainText(/HostDesk Pro\s*30\s₽ в день.*HostDesk Lite\s*10\s₽ в день/s)
  await page.keyboard.press('Escape')
  await button(page, 'Заказать модуль').click()
  await button(page, 'Хорошо').click()
  await expect
    .poll(() => page.locator('textarea').first().inputValue())
    .toMatch(/^Здравствуйте.\n\nНеобходимо.*HostDesk.\n\n.*panel \([\d.]+\)\n\nНазвание модуля:$/)
})

test('a change of licence compares like with like when the server has a module, and names what is charged at once', async ({
  page,
  login,
}) => {
  const license = [
    { id: 11, display_name: 'HostDesk', plan: 'Lite', primary: true, billing: { daily: { price_day: 10 } } },
    { id: 13, display_name: 'HostDesk', plan: 'Antivirus', billing: { monthly: { price_month: 450 } } },
  ]
  await page.route(/manage\/(list|server)/, async (route) => {
    const response = await route.fetch()
    const reply = await response.json()
    for (const vps of [reply.vps ?? []].flat()) if (vps.software?.license?.length) vps.software.license = license
    await route.fulfill({ response, json: reply })
  })
  await signIn(page, login, '/cloud/servers/panel?extra_action=change-license&new_license_id=12')
  await expect(dialog(page)).toContainText(
    /Lite\s*10\s₽ в день \+ 450\s₽ в месяц.*Pro\s*30\s₽ в день \+ 450\s₽ в месяц/s,
  )
  await expect(dialog(page)).toContainText('модули, которые остаются: HostDesk Antivirus')
  await expect(dialog(page)).not.toContainText('Спишется сейчас')
  await page.keyboard.press('Escape')
  await goTo(page, '/cloud/servers/panel?extra_action=change-license&new_license_id=14')
  await expect(dialog(page)).toContainText(/Спишется сейчас:\s*1\s500,00\s₽/)
  await page.keyboard.press('Escape')
  await goTo(page, '/cloud/servers/panel/settings')
  await button(page, 'Переустановить').click()
  await button(page, 'Задать пароль').waitFor()
  await button(page, 'Переустановить').click()
  await expect(dialog(page)).toContainText('могут не сохраниться: HostDesk Antivirus')
})

test('a change of licence whose reply is lost is not reported as failed', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'changeLicensePlan', lose: true })
  await signIn(page, login, '/cloud/servers/panel?extra_action=change-license&new_license_id=12')
  await button(page, 'Подтвердить').click()
  await seeToast(page, 'Тип лицензии успешно изменен')
})

test('a licence that money is short for asks for the payment above its dialog', async ({ page, request, login }) => {
  await control(request, 'customer', { login, money: { balance: 1 } })
  await signIn(page, login, '/cloud/servers/panel?extra_action=change-license&new_license_id=12')
  await button(page, 'Подтвердить').click()
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await payment.getByRole('button', { name: 'Закрыть' }).click()
  await expect(payment).toBeHidden()
  await expect(button(page, 'Подтвердить')).toBeEnabled()
})

test('servers removed in another tab leave the list, and its last page with them', async ({ page, context, login }) => {
  await signIn(page, login, listPath)
  const second = page.getByRole('button', { name: /страниц\D*2/i })
  await second.click()
  await expect(rows(page)).toHaveCount(5)

  const other = await context.newPage()
  await other.goto(listPath)
  for (const name of ['shop-api', 'blog', 'panel', 'stopped', 'archived']) {
    await button(other, `Действия: ${name}`).click()
    await chooseInMenu(other, 'Удалить')
    await dialog(other).getByRole('textbox').fill(name)
    await other.getByLabel('Я понимаю').check()
    await button(other, 'Удалить VPS').click()
    await expect(row(other, name)).toBeHidden()
    await expect(dialog(other)).toBeHidden()
  }
  await expect(rows(page)).toHaveCount(30)
  await expect(second).toBeHidden()
  await expect(page.locator('aside').getByRole('link', { name: 'shop-api' })).toBeHidden()
})

test('a restart or a password reset without a reply is not repeated unawares', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/servers/blog')
  await control(request, 'rule', { login, method: 'rebootVps', status: 504 })
  await button(page, 'Перезагрузить').click()
  await button(dialog(page), 'Перезагрузить').click()
  await expect(dialog(page)).toContainText('возможно, сервер уже перезагружен')
  await control(request, 'rule', { login, method: 'rebootVps', lose: true })
  await button(dialog(page), 'Перезагрузить').click()
  await expect(dialog(page)).toBeHidden()
  await expect(status(page)).toHaveText('Перезагрузка')

  await goTo(page, '/cloud/servers/shop-api/settings')
  await control(request, 'rule', { login, method: 'resetPassword', lose: true })
  const open = () => button(page, 'Сбросить пароль').first().click()
  await open()
  await button(dialog(page), 'Сбросить пароль').click()
  await expect(dialog(page)).toContainText('возможно, пароль уже сброшен')
  await button(dialog(page), 'Закрыть').click()
  await expect(dialog(page)).toBeHidden()
  await open()
  await expect(dialog(page)).toContainText('возможно, пароль уже сброшен')
})

test.describe('a server that was ordered before signing in', () => {
  async function arrive(page: Page, login: string) {
    const body = {
      software: { id: 106 },
      regionId: 'ru1',
      configuration: { id: 'ru1_normal_cpu_2_2_30' },
      unattendedInstall: true,
    }
    const value = encodeURIComponent(JSON.stringify([{ type: 'CloudVps', body }]))
    await page.context().addCookies([{ name: `${login}-pending-actions`, value, domain: 'localhost', path: '/' }])
    await signIn(page, login)
  }

  test('is ordered once however often its page opens, and shows its password once', async ({
    page,
    request,
    login,
  }) => {
    const held = await holdReply(request, login, 'reserveVpsSubdomain', 9)
    await arrive(page, login)
    await held.asked()
    await expect(status(page)).toHaveText('Создание')
    const name = await heading(page).innerText()
    await goTo(page, listPath)
    await page.getByRole('link', { name, exact: true }).click()
    await expect(heading(page)).toHaveText(name)
    await held.release()

    await button(page, 'Скопировать все').click()
    const orders = await control(request, 'requests', { login, method: 'createVps' })
    expect(orders).toHaveLength(1)
    const { password } = orders[0].body as { password: string }
    await expect.poll(() => clipboard(page)).toContain(`Логин:\troot\r\nПароль:\t${password}`)
    await page.keyboard.press('Escape')
    await button(page, 'Я скопировал(а) доступы').click()

    await endJobs(request, login)
    await expect(status(page)).toHaveText('Запущен')
    await goTo(page, listPath)
    await page.getByRole('link', { name, exact: true }).click()
    await expect(heading(page)).toHaveText(name)
    await expect(dialog(page)).toBeHidden()
  })

  for (const [method, outcome, orders] of [
    ['createVps', 'Сервер заказан', 1],
    ['reserveVpsSubdomain', 'Проверьте список серверов', 0],
  ] as const) {
    test(`is neither lost nor ordered again by a reload during ${method}`, async ({ page, request, login }) => {
      const held = await holdReply(request, login, method)
      await arrive(page, login)
      await held.asked()
      const name = await heading(page).innerText()
      await page.reload()
      await seeToast(page, outcome)
      await expect(heading(page)).toHaveText(orders ? name : 'Виртуальные серверы')
      expect(await callCount(request, login, 'createVps')).toBe(orders)
    })
  }

  test('is found by its name when the reply is lost', async ({ page, request, login }) => {
    await control(request, 'rule', { login, method: 'createVps', lose: true })
    await arrive(page, login)
    await expect(dialog(page)).toContainText('Доступы к серверу')
    expect(await callCount(request, login, 'createVps')).toBe(1)
  })

  test('is not offered again when neither its reply nor the look-up arrives', async ({ page, request, login }) => {
    let isSent = false
    await page.route(/\/v1\/vps\/manage\/.*display_name/, (route) =>
      isSent ? route.fulfill({ status: 400 }) : route.continue(),
    )
    page.on('request', (sent) => (isSent ||= !!sent.postData()?.includes('network_interfaces')))
    await control(request, 'rule', { login, method: 'createVps', lose: true })
    await arrive(page, login)
    await expect(page.getByText('Не удалось узнать, создан ли сервер')).toBeVisible()
    await expect(page).not.toHaveURL(/create/)
    expect(await callCount(request, login, 'createVps')).toBe(1)
  })

  test('leads to the filled form when it is refused', async ({ page, request, login }) => {
    await control(request, 'rule', { login, method: 'createVps', code: 'INSUFFICIENT_FUNDS' })
    await arrive(page, login)
    await seeToast(page, 'Уточните данные виртуального сервера')
    await expect(page).toHaveURL(/\/cloud\/servers\/create/)
    await expect(
      page.getByLabel('Логин администратора').or(page.getByLabel('E-mail администратора')).first(),
    ).toBeVisible()
    expect(await callCount(request, login, 'createVps')).toBe(1)
  })
})
