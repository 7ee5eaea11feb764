import type { Page } from '@playwright/test'
import { callCount, chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { button } from './screen'

const playground = '/cloud/ai/playground'
const answerEnd = 'Готово: страницы открываются быстрее.'
const prompt = (page: Page) => page.getByRole('textbox', { name: 'Сообщение' })
const messages = (page: Page) => page.locator('[data-message-id]')
const viewport = (page: Page) => page.getByRole('region', { name: 'Сообщения' })

async function ask(page: Page, question: string) {
  await prompt(page).fill(question)
  await expect(button(page, 'Отправить')).toBeEnabled()
  await prompt(page).press('Enter')
  await expect(prompt(page)).toHaveValue('')
}

test('the catalogue is filtered and searched, and a model opens an empty chat on every visit', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/cloud/ai')
  const models = page.getByRole('region', { name: 'Доступные модели' }).getByRole('listitem')
  await expect(models).toHaveCount(11)
  const create = button(page, 'Создать ключ').first()
  await expect(create).toBeDisabled()
  await create.focus()
  await expect(page.getByText('Создание новых API-ключей временно недоступно.')).toBeVisible()
  await button(page, 'Показать').click()
  await chooseInMenu(page, 'Для программирования')
  await expect(models).toHaveCount(3)
  await page.getByPlaceholder('Поиск модели...').fill('grain')
  await expect(models).toHaveCount(1)
  await button(page, 'Очистить').click()
  await expect(models).toHaveCount(11)

  for (const name of ['Tide Deep', 'Sova Chat']) {
    await models.getByText(name).click()
    await expect(page.getByRole('dialog')).toContainText(name.toLowerCase().replace(' ', '-'))
    await button(page, 'Открыть в песочнице').click()
    await expect(page.getByText('Чем могу помочь?')).toBeVisible()
    await expect(button(page, name)).toBeVisible()
    await expect(page).toHaveURL(playground)
    await button(page, 'Как ускорить сайт?').click()
    await expect(button(page, 'Ridge 4')).toBeVisible()
    await button(page, 'Назад').click()
  }
})

test('a key gets another budget and other models, is disabled and deleted', async ({ page, login }) => {
  await signIn(page, login, '/cloud/ai/api-keys')
  const key = page.getByRole('listitem').filter({ hasText: 'Старая интеграция' })
  async function choose(action: string) {
    await key.getByRole('button', { name: 'Действия с ключом' }).click()
    await chooseInMenu(page, action)
  }
  await choose('Настройки')
  await page.getByRole('checkbox', { name: 'Месячный лимит расходов' }).check()
  await expect(button(page, 'Сохранить')).toBeDisabled()
  const limit = page.getByRole('textbox', { name: 'Месячный лимит расходов' })
  await limit.fill('12500,5')
  await expect(button(page, 'Сохранить')).toBeDisabled()
  await limit.fill('12 500,00')
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Модель недоступна для новых запросов')

  await page.getByRole('dialog').getByText('Tide Classic').click()
  await chooseInMenu(page, 'Выбрать все')
  await expect(page.getByText('Все модели')).toBeVisible()
  await chooseInMenu(page, 'Выбрать все')
  await page.mouse.wheel(0, 2000) // the list draws only what is in view
  await chooseInMenu(page, 'Tide Classic')
  await page.getByRole('heading', { name: 'Настройки ключа' }).click({ force: true })
  await button(page, 'Сохранить').click()
  await page.getByText('Выберите хотя бы одну модель').click()
  await page.getByRole('combobox', { name: 'Список моделей' }).press('ArrowDown')
  await chooseInMenu(page, 'Ridge Coder')
  await page.getByRole('heading', { name: 'Настройки ключа' }).click({ force: true })
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Настройки ключа сохранены')
  const saves = await control(page.request, 'requests', { login, method: 'updateApiKey' })
  expect(saves.at(-1)?.body).toMatchObject({
    monthly_price_limit: 12_500,
    rpm_limit: '600',
    model_access: { model_id: ['3'] },
  })
  await expect(key).toContainText('месяц1,')

  await choose('Отключить')
  await button(page, 'Отключить').click()
  await expect(key).toContainText('Отключен')
  await choose('Удалить')
  await button(page, 'Удалить').click()
  await expect(key).toHaveCount(0)
})

