import type { Page } from '@playwright/test'
import { control, expect, holdReply, pay, seeToast, sent, signIn, test } from './provider'
import { barriersOn, dialog } from './screen'

const openSettings = async (page: Page, domain: string) => {
  await page.getByRole('button', { name: `Настройки домена: ${domain}` }).click()
  await expect(dialog(page).getByText('Режим cgi')).toBeVisible()
}
const choose = async (page: Page, field: string, option: string) => {
  await dialog(page).getByRole('combobox', { name: field }).press('ArrowDown')
  await page.getByRole('option', { name: option, exact: true }).click()
}

test('a domain is bound and set up, and after a reload it is still so', async ({ page, login }) => {
  const name = `promo-${login}.example`
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: 'Прикрепить домен: landing' }).click()
  await dialog(page).getByRole('combobox', { name: 'Выберите домен:' }).fill(name)
  await page.getByRole('option', { name, exact: true }).click()
  await dialog(page).getByRole('button', { name: 'Прикрепить' }).dblclick()
  await expect(page.getByText('Домен успешно прикреплен к сайту landing.')).toBeVisible()
  expect(await sent(page, login, 'linkDomain')).toHaveLength(1)

  const blog = `blog-${login}.example`
  await openSettings(page, blog)
  await choose(page, 'Версия PHP', '8.2')
  await seeToast(page, 'Настройки PHP успешно изменены')
  const redirect = dialog(page).getByRole('switch', { name: 'Редирект с HTTP на HTTPS' })
  await redirect.press('Space')
  await expect(redirect).toBeChecked()

  await page.reload()
  await expect(page.getByText(name)).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: blog }).last()).toContainText('PHP 8.2')
  await openSettings(page, blog)
  await expect(redirect).toBeChecked()
})

test('what changes in another tab shows up without a reload', async ({ page, context, login }) => {
  await signIn(page, login, '/sites')
  const row = page
    .getByRole('listitem')
    .filter({ hasText: `blog-${login}.example` })
    .last()
  await expect(row).toContainText('PHP 7.4')
  const other = await context.newPage()
  await other.goto('/sites')
  await openSettings(other, `blog-${login}.example`)
  const saving = await holdReply(page.request, login, 'updatePhpSettings')
  await choose(other, 'Версия PHP', '8.2')
  await page.evaluate(() => window.dispatchEvent(new Event('focus'))) // the customer doesn't wait for it
  await saving.release()
  await expect(row).toContainText('PHP 8.2')
})

test('a new site is refused for reasons that the field names, and the form closes at the limit', async ({
  page,
  login,
}) => {
  await control(page.request, 'customer', { login, plan: { sites: 9 } })
  await signIn(page, login, '/sites')
  const field = page.getByRole('combobox', { name: 'Имя сайта' })
  for (const [name, complaint] of [
    ['', 'Имя сайта может содержать только символы английского алфавита и символы "-", ".", "_"'],
    ['сайт', 'Имя сайта может содержать только символы английского алфавита и символы "-", ".", "_"'],
    ['a'.repeat(65), 'Слишком длинное имя сайта'],
    ['.git', 'Невозможно создать сайт с таким названием'],
    ['landing', 'Сайт с таким именем уже существует'],
  ] as const) {
    await field.fill(name)
    await field.press('Enter')
    await expect(page.getByText(complaint)).toBeVisible()
  }
  await field.fill('backup ')
  await field.press('Enter')
  await expect(page.getByText('Сайт успешно добавлен')).toBeVisible()
  await expect(page.getByText('Превышен лимит сайтов')).toBeVisible()
  await expect(field).toBeHidden()

  await page.getByRole('button', { name: 'Удалить сайт: backup' }).click()
  await dialog(page).getByRole('button', { name: 'Удалить сайт' }).click()
  await expect(field).toBeVisible()
})

