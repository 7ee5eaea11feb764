import type { APIRequestContext, Page } from '@playwright/test'
import { calls, chooseInMenu, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, confirmRemoval, dialog, pressInDialog } from './screen'

const list = '/cloud/registry/list'
const ids = {
  shop: '3f9a1c52-7b1e-4d0a-9c35-1a2b3c4d5e01',
  empty: '8c20d7e4-52aa-4f6b-8d17-1a2b3c4d5e02',
  unpaid: 'b71e44a9-0c3d-4a58-b6f2-1a2b3c4d5e03',
  banned: 'd05c9b13-e6f8-4c21-a4d9-1a2b3c4d5e04',
  crowded: 'f16b83d0-9a47-4e3c-85b1-1a2b3c4d5e06',
}
const shop = `${list}/${ids.shop}`

const rows = (page: Page, name: string) =>
  page.getByRole('region', { name, exact: true }).locator('ul.panel').getByRole('listitem')
const heading = (page: Page) => page.getByRole('heading', { level: 1 })
const expectCopied = (page: Page, text: string) =>
  expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(text)

/** What the customer does in another browser. */
async function elsewhere(request: APIRequestContext, login: string, method: string, path: string, data?: object) {
  const headers = { Authorization: `Bearer ${(await control(request, 'session', { login })).token}` }
  return (await request.fetch(`/v1/registry/registries${path}`, { method, headers, data })).json()
}

test('a registry is created, gets a token, tells its commands, is opened to all and deleted', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 5, money: { balance: 0 } })
  await signIn(page, login, '/cloud/registry')
  await expect(page.getByText('19/20')).toBeVisible()
  await expect(page.getByAltText('Реестр контейнеров')).not.toHaveJSProperty('naturalWidth', 0)
  await page.getByRole('link', { name: 'Создать реестр контейнеров' }).click()

  const name = page.getByRole('textbox', { name: 'Название реестра' })
  await expect(page.getByText(/0,15\s₽ \/ ГБ в день/)).toBeVisible()
  await name.fill(' sandbox ')
  await button(page, 'Создать реестр контейнеров').click()
  await expect(page.getByText('Это имя уже занято')).toBeVisible()
  await name.fill('Мои образы ')
  await name.press('Enter')
  await page.getByText('Санкт-Петербург').click()
  await chooseInMenu(page, 'Москва')
  await expect(page.getByText(/0,20\s₽ \/ ГБ в день/)).toBeVisible()
  expect(await calls(request, login, 'createRegistry')).toHaveLength(0)
  await button(page, 'Создать реестр контейнеров').dblclick()
  await pressInDialog(page, 'Подтвердить') // without asking for money: an empty registry costs nothing
  await expect(heading(page)).toHaveText('Мои образы')
  expect((await calls(request, login, 'createRegistry')).map(({ body }) => body)).toEqual([
    { name: 'Мои образы', region: 'ru2', access_mode: 'PRIVATE', project_id: 'project-default', ui_pinned: false },
  ])
  const short = page.url().split('/').at(-1)!.slice(0, 8)
  const prefix = `${short}.registry.zorun.example/${short}`

  await button(page, '+ Создать токен').click()
  await dialog(page).getByLabel('Имя токена').fill('мой')
  await pressInDialog(page, 'Создать токен')
  await expect(dialog(page)).toContainText('Используйте латинские буквы')
  await dialog(page).getByLabel('Имя токена').fill('ci')
  const reload = await holdReply(request, login, 'getRegistry')
  await pressInDialog(page, 'Создать токен')
  const secretButton = dialog(page).locator('dd').last().getByRole('button')
  const secret = await secretButton.innerText()
  await reload.release()
  await page.keyboard.press('Escape')
  await page.mouse.click(5, 5)
  await secretButton.click()
  await expectCopied(page, secret)
  const stored = await page.context().storageState({ indexedDB: true })
  expect(JSON.stringify(stored) + (await page.evaluate(() => JSON.stringify(sessionStorage)))).not.toContain(secret)
  await pressInDialog(page, 'Готово')
  await expect(page.getByText(secret)).toHaveCount(0)

  const copyCommand = (start: string) => page.getByRole('button', { name: `Скопировать: ${start}` }).click()
  await copyCommand('docker push')
  await expectCopied(page, `docker push ${prefix}/имя_репозитория:latest`)
  await page.getByLabel('локальный_образ', { exact: true }).fill('app')
  await page.getByLabel('имя_репозитория:тег', { exact: true }).last().fill(' shop:1 ')
  await copyCommand('docker tag')
  await expectCopied(page, `docker tag app ${prefix}/shop:1`)
  await page.getByRole('tab', { name: 'Helm' }).click()
  await copyCommand('helm pull')
  await expectCopied(page, `helm pull oci://${prefix}/имя_репозитория/имя_чарта --version версия`)

  await page.getByRole('link', { name: 'Посмотреть токены' }).click()
  await button(page, `${short}+ci`).click()
  await expectCopied(page, `${short}+ci`)
  await button(page, 'Назад').click()
  await page.getByRole('main').getByRole('link', { name: 'Настройки', exact: true }).click()

  await page.getByRole('radio', { name: 'Публичный' }).check()
  await button(page, 'Применить изменения').click()
  await expect(page.getByRole('checkbox')).toBeFocused()
  await page.getByRole('checkbox').check()
  await button(page, 'Применить изменения').click()
  await seeToast(page, 'Реестр теперь публичный')
  await expect(button(page, 'Применить изменения')).toBeDisabled()
  expect(await calls(request, login, 'updateAccessMode')).toHaveLength(1)

  await button(page, 'Удалить реестр контейнеров').click()
  await expect(dialog(page)).toContainText('0 репозиториев')
  await control(request, 'rule', { login, method: 'deleteRegistry', status: 500 })
  await confirmRemoval(page, 'Мои образы')
  await seeToast(page, 'Не удалось удалить реестр')
  await pressInDialog(page, 'Удалить')
  await seeToast(page, 'Реестр Мои образы удалён')
  await expect(page).toHaveURL(list)
  await expect(page.getByText('19/20')).toBeVisible()
})

