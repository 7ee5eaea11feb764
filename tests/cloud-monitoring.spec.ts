import type { Page } from '@playwright/test'
import { control, expect, holdReply, seeToast, sent, signIn, test } from './provider'

const dialogOf = (page: Page) => page.getByRole('dialog')
const alertsOf = (page: Page) => page.locator('[data-rule-active]')
const edit = (page: Page, name: string) => page.getByRole('button', { name: `Изменить набор правил: ${name}` }).click()
const save = (page: Page) =>
  dialogOf(page)
    .getByRole('button', { name: /^(Создать|Сохранить)$/ })
    .click()

async function addRule(page: Page, metric: string, value: string) {
  await page.getByRole('button', { name: 'Добавить правило' }).click()
  await page.getByText(metric, { exact: true }).dispatchEvent('click') // a real one may scroll, which closes a menu
  await page.getByLabel('Значение').last().pressSequentially(value)
}

test('a rule set for two servers is made, changed and deleted', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/monitoring')
  await page.getByRole('button', { name: 'Создать набор правил мониторинга' }).click()
  await expect(page.getByLabel('Название')).toHaveValue('Новый набор правил мониторинга 3')
  await page.getByLabel('Название').fill('Запасные')

  const chooser = page.getByRole('combobox', { name: 'Привязанные сервисы' })
  await chooser.fill('shop-api')
  await expect(page.getByRole('option')).toHaveText(['Выбрать все', /Привязан к набору «Боевые серверы»/])
  for (const [name, address] of [
    ['silent-agent', '198.51.100.12'],
    ['no-metrics', ''],
  ]) {
    await chooser.fill(name)
    await expect(page.getByRole('option')).toHaveText(['Выбрать все', name + address])
    await page.getByRole('option', { name }).click()
    await expect(chooser).toHaveValue('')
  }
  await chooser.fill('no-metrics')
  await page.getByText('Снять выбор').click()
  await expect(dialogOf(page).locator('.v-chip')).toHaveText(['silent-agent']) // the search hides it
  await page.getByText('Выбрать все').click()
  await expect(dialogOf(page).locator('.v-chip')).toHaveText(['silent-agent', 'no-metrics'])
  await dialogOf(page).getByRole('heading').click()
  await addRule(page, 'Использование памяти', '100,01')
  await expect(page.getByLabel('Значение')).toHaveValue('100,01')
  await save(page)
  await expect(page.getByText('Введите значение от 0 до 100')).toBeVisible()
  await page.getByLabel('Значение').fill('85')

  const held = await holdReply(request, login, 'createPolicy')
  await save(page)
  await held.asked()
  await page.getByLabel('Значение').press('Enter')
  await held.release()
  await seeToast(page, 'Новый набор правил уведомлений создан успешно!')
  expect(await control(request, 'requests', { login, method: 'createPolicy' })).toHaveLength(1)

  await page.getByRole('button', { name: /^Запасные/ }).click()
  const item = page.locator('[st="cloud-monitoring-ruleset-Запасные"]')
  await expect(item.getByRole('link')).toHaveText(['silent-agent', 'no-metrics'])
  await edit(page, 'Запасные')
  await dialogOf(page).getByRole('button', { name: 'Убрать silent-agent' }).click()
  await addRule(page, 'Загрузка CPU', '70')
  await save(page)
  await seeToast(page, 'Набор правил уведомлений изменен успешно!')
  await expect(item.getByRole('link')).toHaveText(['no-metrics'])
  await expect(item).toContainText(/2 Правила.*RAM.*85 %.*CPU.*В течение 5 минут.*Больше.*70 %/s)

  await page.getByRole('button', { name: 'Удалить: Запасные' }).click()
  await dialogOf(page).getByRole('button', { name: 'Удалить' }).click()
  await seeToast(page, 'Набор правил уведомлений удален')
  await expect(item).toBeHidden()
})

test('after a failed lookup nothing can be saved, so no service is unbound', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/monitoring')
  await expect(alertsOf(page).getByRole('link').first()).toBeVisible()
  await page.route(/monitorable_resources/, (route) => route.fulfill({ status: 400, json: {} }))
  await edit(page, 'База заказов')
  await expect(dialogOf(page).getByRole('button', { name: 'Повторить' })).toBeVisible()
  await expect(dialogOf(page).getByRole('button', { name: 'Сохранить' })).toBeHidden()

  await page.unroute(/monitorable_resources/)
  await dialogOf(page).getByRole('button', { name: 'Повторить' }).click()
  await save(page)
  await seeToast(page, 'изменен успешно')
  const [{ body }] = await control(request, 'requests', { login, method: 'updatePolicy' })
  expect(body).toMatchObject({ vps_uuid: [expect.stringMatching(/./)] })
})

test('a removed server leaves its rule set with the next save', async ({ page, request, login }) => {
  const parts = { metric: 'CPU', comparator: 'GREATER', duration: 'MIN_5', threshold: 80 }
  const policy = {
    id: '1',
    name: 'Старый сервер',
    alert: [{ name: 'CPU-GREATER-80-MIN_5', ...parts }],
    vps_uuid: ['gone'],
  }
  await control(request, 'rule', { login, method: 'getPolicyList', times: 9, body: { policy: [policy] } })
  await signIn(page, login, '/cloud/monitoring')
  await edit(page, 'Старый сервер')
  await save(page)
  await expect.poll(() => sent(page, login, 'updatePolicy')).toMatchObject([{ alert: [parts], vps_uuid: [] }])
})