test('PHP directives go into the CGI mode only when asked, come back, and their values hold "="', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/sites')
  await openSettings(page, `blog-${login}.example`)
  const cgi = dialog(page).getByRole('switch', { name: 'Режим cgi' })
  const saved = () => sent(page, login, 'updatePhpSettings')
  const own = [
    { name: 'memory_limit', value: '512M' },
    { name: 'display_errors', value: 'Off' },
  ]
  await cgi.click()
  await expect(dialog(page).getByRole('alert')).toContainText('display_errors = Off')
  expect(await saved()).toEqual([])
  await dialog(page).getByRole('button', { name: 'Удалить и продолжить' }).click()
  await expect(cgi).toBeChecked()
  await cgi.click()
  await expect(cgi).not.toBeChecked()
  expect(await saved()).toMatchObject([{ user_php_directive: [] }, { cgi_enabled: false, user_php_directive: own }])

  await dialog(page).getByRole('button', { name: 'Редактор директив PHP' }).click()
  await dialog(page).getByRole('button', { name: 'Добавить директиву' }).click()
  const fields = dialog(page).getByRole('combobox', { name: 'Директива PHP' })
  const field = fields.last()
  await field.pressSequentially('include_path=')
  await expect(field).toHaveValue('include_path = ')
  await field.pressSequentially(' = .:/lib?a=b') // as it stands in every manual
  await fields.first().fill('memory_limit = 1.5G')
  await fields.first().press('Tab')
  await expect(dialog(page).getByText('Введите корректное значение директивы')).toBeVisible()
  await dialog(page).getByRole('button', { name: 'Применить', exact: true }).click()
  await expect(dialog(page).getByText('Введите корректное значение директивы')).toBeVisible()
  await fields.first().fill('memory_limit = 1G')
  await fields.first().press('Enter')
  await expect(dialog(page).getByText('Версия PHP').last()).toBeVisible()
  expect((await saved()).at(-1)).toMatchObject({
    php_version: '7.4',
    user_php_directive: [{ value: '1G' }, own[1], { name: 'include_path', value: '.:/lib?a=b' }],
  })
})

test('Redis starts after the customer has seen its price and paid, and stays on when its only site leaves it', async ({
  page,
  loginOf,
}) => {
  const login = loginOf('company')
  await control(page.request, 'customer', { login, money: { balance: 0 } })
  await page.clock.install()
  await signIn(page, login, '/sites')
  await page.getByRole('switch', { name: 'Хранить сессии сайтов в Redis' }).click()
  await expect(dialog(page)).toContainText(/2,00\s₽\/день/)
  expect(await sent(page, login, 'setGlobalRedisSessionStatus')).toEqual([])
  await dialog(page).getByRole('button', { name: 'Закрыть' }).click()

  // Since the settings were opened the service has been removed elsewhere.
  const body = { php_version: '8.3', redis_service: true }
  await control(page.request, 'rule', { login, method: 'getPhpSettings', body })
  await openSettings(page, `blog-${login}.example`)
  await dialog(page).getByRole('switch', { name: 'Хранить сессии в redis' }).click()
  await expect(dialog(page).getByText(/2,00\s₽\/день/)).toBeVisible()
  expect(await sent(page, login, 'setRedisSessionStatus')).toEqual([])
  await dialog(page).getByRole('button', { name: 'Запустить redis' }).click()

  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  const thanks = payment.getByRole('button', { name: 'Понятно, спасибо' })
  await pay(page, login, payment.getByRole('button', { name: /^Оплатить/ }), () =>
    expect(thanks).toBeVisible({ timeout: 500 }),
  )
  await thanks.click()
  await expect(payment).toBeHidden()
  await dialog(page).getByRole('button', { name: 'Запустить redis' }).click()
  await expect(page.getByText('Услуга подключена, выполняется запуск redis')).toBeVisible()
  await expect(dialog(page).getByRole('switch', { name: 'Хранить сессии в redis' })).toBeChecked()
  await dialog(page).getByRole('switch', { name: 'Хранить сессии в redis' }).click()
  await expect(dialog(page)).toContainText('Микросервис Redis останется включенным')
})

test('the profiler buys what the plan lacks, once and at a price that is told', async ({ page, login }) => {
  await control(page.request, 'customer', { login, plan: { sites: 8 } })
  await signIn(page, login, '/sites')
  const open = () => page.getByRole('button', { name: `Профилировщик: blog-${login}.example` }).click()
  await open()
  await expect(dialog(page)).toContainText(/Сайты: \+1 шт\..*1,60\s₽\/день/s)
  await control(page.request, 'rule', { login, method: 'enableProfiler', code: 'INVALID_DOMAIN' })
  await dialog(page).getByRole('button', { name: 'Добавить и включить профилировщик' }).click()
  await seeToast(page, 'Лимиты тарифа увеличены, его стоимость изменилась')
  await expect(page.getByText('Для этого домена профилировщик недоступен.')).toBeVisible()

  await dialog(page).getByRole('button', { name: 'Закрыть' }).click()
  await open()
  await dialog(page).getByRole('button', { name: 'Включить профилировщик', exact: true }).click()
  await expect(dialog(page).getByText('Интерфейс устанавливается.')).toBeVisible()
  await expect(dialog(page).getByRole('button', { name: 'Отключить профилировщик' })).toBeVisible()
  expect(await sent(page, login, 'commitPlan')).toHaveLength(1)
})

