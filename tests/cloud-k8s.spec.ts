/*
 * Walks through the cluster list, a cluster's own page, the pinned entries in the sidebar, and the
 * places where clusters appear in projects and bills. Most steps set a rule for one service
 * method, act on the page, and then check the message, the rows or the recorded calls. A rule
 * without `times` is used up by one reply, so repeating the same click is how a test shows
 * recovery. The tests change the service's data as they go, so later expectations in a test depend
 * on its earlier renames, removals and pins.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { calls, chooseInMenu, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, confirmRemoval, dialog } from './screen'

const list = '/cloud/k8s/list'
const main = (page: Page) => page.getByRole('main')
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
/**
 * Only links inside the region count, which leaves out the pinned links of the sidebar. Their text
 * is the bare name, so an array of names checks content and order together.
 */
const rows = (page: Page) => page.getByRole('region', { name: 'Кластеры' }).locator('a[href*="/k8s/list/"]')
const pinned = (page: Page) => page.getByRole('group', { name: 'Закрепленные' })

async function act(page: Page, menu: string, action: string) {
  await button(main(page), menu).click()
  await chooseInMenu(page, action)
}

test('the list: retry, pages, search, order, and a cluster that is renamed and removed', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/lb')
  await expect.poll(() => calls(page, login, 'getClusterList')).toHaveLength(1) // the pinned ones
  // The sidebar has read the list once by now. Had the rule been set before that read, it would
  // have been spent there and the list page would have shown no retry button.
  await control(request, 'rule', { login, method: 'getClusterList', code: 'INTERNAL_ERROR' })
  await page.getByRole('link', { name: 'Kubernetes', exact: true }).click()
  await button(main(page), 'Повторить').click()
  // Five rows are shown although the counter says 6: the sixth cluster, Legacy, is on the next
  // page and comes first only after the order is changed.
  await expect(rows(page)).toHaveText(['Production', 'Staging', 'Analytics', 'Sandbox', 'Preview'])
  await expect(main(page).getByText('6/8')).toBeVisible()
  await expect(button(page, 'Скачать kubeconfig: Preview')).toBeDisabled()

  await page.getByRole('button', { name: /Сортировка/ }).click()
  await page.locator('.v-menu .v-list-item').last().click()
  await expect(rows(page).first()).toHaveText('Legacy')
  // "Staging" does not contain "stg" as a run of letters, so the search must look at more than a
  // piece of the shown name.
  await page.getByPlaceholder('Введите название кластера').fill('stg')
  await expect(rows(page)).toHaveText(['Staging'])

  await act(page, 'Действия: Staging', 'Переименовать')
  await dialog(page).getByRole('textbox', { name: 'Название' }).fill('Staging 2')
  // This reply succeeds but has an empty body, and the page has to treat that as a failed change.
  // The dialog stays open, so the second click sends the change again.
  await control(request, 'rule', { login, method: 'updateCluster', body: {} })
  await button(dialog(page), 'Применить изменения').click()
  await seeToast(page, 'Не удалось применить изменения')
  await button(dialog(page), 'Применить изменения').click()
  await seeToast(page, 'Изменения применены')
  await expect(rows(page)).toHaveText(['Staging 2'])

  await act(page, 'Действия: Staging 2', 'Удалить')
  await confirmRemoval(page, 'staging 2')
  await expect(dialog(page).getByText('Название не совпадает. Введите: Staging 2')).toBeVisible()
  await button(dialog(page), 'Закрыть').click()
  // Closing the dialog keeps the typed text for the same cluster, the wrong name as well as the
  // right one.
  await act(page, 'Действия: Staging 2', 'Удалить')
  await expect(dialog(page).getByRole('textbox')).toHaveValue('staging 2')
  await dialog(page).getByRole('textbox').fill('Staging 2')
  await button(dialog(page), 'Закрыть').click()
  await act(page, 'Действия: Staging 2', 'Удалить')
  await expect(dialog(page).getByRole('textbox')).toHaveValue('Staging 2')
  // The name is right but the box is not ticked, so Enter must remove nothing. The check that
  // follows also needs the dialog to be still open.
  await page.keyboard.press('Enter')
  await expect(dialog(page).getByRole('checkbox')).not.toBeChecked()
  await control(request, 'rule', { login, method: 'deleteCluster', status: 500 })
  await confirmRemoval(page, ' Staging 2 ')
  await seeToast(page, 'Не удалось удалить кластер Staging 2')
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Кластер Staging 2 успешно удален')
  await expect(main(page).getByText('5/8')).toBeVisible()

  await page.getByPlaceholder('Введите название кластера').clear()
  await act(page, 'Действия: Legacy', 'Удалить')
  // The text kept for Staging 2 must not turn up here, or a name typed for one cluster would be
  // offered for the removal of another.
  await expect(dialog(page).getByRole('textbox')).toBeEmpty()
  await expect(dialog(page).getByRole('checkbox')).not.toBeChecked()
})

