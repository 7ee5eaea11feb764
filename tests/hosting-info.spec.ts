import type { Page } from '@playwright/test'
import { day, russianDay } from '../demo-provider/server/dates'
import { control, expect, holdReply, seeToast, signIn, test } from './provider'

const heading = (page: Page, name: string) => page.getByRole('heading', { name })
const link = (page: Page, name: string) => page.getByRole('link', { name })

for (const timezoneId of ['Europe/Kaliningrad', 'Asia/Vladivostok'])
  test.describe(timezoneId, () => {
    test.use({ timezoneId })
    test('a click in the month opens that very day', async ({ page, request, login }) => {
      const days = ['2026-03-09', '2026-03-10', '2026-03-11'].map((date) => [date, 50])
      await control(request, 'rule', { login, method: 'getGraph', body: { graph: { cp: { days } } } })
      await signIn(page, login, '/info')
      // The chart library comes after the canvas.
      await expect(async () => {
        await page.getByRole('img', { name: 'Суммарная нагрузка' }).hover()
        await expect(page.locator('.b-chart-tooltip')).toContainText('10 марта', { timeout: 500 })
      }).toPass()
      await page.getByRole('img', { name: 'Суммарная нагрузка' }).click()
      await expect(heading(page, 'Суммарная нагрузка за сутки')).toBeVisible()
      await expect
        .poll(() => control(request, 'requests', { login, method: 'getCpDay' }))
        .toMatchObject([{ body: { date: '2026-03-10' } }])
    })
  })

test('the detailed view lists, filters and opens a site, and is found again as it was left', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/info/load')
  await page.locator('[st=info-mode-select]').click()
  await page.getByRole('option', { name: 'Подробная статистика' }).click()
  const rows = page.getByRole('button', { name: 'от лимита' })
  await expect(rows).toHaveCount(20)
  await expect(rows.first()).toContainText('145,2 CP (121% от лимита)')
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('SHOP-')
  await link(page, 'Информация о сервере').click()
  await expect(link(page, '8.3')).toHaveAttribute('href', '//web3.zorun.example/phpinfo.php?v=83')
  await link(page, 'Нагрузка CP').click()
  await expect(rows).toHaveCount(1)

  await control(request, 'rule', { login, method: 'getSiteStats', status: 404 })
  await rows.click()
  await expect(page.getByRole('dialog')).toContainText('Не удалось загрузить данные')
  await page.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).click()
  await rows.click()
  await expect(page.locator('[st=site-chart] [aria-busy=false]')).toBeVisible()
  const days = page.getByRole('dialog').getByRole('combobox', { name: 'День' })
  await days.click()
  await expect(page.getByRole('listbox')).toBeVisible()
  await page.mouse.click(5, 5) // closes the list alone
  await days.click()
  await page.getByRole('option', { name: russianDay(-1) }).click()
  await expect(heading(page, 'Суммарная нагрузка за сутки')).toBeVisible()
  expect(await control(request, 'requests', { login, method: 'getSiteStats' })).toHaveLength(2)
})

test('a day that fails after the source has changed says nothing', async ({ page, request, login }) => {
  await signIn(page, login, '/info/load')
  await control(request, 'rule', { login, method: 'getCpDay', status: 404, hold: true })
  await page.getByRole('combobox', { name: 'День' }).click()
  await page.getByRole('option', { name: russianDay(-1) }).click()
  await page.locator('[st=info-source-select]').click()
  await page.getByRole('option', { name: 'Базы данных' }).click()
  await expect
    .poll(() => control(request, 'requests', { login, method: 'getMysqlCpDay' }))
    .toMatchObject([{ body: { date: day(-1) } }])
  await Promise.all([page.waitForResponse(/get_cp_day/), control(request, 'release', { login })])
  await expect(page.locator('.b-chart [aria-busy=false]')).toBeVisible()
  await expect(page.getByText('Не удалось загрузить данные')).toBeHidden()
})

test('the SSH switch of the account page sends the state that is wanted', async ({ page, request, login }) => {
  await control(request, 'customer', { login, isSshEnabled: false })
  await signIn(page, login, '/info/account')
  await page.getByRole('switch', { name: 'SSH-доступ' }).click()
  await seeToast(page, 'SSH-доступ включен')
  await expect(page.getByRole('switch', { name: 'SSH-доступ' })).toBeChecked()
  const asked = await control(request, 'requests', { login, method: 'toggle_ssh_request' })
  expect(asked).toMatchObject([{ body: { status: '1' } }])
})

test('the load that was shown yesterday is not shown as that of today', async ({ page, request, login }) => {
  await page.clock.install()
  await control(request, 'rule', { login, method: 'getGraph', body: { graph: { cp: { days: [[day(-1), 50]] } } } })
  const days = page.getByRole('option')
  async function openDays() {
    await signIn(page, login, '/info/load')
    await page.getByRole('combobox', { name: 'День' }).click()
  }
  await openDays()
  await expect(days).toHaveCount(1)
  await page.clock.setSystemTime(Date.now() + 20 * 3_600_000)
  await openDays()
  await expect(days.nth(1)).toBeVisible()
})

test('a failed load is the error page, but not over the next section', async ({ page, request, login }) => {
  const failure = page.getByText('Раздел временно недоступен')
  await control(request, 'rule', { login, method: 'getServers', status: 404 })
  await signIn(page, login, '/server')
  await expect(failure).toBeVisible()

  await control(request, 'rule', { login, method: 'getGraph', status: 404, hold: true })
  await page.goto('/info')
  await link(page, 'Увеличить лимиты по нагрузке').waitFor()
  await page.getByRole('button', { name: 'Назад' }).click()
  await expect(page).toHaveURL('/main')
  await Promise.all([page.waitForResponse(/get_graph/), control(request, 'release', { login })])
  await expect(link(page, 'Нагрузка за 24 часа')).toBeVisible()
  await expect(failure).toBeHidden()
})

test('the dedicated server shows the pictures of every period without asking again', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/server')
  await expect(page.getByText('ds242')).toBeVisible()
  const statistics = await holdReply(request, login, 'getStatistic')
  await link(page, 'Статистика по нагрузке').click()
  await expect(page.locator('[st=action-loading]')).toBeVisible()
  await statistics.release()
  await expect(page.getByRole('img', { name: 'День' })).toHaveCount(5)

  const asked: string[] = []
  page.on('request', (sent) => asked.push(sent.url()))
  await page.getByRole('button', { name: 'Год' }).last().click()
  await expect(page.getByRole('img', { name: 'Год' })).toHaveCount(5)
  await expect(page.getByRole('img', { name: 'День' })).toHaveCount(0)
  expect(asked.filter((url) => url.includes('server'))).toEqual([])
})
