/*
 * Drives the settings, statistics, disks and balancers pages of one Kubernetes cluster, with a
 * service whose replies the tests script through `control`. Rules, jobs and recorded calls are all
 * addressed by the test's `login`. A rule has to be set before the click or page load that sends
 * its request. Started work stays unfinished until `endJobs`, so a test sees the transitional
 * label first and the final one after it.
 */
import type { Page } from '@playwright/test'
import { calls, chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, dialog } from './screen'

const production = '/cloud/k8s/list/production'
const group = (page: Page, name: string) => page.getByRole('main').getByRole('group', { name, exact: true })
const groupNames = (page: Page) => page.getByRole('main').getByRole('heading', { level: 3 })
/**
 * The row is found by the button that bears the add-on's name, not by its status text, so the
 * locator still fits while the status changes.
 */
const addon = (page: Page, name: string) => page.getByRole('listitem').filter({ has: button(page, name) })

async function choose(page: Page, menu: string, entry: string | RegExp) {
  await button(page, menu).click()
  await chooseInMenu(page, entry)
  // A closing menu may still be on screen for a moment. Without this wait the next call could pick
  // an entry from the old list.
  await expect(page.locator('.v-menu .v-list:visible')).toHaveCount(0)
}

test('groups are sorted and filtered; a node found by search opens its own load', async ({ page, login }) => {
  await control(page.request, 'rule', { login, method: 'getWorkerGroupList', status: 400 })
  await signIn(page, login, `${production}/settings/groups`)
  await button(page, 'Повторить').click()
  await choose(page, 'Сортировка', 'Название (z-A)')
  // Numbers in names are compared as numbers: descending, workers-10 comes before workers-2
  // because 10 > 2, while a plain text comparison would turn them round.
  await expect(groupNames(page)).toHaveText(['workers-10', 'workers-2', 'main', 'ingress', 'cache'])
  await choose(page, 'Показать', 'Требуют внимания')
  await expect(groupNames(page)).toHaveText(['batch'])
  await expect(button(page, 'Действия: batch-2')).toBeDisabled()
  // Search and filter work together. The node workers-2-2 exists, but its group is not among those
  // needing attention, so nothing is left until the filter goes back to all.
  await page.getByPlaceholder('Введите название группы').fill('workers-2-2')
  await expect(page.getByText('Нет групп и нод требующих внимания')).toBeVisible()
  await choose(page, 'Показать', 'Все')
  await expect(group(page, 'workers-2').getByRole('listitem')).toHaveCount(1)

  await choose(page, 'Действия: workers-2-2', 'Нагрузка на ноду')
  // The id in the address differs from the shown name: the node listed as workers-2-2 is requested
  // as workers-2-1. The next check therefore goes by the name.
  await expect(page).toHaveURL(/stats\?nodeId=workers-2-1&scrollTo=nodes/)
  await expect(page.getByText('workers-2-2', { exact: true })).toBeInViewport()
})

test('a node is restarted and recreated, a group deleted, also when the reply is lost', async ({ page, login }) => {
  await signIn(page, login, `${production}/settings/groups`)
  // A coded refusal is reported as a failure, but after a 504 the outcome is unknown, so the
  // message only says that the node may have restarted. The dialog has to close in both cases.
  for (const [rule, text] of [
    [{ code: 'NODE_UNAVAILABLE' }, 'Нода недоступна'],
    [{ status: 504 }, 'main-1 могла перезапуститься'],
  ] as const) {
    await control(page.request, 'rule', { login, method: 'rebootNode', ...rule })
    await choose(page, 'Действия: main-1', 'Перезапустить ноду')
    await button(dialog(page), 'Перезапустить').click()
    await seeToast(page, text)
    await expect(dialog(page)).toBeHidden()
  }

  // With `lose` the work is done and only its reply goes missing, which is why the group shows a
  // node being created afterwards.
  await control(page.request, 'rule', { login, method: 'deleteNode', lose: true })
  await choose(page, 'Действия: main-2', 'Пересоздать ноду')
  await button(dialog(page), 'Пересоздать').click()
  await seeToast(page, 'main-2 могла быть пересоздана')
  await expect(dialog(page)).toBeHidden()
  await expect(group(page, 'main')).toContainText('Создается...')
  await endJobs(page.request, login)
  await expect(group(page, 'main').getByRole('listitem').nth(1)).toContainText(/main-\d+.*192\.0\.2/)

  await choose(page, 'Действия: cache', 'Удалить')
  // The typed name is compared with regard to case but without outer spaces: "Cache" is refused
  // and " cache " is accepted.
  await dialog(page).getByRole('textbox').fill('Cache')
  await dialog(page).getByRole('checkbox').check()
  await expect(dialog(page)).toContainText('Название не совпадает')
  await dialog(page).getByRole('textbox').fill(' cache ')
  // The reply is held so that the second Enter falls while the first request is still open. The
  // single recorded call at the end shows that it sent nothing.
  const removal = await holdReply(page.request, login, 'deleteWorkerGroup')
  await page.keyboard.press('Enter')
  await removal.asked()
  await page.keyboard.press('Enter')
  await removal.release()
  await seeToast(page, 'Worker-группа cache успешно удалена')
  await expect(groupNames(page)).toHaveText(['main', 'workers-2', 'workers-10', 'batch', 'ingress'])
  expect(await calls(page, login, 'deleteWorkerGroup')).toHaveLength(1)
})