test('a leaked key can be disabled while the catalogue is silent, and a silent key list hides no models', async ({
  page,
  login,
}) => {
  const catalogue = await holdReply(page.request, login, 'listModels')
  await signIn(page, login, '/cloud/ai/api-keys')
  const key = page.getByRole('listitem').filter({ hasText: 'Production' })
  await key.getByRole('button', { name: 'Действия с ключом' }).click()
  await chooseInMenu(page, 'Отключить')
  await button(page, 'Отключить').click()
  await expect(key).toContainText('Отключен')
  await button(page, 'Назад').click()
  await catalogue.release()
  await expect(page.getByText('Ridge Coder')).toBeVisible()

  const keys = await holdReply(page.request, login, 'listApiKeys')
  await page.reload()
  await keys.asked()
  await expect(page.getByText('Ridge Coder')).toBeVisible()
})

test('saving a key keeps the budget and the models that another tab has set, and a lost reply is no failure', async ({
  page,
  context,
  login,
}) => {
  const keyIn = (tab: Page) => tab.getByRole('listitem').filter({ hasText: 'Бот поддержки' })
  async function choose(tab: Page, action: string) {
    await keyIn(tab).getByRole('button', { name: 'Действия с ключом' }).click()
    await chooseInMenu(tab, action)
  }
  async function toggleModel(tab: Page, name: string) {
    await tab.getByRole('combobox', { name: 'Список моделей' }).press('ArrowDown')
    await chooseInMenu(tab, name)
    await tab.getByRole('heading', { name: 'Настройки ключа' }).click({ force: true })
  }
  const lose = (method: string) => control(page.request, 'rule', { login, method, lose: true })
  await signIn(page, login, '/cloud/ai/api-keys')
  await choose(page, 'Настройки')
  await toggleModel(page, 'Ridge Coder')
  await page.getByRole('textbox', { name: 'Описание ключа' }).fill('Новое')

  const other = await context.newPage()
  await other.goto('/cloud/ai/api-keys')
  await choose(other, 'Настройки')
  await other.getByRole('textbox', { name: 'Месячный лимит расходов' }).fill('1300')
  await toggleModel(other, 'Ridge 4 Mini')
  await button(other, 'Сохранить').click()
  await seeToast(other, 'Настройки ключа сохранены')
  await other.close()

  await lose('updateApiKey')
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Настройки ключа сохранены')
  const saves = await control(page.request, 'requests', { login, method: 'updateApiKey' })
  expect(saves.at(-1)?.body).toMatchObject({
    description: 'Новое',
    monthly_price_limit: 1300,
    model_access: { model_id: ['1', '3'] },
  })

  await lose('setApiKeyActivity')
  await choose(page, 'Отключить')
  await button(page, 'Отключить').click()
  await seeToast(page, 'Ключ успешно отключён')
  await choose(page, 'Включить')
  await expect(keyIn(page)).toContainText('Активен')
  await lose('deleteApiKey')
  await choose(page, 'Удалить')
  await button(page, 'Удалить').click()
  await seeToast(page, 'Ключ успешно удалён')
})

