import type { Page } from '@playwright/test'
import { control, endJobs, expect, holdReply, pay, seeToast, sent, signIn, test } from './provider'
import { act, button } from './screen'

const root = '/cloudservices/rank-tracker'
const tab = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
const keywordsField = (page: Page) => page.getByRole('textbox', { name: 'Ключевые слова' })

async function reachKeywords(page: Page, login: string, inRegionStep?: () => Promise<void>, site = 'tea.ru') {
  await signIn(page, login, `${root}?openSites=1&domain=${site}`)
  await expect(page).toHaveURL(root)
  await button(page, 'Проверить позиции').click()
  await button(page, 'Продолжить').click()
  await expect(page.getByText('Москва')).toBeVisible()
  await (inRegionStep ? inRegionStep() : button(page, 'Продолжить').click())
}

test('a site is tracked with keywords from a file; positions arrive; snapshot, competitors and report follow', async ({
  page,
  login,
}) => {
  await page.clock.install()
  await reachKeywords(page, login, async () => {
    const region = page.getByRole('combobox', { name: 'Регион' })
    await region.fill('Каза')
    await region.press('Enter')
  })
  const windows1251 = Buffer.from([0xd5, 0xce, 0xd1, 0xd2, 0xc8, 0xcd, 0xc3])
  await expect(keywordsField(page)).toBeVisible()
  await page
    .locator('input[accept=".txt"]')
    .setInputFiles({ name: 'words.txt', mimeType: 'text/plain', buffer: windows1251 })
  await expect(keywordsField(page)).toHaveValue('ХОСТИНГ')
  await button(page, 'Добавить и начать проверку').click()
  await button(page, 'Начать проверку').click()
  await expect(page.getByRole('heading', { name: 'tea.ru', exact: true })).toBeVisible()
  expect(await sent(page, login, 'createDomain')).toEqual([
    {
      host: 'tea.ru',
      search_engine: 'SEARCH_ENGINE_YANDEX',
      region_id: '4302',
      keywords: ['ХОСТИНГ'],
      daily_checks_enabled: true,
    },
  ])

  await endJobs(page.request, login)
  await page.clock.runFor(5000)
  await button(page, 'Снимок поисковой выдачи: ХОСТИНГ').click()
  await expect(page.getByText('Ваш домен')).toBeInViewport()
  await expect(page.getByRole('dialog')).toContainText('Цены <b>ниже</b> рынка')
  await page.keyboard.press('Escape')

  const saved = page.waitForEvent('download')
  await act(page, 'tea.ru', 'Скачать отчет')
  await expect(async () => {
    await page.clock.runFor(2000)
    expect(await sent(page, login, 'getDomainXlsxReport')).toHaveLength(3)
  }).toPass()
  expect((await saved).suggestedFilename()).toBe('positions.xlsx')

  await tab(page, 'Посмотреть всех').click()
  await page.getByRole('textbox', { name: 'example.ru' }).fill('rival-30')
  await page.getByRole('link', { name: /rival-30\.ru/ }).click()
  await expect(page.getByRole('heading', { name: 'Пересечения tea.ru с rival-30.ru' })).toBeVisible()
  await button(page, '31 позиция').click()
  await expect(page.locator('[data-highlighted=true]')).toContainText('rival-30.ru')
  await page.keyboard.press('Escape')

  await tab(page, 'Проверка позиций').click()
  await expect(page.getByRole('combobox', { name: 'Домен' })).toHaveValue('')
})

for (const [trouble, rule] of [
  ['its reply is lost', { method: 'createDomain', lose: true }],
  ['the reload after it fails', { method: 'listDomains', status: 500, times: 9 }],
] as const)
  test(`tracking is ordered once and opened although ${trouble}`, async ({ page, login }) => {
    await reachKeywords(page, login)
    await keywordsField(page).fill('чай, улун')
    await control(page.request, 'rule', { login, ...rule })
    await button(page, 'Добавить и начать проверку').click()
    await button(page, 'Начать проверку').dblclick()
    await expect(page.getByRole('heading', { name: 'tea.ru', exact: true })).toBeVisible()
    expect(await sent(page, login, 'createDomain')).toHaveLength(1)
  })

