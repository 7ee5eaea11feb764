import type { Locator, Page } from '@playwright/test'
import type { NewCluster } from '../src/service-definitions/k8s.v1'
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
import { button, confirmRemoval, dialog, field } from './screen'

const create = '/cloud/k8s/create'
const list = '/cloud/k8s/list'
const groups = `${list}/production/settings/groups`

type Scope = Page | Locator
const toggle = (scope: Scope, name: string) => scope.getByRole('switch', { name })
const slot = (page: Page, place: number) => page.getByRole('group', { name: `Worker-группа ${place}` })

async function choose(scope: Scope, page: Page, name: string, entry: string | RegExp) {
  await scope.locator('.v-select', { has: page.getByLabel(name, { exact: true }) }).click()
  await chooseInMenu(page, entry)
}

async function applyChanges(page: Page) {
  await button(page, 'Применить изменения').click()
  await button(dialog(page), 'Обновить конфигурацию').click()
}

/** Pays what the open dialog asks for. The page's clock must be installed. */
async function payFor(page: Page, login: string, amount: RegExp) {
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await expect(payment).toContainText(amount)
  await pay(page, login, button(payment, /^Оплатить/), () => expect(payment).toBeHidden({ timeout: 500 }))
}

test('a cluster is ordered with what is shown for its groups, the second of three removed', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('developer')
  await signIn(page, login, create)
  await field(page, 'Название кластера').fill('My  Test Cluster')
  for (const [index, name] of ['first', 'second', 'third'].entries()) {
    if (index) await button(page, 'Добавить группу').click()
    await field(slot(page, index + 1), 'Название группы').fill(name)
  }
  const third = slot(page, 3)
  await field(third, 'Количество нод').fill('3')
  await button(third, 'Изменить конфигурацию нод').click()
  await button(third, /^4 ядра/).click()
  await button(third, 'deploy').click()
  await toggle(third, 'Labels').click()
  await field(third, 'key').fill('tier')
  await button(third, 'Добавить labels').click()
  await field(third, 'key').last().fill('not a key')
  await toggle(third, 'Labels').click()
  await toggle(third, 'Автомасштабирование').click()
  await field(third, 'Максимум:').fill('4')
  await toggle(third, 'Автомасштабирование').click()
  await button(slot(page, 2), 'Удалить группу').click()
  await button(dialog(page), 'Удалить').click()
  await expect(third).toBeHidden()

  await button(page, 'В месяц').click()
  await expect(slot(page, 1)).toContainText(/1\s020\s₽ в месяц/)
  await expect(slot(page, 2)).toContainText(/80 ГБ NVMe\s*6\s120\s₽ в месяц/)
  await expect(page.getByRole('definition')).toHaveText([/^450\s₽/, /^7\s140\s₽/, 'Бесплатно', /^7\s590\s₽/])

  await control(page.request, 'rule', { login, method: 'getClustersCount', status: 500 })
  await control(page.request, 'rule', { login, method: 'createCluster', lose: true })
  await button(page, 'Создать кластер').dblclick()
  await seeToast(page, 'Запущено создание кластера')
  await expect(page).toHaveURL(list)
  const orders = await sent<NewCluster>(page, login, 'createCluster')
  expect(orders).toMatchObject([{ name: 'my-test-cluster', control_plane_configuration_preset_name: 'start' }])
  expect(orders[0].worker_group).toEqual([
    { configuration: { display_name: 'first', node_count: 1, worker_group_configuration_preset_name: 'worker-2-4' } },
    {
      configuration: {
        display_name: 'third',
        node_count: 3,
        worker_group_configuration_preset_name: 'worker-4-8',
        ssh_keys: [2],
        autoscale_config: { enabled: false, min_nodes: 1, max_nodes: 4 },
      },
      label_config: { enabled: false, label_info: [{ key: 'tier', value: '' }] },
    },
  ])

  await page.getByRole('link', { name: 'My Test Cluster' }).last().click()
  await expect(page.getByRole('heading', { level: 1 })).toContainText('My Test Cluster')
  await expect(page.getByText('Применение конфигурации')).toBeVisible()
  await endJobs(page.request, login)
  await expect(page.getByText('Запущен', { exact: true })).toBeVisible()
  await button(page, /Подключ/).click()
  const download = page.waitForEvent('download')
  await dialog(page).getByText('Скачать kubeconfig').click()
  expect((await download).suggestedFilename()).toBe('kubeconfig-my-test-cluster.yaml')
})