test('a chat flows, goes on while the next question is typed, and is in the history after a reload', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('cloud')
  await signIn(page, login, playground)
  await ask(page, 'Дай длинный ответ')
  await expect(messages(page).last()).toContainText('короткое')
  await prompt(page).pressSequentially('разметка')
  await expect(messages(page).last()).toContainText(answerEnd)
  const firstTable = await messages(page).last().getByRole('table').first().elementHandle()
  const { length } = await messages(page).last().innerText()
  await expect.poll(async () => (await messages(page).last().innerText()).length).toBeGreaterThan(length + 1500)
  expect(await firstTable!.evaluate((table) => table.isConnected), 'only the end is drawn anew').toBe(true)

  // Whoever has scrolled up stays there.
  await viewport(page).evaluate((element) => (element.scrollTop = 10))
  await endJobs(page.request, login)
  await expect(button(page, 'Отправить')).toBeEnabled()
  expect(await viewport(page).evaluate((element) => element.scrollTop)).toBe(10)

  await button(page, 'Отправить').click()
  await expect(prompt(page)).toBeFocused()
  await expect(messages(page).last()).toContainText('<script>alert(1)')
  await expect(messages(page).last().locator('img, script')).toHaveCount(0)
  await expect(messages(page).last().getByRole('link')).toHaveText(['https://pictures.example/a.png?q=secret'])
  await page.reload()
  await expect(messages(page)).toHaveText([/Дай длинный ответ/, /Готово/, /разметка/, /onerror/])
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage, document.cookie]))).not.toContain(
    'pg-',
  )
})

test('each failure says what happened and keeps the question', async ({ page, loginOf }) => {
  const login = loginOf('cloud')
  await signIn(page, login, playground)
  await control(page.request, 'rule', { login, method: 'getOrCreatePlaygroundApiKey', code: 'UNEXPECTED_ERROR' })
  await prompt(page).fill('обрежь')
  await button(page, 'Отправить').click()
  await expect(viewport(page).getByRole('alert')).toContainText('что-то пошло не так')
  await expect(prompt(page)).toHaveValue('обрежь')
  await expect(messages(page)).toHaveCount(0)

  await ask(page, 'обрежь')
  await ask(page, 'промолчи')
  await ask(page, '402')
  await ask(page, 'обрыв')
  await expect(messages(page).last()).toContainText('Где хранит') // past the break: from the history
  await expect(messages(page)).toHaveText([
    /обрежь/,
    /Превышен бюджет токенов/,
    /промолчи/,
    /Не удалось завершить ответ/,
    /402/,
    /Недостаточно средств/,
    /обрыв/,
    /Готово/,
  ])
  await expect(messages(page).last().getByRole('alert')).toHaveCount(0)
})

test('an answer that stays away holds up no other chat, and can be stopped and asked for again', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('cloud')
  const history = await holdReply(page.request, login, 'listPlaygroundChats')
  await signIn(page, login, playground)
  await ask(page, 'Дай длинный ответ')
  await expect(messages(page).last()).toContainText('короткое')
  await history.release()
  await button(page, 'Новый чат').click()
  await expect(prompt(page)).toBeFocused()
  await ask(page, 'А здесь?')
  await expect(messages(page).last()).toContainText(answerEnd)
  await expect(page.locator('p[aria-live]'), 'read aloud to its last word').toContainText(answerEnd)

  await button(page, 'Дай длинный ответ').click()
  await button(page, 'Остановить').click()
  await expect(messages(page).last()).toContainText('Вы остановили ответ')
  await button(page, 'Повторить вопрос').click()
  await expect(prompt(page)).toBeFocused()
  await expect(prompt(page)).toHaveValue('Дай длинный ответ')
  await expect(button(page, 'Отправить')).toBeEnabled()

  // Stopped before its first word: the provider holds the chat, though the page has heard nothing of it.
  await page.route('**/chat/completions', (route) => void route.fetch().catch(() => {}))
  await button(page, 'Новый чат').click()
  await ask(page, 'Секрет')
  await button(page, 'Остановить').click()
  await button(page, 'Удалить чат «Секрет»').click()
  await button(page, 'Удалить').click()
  await expect(button(page, 'Секрет')).toHaveCount(0)
  await page.reload()
  await expect(button(page, 'А здесь?')).toBeVisible()
  await expect(button(page, 'Секрет')).toHaveCount(0)
})