test('tags are searched, copied and deleted, and a last page that empties gives way', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, shop)
  await page.getByRole('link', { name: 'charts/backend' }).click()
  await expect(page).toHaveURL(`${shop}/repository/charts/backend`)
  await button(page, 'Скопировать команду pull: 1.5.0_build.7').click()
  await expectCopied(
    page,
    'helm pull oci://3f9a1c52.registry.zorun.example/3f9a1c52/charts/backend --version 1.5.0+build.7',
  )
  await button(page, 'Назад').click()
  await page.getByRole('link', { name: 'backend', exact: true }).click()
  const tags = rows(page, 'Теги и образы')
  await page.getByPlaceholder('Введите название тега').fill('s390')
  await expect(tags).toHaveText([/1\.3\.0/])
  await control(request, 'rule', { login, method: 'deleteTag', lose: true })
  await button(page, 'Удалить: 1.3.0').click()
  await pressInDialog(page, 'Удалить')
  await seeToast(page, 'Тег 1.3.0 уже удалён') // by the first of two requests
  await button(page, 'Сбросить фильтр.').click()
  await expect(tags).toHaveCount(3)

  // A tag that is gone must not stay in the list because the reload has failed.
  await button(page, 'Удалить: latest').click()
  await control(request, 'rule', { login, method: 'listTags', code: 'REPOSITORY_NOT_FOUND', times: 20 })
  await pressInDialog(page, 'Удалить')
  await expect(page.getByText('Не удалось загрузить список тегов.')).toBeVisible()

  await page.goto(`${list}/${ids.crowded}`)
  await page.getByRole('button', { name: /страниц\S* 2/ }).click()
  await button(page, 'Удалить: services/worker-11').click()
  await confirmRemoval(page, 'services/worker-11')
  await seeToast(page, 'Репозиторий services/worker-11 удалён')
  await expect(rows(page, 'Репозитории')).toHaveCount(10)
})

test('a lost reply makes no second registry, and no token whose secret nobody knows of', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('freedays')
  await signIn(page, login, '/cloud/registry/create')
  await page.getByRole('textbox', { name: 'Название реестра' }).fill('once')
  await control(request, 'rule', { login, method: 'createRegistry', lose: true })
  await button(page, 'Создать реестр контейнеров').click()
  await expect(dialog(page)).toContainText('Чтобы создать реестр контейнеров, необходимо подтвердить отмену')
  await pressInDialog(page, 'Подтвердить')
  await expect(heading(page)).toHaveText('once')
  expect(await calls(request, login, 'createRegistry')).toHaveLength(1)

  await page.getByRole('link', { name: 'Токены', exact: true }).click()
  await button(page, 'Создать токен.').click()
  await dialog(page).getByLabel('Имя токена').fill('ci')
  await dialog(page).getByText('Бессрочно').click()
  await chooseInMenu(page, 'Указать свой срок')
  const lastDay = dialog(page).getByLabel('Последний день действия')
  await lastDay.fill('31.02.2099')
  await pressInDialog(page, 'Создать токен')
  await expect(dialog(page)).toContainText('Введите корректную дату')
  await lastDay.fill(new Date(Date.now() + 3 * 86_400_000).toLocaleDateString('ru'))
  await control(request, 'rule', { login, method: 'createToken', lose: true })
  await pressInDialog(page, 'Создать токен')
  await seeToast(page, 'Секрет токена получить не удалось')
  await pressInDialog(page, 'Закрыть')
  await button(page, 'Удалить токен: ci').click()
  await pressInDialog(page, 'Удалить')
  await expect(page.getByText('В реестре пока нет токенов.')).toBeVisible()
})

test('a limit that was reached elsewhere locks the order', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/registry/create')
  await expect(button(page, 'Создать реестр контейнеров')).toBeEnabled()
  await elsewhere(request, login, 'POST', '', { name: 'last' })
  await button(page, 'Создать реестр контейнеров').click()
  await expect(page.getByText('Достигнут лимит: 20 из 20')).toBeVisible()
  await expect(button(page, 'Создать реестр контейнеров')).toBeDisabled()
})

