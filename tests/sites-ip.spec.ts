import type { Page } from '@playwright/test'
import { callCount, chooseInMenu, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, lookAway } from './screen'

const card = (page: Page, last: number) => page.getByRole('region', { name: `198.51.100.${last}` })

async function tickDomain(page: Page, last: number, name: string) {
  const field = card(page, last).getByRole('combobox', { name: 'Домены на этом адресе' })
  await field.click()
  await field.fill(name)
  await chooseInMenu(page, new RegExp(`^${name}`))
  // Clearing the search with a press too many leaves the chosen names alone.
  for (const key of ['ControlOrMeta+a', 'Backspace', 'Backspace', 'Backspace']) await field.press(key)
  await page.getByRole('heading', { level: 1 }).click({ force: true })
}

test('an address is ordered, takes a domain from another one and is released', async ({ page, login }) => {
  await signIn(page, login, '/sites')
  await page.getByRole('link', { name: 'Управление IP-адресами' }).click()
  await button(page, 'Заказать IP-адрес').click()
  await expect(page.getByRole('dialog')).toContainText(/один бесплатный IP-адрес.*Продление на год: 1\s800/)
  await button(page, 'Заказать').click()
  await seeToast(page, 'IP-адрес успешно добавлен')

  const domain = `www.shop-${login}.example`
  await expect(card(page, 90)).toContainText(domain)
  await tickDomain(page, 92, domain)
  await seeToast(page, 'IP-адреса для доменов успешно изменены')
  await expect(card(page, 92)).toContainText(domain)
  await expect(card(page, 90)).not.toContainText(domain)

  await button(page, 'Удалить IP-адрес 198.51.100.92').click()
  await expect(page.getByRole('dialog')).toContainText(domain)
  await button(page, 'Удалить').click()
  await expect(card(page, 92)).toHaveCount(0)
  await button(page, 'Заказать IP-адрес').click()
  await expect(page.getByRole('dialog')).toContainText(/будет списано 1\s800/)
})

test('an order whose reply is lost counts as placed', async ({ page, request, login }) => {
  await signIn(page, login, '/sites/ip')
  await button(page, 'Заказать IP-адрес').click()
  await control(request, 'rule', { login, method: 'add', lose: true })
  await button(page, 'Заказать').click()
  await seeToast(page, 'IP-адрес успешно добавлен')
  await expect(card(page, 92)).toBeVisible()
  await expect(card(page, 93)).toHaveCount(0)
  await expect(page.getByText('Доступно бесплатных IP-адресов')).toHaveCount(0)
})

test('after a lost reply and a failed look no second address is bought unasked', async ({ page, request, login }) => {
  await page.clock.install()
  await control(request, 'rule', { login, method: 'getReservationInfo', times: 99, body: { free: 0, price: 1800 } })
  await signIn(page, login, '/sites/ip')
  await button(page, 'Заказать IP-адрес').click()
  await page.route('**/v1/network/ip', async (route) => {
    const isOrdered = (await callCount(request, login, 'add')) > 0
    await (isOrdered && route.request().method() === 'GET' ? route.fulfill({ status: 500 }) : route.continue())
  })
  await control(request, 'rule', { login, method: 'add', lose: true })
  await button(page, 'Заказать').click()
  await seeToast(page, /./)

  await page.unrouteAll({ behavior: 'wait' })
  await page.clock.fastForward(90_000)
  await button(page, 'Заказать').click()
  await seeToast(page, 'Прошлый запрос принят')
  expect(await control(request, 'requests', { login, method: 'add' })).toHaveLength(1)
})

test('a change made during a save follows it, and a refused one goes back', async ({ page, request, login }) => {
  await signIn(page, login, '/sites/ip/1985110091')
  const held = await holdReply(request, login, 'updateDomainIp')
  await tickDomain(page, 91, `blog-${login}.example`)
  await held.asked()
  await tickDomain(page, 91, `docs-${login}.example`)
  await held.release()
  await expect.poll(() => callCount(request, login, 'updateDomainIp')).toBe(2)
  await page.reload()
  await expect(card(page, 91)).toContainText(new RegExp(`blog-${login}.*docs-${login}`))

  await control(request, 'rule', { login, method: 'updateDomainIp', code: 'DOMAIN_NOT_ALLOWED' })
  await tickDomain(page, 91, `promo-${login}.example`)
  await seeToast(page, 'нельзя перенести')
  await expect(card(page, 91)).not.toContainText('promo-')
})

test('a ticked domain is saved when the customer goes to look at his site', async ({ page, login }) => {
  await signIn(page, login, '/sites/ip/1985110091')
  await card(page, 91).getByRole('combobox', { name: 'Домены на этом адресе' }).click()
  await chooseInMenu(page, `blog-${login}.example`)
  await lookAway(page)
  await seeToast(page, 'IP-адреса для доменов успешно изменены')
})

test('the outgoing address of all sites is set after a question and reset without one', async ({ page, login }) => {
  await signIn(page, login, '/sites/ip')
  const select = page.locator('.v-select').filter({ hasText: 'для всех сайтов' })
  await select.click()
  await chooseInMenu(page, '198.51.100.91')
  await expect(select).toContainText('Не задан')
  await button(page, 'Изменить').click()
  await expect(select).toContainText('198.51.100.91')
  await select.click()
  await chooseInMenu(page, 'Не задан')
  await seeToast(page, 'сброшен')
})