test('while the service is down nothing is added or recreated, and its message runs no script', async ({
  page,
  login,
}) => {
  await signIn(page, login)
  const message = '<b>Идут работы</b><img src=x onerror="document.title=1">'
  await control(page.request, 'k8sStatus', { login, unavailable: { message } })
  await page.goto(`${production}/settings/groups`)
  await expect(button(page, 'Добавить группу')).toBeDisabled()
  await button(page, 'Действия: main-1').click()
  const recreate = page.getByText('Пересоздать ноду')
  // An explanation leaves when the page moves under the mouse, as by a banner that comes late.
  await expect(async () => {
    await page.mouse.move(0, 0)
    await recreate.hover()
    await expect(page.locator('.v-tooltip.v-overlay--active b')).toHaveText('Идут работы', { timeout: 2000 })
  }).toPass()
  // A forced click skips Playwright's wait for an enabled element. The click must have no effect
  // and leave the menu open, since the next line picks the restart from that same menu.
  await recreate.click({ force: true })
  await expect(page.locator('[onerror]')).toHaveCount(0)
  await chooseInMenu(page, 'Перезапустить ноду')
  await expect(dialog(page)).toContainText('Перезапуск ноды')
})

test('add-ons are installed and removed, also when the reply is lost', async ({ page, login }) => {
  await signIn(page, login, `${production}/settings/addons?status=warning`)
  await expect(groupNames(page)).toHaveText(['Monitoring', 'Gateway'])
  await choose(page, 'Показать', 'Все')
  await expect.poll(() => control(page.request, 'sockets', { login })).not.toEqual([])

  for (const name of ['Mesh', 'Backups']) {
    await button(addon(page, name), 'Установить').click()
    await expect(addon(page, name)).toContainText('Установка...')
  }
  await expect.poll(() => calls(page, login, 'installAddon')).toHaveLength(2)
  await endJobs(page.request, login)
  await expect(addon(page, 'Backups')).toContainText('Работает')
  await expect(addon(page, 'Mesh')).toContainText('Не работает')

  await control(page.request, 'rule', { login, method: 'deleteAddon', code: 'INTERNAL_ERROR' })
  await button(page, 'Backups').press('Enter')
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Ошибка при удалении Backups')
  await expect(addon(page, 'Backups')).toContainText('Ошибка')

  await control(page.request, 'rule', { login, method: 'deleteAddon', lose: true })
  await button(page, 'Backups').click()
  await button(dialog(page), 'Удалить').click()
  await expect(addon(page, 'Backups')).toContainText('Удаляется...')
  // One call is the refused removal. The other two belong to the lost one, which is sent again
  // when no reply comes.
  await expect.poll(() => calls(page, login, 'deleteAddon')).toHaveLength(3)
  await endJobs(page.request, login)
  await expect(button(addon(page, 'Backups'), 'Установить')).toBeVisible()
})