test('the list can be retried, and follows what happens elsewhere, as does a page', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, hasCreatedServer: false })
  await control(request, 'rule', { login, method: 'listRegistries', code: 'INVALID_FILTER' })
  await signIn(page, login, list)
  await button(page, 'Повторить').click()
  await expect(page.getByText('Образы и чарты в одном месте')).toBeVisible()
  await expect.poll(async () => (await control(request, 'sockets', { login })).length).toBeGreaterThan(0)
  const { registry } = await elsewhere(request, login, 'POST', '', { name: 'first' })
  await page.getByRole('link', { name: 'first' }).click()
  await expect(heading(page)).toHaveText('first')
  await elsewhere(request, login, 'DELETE', `/${registry.id}`)
  await expect(page.getByText('Такого облачного сервиса не существует')).toBeVisible()
})

test('a blocked registry says what it does not allow', async ({ page, login }) => {
  await signIn(page, login, `${list}/${ids.unpaid}`)
  await expect(page.getByText('Реестр и все его данные будут удалены')).toBeVisible()
  await expect(button(page, 'Удалить: site')).toBeEnabled()
  await expect(button(page, '+ Создать токен')).toBeDisabled()
  await page.goto(`${list}/${ids.banned}`)
  await expect(button(page, 'Удалить: tools')).toBeDisabled()
  await page.getByRole('link', { name: 'tools' }).focus()
  await page.keyboard.press('Tab')
  await expect(page.locator('.v-tooltip.v-overlay--active')).toContainText('заблокирован администрацией')
})

test('who may have opened a registry to all unheard is not told that it failed', async ({ page, request, login }) => {
  await signIn(page, login, `${list}/${ids.crowded}/settings`)
  await page.getByRole('radio', { name: 'Публичный' }).check()
  await page.getByRole('checkbox').check()
  await control(request, 'rule', { login, method: 'updateAccessMode', lose: true, times: 3 })
  await button(page, 'Применить изменения').click()
  await seeToast(page, 'режим доступа мог измениться')
})

test('the list shows what was done though a reply is lost and the reloads fail', async ({ page, request, login }) => {
  await signIn(page, login, list)
  await expect(page.getByText('19/20')).toBeVisible()
  await control(request, 'rule', { login, method: 'listRegistries', status: 500, times: 50 })
  await control(request, 'rule', { login, method: 'updatePinned', lose: true })
  await button(page, 'Закрепить: builds').click()
  await seeToast(page, 'Сервис успешно закреплен')
  await expect(button(page, 'Открепить: builds')).toBeVisible()

  await button(page, 'Действия: builds').click()
  await chooseInMenu(page, 'Переименовать')
  await dialog(page).getByLabel('Название сервиса').fill('archive')
  await pressInDialog(page, 'Применить изменения')
  await button(page, 'Действия: archive').click()
  await chooseInMenu(page, 'Удалить')
  await confirmRemoval(page, '  ')
  await expect(dialog(page)).toContainText('Поле обязательно для заполнения')
  await confirmRemoval(page, 'archive')
  await expect(page.getByText('18/20')).toBeVisible()
  await expect(page.getByRole('link', { name: 'archive' })).toHaveCount(0)
})

test('registries stand in sidebar, projects and bill, and a late reply changes no other', async ({
  page,
  request,
  login,
}) => {
  await elsewhere(request, login, 'PUT', `/${ids.empty}/pin`, { pinned: true })
  await signIn(page, login, '/cloud/projects/project-shop')
  await button(page, 'Закрепить: shop-apps').click()
  await seeToast(page, 'Сервис успешно закреплен')
  await button(page, 'Действия: shop-apps').click()
  await chooseInMenu(page, 'Сменить проект')
  await dialog(page).getByRole('combobox', { name: 'Проект' }).click()
  await chooseInMenu(page, 'Медиатека')
  await pressInDialog(page, 'Сменить проект')
  await expect(button(page, 'Действия: shop-apps')).toHaveCount(0)

  const pinned = (id: string) => page.locator(`a[href="${list}/${id}"]`)
  const slow = await holdReply(request, login, 'getRegistry')
  await pinned(ids.empty).click()
  await slow.asked()
  await pinned(ids.shop).click()
  await expect(heading(page)).toHaveText('shop-apps')
  await slow.release()
  await page.getByRole('main').getByRole('button', { name: 'Действия', exact: true }).click()
  await chooseInMenu(page, 'Переименовать')
  await dialog(page).getByLabel('Название сервиса').fill('store ')
  await pressInDialog(page, 'Применить изменения')
  await expect(pinned(ids.shop)).toContainText('store')
  await page.getByRole('link', { name: 'Статистика' }).click()
  await expect(page.getByText(/Всего: 1,\d\d ГБ/)).toBeVisible()
  await expect.poll(async () => (await calls(request, login, 'getStatistic')).at(-1)?.url).toContain(ids.shop)

  await page.goto('/services')
  const billed = page.getByRole('group', { name: 'Реестры контейнеров' })
  await billed.getByRole('button').click()
  await expect(billed.getByRole('link', { name: 'store' })).toHaveAttribute('href', shop)
})