test('on a phone and by keyboard: Enter sends nothing, a fault is scrolled to, free days go first', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('freedays')
  await page.setViewportSize({ width: 360, height: 700 })
  await signIn(page, login, create)
  await field(page, 'Название кластера').press('Enter')
  await button(page, /^Отказоустойчивый/).press('Space')
  await button(page, 'Изменить конфигурацию нод').press('Enter')
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowRight')
  const memory = page.getByRole('slider', { name: 'Память' })
  await memory.press('Home')
  await expect(memory, 'the least that can be ordered').toHaveAttribute('aria-valuenow', '2')
  await expect(page.getByRole('radio', { name: 'Фиксированная' })).toBeHidden()
  await field(page, 'Количество нод').fill('99')
  await seeToast(page, 'Достигнут лимит нод на кластер')
  await expect(field(page, 'Количество нод')).toHaveValue('99')
  await field(page, 'Сеть подов').fill('10.0.0.0/22')
  await expect(field(page, 'Количество нод')).toHaveValue('4')

  const [name, submit] = [field(page, 'Название группы'), button(page, 'Создать кластер')]
  await name.fill('Bad')
  await expect(submit).toBeEnabled()
  await submit.press('Enter')
  await expect(name).toBeFocused()
  await expect(name).toBeInViewport()
  await name.fill('good')
  await name.press('Enter')
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(360)

  await submit.press('Enter')
  await expect(dialog(page)).toContainText('Чтобы создать кластер')
  expect(await sent(page, login, 'createCluster')).toEqual([])
  await control(page.request, 'rule', { login, method: 'createCluster', code: 'INSUFFICIENT_FUNDS' })
  await button(dialog(page), 'Подтвердить').click()
  await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toBeVisible()
  const configuration = { display_name: 'good', node_count: 4, worker_group_node_config: { cpu: 3 } }
  expect(await sent(page, login, 'createCluster')).toMatchObject([
    { configuration_name: 'ha', network_info: { cidr: '10.0.0.0/22' }, worker_group: [{ configuration }] },
  ])
})

test('with too little money: the total is paid, and the same order goes out once more', async ({ page, loginOf }) => {
  const login = loginOf('short')
  await page.clock.install()
  await signIn(page, login, create)
  await button(page, 'В месяц').click()
  await button(page, 'Создать кластер').click()
  await payFor(page, login, /Оплатить 1\s450\s₽/)
  await expect(page).toHaveURL(list)
  const [refused, ...later] = await sent(page, login, 'createCluster')
  expect(later).toEqual([refused])
})

test('an order does not wait for a count that only the statistics want', async ({ page, login }) => {
  await signIn(page, login, create)
  const count = await holdReply(page.request, login, 'getClustersCount')
  await button(page, 'Создать кластер').click()
  await expect(page).toHaveURL(list)
  expect(await sent(page, login, 'createCluster')).toHaveLength(1)
  await count.release()
})

async function beginBeforeSignIn(page: Page, login: string, body: object) {
  const value = encodeURIComponent(JSON.stringify([{ type: 'CloudK8s', body }]))
  await page.context().addCookies([{ name: `${login}-pending-actions`, value, domain: 'localhost', path: '/' }])
}

for (const [missing, body] of [
  ['configuration', { configuration: { id: 'gone' }, regionId: 'ru2' }],
  ['region', { configuration: { id: 'ha' }, regionId: 'gone' }],
] as const)
  test(`a ${missing} chosen before signing in that is not sold is not exchanged without a word`, async ({
    page,
    login,
  }) => {
    await beginBeforeSignIn(page, login, body)
    await signIn(page, login)
    await seeToast(page, 'Выбранного кластера сейчас нет в продаже')
  })