test('older messages come in front without moving the view, and a chat can be deleted', async ({ page, login }) => {
  await signIn(page, login, playground)
  await button(page, 'Долгий разговор').click()
  await expect(messages(page)).toHaveCount(50)
  await expect(page.getByText(answerEnd).last()).toBeInViewport()
  for (const [first, count] of [
    [36, 100],
    [11, 120],
  ]) {
    await viewport(page).evaluate((element) => (element.scrollTop = 0))
    await expect(messages(page)).toHaveCount(count)
    await expect(page.getByText(`Вопрос № ${first}`)).toBeInViewport()
  }
  await control(page.request, 'rule', { login, method: 'deletePlaygroundChat', lose: true })
  await button(page, 'Удалить чат «Долгий разговор»').click()
  await button(page, 'Удалить').click()
  await expect(button(page, 'Долгий разговор')).toHaveCount(0)
  await expect(messages(page).first()).toContainText('Ответ ещё пишется')
  await button(page, 'Показать ещё').click()
  await expect(page.getByRole('navigation', { name: 'Чаты' }).getByRole('listitem')).toHaveCount(59)
})

test('failed reads can be repeated, invalid settings block sending, another model drops the parameters', async ({
  page,
  login,
}) => {
  for (const method of ['getPlaygroundBalance', 'listPlaygroundChats'])
    await control(page.request, 'rule', { login, method, code: 'UNEXPECTED_ERROR' })
  await signIn(page, login, playground)
  await expect(page.getByRole('progressbar', { name: 'Бесплатный лимит в сутки' })).toHaveCount(0)
  await button(page, 'Повторить').click()
  await expect(messages(page)).toHaveCount(2)

  await prompt(page).fill('Ещё')
  await expect(button(page, 'Отправить')).toBeEnabled()
  const openSettings = () => page.getByRole('main').getByRole('button', { name: 'Настройки', exact: true }).click()
  await openSettings()
  await expect(page.getByRole('slider', { name: 'Температура' })).toHaveAttribute('aria-valuenow', '0.7')
  await button(page, 'Применить').click()
  const body = { data: { model_base_info: { active: false } } }
  await control(page.request, 'rule', { login, method: 'getModelFullInfo', body })
  await openSettings()
  await expect(page.getByText('Модель недоступна для новых запросов')).toBeVisible()
  await button(page, 'Повторить').click()
  await page.getByRole('textbox', { name: 'Максимум токенов' }).fill('')
  await button(page, 'Применить').click()
  await expect(button(page, 'Отправить')).toBeDisabled()

  await button(page, 'Ridge 4').click()
  await page.getByRole('button', { name: /Sova Chat/ }).click()
  const sent = page.waitForRequest('**/v1/chat/completions')
  await button(page, 'Отправить').click()
  expect(Object.keys((await sent).postDataJSON())).toEqual(['model', 'messages', 'stream', 'stream_options'])
})

test('a chat that was left at temperature 0 goes on with it', async ({ page, login }) => {
  await signIn(page, login, playground)
  await button(page, 'Неудачный ответ').click()
  await expect(messages(page)).toHaveCount(2)
  await prompt(page).fill('Ещё')
  const sent = page.waitForRequest('**/v1/chat/completions')
  await button(page, 'Отправить').click()
  expect((await sent).postDataJSON()).toMatchObject({ temperature: 0 })
})

test('leaving during a slow reply ends the following, and coming back finishes the answer', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('cloud')
  const asked = () => callCount(page, login, 'getPlaygroundResponse')
  await page.clock.install()
  await signIn(page, login, playground)
  const reply = await holdReply(page.request, login, 'getPlaygroundResponse')
  await ask(page, 'обрыв')
  await reply.asked()
  await button(page, 'Назад').click()
  await expect(page.getByRole('heading', { name: 'Доступные модели' })).toBeVisible()
  await reply.release()
  await page.clock.runFor(20_000)
  expect(await asked()).toBe(1)
  await endJobs(page.request, login)
  await page.getByRole('button', { name: 'Песочница' }).click()
  await expect(messages(page).last()).toContainText(answerEnd)
})
