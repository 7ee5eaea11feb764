import type { Page } from '@playwright/test'
import { callCount, chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { button, field } from './screen'

const row = (page: Page, text: string) => page.locator('[st=cms-installed-list] li').filter({ hasText: text })

async function fillForm(page: Page, login: string, domain: string) {
  await signIn(page, login, '/cms')
  await button(page, 'WordPress').click()
  const domains = page.getByRole('combobox', { name: 'Домен', exact: true })
  await domains.click()
  await domains.fill(domain)
  await chooseInMenu(page, domain)
  await field(page, 'Название сайта').fill('My site')
  await field(page, 'Логин администратора').fill('editor')
  await field(page, 'Пароль администратора').fill('Secret-2026')
}

test('a refused installation, tried again, makes no second site and ends by itself', async ({
  page,
  request,
  login,
}) => {
  const domain = `promo-${login}.example`
  await page.clock.install()
  await fillForm(page, login, domain)
  await page.getByLabel('Задать имя и пароль базы данных').check()
  await field(page, 'Имя базы данных').fill('shop')
  await field(page, 'Пароль базы данных').fill('Xa$&b-77')
  await button(page, 'Установить').click()
  await expect(page.getByRole('dialog')).toContainText('база данных с таким именем уже существует')
  await field(page, 'Имя базы данных').fill('wp ') // as a phone's keyboard leaves it
  await button(page, 'Установить').click()
  await expect(page.getByRole('dialog')).toContainText('Пароль базы данных: Xa$&b-77')
  expect([await callCount(request, login, 'createSite'), await callCount(request, login, 'linkDomain')]).toEqual([1, 1])
  await button(page, 'Хорошо').click()

  await expect(row(page, domain)).toContainText('Устанавливается')
  await endJobs(request, login)
  await page.clock.runFor(5000)
  await seeToast(page, 'CMS WordPress успешно установлена')
  await row(page, domain).getByRole('button', { name: 'Информация о CMS' }).click()
  await expect(page.getByRole('dialog')).toContainText('Пароль администратора: Secret-2026')
  await button(page, 'Удалить').click()
  await expect(page.getByLabel(`Удалить базу данных ${login}_wp`)).toBeChecked()
  await button(page, 'Удалить').click()
  await expect(row(page, domain)).toHaveCount(0)
})

test('a creation and an installation that went unanswered count as done', async ({ page, request, login }) => {
  // In ASCII it is longer than a site's name may be.
  await fillForm(page, login, `интернет-магазин-подарков-и-сувениров-${login}.рф`)
  await control(request, 'rule', { login, method: 'createSite', lose: true })
  await control(request, 'rule', { login, method: 'installCms', lose: true })
  await button(page, 'Установить').click()
  await expect(button(page, 'Хорошо')).toBeVisible()
  expect(await callCount(request, login, 'createSite')).toBe(1)
})

test('a new site is made beside an old one of its name that holds files', async ({ page, request, login }) => {
  const name = `promo-${login}.example`
  await signIn(page, login, '/sites')
  await page.getByRole('combobox', { name: 'Имя сайта' }).fill(name)
  await button(page, 'Создать сайт').click()
  await seeToast(page, 'Сайт успешно добавлен')
  await fillForm(page, login, name)
  await control(request, 'rule', { login, method: 'checkSiteFiles', body: { count: 240, size: 90_000 } })
  await button(page, 'Установить').click()
  await expect(button(page, 'Хорошо')).toBeVisible()
  const created = await control(request, 'requests', { login, method: 'createSite' })
  expect(created.map(({ body }) => body)).toEqual([
    { sitename: name },
    { sitename: name },
    { sitename: expect.stringMatching(/-\d\d$/) },
  ])
})

test('files are warned of before the domain is bound', async ({ page, request, login }) => {
  await fillForm(page, login, `promo-${login}.example`)
  await page.locator('.v-select').filter({ hasText: 'Создать новый сайт' }).locator('.v-field').click()
  await chooseInMenu(page, 'landing/public_html')
  await button(page, 'Установить').click()
  await expect(page.getByRole('dialog')).toContainText('В директории landing/public_html уже есть файлы: 3')
  expect(await callCount(request, login, 'linkDomain')).toBe(0)
  await button(page, 'Все равно установить').click()
  await expect(button(page, 'Хорошо')).toBeVisible()
})

test('a site with a CMS is not offered for another one, although their list came only at the second try', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'rule', { login, method: 'getSitesCms', status: 500 })
  await signIn(page, login, '/cms')
  await button(page, 'WordPress').click()
  await expect(page.getByRole('combobox', { name: 'Домен', exact: true })).toHaveValue(`franchise-${login}.example`)
})

test('no site is overwritten that another tab has given the domain meanwhile', async ({
  page,
  context,
  request,
  login,
}) => {
  const domain = `promo-${login}.example`
  await fillForm(page, login, domain)
  const check = await holdReply(request, login, 'checkSiteFiles')
  await button(page, 'Установить').click()
  await check.asked()
  const other = await context.newPage()
  await other.goto('/sites')
  await button(other, 'Прикрепить домен: landing').click()
  await other.getByRole('combobox', { name: 'Выберите домен:' }).fill(domain)
  await other.getByRole('option', { name: domain, exact: true }).click()
  await button(other, 'Прикрепить').click()
  await seeToast(other, 'Домен успешно прикреплен к сайту landing.')
  await expect(page.locator('.v-select').filter({ hasText: 'landing/public_html' })).toBeVisible()
  await check.release()
  await seeToast(page, 'Домен уже прикреплен к другому сайту')
  expect(await callCount(request, login, 'installCms')).toBe(0)
})

test('nothing closes the dialog of an installation that has begun', async ({ page, request, login }) => {
  await fillForm(page, login, `promo-${login}.example`)
  const held = await holdReply(request, login, 'createSite')
  await button(page, 'Установить').click()
  await held.asked()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Закрыть' })).toHaveCount(0)
  await held.release()
  await expect(button(page, 'Хорошо')).toBeVisible()
})

test('a failed installation is cleared, and an edition that is only sold leads to a ticket', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/cms')
  await row(page, 'Ошибка установки').getByRole('button', { name: 'Информация о CMS' }).click()
  await button(page, 'Удалить').click()
  await seeToast(page, 'CMS успешно удалена')

  await page.locator('.v-select').filter({ hasText: 'Популярные' }).click()
  await chooseInMenu(page, /^Платные/)
  await expect(button(page, 'WordPress')).toHaveCount(0)
  await button(page, 'Amiro.CMS').click()
  const order = page.getByRole('link', { name: 'Заказать через техническую поддержку' })
  await expect(order).toHaveAttribute('href', /^\/support\?prefilledTicket=/)
  await expect(button(page, 'Установить')).toHaveCount(0)
})
