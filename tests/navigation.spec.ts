import type { Page } from '@playwright/test'
import { control, expect, seeToast, signIn, test } from './provider'

/** What the page asks the back end for from now on. */
function callsOf(page: Page) {
  const calls: string[] = []
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url())
    if (/^\/v\d+\/|[?&]ajaxj/.test(pathname + search)) calls.push(pathname + search)
  })
  return calls
}
const isCustomerCall = (call: string) => call.includes('get_customer')

test('a visitor with a link into the panel signs in first and arrives where it pointed', async ({ page, login }) => {
  const calls = callsOf(page)
  await page.goto('/settings/security?from=letter')
  await page.getByLabel('Логин').fill(login)
  await page.waitForLoadState('networkidle')
  expect(calls).toEqual([])
  await page.getByLabel('Пароль', { exact: true }).fill('demo-panel')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await expect(page).toHaveURL('/settings/security/auth?from=letter')
  await expect(page.locator('html')).toHaveAttribute('data-app-ready')
  expect(calls.filter(isCustomerCall)).toHaveLength(1)
})

test('the first signed-in page asks once for the customer, the next one does not', async ({ page, login }) => {
  const calls = callsOf(page)
  await signIn(page, login)
  await expect(page).toHaveURL('/main')
  await page.evaluate(() => {
    document.body.insertAdjacentHTML('beforeend', '<a id="plain" href="/main?from=text">plain</a>')
    document.getElementById('plain')!.click()
  })
  await expect(page).toHaveURL('/main?from=text')
  await page.waitForLoadState('networkidle')
  expect(calls.filter(isCustomerCall)).toHaveLength(1)
})

for (const [kind, from, to] of [
  ['cloud', '/', /\/cloud\/\w+\/list$/],
  ['cloud', '/ftp', /\/cloud\/\w+\/list$/],
  ['creating', '/sites', '/main'],
  ['moving', '/domains', '/main'],
  ['blocked', '/ftp', '/main'],
  ['blocked', '/pay', '/pay'],
  ['demo', '/vps/42/settings?a=1', '/cloud/servers/42/settings?a=1'],
  ['demo', '/cloudservices/nothing', '/main'],
] as const)
  test(`${kind}: ${from} opens ${to}`, async ({ page, loginOf }) => {
    await signIn(page, loginOf(kind), from)
    await expect(page).toHaveURL(to)
  })

test('where the provider has closed the servers, the cloud opens with its projects', async ({ page, loginOf }) => {
  await page.route('**/config.js', async (route) => {
    const response = await route.fetch()
    const closing = `window.ZORUN_CONFIG.cloudSections.push('-servers')`
    await route.fulfill({ response, body: `${await response.text()}\n${closing}` })
  })
  await signIn(page, loginOf('cloud'))
  await expect(page).toHaveURL('/cloud/projects/list')
})

test('a balance that can’t be topped up is no link', async ({ page, loginOf }) => {
  await signIn(page, loginOf('moving'), '/main')
  const header = page.getByRole('banner')
  await expect(header.getByLabel(/^Баланс/)).toBeVisible()
  await expect(header.getByRole('link', { name: /^Баланс/ })).toHaveCount(0)
})

test('an account whose money is another login’s has no links to plans and payouts', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, isMasterLogin: false })
  for (const [address, sign] of [
    ['/info/account', 'Ограничения по нагрузке'],
    ['/partnership', 'Рекламные материалы'],
  ] as const) {
    await signIn(page, login, address)
    await expect(page.getByText(sign).first()).toBeVisible()
    await expect(page.locator('[href="/services"], [href="/payout"]')).toHaveCount(0)
  }
})

test('an address without a page says so, keeps the menus and leads back', async ({ page, login }) => {
  await signIn(page, login, '/main')
  await page.goto('/support/moves/nowhere/at/all')
  await expect(page.getByText('Такой страницы не существует.')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Поддержка' })).toBeVisible()
  await page.getByRole('link', { name: 'Перейти на главную' }).click()
  await expect(page).toHaveURL('/main')
  await expect(page.getByText('Такой страницы не существует.')).toBeHidden()
})

test('while the back end is down the first page says so, and opens once it is back', async ({ page, login }) => {
  await control(page.request, 'rule', { login, method: 'getCustomer', times: 20, status: 503 })
  await signIn(page, login, '/main')
  await expect(page.getByRole('heading', { name: 'Раздел временно недоступен' })).toBeVisible()
  await control(page.request, 'reset', { login })
  await signIn(page, login, '/main')
  await expect(page.getByRole('heading', { name: 'Раздел временно недоступен' })).toBeHidden()
})

test('without a line the panel stays where it is; after a deployment it is loaded anew', async ({ page, login }) => {
  await signIn(page, login, '/main')
  await page.locator('html[data-app-ready]').waitFor()
  const dns = page.getByRole('navigation', { name: 'Разделы' }).getByRole('link', { name: 'DNS' })

  await page.route('**/*', (route) => route.abort())
  await dns.click()
  await seeToast(page, 'Не удалось загрузить часть панели')
  await page.unrouteAll()
  await expect(page).toHaveURL('/main')

  let isOld = true
  page.on('request', (request) => (isOld &&= !request.isNavigationRequest()))
  await page.route('**/dist/*.js', (route) => (isOld ? route.fulfill({ status: 404 }) : route.continue()))
  await dns.click()
  await expect(page.getByRole('heading', { name: 'Управление DNS' })).toBeVisible()
  expect(isOld).toBe(false)
})

test('without its settings the panel says that it has not loaded, and sells nothing', async ({ page, login }) => {
  await signIn(page, login, '/main')
  for (const body of ['', 'window.ZORUN_CONFIG = { apiOrigin: "" ']) {
    await page.route('**/config.js', (route) => route.fulfill({ contentType: 'text/javascript', body }))
    await page.goto('/domains/register')
    await expect(page.getByRole('alert')).toContainText('Панель не загрузилась')
    await page.waitForLoadState('networkidle')
    await expect(page.locator('#app')).toBeEmpty()
  }
})

test('the panel does not start inside another page', async ({ page, baseURL }) => {
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(error.message))
  await page.goto('/config.js')
  await page.setContent(`<iframe src="${baseURL}/login"></iframe>`)
  const frame = page.frameLocator('iframe')
  await expect(frame.locator('#app-loader')).toBeVisible()
  await expect.poll(() => errors).toContain('Application Error: Iframe loading is forbidden')
  await page.waitForLoadState('networkidle')
  await expect(frame.locator('#app')).toBeEmpty()
})

test('what the keyboard reaches does not hide behind the header', async ({ page, login }) => {
  await signIn(page, login, '/cloud/network')
  await page
    .getByRole('button', { name: /^Добавить IP/ })
    .last()
    .focus()
  for (let step = 0; step < 25; step++) {
    await page.keyboard.press('Shift+Tab')
    const isHidden = await page.evaluate(() => {
      const [header, focused] = [document.querySelector('header')!, document.activeElement!]
      return focused.getBoundingClientRect().top < header.getBoundingClientRect().bottom
    })
    expect(isHidden).toBe(false)
  }
})
