import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { calls, chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'

const root = '/cloudservices/site-analyzer'
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const tab = (page: Page, name: string) => page.getByRole('link', { name: new RegExp(`^${name}( \\d+)?$`) })
const address = (page: Page) => page.getByRole('combobox', { name: 'Адрес для проверки' })
const startButton = (page: Page) => page.getByRole('button', { name: 'Начать проверку', exact: true })
const siteRow = (page: Page, host: string) => page.getByRole('listitem').filter({ hasText: host })

async function download(page: Page, report: string) {
  const saved = page.waitForEvent('download')
  await page.getByRole('region', { name: report }).getByRole('button').click()
  const file = await saved
  return { name: file.suggestedFilename(), start: (await readFile(await file.path())).toString('latin1', 0, 4) }
}

test('a site is checked, followed to its end, and its reports are saved', async ({ page, request, login }) => {
  const scripts: string[] = []
  page.on('request', (sent) => scripts.push(sent.url()))
  await signIn(page, login, root)
  await address(page).fill('invalid.example')
  await address(page).press('Enter')
  await startButton(page).click()
  await expect(page.getByText('Адрес домена некорректен')).toBeVisible()
  await address(page).fill('tea.example')
  await address(page).press('Enter')
  await startButton(page).click()

  await expect(page.getByText(/Обработано \d+ \/ 90 страниц/)).toBeVisible()
  expect(await calls(request, login, 'runAnalysis')).toHaveLength(2)
  await expect(page.getByText('Сначала будет использована 1 бесплатная проверка')).toBeVisible()
  await button(page, 'Скачать').first().click()
  await seeToast(page, 'Дождитесь завершения текущей проверки')
  await endJobs(request, login)
  await expect(page.getByText('Проверка завершена')).toBeVisible()
  await expect(page.getByRole('listitem').getByText('Идет проверка')).toHaveCount(0)

  expect(scripts.join()).not.toContain('savePdf')
  expect(await download(page, 'PDF отчет')).toEqual({
    name: expect.stringMatching(/\d-tea\.example\.pdf$/),
    start: '%PDF',
  })
  expect(await download(page, 'XLSX отчет')).toEqual({ name: 'tea.example.xlsx', start: 'PK\x03\x04' })
  await tab(page, 'Проверка').click()
  await expect(address(page)).toHaveValue('')
})

test('a link starts a free check once, also when its reply is lost', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'runAnalysis', lose: true, hold: true })
  await signIn(page, login, `${root}?url=tea.example&create=true&from=mail`)
  await expect.poll(() => calls(request, login, 'runAnalysis')).toHaveLength(1)
  await expect(page).not.toHaveURL(/create/)
  await control(request, 'release', { login })
  await expect(page).toHaveURL(/history\/\d+\?from=mail$/)
  expect(await calls(request, login, 'runAnalysis')).toHaveLength(1)
})

test('a paid check is asked about, sent once, and short money opens the payment', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('free')
  await signIn(page, login, `${root}?url=tea.example&create=true`)
  await expect(page.getByRole('dialog')).toContainText('150 ₽')
  expect(await calls(request, login, 'runAnalysis')).toHaveLength(0)
  const reply = await holdReply(request, login, 'runAnalysis')
  await page.getByRole('dialog').getByRole('button', { name: 'Начать проверку' }).dblclick()
  await reply.release()
  await expect(page.getByRole('dialog').filter({ hasText: /Пополн|Оплат/ })).toBeVisible()
  expect(await calls(request, login, 'runAnalysis')).toHaveLength(1)
})

test('the list keeps its search through a cancellation, and saves a schedule', async ({ page, request, login }) => {
  await signIn(page, login, `${root}?url=zeta.example&create=true`)
  await expect(page.getByRole('heading', { name: 'zeta.example' })).toBeVisible()
  await tab(page, 'Мои сайты').click()
  await page.getByPlaceholder('Имя сайта').fill('zeta')
  await expect(siteRow(page, '.example')).toHaveCount(1)
  await button(page, 'Отменить проверку').click()
  await expect(page.getByRole('dialog').locator('div:focus')).toBeVisible() // Enter does not give up what was paid
  await page.getByRole('dialog').getByRole('button', { name: 'Отменить проверку' }).click()
  await seeToast(page, 'Проверка сайта отменена')
  await expect(siteRow(page, '.example')).toHaveText([/zeta.example\s*Последняя проверка/])

  await button(page, 'Включить автопроверку').click()
  await page.getByRole('dialog').getByText('Не проверять автоматически').click()
  await chooseInMenu(page, '1 раз в месяц')
  await expect(page.getByRole('dialog')).toContainText('150 ₽ в месяц. Подробнее о цене')
  await button(page, 'Применить').click()
  await seeToast(page, 'Изменения сохранены')
  await button(page, 'Управлять автопроверкой').click()
  await page.getByRole('dialog').locator('.v-select').click()
  await chooseInMenu(page, 'Не проверять автоматически')
  await button(page, 'Применить').click()
  expect(await calls(request, login, 'manageSchedule')).toHaveLength(1)
  await button(page, 'Отключить автоматическую проверку').click()
  await expect(button(page, 'Включить автопроверку')).toBeVisible()
})

