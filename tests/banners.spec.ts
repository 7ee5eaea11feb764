import type { APIRequestContext, Page } from '@playwright/test'
import type { Banner } from '../src/service-definitions/promoManager.v1'
import { control, expect, signIn, test } from './provider'

const critical = 'banner-system-critical'
const promo = 'banner-system-promo'
const banner = (id: string, slot: string, fields: Partial<Banner> = {}): Banner => ({
  id,
  name: id,
  type: slot === promo ? 'CUSTOM' : 'ERROR',
  slots: [{ name: slot }],
  text_ru: `Текст ${id}`,
  closable: true,
  ...fields,
})

/** Opens the main page of a new account whose provider has these banners and no others. */
async function openWith(
  page: Page,
  request: APIRequestContext,
  login: string,
  banners: Banner[],
  prepare?: () => Promise<unknown>,
) {
  await prepare?.()
  const body = { banner_list: banners }
  const active = { banner_ids: banners.map(({ id }) => id), active_banners: [] }
  await control(request, 'rule', { login, method: 'getBanners', body, times: 20 })
  await control(request, 'rule', { login, method: 'getActiveBanners', body: active, times: 20 })
  await signIn(page, login, '/main')
}
const hits = async (request: APIRequestContext, login: string) =>
  (await control(request, 'requests', { login, method: 'hit' })).map(
    ({ body }) => (body as { entity_id: string }).entity_id,
  )

test('three urgent banners leave no room for a promotion, not even for a moment', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('trouble')
  const conditions = { a: 'true', b: 'info.email || true', c: 'getBlockedIpText()', d: 'true' }
  const urgent = Object.entries(conditions).map(([id, condition]) => banner(id, critical, { condition }))
  await openWith(page, request, login, [banner('promo', promo), ...urgent], async () => {
    await control(request, 'rule', { login, method: 'InfoServiceHttpClient.getInfo', delay: 400 })
    await control(request, 'rule', { login, method: 'getBlockedIpInfo', delay: 1200, times: 5 })
  })
  await expect(page.getByText('Текст c')).toBeVisible()
  await expect(page.getByText('Текст promo')).toBeHidden()
  await expect(page.getByText('Текст d')).toBeHidden()
  await expect.poll(async () => (await hits(request, login)).sort()).toEqual(['a', 'b', 'c'])
})

test('a banner without a text is not shown, and one with gaps keeps none of the others away', async ({
  page,
  request,
  login,
}) => {
  const gaps = { condition: null, text_en: null, buttons: [null] } as unknown as Partial<Banner>
  await openWith(page, request, login, [
    banner('mute', critical, { text_ru: '', text_en: 'English only' }),
    banner('gaps', critical, gaps),
    banner('own', critical, { condition: `customer.login == "${login}"` }),
  ])
  for (const text of ['Текст gaps', 'Текст own']) await expect(page.getByText(text)).toBeVisible()
  await expect(page.locator('[st=banner-mute]')).toHaveCount(0)
})

test('a seen banner does not make the panel ask for the account again', async ({ page, request, login }) => {
  await openWith(page, request, login, [banner('a', critical)])
  await expect(page.getByText('Текст a')).toBeVisible()
  await expect.poll(() => hits(request, login)).toEqual(['a'])
  await page.getByRole('link', { name: 'Домены', exact: true }).click()
  await expect(page).toHaveURL(/domains/)
  await page.goBack()
  await expect(page.getByText('Текст a')).toBeVisible()
  expect(await control(request, 'requests', { login, method: 'getCustomer' })).toHaveLength(1)
})

test('a closed banner stays closed; one that may be seen once stays until the next page', async ({
  page,
  request,
  login,
}) => {
  await openWith(page, request, login, [banner('a', critical), banner('once', critical, { max_views_per_customer: 1 })])
  const closed = page.getByRole('region', { name: 'Текст a' })
  await closed.getByRole('button', { name: 'Закрыть' }).click()
  await expect(closed).toBeHidden()
  await expect(page.getByText('Текст once')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('link', { name: /Файловый менеджер/ })).toBeVisible()
  await expect(page.getByText(/Текст/)).toHaveCount(0)
})

test('links of banners lead into the panel and to web pages only', async ({ page, request, login }) => {
  const button = (url: string) => ({ id: url, text_ru: url, url })
  await openWith(page, request, login, [
    banner('script', critical, { buttons: [button('javascript:alert(1)'), button('//evil.example'), button('/pay')] }),
    banner('outside', critical, { link: 'https://zorun.example/news' }),
    banner('plain', critical, { link: 'ftp://zorun.example/news' }),
  ])
  const script = page.getByRole('region', { name: 'Текст script' })
  await expect(script.getByRole('link')).toHaveText(['//evil.example', '/pay'])
  await expect(script.locator('[target=_blank]')).toHaveText('//evil.example')
  const outside = page.getByRole('link', { name: 'Текст outside' })
  await expect(outside).toHaveAttribute('target', '_blank')
  await expect(outside).toHaveAttribute('rel', 'noopener')
  await expect(page.getByRole('link', { name: 'Текст plain' })).toHaveCount(0)
})