test('an order begun before signing in outlasts a slow configurator and a failed load', async ({ page, loginOf }) => {
  const login = loginOf('developer')
  const params = { cpuCores: 6, memorySize: 8192, diskSize: 61440 }
  const body = {
    configuration: { id: 'ha' },
    regionId: 'ru2',
    workerGroups: [{ nodeCount: 2, configuration: { params } }, null],
  }
  await beginBeforeSignIn(page, login, body)
  await control(page.request, 'rule', { login, method: 'getCustomerLimits', code: 'INTERNAL_ERROR' }) // the form does without
  await control(page.request, 'rule', { login, method: 'getConfigurationList', body: {} })
  const presets = await holdReply(page.request, login, 'getWorkerGroupConfigurationPresetList')
  const limits = page.waitForResponse(/customer\/limits/)
  await signIn(page, login)
  await limits // still on its way, it would count for the second load too
  await button(page, 'Повторить').click()
  await presets.release()
  await button(page, 'Создать кластер').click()
  await expect(page).toHaveURL(list)
  expect(await sent(page, login, 'createCluster')).toMatchObject([
    {
      configuration_name: 'ha',
      region: 'ru2',
      worker_group: [
        { configuration: { node_count: 2, worker_group_node_config: { cpu: 6, memory_mb: 8192, nvme_size: 61440 } } },
        { configuration: { node_count: 1, worker_group_configuration_preset_name: 'worker-2-4' } },
      ],
    },
  ])
})

test('a group with labels and taints is added once, and its page is left though the list fails', async ({
  page,
  login,
}) => {
  await signIn(page, login, `${groups}/create`)
  await field(page, 'Название группы').fill('cache')
  await expect(page.getByText('Имена групп должны быть уникальны')).toBeVisible()
  await field(page, 'Название группы').fill('gpu')
  await field(page, 'Название группы').press('Enter')
  await expect(toggle(page, 'Автомасштабирование')).toBeHidden()
  const [labels, taints] = ['Labels', 'Taints'].map((name) => page.getByRole('group', { name }))
  await toggle(page, 'Labels').click()
  await field(labels, 'key').fill('k8s.io/role')
  await expect(labels).toContainText('Данный ключ не разрешен')
  await field(labels, 'key').fill('role')
  await toggle(page, 'Taints').click()
  await field(taints, 'key').fill('dedicated')
  await field(taints, 'value').fill('gpu')
  await expect(taints).toContainText('Эффект обязателен')
  await choose(taints, page, 'effect', /^NoSchedule/)

  const order = await holdReply(page.request, login, 'addWorkerGroup')
  await button(page, 'Создать worker-группу').dblclick()
  await order.asked()
  await control(page.request, 'rule', { login, method: 'getWorkerGroupList', code: 'INTERNAL_ERROR', times: 99 })
  await order.release()
  await expect(page).toHaveURL(groups)
  const worker_group = {
    label_config: { enabled: true, label_info: [{ key: 'role' }] },
    taint_config: { enabled: true, taint_info: [{ key: 'dedicated', value: 'gpu', effect: 'NO_SCHEDULE' }] },
  }
  expect(await sent(page, login, 'addWorkerGroup')).toMatchObject([{ worker_group }])
})