test('keywords that were not paid for are not added after a later payment', async ({ page, login }) => {
  await page.clock.install()
  await control(page.request, 'customer', { login, money: { balance: 0 } })
  await signIn(page, login, `${root}/domains`)
  await act(page, 'coffee-roasters.ru', 'Добавить ключевые слова')
  await keywordsField(page).fill('a, b, c, d')
  await button(page, 'Добавить и начать проверку').click()
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await payment.getByRole('button', { name: 'Закрыть' }).click()
  await expect(payment).toBeHidden()
  await page.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).click()

  await act(page, 'coffee-roasters.ru', 'Проверить текущие позиции')
  await button(page, 'Начать проверку').click()
  await pay(page, login, payment.getByRole('button', { name: /₽/ }).last(), async () => {
    if (await button(page, 'Продолжить').isVisible()) await button(page, 'Продолжить').click({ timeout: 500 })
    expect(await sent(page, login, 'trackDomainOnce')).toHaveLength(2)
  })
  await seeToast(page, 'Актуальная позиция скоро будет обновлена')
  expect(await sent(page, login, 'addKeywords')).toHaveLength(1)
})

test("one site's page never shows another's keywords, and a page that is left asks no more", async ({
  page,
  login,
}) => {
  await page.clock.install()
  await signIn(page, login, `${root}?openSites=1`)
  await tab(page, 'coffee-roasters.ru').click()
  await page.getByRole('textbox', { name: 'Продвижение сайта' }).fill('обжарка')
  await tab(page, 'Мои сайты').click()
  await tab(page, 'new-bakery.ru').click()
  await expect(page.getByText('свежий хлеб')).toBeVisible()
  await expect(page.getByText('обжарка кофе')).toBeHidden()

  const poll = await holdReply(page.request, login, 'getDomain')
  await page.clock.runFor(5000)
  await poll.asked()
  await tab(page, 'Тариф').click()
  await expect(page.getByText('Как считается стоимость?')).toBeVisible()
  await poll.release()
  const asked = () => Promise.all(['getDomain', 'listDomains'].map((method) => sent(page, login, method)))
  const before = await asked()
  await page.clock.runFor(20_000)
  expect(await asked()).toEqual(before)
})

test('daily checks are switched, a keyword and the domain removed; a refusal leaves the dialog open', async ({
  page,
  login,
}) => {
  await signIn(page, login, `${root}/domains`)
  await tab(page, 'coffee-roasters.ru').click()
  await button(page, 'Удалить слово: обжарка кофе').click()
  await control(page.request, 'rule', { login, method: 'removeKeyword', lose: true })
  await button(page, 'Удалить слово').click()
  await expect(page.getByText('обжарка кофе')).toHaveCount(0)

  await act(page, 'coffee-roasters.ru', 'Отключить ежедневную проверку')
  await button(page, 'Да, отключить проверку').click()
  await seeToast(page, 'Ежедневная проверка отключена')
  await act(page, 'coffee-roasters.ru', 'Включить ежедневную проверку')
  await expect(page.getByRole('dialog')).toContainText(/В день:\s*7,50\s₽/)
  await button(page, 'Включить ежедневную проверку').click()
  await seeToast(page, 'Ежедневная проверка включена')

  await control(page.request, 'rule', { login, method: 'removeDomain', code: '_' })
  await act(page, 'coffee-roasters.ru', 'Удалить домен')
  await button(page, 'Удалить домен').click()
  await seeToast(page, 'что-то пошло не так')
  await control(page.request, 'rule', { login, method: 'removeDomain', lose: true })
  await button(page, 'Удалить домен').click()
  await expect(tab(page, 'bike-shop.ru')).toBeVisible()
  await expect(tab(page, 'coffee-roasters.ru')).toBeHidden()
})