test('a search without a hit leaves none of the earlier rows', async ({ page, request, login }) => {
  await signIn(page, login, `${root}?openSites=1`)
  await expect(siteRow(page, 'shop.example')).toBeVisible()
  await control(request, 'rule', { login, method: 'listDomains', body: { data: {} } }) // an empty list is left out
  await page.getByPlaceholder('Имя сайта').fill('shopping')
  await expect(page.getByText('Ничего не найдено')).toBeVisible()
  await expect(siteRow(page, 'shop.example')).toBeHidden()
})

test('each site has its own page, and the hidden form takes no address', async ({ page, login }) => {
  await signIn(page, login, `${root}?openSites=1`)
  await siteRow(page, 'blog.example').getByRole('link').click()
  await page.getByPlaceholder('Адрес страницы').fill('about')
  await expect(page.getByRole('link', { name: /Оценка/ })).toHaveCount(1)
  await button(page, 'Назад').click()
  await siteRow(page, 'shop.example').getByRole('link').click()
  await expect(page.getByRole('heading', { name: 'shop.example' })).toBeVisible()
  await expect(page.getByPlaceholder('Адрес страницы')).toHaveValue('')
  await expect(page.getByRole('link', { name: /Оценка/ })).toHaveCount(20)

  await tab(page, 'Проверка').click()
  await address(page).fill('typed.example')
  await tab(page, 'Тариф').click()
  await expect(page.getByText('У вас есть 2 бесплатные проверки')).toBeVisible()
  await page.evaluate(() => {
    history.pushState(history.state, '', '?url=other.example&create=true')
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
  })
  await tab(page, 'Проверка').click()
  await expect(address(page)).toHaveValue('typed.example')
})

test("a page's history leads to its report, the advice and the PDF", async ({ page, login }) => {
  await signIn(page, login, `${root}/history/12/48`)
  await button(page, 'Показать').click()
  await chooseInMenu(page, 'Только завершенные')
  await expect(page.getByRole('listitem').filter({ hasText: /Оценка:/ })).toHaveCount(2)
  await page
    .getByRole('link', { name: /Завершена успешно/ })
    .last()
    .click()
  await page.getByRole('link', { name: /Последняя проверка/ }).click()
  await expect(page.getByText('Дата проверки:')).toBeVisible()

  await button(page, /^Ошибок \d/).click()
  await expect(page.getByText('Успешно', { exact: true })).toHaveCount(0)
  await button(page, /Тексты ссылок/).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Более 30% текстов ссылок')
  await expect(dialog).toContainText('<script>alert(1)</script>')
  await expect(dialog).not.toContainText(/клик\s*ссылка/)
  await button(page, 'Показать больше').click()
  await expect(dialog).toContainText(/клик\s*ссылка/)
  await button(page, 'Закрыть').click()
  expect((await download(page, 'PDF отчет')).name).toMatch(/-blog\.example_\.pdf$/)
})

test('no request follows a poll that is answered after leaving', async ({ page, request, login }) => {
  await page.clock.install()
  await signIn(page, login, `${root}/history/13`)
  await expect(page.getByText('Идет проверка...')).toBeVisible()
  const reply = await holdReply(request, login, 'getDomain')
  await reply.asked()
  await page.getByRole('link', { name: 'Панель управления Zorun' }).last().click()
  await expect(page.getByRole('heading', { name: 'Сервисы' })).toBeVisible()
  const sent: string[] = []
  page.on('request', (asked) => asked.url().includes('/v2/site-analyzer') && sent.push(asked.url()))
  await reply.release()
  await page.clock.runFor(25_000)
  expect(sent).toEqual([])
})