test('a group is scaled, renamed and deleted', async ({ page, login }) => {
  await page.clock.install()
  await signIn(page, login, `${groups}/batch`)
  const apply = button(page, 'Применить изменения')
  await expect(button(page, 'dedicated=batch:NO_SCHEDULE')).toBeVisible()
  await button(page, 'Увеличить').click()
  await button(page, 'Уменьшить').click()
  await expect(apply).toBeDisabled()
  await button(page, 'Изменить конфигурацию нод').click()
  await page.getByRole('slider', { name: 'NVMe' }).press('Home')
  await expect(page.getByRole('slider', { name: 'NVMe' })).toHaveAttribute('aria-valuenow', '40')
  await expect(apply).toBeDisabled()

  await field(page, 'Количество нод').fill('3')
  await field(page, 'Название группы').fill('create')
  await apply.click()
  await expect(dialog(page)).toContainText('Количество нод: 2 → 3')
  await expect(dialog(page).locator('s')).toContainText(/batch \(2 ноды\) — 68\s₽ в день/)
  const preset = { name: 'worker-2-4', cpu_count: 2, memory_mb: 4096, nvme_mb: 40960, price_day: 40, price_month: 1200 }
  const offer = '**/v1/k8s/configurator/preset/worker-group*'
  await page.route(offer, (route) => route.fulfill({ json: { preset: [preset] } }))
  await page.clock.fastForward('03:00') // a price is trusted for two minutes
  await button(dialog(page), 'Обновить конфигурацию').click()
  await seeToast(page, 'Цена изменилась')
  await expect(dialog(page)).toContainText(/120\s₽ в день/)
  await control(page.request, 'rule', { login, method: 'updateWorkerGroupConfiguration', lose: true })
  await button(dialog(page), 'Обновить конфигурацию').click()
  await seeToast(page, 'Запущено обновление worker-группы')
  await expect(apply).toBeDisabled()
  await expect(page).toHaveURL(`${groups}/%63reate`)
  await page.unroute(offer)
  await page.reload()
  await expect(field(page, 'Количество нод')).toHaveValue('3')
  expect(await sent(page, login, 'updateWorkerGroupConfiguration'), 'the nodes stay as they are').toMatchObject([
    { configuration: { worker_group_configuration_preset_name: 'worker-2-4' } },
  ])

  await button(page, 'Удалить worker-группу').click()
  await confirmRemoval(page, 'create')
  await expect(page).toHaveURL(groups)
  await expect(page.getByRole('group', { name: 'main' })).toBeVisible()
  await expect(page.getByRole('group', { name: 'create' })).toBeHidden()
})

test('what another tab has changed is not undone by an edit that was begun before', async ({
  page,
  context,
  login,
}) => {
  await signIn(page, login, `${groups}/cache`)
  await button(page, 'Изменить конфигурацию нод').click()
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowRight')

  const other = await context.newPage()
  await other.goto(`${groups}/cache`)
  await field(other, 'Количество нод').fill('5')
  await applyChanges(other)

  await expect(field(page, 'Количество нод')).toHaveValue('5')
  await applyChanges(page)
  await seeToast(page, 'Запущено обновление worker-группы')
  expect((await sent(page, login, 'updateWorkerGroupConfiguration')).at(-1)).toMatchObject({
    configuration: { node_count: 5, worker_group_node_config: { cpu: 4 } },
  })
})

test('a scaling that the page has not heard of is shown with its price, and outlasts a resizing that had to be paid for', async ({
  page,
  browser,
  login,
}) => {
  await page.routeWebSocket(/./, () => {})
  await page.clock.install()
  await signIn(page, login, `${groups}/cache`)
  await button(page, 'Изменить конфигурацию нод').click()
  await page.getByRole('slider', { name: 'CPU' }).press('ArrowRight')

  const elsewhere = await browser.newPage()
  await signIn(elsewhere, login, `${groups}/cache`)
  await field(elsewhere, 'Количество нод').fill('5')
  await applyChanges(elsewhere)
  await seeToast(elsewhere, 'Запущено обновление worker-группы')
  await elsewhere.close()

  await button(page, 'Применить изменения').click()
  await expect(dialog(page).locator('s')).toBeVisible()
  await button(dialog(page), 'Обновить конфигурацию').click()
  await seeToast(page, 'Цена изменилась')
  await control(page.request, 'rule', { login, method: 'updateWorkerGroupConfiguration', code: 'INSUFFICIENT_FUNDS' })
  await button(dialog(page), 'Обновить конфигурацию').click()
  await payFor(page, login, /Оплатить 370\s₽/)
  await seeToast(page, 'Запущено обновление worker-группы')
  const configuration = { node_count: 5, worker_group_node_config: { cpu: 4 } }
  expect(await sent(page, login, 'updateWorkerGroupConfiguration')).toMatchObject([
    {},
    { configuration },
    { configuration },
  ])
})