test('an event names the add-on that it fits, and the poll sees what no event tells', async ({ page, login }) => {
  // The route handler reads this variable at each request, so assigning a new array changes the
  // next reply. The places match Mesh, Logs and Ingress.
  let statuses = ['INSTALLING', 'INSTALLING', 'INSTALLING']
  await page.route(/\/v1\/k8s\/addon\?/, (route) => {
    const names = ['Mesh', 'Logs', 'Ingress']
    const list = names.map((name, place) => ({ name, display_name: name, status: statuses[place], is_installed: true }))
    return route.fulfill({ json: { addon: list } })
  })
  // The clock has to be replaced before the page starts its timers. Moving it on by ten seconds
  // then sets off the poll without any event.
  await page.clock.install()
  await signIn(page, login, `${production}/settings/addons`)
  await expect(addon(page, 'Ingress')).toContainText('Установка...')
  statuses = ['INSTALLING', 'INSTALLING', 'INSTALLED']
  await page.clock.fastForward(10_000)
  await expect(addon(page, 'Ingress')).toContainText('Работает')

  await expect.poll(() => control(page.request, 'sockets', { login })).not.toEqual([])
  // Two add-ons change at once and the event carries no name. Mesh has failed and Ingress was
  // already installed, so only Logs fits an event about a finished installation.
  statuses = ['ERROR', 'INSTALLED', 'INSTALLED']
  await control(page.request, 'event', { login, name: 'cloud.k8s.addon.installed' })
  await seeToast(page, 'Logs успешно установлен')
})

test('statistics follow the period, the group and the node, and warn of overload', async ({ page, login }) => {
  await signIn(page, login, `${production}/stats?nodeId=batch-1`)
  await expect(page.getByRole('img', { name: 'Нагрузка на worker-группу batch' })).toBeVisible()
  // A count of zero also holds for a page that is still loading, so the checks below mean
  // something only once no chart is busy.
  await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
  await expect(page.getByText('Н/Д')).toHaveCount(1) // the stopped node
  await expect(page.getByText('достигала 90%')).toHaveCount(0)

  await button(page, 'За неделю').click()
  await expect.poll(async () => (await calls(page, login, 'getRestartCount')).at(-1)?.url).toContain('WEEK')
  await page.getByText('batch', { exact: true }).click()
  await chooseInMenu(page, 'main')
  await expect(page.getByText('main-1', { exact: true })).toBeVisible()
  await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
  await expect(page.getByText('Н/Д')).toHaveCount(0)

  await page.goto('/cloud/k8s/list/analytics/stats')
  await expect(page.getByText('достигала 90%')).toHaveCount(2)
})

test('disks are paged, sorted, and found by their node', async ({ page, login }) => {
  await signIn(page, login, `${production}/disks`)
  const disks = page.getByRole('region', { name: 'Сетевые диски' }).getByRole('listitem').filter({ hasText: 'pvc-' })
  await expect(disks).toHaveCount(25)
  await expect(disks.first()).toContainText('pvc-data-27')
  await choose(page, 'Сортировка', 'Название (A-z)')
  await page.getByPlaceholder('Имя диска или ноды').fill('main-1')
  // An array demands exactly these four rows in this order. None of the names contains "main-1",
  // so each was found by its node.
  await expect(disks).toContainText([
    /Подключение диска\s*pvc-backups/,
    'pvc-data-11',
    'pvc-data-21',
    'pvc-postgres-data',
  ])
  await choose(page, 'Показать', 'Отключенные')
  // The search text is still "main-1", which alone gave four rows. Getting 25 back shows that the
  // reset clears the search together with the filter.
  await button(page, 'Сбросить фильтр.').click()
  await expect(disks).toHaveCount(25)
})

test('a cluster lists only its own balancers, and one is pinned from there', async ({ page, login }) => {
  await signIn(page, login, `${production}/balancers`)
  const balancers = page.getByRole('region', { name: 'Балансировщики' }).getByRole('listitem')
  await expect(balancers).toHaveText([/ingress-metrics/, /ingress-web/])
  await button(page, 'Закрепить: ingress-web').click()
  await seeToast(page, 'Балансировщик успешно закреплен')
  await expect(button(page, 'Открепить: ingress-web')).toBeVisible()
  await page.goto('/cloud/k8s/list/staging/balancers')
  await expect(page.getByText('Подключение доступно через Kubectl')).toBeVisible()
})
