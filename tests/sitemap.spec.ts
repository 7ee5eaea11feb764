import type { Page } from '@playwright/test'
import {
  chooseInMenu,
  control,
  endJobs,
  expect,
  holdReply,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { button } from './screen'

const root = '/cloudservices/sitemap'
const submit = (page: Page) => page.locator('form').getByRole('button', { name: 'Создать карту сайта' })
const address = (page: Page) => page.getByRole('combobox', { name: 'Введите адрес сайта' })
const progress = (page: Page) => page.getByRole('dialog', { name: 'Создание карты сайта' })
const closeProgress = (page: Page) => progress(page).getByRole('button', { name: 'Закрыть' }).click()

async function choose(page: Page, option: string) {
  await page.getByRole('combobox', { name: 'Выберите частоту обновления' }).last().press('Enter')
  await page.getByRole('option', { name: option }).dispatchEvent('click')
}

test('a sitemap ends while the customer is elsewhere; its toast leads to the file; a schedule is set', async ({
  page,
  login,
}) => {
  await signIn(page, login, root)
  await address(page).fill('HTTPS://www.Tea.ru/shop')
  await submit(page).click()
  await expect(progress(page)).toContainText('Создаем карту сайта...')
  expect(await sent(page, login, 'createOrder')).toEqual([
    { domain: 'tea.ru', with_query_params: false, schedule_interval: 'NOT_SPECIFIED' },
  ])
  await closeProgress(page)
  await page.locator('a[href="/main"]').first().click()
  await expect(page).toHaveURL('/main')
  await endJobs(page.request, login)
  await page.getByRole('button', { name: /Карта сайта создана/ }).click()

  await expect(page).toHaveURL(`${root}/history`)
  await progress(page).getByRole('button', { name: 'Скачать' }).click()
  const saved = page.waitForEvent('download')
  await chooseInMenu(page, 'XML')
  expect((await saved).suggestedFilename()).toBe('sitemap.xml')
  await closeProgress(page)

  await button(page, 'Включить автоматическое обновление: tea.ru').click()
  await choose(page, '1 раз в месяц')
  await button(page, 'Применить').click()
  await expect(button(page, 'Управлять автоматическим обновлением: tea.ru')).toBeVisible()
})

test('a link orders once, also across a reload; the end of a polled order is told by its own name', async ({
  page,
  login,
}) => {
  await page.clock.install()
  const order = await holdReply(page.request, login, 'createOrder')
  await signIn(page, login, `${root}?domain=down.tea.ru&create=true`)
  await order.asked()
  await expect(page).toHaveURL(root)
  await page.reload()
  await order.release()
  await page.getByRole('link', { name: /^Мои сайты\s*1$/ }).click()
  await page.getByRole('button', { name: /Завершено/ }).click()
  await expect(progress(page)).toContainText('coffee-roasters.ru')
  await endJobs(page.request, login)
  await page.clock.runFor(3000)
  await closeProgress(page)
  await page.getByRole('button', { name: /Генератор карт сайтов.*Не удалось создать/ }).click()
  await expect(address(page)).toHaveValue('down.tea.ru')
  expect(await sent(page, login, 'createOrder')).toHaveLength(1)
})

test('money needs a confirmation; a lost reply is no failure; a refused cancellation shows the true state', async ({
  page,
  login,
}) => {
  await page.clock.install()
  await signIn(page, login, `${root}?domain=coffee-roasters.ru&create=true`)
  await expect(page.getByRole('dialog')).toContainText('Каждое создание стоит 80 ₽')
  const dearer = { remaining_free_generations: 1, rate: 800 }
  await control(page.request, 'rule', { login, method: 'getCustomerBillingSummary', body: dearer })
  await page.clock.fastForward(121_000)
  await button(page, 'Создать').click()
  await seeToast(page, 'Цена изменилась')
  await submit(page).click()
  await expect(page.getByRole('dialog')).toContainText('1 раз в неделю')
  await control(page.request, 'rule', { login, method: 'createOrder', lose: true })
  await button(page, 'Создать').click()
  await progress(page).getByRole('button', { name: 'Отменить' }).click()
  await expect(progress(page)).toContainText(/1 раз в неделю\) это не отключает.*80\s₽/)
  await page.getByRole('checkbox', { name: 'Отключить автоматическое обновление' }).check()
  await control(page.request, 'rule', { login, method: 'cancelOrder', code: 'INVALID_STATUS' })
  await button(page, 'Отменить создание').click()
  await seeToast(page, 'что-то пошло не так')
  await button(page, 'Отменить создание').click()
  await seeToast(page, 'Создание карты сайта прервано')
  expect(await sent(page, login, 'createOrder')).toMatchObject([{ schedule_interval: 'WEEKLY' }])
  expect(await sent(page, login, 'manageSchedule')).toMatchObject([{ interval: 'NOT_SPECIFIED' }])

  await address(page).fill('invalid.example')
  await submit(page).click()
  await expect(page.getByText('Выбран некорректный домен')).toBeVisible()
})