for (const [news, shown] of [
  ['unheard of', '3 → 5'],
  ['named by the open question', '8 → 5'],
] as const)
  test(`nodes that another device has added, ${news}, are not taken away by an older agreement`, async ({
    page,
    browser,
    login,
  }) => {
    if (shown === '3 → 5') await page.routeWebSocket(/./, () => {})
    await signIn(page, login, `${groups}/main`)
    await field(page, 'Количество нод').fill('5')
    await button(page, 'Применить изменения').click()
    await expect(dialog(page)).toContainText('3 → 5')

    const elsewhere = await browser.newPage()
    await signIn(elsewhere, login, `${groups}/main`)
    await field(elsewhere, 'Количество нод').fill('8')
    await applyChanges(elsewhere)
    await seeToast(elsewhere, 'Запущено обновление worker-группы')

    await expect(dialog(page)).toContainText(shown)
    await button(dialog(page), 'Обновить конфигурацию').click()
    await seeToast(page, 'Конфигурацию тем временем изменили')
    await expect(dialog(page)).toContainText('8 → 5')
    expect(await callCount(page, login, 'updateWorkerGroupConfiguration')).toBe(1)

    await endJobs(page.request, login)
    await field(elsewhere, 'Количество нод').fill('5')
    await applyChanges(elsewhere)
    await expect(dialog(elsewhere)).toBeHidden()
    await elsewhere.close()
    await button(dialog(page), 'Обновить конфигурацию').click()
    await seeToast(page, 'Запущено обновление worker-группы')
    expect(await callCount(page, login, 'updateWorkerGroupConfiguration')).toBe(2)
  })

test("a group's switches show what is stored, and take no second change while saving", async ({ page, login }) => {
  // The region is closed to orders.
  const closed = { login, code: 'UNAVAILABLE_FOR_REGION', times: 9 }
  await control(page.request, 'rule', { ...closed, method: 'getWorkerGroupConfiguration' })
  await signIn(page, login, `${groups}/main`)
  const labels = toggle(page, 'Labels')
  const saving = await holdReply(page.request, login, 'updateWorkerGroupLabels')
  await labels.click()
  await saving.asked()
  await labels.click()
  await saving.release()
  await seeToast(page, 'Метки labels отключены')
  await expect(labels).not.toBeChecked()

  await button(page, 'tier=web').click()
  const save = button(dialog(page), 'Обновить конфигурацию')
  await expect(save).toBeDisabled()
  await field(dialog(page), 'value').fill('api')
  await control(page.request, 'rule', { login, method: 'updateWorkerGroupLabels', code: 'INTERNAL_ERROR' })
  await save.click()
  await seeToast(page, 'Ошибка при обновлении Labels')
  await save.click()
  await seeToast(page, 'Параметры labels сохранены')
  await expect(button(page, 'tier=api')).toBeVisible()
  expect(await sent(page, login, 'updateWorkerGroupLabels')).toMatchObject(
    Array(3).fill({ label_config: { enabled: false } }),
  )

  await control(page.request, 'rule', { login, method: 'updateWorkerGroupAutohealing', code: 'BLOCKED' })
  await toggle(page, 'Автохилинг').click()
  await seeToast(page, 'Заблокирован доступ')
  await expect(toggle(page, 'Автохилинг')).toBeChecked()
})

test('a label that another tab adds outlasts the open dialog', async ({ page, context, login }) => {
  const other = await context.newPage()
  for (const tab of [page, other]) {
    await signIn(tab, login, `${groups}/main`)
    await button(tab, 'tier=web').click()
  }
  await button(dialog(other), 'Добавить labels').click()
  await field(dialog(other), 'key').last().fill('zone')
  await button(dialog(other), 'Обновить конфигурацию').click()
  await seeToast(other, 'Параметры labels сохранены')
  await other.close() // it would read the groups along, and take the rules below

  await field(dialog(page), 'value').fill('api')
  await control(page.request, 'rule', { login, method: 'updateWorkerGroupLabels', lose: true })
  await button(dialog(page), 'Обновить конфигурацию').click()
  await seeToast(page, 'Параметры labels сохранены')
  await expect(button(page, 'tier=api, zone')).toBeVisible()
})