test('an order whose outcome could not be looked up is not bought again by a second press', async ({ page, login }) => {
  await reachKeywords(page, login)
  await keywordsField(page).fill('чай')
  async function order() {
    await button(page, 'Добавить и начать проверку').click()
    await button(page, 'Начать проверку').click()
  }
  let isCutOff = false
  await page.route('**/v1/rank-tracker/domains', async (route) => {
    if (route.request().method() === 'POST') isCutOff = (await route.fetch()).ok()
    await (isCutOff ? route.fulfill({ status: 500 }) : route.continue())
  })
  await order()
  await expect.poll(() => isCutOff).toBe(true)
  await seeToast(page, 'Подтверждения нет') // else the look-up would still find the order
  await expect(page.getByRole('dialog')).toBeHidden() // until it has faded, its button could still be pressed
  await page.unrouteAll()
  await order()
  await seeToast(page, 'Прошлый запрос принят')
  expect(await sent(page, login, 'createDomain')).toHaveLength(1)
})

test('a site that is tracked in the same results already gets its new words there, and pays for none twice', async ({
  page,
  login,
}) => {
  await control(page.request, 'rule', { login, method: 'listDomains', delay: 2000 })
  await reachKeywords(page, login, undefined, 'coffee-roasters.ru')
  await seeToast(page, 'уже отслеживается')
  await button(page, 'Добавить ключевые слова').click()
  await keywordsField(page).fill('Кофе в зернах, чай')
  await expect(page.getByText('Добавлено слов: 1. Уже отслеживаются: 1')).toBeVisible()
  await button(page, 'Добавить и начать проверку').click()
  await seeToast(page, 'Ключевые слова добавлены')
  expect(await sent(page, login, 'addKeywords')).toMatchObject([{ keywords: ['чай'] }])
})

test('a check counts the keywords that another tab adds; a failed one does not pass for that of the new words', async ({
  page,
  login,
}) => {
  await signIn(page, login, `${root}/domains`)
  await tab(page, 'no-words.ru').click()
  await expect(page.getByText('Нет ключевых слов.')).toBeVisible()
  await act(page, 'no-words.ru', 'Проверить текущие позиции')
  const other = await page.context().newPage()
  await other.goto(page.url())
  await button(other, 'Добавить ключевые слова').click()
  await keywordsField(other).fill('a, b, c')
  await button(other, 'Добавить и начать проверку').click()
  await expect(page.getByRole('dialog').getByRole('definition').nth(3)).toHaveText('3')
  await expect(other.getByRole('dialog')).toBeHidden()
  await expect(page.getByRole('dialog')).toContainText('7,50 ₽') // the other tab has used up the free checks

  await page.route('**/run', (route) => route.fulfill({ status: 500 }))
  await button(page, 'Начать проверку').click()
  await seeToast(page, 'проверка могла начаться')
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('an unknown price is not 0; typed keywords outlast news of a server; an account switch leaves the tool', async ({
  page,
  login,
  loginOf,
}) => {
  await control(page.request, 'rule', { login, method: 'getCustomerBillingSummary', status: 404, times: 2 })
  await reachKeywords(page, login)
  await expect(page.getByText('столько, сколько указано в тарифе')).toBeVisible()
  await keywordsField(page).fill('чай')
  await expect.poll(() => control(page.request, 'sockets', { login })).not.toEqual([])
  await control(page.request, 'event', { login, name: 'vps.create', payload: {} })
  await tab(page, 'Мои сайты').click()
  await expect(tab(page, 'coffee-roasters.ru')).toBeVisible()
  await tab(page, 'Проверка позиций').click()
  await expect(keywordsField(page)).toHaveValue('чай')

  await page.getByText(login).first().click()
  await page.getByText(loginOf('free')).click()
  await expect(page).not.toHaveURL(/rank-tracker/)
})

test('on a phone the tracked sites fit the screen while their charts wait to be scrolled to', async ({
  page,
  login,
}) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, login, `${root}/domains`)
  await expect(page.getByText('far-behind.ru')).toBeVisible()
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(360)
})