test('a dialog outlives the banner that opened it', async ({ page, request, loginOf }) => {
  const login = loginOf('trouble')
  const allow = (mysqlQuota: number) => control(request, 'customer', { login, plan: { mysqlQuota } })
  await openWith(
    page,
    request,
    login,
    [
      banner('databases', critical, {
        condition: 'isMysqlOversizeLimit()',
        buttons: [{ id: 'x', text_ru: 'Разблокировать адрес', action: 'openUnblockIpModal' }],
      }),
    ],
    () => allow(1000),
  )
  await page.getByRole('button', { name: 'Разблокировать адрес' }).click()
  const dialog = page.getByText('К сожалению, ваш IP-адрес')
  await expect(dialog).toBeVisible()
  await allow(100_000)
  await control(request, 'event', { login, name: 'customer.cp.cache.generate' })
  await expect(page.getByText('Текст databases')).toBeHidden()
  await expect(dialog).toBeVisible()
})

test('a preview shows one banner whatever its conditions, and counts nothing', async ({ page, request, login }) => {
  await signIn(page, login, '/main?preview_banner=dns-changes')
  await expect(page.getByText('Изменения в DNS расходятся по интернету до суток.')).toBeVisible()
  expect(await hits(request, login)).not.toContain('b-501')
})

test('money on its way opens the account again, and the banner about it goes', async ({ page, loginOf }) => {
  const login = loginOf('blocked')
  await signIn(page, login, '/main')
  const banner = page.getByText('Аккаунт заблокирован из-за недостатка средств')
  await expect(banner).toBeVisible()
  await page.getByRole('button', { name: 'Обещанный платеж' }).click()
  await page.getByRole('button', { name: 'Воспользоваться' }).click()
  await expect(page.getByRole('link', { name: /Файловый менеджер/ })).toBeVisible()
  await expect(banner).toBeHidden()
})

test('a blocking shows when the customer comes back from another page', async ({ page, request, login }) => {
  await openWith(page, request, login, [banner('blocked', critical, { condition: 'customer.blocked == "money"' })])
  await page.locator('[st=button-main-ftp]').click()
  await expect(page).toHaveURL('/ftp')
  await page.goBack()
  await expect.poll(() => control(request, 'sockets', { login })).toMatchObject([{ logins: 1 }])
  await control(request, 'customer', { login, blocked: 'money', money: { balance: -1 } })
  await control(request, 'event', { login, name: 'customer.cp.cache.generate' })
  await expect(page.getByText('Текст blocked')).toBeVisible()
})

test('a banner service that never answers keeps no page away; late banners still come', async ({
  page,
  request,
  login,
}) => {
  const body = { banner_list: [banner('b-501', critical)] }
  await control(request, 'rule', { login, method: 'getBanners', body, hold: true })
  await signIn(page, login, '/main')
  await page.locator('[st=button-main-ftp]').click()
  await expect(page).toHaveURL('/ftp')
  await control(request, 'release', { login })
  await expect(page.getByText('Текст b-501')).toBeVisible()
})

test('nor do interface settings that never arrive', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'listSettings', hold: true })
  await signIn(page, login, '/main')
  await expect(page.locator('[st=button-main-ftp]')).toBeVisible()
})

test('buttons under the header open their dialog, and lead on without a page load', async ({
  page,
  request,
  loginOf,
}) => {
  const login = loginOf('trouble')
  const buttons = [
    { id: 'unblock', text_ru: 'Разблокировать адрес', action: 'openUnblockIpModal' },
    { id: 'pay', text_ru: 'К оплате', url: '/pay' },
  ]
  await openWith(page, request, login, [banner('a', 'panel-below-header', { buttons })])
  const loads: unknown[] = []
  page.on('load', (load) => loads.push(load))
  await page.getByRole('link', { name: 'К оплате' }).click()
  await expect(page).toHaveURL('/pay')
  await page.getByRole('button', { name: 'Разблокировать адрес' }).click()
  await expect(page.getByText('К сожалению, ваш IP-адрес')).toBeVisible()
  await expect.poll(() => hits(request, login)).toContain('pay')
  expect(loads).toEqual([])
})

test('a switch of accounts shows the loader alone, and nothing meant for others', async ({
  page,
  request,
  loginOf,
}) => {
  const [login, next] = [loginOf('demo'), loginOf('free')]
  await openWith(page, request, login, [banner('first', 'panel-below-header'), banner('second', critical)])
  await expect(page.getByText('Текст first')).toBeVisible()
  await control(request, 'rule', { login: next, method: 'getCustomer', hold: true })
  await control(request, 'rule', {
    login: next,
    method: 'getActiveBanners',
    body: { banner_ids: ['second'] },
    hold: true,
  })
  await page.getByRole('button', { name: `Меню аккаунта ${login}` }).click()
  await page.getByTitle('Переключиться на аккаунт').filter({ hasText: next }).click()
  await expect.poll(() => control(request, 'requests', { login: next, method: 'getCustomer' })).not.toEqual([])
  await expect(page.getByText(/Ваш аккаунт создается|0,00|Текст/).filter({ visible: true })).toHaveCount(0)
  await control(request, 'release', { login: next, method: 'getCustomer' })
  await expect(page.getByText('Бесплатный хостинг')).toBeVisible()
  await control(request, 'release', { login: next })
  await expect(page.getByText('Текст second')).toBeVisible()
  await expect.poll(() => hits(request, next)).toEqual(['second'])
})