test('a purchase whose reply is lost is not made again, and nothing is offered without its price', async ({
  page,
  login,
}) => {
  await control(page.request, 'customer', { login, plan: { sites: 8 } })
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: `Профилировщик: blog-${login}.example` }).click()
  const buy = dialog(page).getByRole('button', { name: 'Добавить и включить профилировщик' })
  await expect(buy).toBeVisible()
  await control(page.request, 'rule', { login, method: 'calculatePlanOptions', status: 500, times: 2 })
  await buy.click()
  await seeToast(page, 'Не удалось узнать цену, и заказ не отправлен')
  await control(page.request, 'rule', { login, method: 'commitPlan', lose: true })
  await control(page.request, 'rule', { login, method: 'enableProfiler', code: 'INVALID_DOMAIN' })
  await buy.click()
  await seeToast(page, 'Для этого домена профилировщик недоступен')

  await control(page.request, 'rule', { login, method: 'enableProfiler', code: 'OUT_OF_QUOTA' })
  await control(page.request, 'rule', { login, method: 'calculatePlanOptions', body: {}, times: 2 })
  const enable = dialog(page).getByRole('button', { name: 'Включить профилировщик', exact: true })
  await enable.click()
  await seeToast(page, 'Что-то пошло не так')
  await enable.click()
  await expect(dialog(page).getByRole('button', { name: 'Отключить профилировщик' })).toBeVisible()
  expect(await sent(page, login, 'commitPlan')).toHaveLength(1)
})

test('the profiler asks for the money that its options lack, and goes on once it is there', async ({ page, login }) => {
  await control(page.request, 'customer', { login, plan: { sites: 8 }, money: { balance: 0 } })
  await page.clock.install()
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: `Профилировщик: blog-${login}.example` }).click()
  const enable = page.getByRole('button', { name: 'Добавить и включить профилировщик' })
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await enable.click()
  await payment.getByRole('button', { name: 'Закрыть' }).click()
  await enable.click()
  expect(await sent(page, login, 'enableProfiler')).toEqual([])
  await pay(page, login, payment.getByRole('button', { name: /^Оплатить/ }), () =>
    expect(page.getByRole('button', { name: 'Отключить профилировщик' })).toBeVisible({ timeout: 500 }),
  )
  expect(await sent(page, login, 'commitPlan')).toHaveLength(3)
})

test('what was bought elsewhere since the profiler made its offer is not bought again', async ({ page, login }) => {
  await control(page.request, 'customer', { login, plan: { sites: 8 } })
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: `Профилировщик: blog-${login}.example` }).click()
  await expect(dialog(page)).toContainText('Сайты: +1')
  await control(page.request, 'customer', { login, plan: { sites: 9 } })
  await dialog(page).getByRole('button', { name: 'Добавить и включить профилировщик' }).click()
  await expect(dialog(page).getByRole('button', { name: 'Отключить профилировщик' })).toBeVisible()
  expect(await sent(page, login, 'commitPlan')).toEqual([])
})

test('what is typed is what is bound and saved', async ({ page, login }) => {
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: 'Прикрепить домен: landing' }).click()
  const field = dialog(page).getByRole('combobox', { name: 'Выберите домен:' })
  const name = `promo-${login}.example`
  await expect(field).not.toHaveValue(name)
  await expect(field).toBeFocused()
  await page.keyboard.type('nothing.example')
  await expect(field).toHaveValue('nothing.example')
  await field.press('Tab')
  await dialog(page).getByRole('button', { name: 'Прикрепить' }).press('Enter')
  await expect(dialog(page).getByText('Домен nothing.example недоступен')).toBeVisible()
  await field.fill(name)
  for (const key of ['Enter', 'Tab', 'Enter']) await page.keyboard.press(key)
  await expect(dialog(page)).toBeHidden()
  await expect(page.getByRole('listitem').filter({ hasText: 'landing' }).first()).toContainText(name)

  await openSettings(page, `blog-${login}.example`)
  await dialog(page).getByRole('combobox', { name: 'Версия PHP' }).pressSequentially('8.1')
  await page.keyboard.press('Enter')
  await seeToast(page, 'Настройки PHP успешно изменены')
  expect(await sent(page, login, 'updatePhpSettings')).toMatchObject([{ php_version: '8.1' }])
})