test("a region without presets gets a custom node, not another region's preset", async ({ page, loginOf }) => {
  const login = loginOf('developer')
  await signIn(page, login, create)
  await expect(slot(page, 1)).toContainText('NVMe')
  await control(page.request, 'rule', { login, method: 'getWorkerGroupConfigurationPresetList', body: {}, times: 9 })
  await choose(page, page, 'Регион', /Москва/)
  await button(page, 'Создать кластер').click()
  await expect(page).toHaveURL(list)
  const [order] = await sent<NewCluster>(page, login, 'createCluster')
  expect(order).toMatchObject({
    region: 'ru2',
    worker_group: [{ configuration: { worker_group_node_config: { cpu: 2 } } }],
  })
  expect(JSON.stringify(order.worker_group)).not.toContain('preset_name')
})

test('a size that is no longer sold is not ordered under the figures of the present one', async ({ page, loginOf }) => {
  const login = loginOf('developer')
  await page.clock.install()
  await signIn(page, login, `${groups}/cache`)
  await button(page, 'Изменить конфигурацию нод').click()
  await page.getByText('Фиксированная').click()
  await field(page, 'Количество нод').fill('2')
  await control(page.request, 'rule', { login, method: 'getWorkerGroupConfigurationPresetList', body: {}, times: 9 })
  await button(page, 'Применить изменения').click()
  await expect(dialog(page)).toContainText('Фиксированная')
  await page.clock.fastForward('03:00') // the sizes on offer are read again
  await button(dialog(page), 'Обновить конфигурацию').click()
  await seeToast(page, 'Цена изменилась')
  await expect(dialog(page)).toContainText('Количество нод')
  await expect(dialog(page)).not.toContainText('Фиксированная')
})

test('a look at another control plane or region leaves no larger master node behind', async ({ page, login }) => {
  await signIn(page, login, `${list}/staging/settings`)
  const base = button(page, /^Базовый.*15\s₽ в день$/)
  await base.waitFor()
  await button(page, /^Отказоустойчивый/).click()
  await base.click()
  await expect(button(page, /^Отказоустойчивый.*156\s₽ в день$/)).toBeVisible()
  await expect(button(page, 'Применить изменения')).toBeDisabled()

  await page.goto(create)
  await base.waitFor()
  const preset = [{ configuration_name: 'base', name: 'standard', cpu_count: 4, memory_mb: 8192, price_day: 50 }]
  const rule = { login, method: 'getControlPlaneConfigurationPresetList', body: { preset }, times: 1 }
  await control(page.request, 'rule', rule)
  await choose(page, page, 'Регион', /Москва/)
  await expect(button(page, /^Базовый.*50\s₽ в день$/)).toBeVisible()
  await choose(page, page, 'Регион', /Санкт-Петербург/)
  await expect(base).toBeVisible()
})

test('after a refused step the next press sends only what is still open', async ({ page, login }) => {
  await signIn(page, login, `${list}/staging/settings`)
  await button(page, /^Отказоустойчивый/).click()
  await choose(page, page, 'Версия Kubernetes', '1.30')
  await button(page, /^Параметры обновлений/).click()
  await choose(page, page, 'Период обновлений системы', 'В заданное время')
  await button(page, 'Вс').click()
  await control(page.request, 'rule', { login, method: 'createMaintenanceWindow', lose: true })
  await applyChanges(page)
  // The new control plane keeps the cluster busy, and only the version has to wait.
  await seeToast(page, 'Ошибка при обновлении версии кластера')
  await expect(dialog(page)).toContainText('Версия Kubernetes: 1.29 → 1.30')
  await expect(dialog(page)).not.toContainText('Управляющий контур')
  await expect(dialog(page)).not.toContainText('Период обновлений')

  await endJobs(page.request, login)
  await button(dialog(page), 'Обновить конфигурацию').click()
  await seeToast(page, 'Запущено обновление кластера')
  await expect(page).toHaveURL(`${list}/staging`)
  expect(await sent(page, login, 'updateConfiguration')).toMatchObject([
    { name: 'ha', control_plane_configuration_preset_name: 'standard' },
  ])
  const day_of_week = ['MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY']
  expect(await sent(page, login, 'createMaintenanceWindow')).toMatchObject([
    { window: { custom_time: { day_of_week } } },
  ])
})