test('the first cluster replaces the promotion; an outage stops orders and its message stays harmless', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('cloud')
  await control(request, 'customer', { login, hasCreatedServer: false })
  // The message tries to run a script through `onerror`, and to cover the page in two ways: by an
  // inline style and by class names that the page's own stylesheet may define.
  const message = `Идут <b>работы</b><img src=x onerror="document.title=1">
    <i style="position:fixed;inset:0;z-index:9999">Сессия истекла</i><i class="fixed inset-0">Сессия истекла</i>`
  await control(request, 'k8sStatus', { login, unavailable: { message } })
  await signIn(page, login, list)
  await expect(heading(page, 'Управляемый control plane')).toBeVisible()
  await expect(main(page).getByRole('alert').locator('b')).toHaveText('работы')
  await expect(page.locator('[onerror]')).toHaveCount(0)
  // `all()` takes the elements present at that moment and does not wait. The check of the bold
  // text above has to come first, or the loop could run over nothing.
  for (const cover of await page.getByText('Сессия истекла').all()) await expect(cover).toHaveCSS('position', 'static')
  await expect(button(page, 'Создать Kubernetes-кластер')).toBeDisabled()

  const body = { cluster_data: { cluster_info: [{ id: '1', slug: 'first', display_name: 'First' }] } }
  await control(request, 'rule', { login, method: 'getClusterList', body, times: 100 })
  await expect.poll(async () => (await control(request, 'sockets', { login })).length).toBeGreaterThan(0)
  // An event that goes out before the page listens for it is lost, so each try sends it again. The
  // short inner timeout leaves room for several tries, and the list rule lasts for 100 replies to
  // serve them all.
  await expect(async () => {
    await control(request, 'event', { login, name: 'cloud.k8s.cluster.created', payload: { id: '1' } })
    await expect(rows(page)).toHaveText(['First'], { timeout: 2000 })
  }).toPass()
})

test("a cluster's page: kubeconfig, a refused name or picture, and a removal whose reply is lost", async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, `${list}/staging`)
  await expect(page).toHaveTitle(/^Кластер \| Staging \| /)
  await expect(main(page).getByText('ru2')).toBeVisible()
  await button(page, 'Подключиться').click()
  await expect(dialog(page).getByText('kubectl --kubeconfig kubeconfig-staging.yaml get nodes')).toBeVisible()
  // Listening starts before the click and is awaited only after it. A download that began before
  // the listener existed would be missed.
  const downloading = page.waitForEvent('download')
  await dialog(page).getByRole('link', { name: 'Скачать kubeconfig' }).click()
  expect(await readFile(await (await downloading).path(), 'utf8')).toContain('current-context: staging')
  await seeToast(page, 'kubeconfig скачивается')
  await button(dialog(page), 'Закрыть').click()

  async function renameWithPicture() {
    await button(page, 'Переименовать').click()
    await dialog(page).getByRole('textbox', { name: 'Название' }).fill('Stage')
    // The name and type promise a PNG but the bytes are plain text, so the picture fails even when
    // the new name is accepted.
    await dialog(page)
      .locator('input[type=file]')
      .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('no picture') })
    await button(dialog(page), 'Применить изменения').click()
  }
  await control(request, 'rule', { login, method: 'updateCluster', code: 'ALREADY_RECONFIGURING' })
  await renameWithPicture()
  await seeToast(page, 'Кластер сейчас обновляется')
  await expect(dialog(page)).toBeHidden()
  // The name is saved before the picture. When the name is refused, not even an upload address is
  // requested.
  expect(await calls(page, login, 'getUploadUrl')).toEqual([])

  // The rename takes effect though its reply is lost, so the message complains of the picture
  // alone and the heading shows the new name once the dialog is closed.
  await control(request, 'rule', { login, method: 'updateCluster', lose: true })
  await renameWithPicture()
  await seeToast(page, 'Не удалось изменить аватар')
  await expect(button(dialog(page), 'Применить изменения')).toBeEnabled()
  await button(dialog(page), 'Закрыть').click()
  await expect(heading(page, 'Stage')).toBeVisible()

  await act(page, 'Действия', 'Удалить')
  await control(request, 'rule', { login, method: 'deleteCluster', lose: true })
  await confirmRemoval(page, 'Stage')
  await seeToast(page, 'Кластер Stage успешно удален')
  await expect(page).toHaveURL(list)
  // Six clusters less the removed one make five, so Legacy now fits on the first page.
  await expect(rows(page)).toHaveText(['Production', 'Analytics', 'Sandbox', 'Preview', 'Legacy'])
  await page.goto(`${list}/staging`)
  await expect(page.getByText('Такого кластера Kubernetes не существует')).toBeVisible()
})

