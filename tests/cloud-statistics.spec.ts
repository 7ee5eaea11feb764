import type { Page } from '@playwright/test'
import { control, expect, holdReply, seeToast, signIn, test } from './provider'

const chartsOf = (page: Page) => page.locator('[st=cloud-stats-chart-block]')
const loadingOf = (page: Page) => page.locator('.b-chart [aria-busy=true]')
const emptyOf = (page: Page) => page.getByText('Н/Д')

test('the address names period and chart; the charts refresh, and leave when the server is gone', async ({
  page,
  request,
  login,
}) => {
  await page.clock.install()
  await signIn(page, login, '/cloud/servers/shop-api/stats?chartsPeriod=2#network')
  await expect(page).toHaveTitle(/^Статистика \| shop-api \| Облачные/)
  await expect(chartsOf(page)).toHaveCount(7)
  await expect(loadingOf(page)).toHaveCount(0)
  await expect(page.getByRole('heading', { name: 'Трафик' })).toBeInViewport()
  const asked = await control(request, 'requests', { login, method: 'getCpu' })
  expect(new Set(asked.map(({ url }) => /period=\w+/.exec(url)?.[0]))).toEqual(new Set(['period=WEEK']))

  await control(request, 'rule', { login, method: 'getCpu', status: 404 })
  await page.clock.fastForward(61_000)
  await expect(page).not.toHaveURL(/stats/)
})

test('only the chosen period is ever drawn', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'getDisk', status: 400 })
  await signIn(page, login, '/cloud/servers/shop-api/stats')
  await seeToast(page, 'Не удалось загрузить данные')
  await expect(emptyOf(page)).toHaveCount(7)
  await page.getByRole('button', { name: 'За сутки' }).click()
  await expect(loadingOf(page).or(emptyOf(page))).toHaveCount(0)

  const held = await holdReply(request, login, 'getCpu')
  const memory = page.waitForResponse(/statistic\/memory/)
  await page.getByRole('button', { name: 'За неделю' }).click()
  await held.asked()
  await memory // it would take the refusal that the month is to get
  await control(request, 'rule', { login, method: 'getMemory', status: 400 })
  await page.getByRole('button', { name: 'За месяц' }).click()
  await expect(emptyOf(page)).toHaveCount(7)
  await held.release()
  await expect(emptyOf(page)).toHaveCount(7)
})

test('an unknown server is not found, and the process list leads to the charts', async ({ page, login }) => {
  await signIn(page, login, `/cloud/servers/${encodeURIComponent('x" OR slug="shop-api')}/stats`)
  await expect(page.getByText('Такого облачного сервиса не существует')).toBeVisible()
  await page.goto('/cloud/servers/no-metrics/stats/process-list')
  await expect(page.getByRole('heading', { name: 'Статистика no-metrics' })).toBeVisible()
  await expect(emptyOf(page)).toHaveCount(7)
})