test('the open editors follow another tab, and no version below the running one stays chosen', async ({
  page,
  context,
  login,
}) => {
  const other = await context.newPage()
  for (const tab of [page, other]) {
    await signIn(tab, login, `${list}/legacy/settings`)
    await button(tab, /^Параметры обновлений/).click()
    await choose(tab, tab, 'Версия Kubernetes', tab === page ? '1.29' : '1.30')
  }
  await choose(other, other, 'Период обновлений системы', 'В заданное время')
  await applyChanges(other)
  await expect(field(page, 'Временное окно')).toHaveValue('03:00')
  await expect(button(page, 'Применить изменения')).toBeDisabled()
})

test('an OIDC provider counts as set only when the cluster shows it', async ({ page, loginOf }) => {
  const login = loginOf('developer')
  await signIn(page, login, `${list}/staging/settings`)
  await toggle(page, 'OIDC').click()
  await field(dialog(page), 'Issuer URL').fill('https://id.example.com')
  await field(dialog(page), 'Client ID').fill('panel')
  const save = button(dialog(page), 'Обновить конфигурацию')
  await control(page.request, 'rule', { login, method: 'updateCluster', body: { cluster: { id: 'k8s-staging' } } })
  await save.click()
  await seeToast(page, 'Не удалось применить изменения')
  await save.click()
  await seeToast(page, 'Запущено обновление кластера')
  await expect(toggle(page, 'OIDC')).toBeChecked()
  expect(await sent(page, login, 'updateCluster')).toMatchObject(Array(2).fill({ display_name: 'Staging' }))
})

test('the window is moved, a slower channel keeps the running version, and the cluster is deleted', async ({
  page,
  login,
}) => {
  const settings = `${list}/production/settings`
  // The region is closed to orders, not to those who have a cluster there.
  const closed = { login, code: 'UNAVAILABLE_FOR_REGION', times: 9 }
  await control(page.request, 'rule', { ...closed, method: 'getControlPlaneConfiguration' })
  await signIn(page, login, settings)
  await button(page, /^Параметры обновлений/).click()
  const start = field(page, 'Временное окно')
  await expect(start).toHaveValue('02:00')
  await expect(button(page, 'Применить изменения')).toBeDisabled()

  await choose(page, page, 'Релизный канал', 'Новейший')
  await expect(button(page, 'Применить изменения')).toBeEnabled()
  await choose(page, page, 'Релизный канал', 'Быстрый')
  await expect(button(page, 'Применить изменения')).toBeDisabled()

  await start.click()
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text: '7', selectionStart: 1, selectionEnd: 1 })
  await expect(start).toHaveValue('07:00')
  await page.keyboard.type('45')
  await expect(page.getByText('до 11:45')).toBeVisible()
  await choose(page, page, 'Версия Kubernetes', '1.31')
  await applyChanges(page)
  await expect(page).toHaveURL(`${list}/production`)
  const maintenance_time = { update_from: '07:45', update_to: '11:45', update_timezone: '+03:00' }
  expect(await sent(page, login, 'updateMaintenanceWindow')).toMatchObject([
    { window_id: 'window-production', window_data: { custom_time: { maintenance_time } } },
  ])

  await page.goBack()
  await button(page, /^Параметры обновлений/).click()
  await choose(page, page, 'Релизный канал', 'Стабильный')
  await applyChanges(page)
  await expect(page).toHaveURL(`${list}/production`)
  expect(await sent(page, login, 'updateCluster')).toMatchObject([{ version: '1.31' }])
  expect(await sent(page, login, 'updateMaintenanceStrategy')).toMatchObject([{ strategy: 'STABLE_2' }])

  await page.goBack()
  await button(page, 'Удалить Kubernetes-кластер').click()
  await confirmRemoval(page, 'Production')
  await expect(page).toHaveURL(list)
  await page.goto(settings)
  await expect(page.getByText('Такого кластера Kubernetes не существует')).toBeVisible()
})