test('the question promises no free check that is spent by now', async ({ page, request, login }) => {
  await signIn(page, login, `${root}?url=tea.example`)
  await page.getByText('Не проверять автоматически').click()
  await chooseInMenu(page, '1 раз в месяц')
  const body = { remaining_free_domain_checks: 0, domain_analysis_rate: 200 }
  await control(request, 'rule', { login, method: 'getCustomerBillingSummary', body })
  await startButton(page).click()
  await expect(page.getByRole('dialog')).toContainText('200 ₽')
  await expect(page.getByRole('dialog')).not.toContainText('бесплатн')
})

for (const link of ['Тариф', 'Панель управления Zorun'])
  test(`a refusal is told to a customer who has followed "${link}"`, async ({ page, request, login }) => {
    await control(request, 'rule', { login, method: 'runAnalysis', code: 'ALREADY_PROCESSING', hold: true })
    await signIn(page, login, `${root}?url=tea.example&create=true`)
    await expect.poll(() => calls(request, login, 'runAnalysis')).toHaveLength(1)
    await tab(page, link).last().click()
    await expect(address(page)).toBeHidden()
    await control(request, 'release', { login })
    await seeToast(page, 'Анализ для данного сайта уже находится в процессе')
  })

test('a schedule whose reply is lost is not reported as refused, and shows in every tab', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, `${root}/history/12`)
  const other = await page.context().newPage()
  await other.goto(page.url())
  await expect(button(other, 'Автопроверка: 1 раз в неделю')).toBeVisible()
  await button(page, 'Автопроверка').click()
  await page.getByRole('dialog').locator('.v-select').click()
  await chooseInMenu(page, '1 раз в 2 недели')
  await control(request, 'rule', { login, method: 'manageSchedule', lose: true })
  await button(page, 'Применить').click()
  await seeToast(page, 'Изменения сохранены')
  for (const tab of [page, other]) await expect(button(tab, 'Автопроверка: 1 раз в 2 недели')).toBeVisible()
})

test('a check whose outcome could not be looked up is not bought again, although it has ended by then', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, root)
  let isCutOff = false
  await page.route('**/v2/site-analyzer/**', async (route) => {
    if (route.request().url().endsWith('/analyze/run')) isCutOff = (await route.fetch()).ok()
    await (isCutOff ? route.abort() : route.continue())
  })
  await address(page).fill('tea.example')
  await startButton(page).click()
  await seeToast(page, 'запрос мог быть принят')
  await endJobs(request, login)
  await page.unrouteAll()
  await expect(startButton(page)).toBeEnabled()
  await startButton(page).click()
  await seeToast(page, 'Прошлый запрос принят')
  expect(await calls(request, login, 'runAnalysis')).toHaveLength(1)
})

test('a check with a schedule is ordered at the price that its question has named', async ({
  page,
  request,
  login,
}) => {
  await page.clock.install()
  await signIn(page, login, `${root}?url=tea.example`)
  await page.getByText('Не проверять автоматически').click()
  await chooseInMenu(page, '1 раз в неделю')
  await startButton(page).click()
  const confirm = page.getByRole('dialog').getByRole('button', { name: 'Начать проверку' })
  await expect(page.getByRole('dialog')).toContainText('1 раз в неделю')
  const dearer = { remaining_free_domain_checks: 2, domain_analysis_rate: 1500 }
  await control(request, 'rule', { login, method: 'getCustomerBillingSummary', body: dearer })
  await page.clock.fastForward(121_000)
  await confirm.click()
  await seeToast(page, 'Цена изменилась')
  await expect(confirm).toBeHidden()
  await startButton(page).click()
  await confirm.click()
  await expect(button(page, 'Автопроверка: 1 раз в неделю')).toBeVisible()
  expect(await calls(request, login, 'runAnalysis')).toMatchObject([
    { body: { options: { schedule_interval: 'WEEK' } } },
  ])
})

test('a single check leaves the paid repetition, which can end with the check that is cancelled', async ({
  page,
  login,
}) => {
  await signIn(page, login, `${root}?url=blog.example&create=true`)
  await button(page, 'Отменить проверку').click()
  const question = page.getByRole('dialog')
  await expect(question).toContainText(/1 раз в неделю\) это не отключает.*150\s₽/)
  await question.getByRole('checkbox', { name: 'Отключить автоматическую проверку' }).check()
  await question.getByRole('button', { name: 'Отменить проверку' }).click()
  await expect(button(page, 'Автопроверка: Отключена')).toBeVisible()
})