test('directives applied while a version is being saved leave that version', async ({ page, login }) => {
  await signIn(page, login, '/sites')
  await openSettings(page, `blog-${login}.example`)
  const saving = await holdReply(page.request, login, 'updatePhpSettings')
  await choose(page, 'Версия PHP', '8.2')
  await dialog(page).getByRole('button', { name: 'Редактор директив PHP' }).click()
  await dialog(page).getByRole('combobox', { name: 'Директива PHP' }).first().fill('memory_limit = 1G')
  await dialog(page).getByRole('button', { name: 'Применить', exact: true }).click()
  await expect(dialog(page).getByRole('button', { name: 'Закрыть' })).toBeDisabled()
  await saving.release()
  await expect(dialog(page).getByText('Режим cgi')).toBeVisible()
  expect((await sent(page, login, 'updatePhpSettings')).at(-1)).toMatchObject({
    php_version: '8.2',
    user_php_directive: [{ value: '1G' }, {}],
  })
})

test('a domain is found among 300 sites', async ({ page, loginOf }) => {
  await signIn(page, loginOf('agency'), '/sites')
  const field = page.getByRole('textbox', { name: 'Сайт или домен' })
  await expect(page.getByText('client1.example').first()).toBeVisible()
  await field.fill('sochi.client281')
  await expect(page.getByRole('heading', { level: 3 })).toHaveText(['client281.example'])
})

test('a shell that ends at once is not started for ever', async ({ page, login }) => {
  await control(page.request, 'customer', { login, isSshEnabled: true })
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: 'Открыть терминал' }).click()
  const frame = page.locator('iframe')
  await expect(frame.contentFrame().getByText('Zorun demo shell')).toBeVisible()
  for (let time = 0; time < 3; time++) {
    const before = await frame.getAttribute('src')
    await frame.contentFrame().getByRole('textbox').fill('exit')
    await frame.contentFrame().getByRole('textbox').press('Enter')
    if (time < 2) await expect(frame).not.toHaveAttribute('src', before!)
  }
  await expect(page.getByText('Сессия завершена')).toBeVisible()
  await page.getByRole('button', { name: 'Открыть снова' }).click()
  await expect(frame.contentFrame().getByText('Zorun demo shell')).toBeVisible()

  const running = await frame.getAttribute('src')
  await page.evaluate('CP.$app.$router.push("/sites/no/where")')
  await expect(page.getByText('Такой страницы не существует.')).toBeVisible()
  await expect(frame).toHaveAttribute('src', running!)
})

test('a shell that begins anew leaves the focus to whoever types into the page', async ({ page, login }) => {
  await control(page.request, 'customer', { login, isSshEnabled: true })
  await signIn(page, login, '/sites')
  await page.getByRole('button', { name: 'Открыть терминал' }).click()
  const frame = page.locator('iframe')
  await expect(frame).toBeFocused()
  const ended = await frame.getAttribute('src')
  const field = page.getByRole('combobox', { name: 'Имя сайта' })
  await field.focus()
  await frame
    .contentFrame()
    .locator('body')
    .evaluate(() => parent.postMessage({ message: 'status_restart' }, '*'))
  await expect(frame).not.toHaveAttribute('src', ended!)
  await expect(frame.contentFrame().getByText('Zorun demo shell')).toBeVisible()
  await expect(field).toBeFocused()
})

test('the section is sound on a phone, in the dark and in English', async ({ page, login }) => {
  await page.emulateMedia({ colorScheme: 'dark' })
  await page.context().addCookies([{ name: 'zorun_language', value: 'en', domain: 'localhost', path: '/' }])
  await page.setViewportSize({ width: 360, height: 780 })
  await signIn(page, login, '/sites')
  const check = async (part: string) => {
    expect(await barriersOn(page, part)).toEqual([])
    expect(await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)).toBeLessThanOrEqual(0)
  }
  const menu = (name: string) => page.getByRole('button', { name: `Actions: ${name}`, exact: true })
  await expect(menu('landing')).toBeVisible()
  await check('main')
  for (const [row, entry, content] of [
    [`blog-${login}.example`, 'Domain settings', 'Redirect from HTTP to HTTPS'],
    [`blog-${login}.example`, 'Profiler', 'Turn on profiler'],
    [`blog-${login}.example`, 'Unlink domain', 'no longer be available at this address'],
    [`shop-${login}.example`, 'Delete site', 'Delete along with the FTP accounts'],
    ['landing', 'Link domain', 'within 10 minutes'],
  ] as const) {
    await (entry === 'Delete site' ? menu(row).first() : menu(row).last()).press('Enter')
    await page.getByRole('menuitem').filter({ hasText: entry }).last().click()
    await expect(dialog(page).getByText(content)).toBeVisible()
    await check('[role=dialog]')
    await dialog(page).getByRole('button', { name: 'Close' }).click()
    await expect(dialog(page)).toBeHidden()
  }
})