test('a sitemap that is cancelled at once can end its updates, however late the history is', async ({
  page,
  login,
}) => {
  await signIn(page, login, root)
  await address(page).fill('tea.ru')
  await choose(page, '1 раз в день')
  await submit(page).click()
  const history = await holdReply(page.request, login, 'getDomainHistory')
  await button(page, 'Создать').click()
  await history.asked()
  await progress(page).getByRole('button', { name: 'Отменить' }).click()
  await expect(progress(page)).toContainText('(1 раз в день) это не отключает')
  await page.getByRole('checkbox', { name: 'Отключить автоматическое обновление' }).check()
  await button(page, 'Отменить создание').click()
  await seeToast(page, 'Создание карты сайта прервано')
  expect(await sent(page, login, 'manageSchedule')).toMatchObject([{ interval: 'NOT_SPECIFIED' }])
  await history.release()
})

test("the hidden form keeps its text and its frequency, whatever another page's address says", async ({
  page,
  login,
}) => {
  await signIn(page, login, root)
  await address(page).fill('tea.ru')
  await choose(page, '1 раз в день')
  await page.getByRole('link', { name: 'Мои сайты' }).click()
  await button(page, 'Включить автоматическое обновление: old-blog.ru').click()
  await button(page, 'Применить').click()
  await seeToast(page, 'Изменения сохранены')
  await page.evaluate((path) => {
    history.pushState(history.state, '', path)
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
  }, `${root}/history?domain=x.ru`)
  await page.getByRole('link', { name: 'Создание карты сайта' }).click()
  await expect(address(page)).toHaveValue('tea.ru')
  await expect(page.locator('form').getByText('1 раз в день')).toBeVisible()
})

for (const isOn of [true, false])
  test(`published files show only with their feature: ${isOn}`, async ({ page, login }) => {
    if (isOn) await setFeatures(page, 'sitemap-publication')
    await signIn(page, login, `${root}/history`)
    await page.getByRole('button', { name: /Завершено/ }).click()
    await expect(progress(page)).toContainText('Выполнено за 10 минут')
    await expect(progress(page).getByRole('link', { name: /^sitemap/ })).toHaveText(
      isOn ? ['sitemap.xml', 'sitemap-1.xml'] : [],
    )
  })

test('an unknown price is not shown as 0 and orders nothing; a schedule whose reply is lost is saved and renews a failed poll', async ({
  page,
  login,
}) => {
  await page.clock.install()
  await page.route('**/v1/sitemap/plan/billing-summary', (route) => route.fulfill({ json: {} }))
  await page.route(/\/v1\/sitemap\/order\/\d+/, (route) => route.fulfill({ json: {} }))
  await signIn(page, login, `${root}?domain=tea.ru&create=true`)
  await expect(page.getByRole('dialog')).toContainText('Это стоит столько, сколько указано в тарифе')
  await button(page, 'Создать').click()
  await seeToast(page, 'Не удалось узнать цену')
  expect(await sent(page.request, login, 'createOrder')).toEqual([])

  await page.route('**/v1/sitemap/plan/billing-summary', (route) => route.fulfill({ json: { rate: 70 } }))
  await submit(page).click()
  await button(page, 'Создать').click()
  await closeProgress(page)
  await page.getByRole('link', { name: /^Мои сайты\s*1$/ }).click()
  await button(page, 'Включить автоматическое обновление: tea.ru').click()
  await choose(page, '1 раз в день')
  await page.unrouteAll()
  await control(page.request, 'rule', { login, method: 'manageSchedule', lose: true })
  await page.clock.fastForward(121_000)
  await button(page, 'Применить').click()
  await seeToast(page, 'Цена изменилась')
  await expect(page.getByRole('dialog')).toContainText('80')
  await button(page, 'Применить').click()
  await seeToast(page, 'Изменения сохранены')
  await endJobs(page.request, login)
  await expect(page.getByRole('link', { name: 'Мои сайты', exact: true })).toBeVisible()
})

test('a sitemap whose outcome could not be looked up is not bought again', async ({ page, login }) => {
  await signIn(page, login, root)
  let isCutOff = false
  await page.route('**/v1/sitemap/**', async (route) => {
    if (route.request().method() === 'POST' && route.request().url().endsWith('/order'))
      isCutOff = (await route.fetch()).ok()
    await (isCutOff ? route.abort() : route.continue())
  })
  await address(page).fill('tea.ru')
  await submit(page).click()
  await seeToast(page, 'запрос мог быть принят')
  await endJobs(page.request, login)
  await page.unrouteAll()
  await submit(page).click()
  await button(page, 'Создать').click() // the free one is spent
  await seeToast(page, 'Прошлый запрос принят')
  expect(await sent(page, login, 'createOrder')).toHaveLength(1)
})