test('refusals stand where they belong', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/monitoring')
  await edit(page, 'База заказов')
  const validation_errors = [
    { name: 'name', code: 'INVALID_POLICY_NAME' },
    { name: 'DISK_SPACE_AVAILABLE-LESSER-2-MIN_5', code: 'OUT_OF_BOUNDS' },
    { name: 'other', code: 'VPS_ALREADY_HAVE_POLICY' },
  ]
  await control(request, 'rule', { login, method: 'updatePolicy', body: { error: { validation_errors } } })
  await save(page)
  await expect(page.getByLabel('Название')).toHaveAccessibleDescription('Неправильное имя набора правил')
  await expect(page.getByLabel('Значение')).toHaveAccessibleDescription('Введено некорректное значение')
  await expect(dialogOf(page).getByText('VPS недоступна')).toBeVisible()

  await page.getByLabel('Название').fill('Заказы')
  await page.getByRole('button', { name: 'Убрать Disk space available' }).click()
  await save(page)
  await expect(dialogOf(page).getByText('Добавьте хотя бы одно правило')).toBeVisible()
})

test('"all" takes every free service, also of pages not yet shown', async ({ page, login }) => {
  await signIn(page, login, '/cloud/monitoring')
  await edit(page, 'База заказов')
  await page.getByRole('combobox', { name: 'Привязанные сервисы' }).click()
  await page.getByText('Выбрать все').click()
  await expect(page.getByText('Снять выбор')).toBeVisible()
  const chips = await dialogOf(page).locator('.v-chip').allInnerTexts()
  expect(chips.length).toBeGreaterThan(30)
  expect(chips.filter((name) => /shop-api|old-forum|shop-orders/.test(name))).toEqual(['shop-orders'])
  await dialogOf(page).getByRole('heading').click()
  await save(page)
  await seeToast(page, 'изменен успешно')
})

test('services are chosen by keyboard, past those that are taken', async ({ page, login }) => {
  await signIn(page, login, '/cloud/monitoring')
  await page.getByRole('button', { name: 'Создать набор правил мониторинга' }).click()
  const chooser = page.getByRole('combobox', { name: 'Привязанные сервисы' })
  await chooser.click()
  await expect(page.getByRole('option', { name: 'blog' })).toBeVisible()
  await chooser.press('ArrowDown')
  await expect(page.getByRole('option', { name: 'blog' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(dialogOf(page).locator('.v-chip')).toHaveText(['blog'])

  await page.getByRole('option', { name: 'blog' }).press('Escape')
  await expect(page.getByRole('option', { name: 'blog' })).toBeHidden()
  await expect(chooser).toBeFocused()

  await page.keyboard.type('b')
  await expect(page.getByRole('option', { name: 'blog' })).toBeVisible()
  await chooser.blur() // "Done" on a phone's keyboard
  await expect(page.getByRole('option', { name: 'blog' })).toBeHidden()
  await expect(chooser).not.toBeFocused()
})

test('the history pages and filters, and a late reply counts for nothing', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/monitoring')
  await expect(alertsOf(page)).toHaveCount(50)
  await expect(alertsOf(page).first()).toContainText(/Crimson Heron.*CPU > 80 %.*5 мин\..*Активно сейчас/)
  await page.getByRole('button', { name: /страниц.* 2/i }).click()
  await expect(alertsOf(page)).toHaveCount(10)

  const held = await holdReply(request, login, 'getAlertHistoryList')
  await page.locator('[st=cloud-monitoring-history-period]').click()
  await page.getByRole('option', { name: 'За год' }).dispatchEvent('click')
  await held.asked()
  await page.locator('[st=cloud-monitoring-history-metrics]').click()
  await page.getByRole('option', { name: 'Disk space available' }).dispatchEvent('click')
  await expect(alertsOf(page)).toHaveText([/shop-orders/])
  await held.release()
  await expect(alertsOf(page).getByRole('link')).toHaveAttribute('href', '/cloud/databases/shop-orders')
})

test('the address of one service shows its alerts alone; a quote in it finds nobody', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/monitoring/shop-orders')
  await expect(alertsOf(page)).toHaveText([/shop-orders/])
  expect(await control(request, 'requests', { login, method: 'getAlertHistoryList' })).toHaveLength(1)
  await page.goto(`/cloud/monitoring/${encodeURIComponent('x" OR slug="shop-orders')}`)
  await expect(alertsOf(page)).toHaveCount(50)

  const body = { vps: [{ id: 'other', slug: 'shop-orders' }], total_count: 1 } // a server of the same name
  await control(request, 'rule', { login, method: 'ManageServiceHttpClient.getList', times: 100, body })
  await page.goto('/cloud/monitoring/shop-orders')
  await expect(alertsOf(page)).toHaveText([/shop-orders/])
})