test('from one pinned cluster to another, nothing of the first is left, however late it answers', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, list)
  for (const name of ['Production', 'Sandbox']) {
    await act(page, `Действия: ${name}`, 'Закрепить')
    await expect(pinned(page).getByRole('link', { name })).toBeVisible()
  }
  await seeToast(page, 'Кластер успешно закреплен')

  const late = await holdReply(request, login, 'getCluster')
  await pinned(page).getByRole('link', { name: 'Production' }).click()
  // Production's request must be under way before the page moves on, otherwise there would be no
  // late answer. It is let go only when Sandbox is on screen, and the unpinning that follows must
  // then hit Sandbox.
  await late.asked()
  await pinned(page).getByRole('link', { name: 'Sandbox' }).click()
  await expect(page.getByText('Кластер не запустился в рабочем состоянии.')).toBeVisible()
  await late.release()
  await act(page, 'Действия', 'Открепить')
  await seeToast(page, 'Кластер успешно откреплен')
  await expect(pinned(page).getByRole('link', { name: 'Sandbox' })).toBeHidden()
  await expect(heading(page, 'Sandbox')).toBeVisible()

  await pinned(page).getByRole('link', { name: 'Production' }).click()
  await expect(heading(page, 'Production')).toBeVisible()
  await expect(page.getByText('Кластер не запустился в рабочем состоянии.')).toBeHidden()
  // The last recorded request is the one that counts, as earlier ones may belong to the cluster
  // visited before. Polling allows for a request that goes out after the heading appears.
  await expect
    .poll(async () => (await calls(page, login, 'getCpuControlPlane')).at(-1)?.url)
    .toContain('k8s-production')
  await act(page, 'Действия', 'Удалить')
  await expect(dialog(page).getByRole('button', { name: /Production/ })).toBeVisible()
  await button(dialog(page), 'Закрыть').click()
  await expect(dialog(page)).toBeHidden()

  const entry = pinned(page).getByRole('listitem').filter({ hasText: 'Production' })
  await entry.getByRole('button', { name: /Переместить/ }).press('ArrowUp')
  await expect.poll(() => calls(page, login, 'updateClusterDisplayRank')).toHaveLength(1)
  await button(entry, 'Открепить').press('Enter')
  await seeToast(page, 'Сервис успешно откреплен')
})

test('notices: full memory, groups at their end, a broken add-on; a blocked customer may only remove', async ({
  page,
  request,
  login,
  loginOf,
}) => {
  // Builds a series of a single point dated now. The memory reply wraps it in an array, while the
  // worker group's reply takes the bare object.
  const last = (value: number) => ({ date: [new Date().toISOString()], value: [value] })
  const answer = (method: string, body: object) => control(request, 'rule', { login, method, body })
  await answer('getMemoryControlPlane', { response_info: { data: [last(3900)] } })
  await answer('getCpuWorkerGroup', { cpu_worker_group_info: { data: last(185) } })
  await answer('getAvailableAddons', { addon: [{ name: 'dns', status: 'ERROR' }] })
  await signIn(page, login, `${list}/staging`)
  await expect(page.getByText('Мастер-ноды перегружены')).toBeVisible()
  await expect(page.getByText('Заканчиваются ресурсы на воркер-нодах')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Открыть список.' })).toHaveAttribute(
    'href',
    `${list}/staging/settings/addons?status=warning`,
  )

  await signIn(page, loginOf('blocked'), `${list}/staging`)
  await expect(page.getByText('Облачный сервис заблокирован!')).toBeVisible()
  // The menu is gone for a blocked customer, so removal is offered as a button of its own.
  await expect(button(main(page), 'Действия')).toBeHidden()
  await expect(button(main(page), 'Удалить')).toBeVisible()
})

test('clusters are counted in projects and billed among the services', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/projects/project-default')
  await act(page, 'Действия: Sandbox', 'Закрепить')
  await expect(pinned(page).getByRole('link', { name: 'Sandbox' })).toBeVisible()
  await button(page, 'Сменить проект: Sandbox').click()
  await dialog(page).getByRole('combobox').first().click()
  await chooseInMenu(page, 'Песочница')
  await button(dialog(page), 'Сменить проект').click()
  await expect(button(page, 'Действия: Sandbox')).toBeHidden()

  // This is the project that the dialog lists as "Песочница". The cluster moved there must appear
  // in it and be counted as one.
  await page.goto('/cloud/projects/project-empty')
  await expect(button(page, 'Действия: Sandbox')).toBeVisible()
  await expect(main(page).getByText(/^\s*1\s*Кластер\s*$/)).toBeVisible()

  await page.goto('/services')
  await page.getByText('Кластеры Kubernetes').click()
  await expect(page.getByRole('link', { name: 'Production' })).toHaveAttribute('href', `${list}/production`)

  // The failure lasts for 100 replies so that no repeated read can succeed. The project must still
  // list its other services.
  await control(request, 'rule', { login, method: 'getClusterList', code: 'INTERNAL_ERROR', times: 100 })
  await page.goto('/cloud/projects/project-shop')
  await expect(page.getByRole('region', { name: 'Сервисы' }).getByRole('listitem').first()).toBeVisible()
})
