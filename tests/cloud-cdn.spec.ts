import type { Page } from '@playwright/test'
import { chooseInMenu, control, endJobs, expect, holdReply, seeToast, sent, signIn, test } from './provider'
import { button, pressInDialog } from './screen'

const setting = (page: Page, name: string) => page.getByRole('switch', { name })
const field = (page: Page, name: string) => page.getByRole('combobox', { name, exact: true }).last()

test('a resource before a bucket: quick changes all stay, also those of another tab, and both purges arrive', async ({
  page,
  context,
  request,
  login,
}) => {
  const calls = (method: string) => control(request, 'requests', { login, method })
  await signIn(page, login, '/cloud/s3/documents')
  const connect = page.getByRole('link', { name: 'Подключить' })
  await connect.waitFor()
  // On a slow line the form comes before the buckets.
  const buckets = await holdReply(request, login, 'CloudServiceHttpClient.getList', 6)
  await connect.click()
  await page.getByLabel('Название', { exact: true }).fill('papers')
  await buckets.release()
  await expect(page.getByText('Хранилище приватное')).toBeVisible()
  await field(page, 'Поддомены').fill(`client1.studio-${login}.ru`)
  await field(page, 'Поддомены').blur()
  await button(page, 'Создать CDN-ресурс').click()
  await expect(page.getByRole('dialog').getByRole('link', { name: 'shop-static' })).toBeVisible()
  await pressInDialog(page, 'Закрыть')
  await page.locator('.v-chip__close').click()
  await button(page, 'Создать CDN-ресурс').click()
  await expect(page).toHaveURL(/\/cloud\/cdn\/list\/papers\?source=/)
  await expect(page.getByRole('link', { name: 'documents' })).toBeVisible()
  await expect(page.getByText('Хранилище приватное')).toBeVisible()
  await endJobs(request, login)

  await page.getByRole('main').getByRole('link', { name: 'Настройки', exact: true }).click()
  const first = await holdReply(request, login, 'changeSetting')
  for (const name of ['HTTP/3', 'Игнорировать cookie', 'Сжатие GZip']) await setting(page, name).click()
  await first.release()
  await expect(setting(page, 'Сжатие GZip')).not.toBeChecked()
  await control(request, 'rule', { login, method: 'changeSetting', code: 'INVALID_OPTION' })
  await setting(page, 'Доставка по частям').click()
  await seeToast(page, 'Некорректная опция')
  await expect(setting(page, 'Доставка по частям')).not.toBeChecked()

  await setting(page, 'Включить поддержку заголовка CORS').click()
  await field(page, 'Домен').pressSequentially('a.ru,b.ru')
  await pressInDialog(page, 'Применить')
  await expect(page.getByText('a.ru, b.ru')).toBeVisible()
  expect((await calls('changeSetting')).at(-1)!.body).toMatchObject({
    settings: {
      http3_enabled: true,
      ignore_cookie: true,
      gzip_compression: { enable: false },
      content_slice: false,
      cors: { enabled: true, value: ['a.ru', 'b.ru'] },
    },
  })

  const list = 'Изменить: Включить поддержку заголовка CORS'
  await button(page, list).click()
  const other = await context.newPage()
  await other.goto(page.url())
  await button(other, list).click()
  await field(other, 'Домен').pressSequentially('c.ru,')
  await pressInDialog(other, 'Применить')
  await expect(other.getByText('a.ru, b.ru, c.ru')).toBeVisible()
  await other.close()
  await page.getByRole('dialog').getByRole('checkbox').check()
  await pressInDialog(page, 'Применить')
  await expect(page.getByRole('dialog')).toBeHidden()
  expect((await calls('changeSetting')).at(-1)!.body).toMatchObject({
    settings: { cors: { value: ['a.ru', 'b.ru', 'c.ru'], always: true } },
  })

  await button(page, 'Назад').click()
  for (const outcome of ['Кэш успешно очищен', 'Ошибка операции']) {
    await expect(page.getByRole('dialog')).toBeHidden()
    await button(page, 'Очистить кэш').click()
    await pressInDialog(page, 'Очистить кэш')
    await seeToast(page, outcome)
  }
  expect(await calls('purgeAllCache')).toHaveLength(2)
})

test('the dialogs of the settings judge what is typed, and an unsent choice outlasts their saves', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/cdn/list/locked-methods/settings')
  await field(page, 'Поддомены').fill(`client41.studio-${login}.ru`)
  await field(page, 'Поддомены').blur()

  await button(page, 'Изменить: Кэширование на CDN').click()
  const time = page.getByPlaceholder('345600')
  await time.fill('1h')
  await expect(page.getByText('Допускаются только числа')).toBeVisible()
  await expect(button(page, 'Применить')).toBeDisabled()
  await time.fill('0123')
  await expect(time).toHaveValue('123')
  await pressInDialog(page, 'Применить')

  await setting(page, 'Разрешенные HTTP-методы').click()
  await expect(page.getByRole('link', { name: 'тикет-систему' })).toHaveAttribute('target', '_blank')
  await pressInDialog(page, 'Удалить: POST')
  await pressInDialog(page, 'Применить')

  await setting(page, 'Добавить заголовки ответов').click()
  await page.getByPlaceholder('Введите название заголовка').fill('X-Shop')
  await page.getByPlaceholder('Введите значение заголовка').fill('tea and cake ')
  await pressInDialog(page, 'Применить')
  await expect(page.getByRole('dialog')).toBeHidden()

  await setting(page, 'Скрыть заголовки ответов').click()
  const hidden = page.getByRole('dialog').getByRole('combobox', { name: 'HTTP-заголовки' })
  await hidden.last().pressSequentially('Server, Via')
  await pressInDialog(page, 'Применить')
  await expect(page.getByRole('dialog')).toBeHidden()
  expect((await control(request, 'requests', { login, method: 'changeSetting' })).at(-1)!.body).toMatchObject({
    settings: {
      response_headers_hiding_policy: { header: ['Server', 'Via'] },
      caching_time: 123,
      is_allowed_http_methods_locked: true,
      allowed_http_methods: { enable: true, http_method: ['GET', 'HEAD', 'OPTIONS'] },
      static_response_headers: { enable: true, header: [{ name: 'X-Shop', value: ['tea and cake'] }] },
    },
  })

  await field(page, 'Поддомены').fill(`https://www.shop-${login}.example/`)
  await expect(page.getByText(`открывается сайт shop-${login}.example`)).toBeVisible() // a press would take it along
  await field(page, 'Поддомены').clear()
  await button(page, 'Сохранить').click()
  await expect(page.getByText('У домена указаны NS-серверы другого провайдера')).toBeVisible()
})

test('a change whose reply is lost is told as done, and a purge, which is sent only once, as possible', async ({
  page,
  request,
  login,
}) => {
  const lose = (method: string) => control(request, 'rule', { login, method, lose: true })
  await signIn(page, login, '/cloud/cdn/list/no-ssl/settings')
  await lose('changeSetting')
  await setting(page, 'HTTP/3').click()
  await seeToast(page, 'Настройки успешно изменены')
  await field(page, 'Поддомены').fill(`client11.studio-${login}.ru`)
  await field(page, 'Поддомены').blur()
  await lose('changeResourceDomains')
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Домен успешно изменён')
  await button(page, 'Назад').click()
  await button(page, 'Очистить кэш').click()
  await lose('purgeAllCache')
  await pressInDialog(page, 'Очистить кэш')
  await seeToast(page, 'операция могла выполниться')
})

test('the summary leads to the statistics with its periods, but not from its menu', async ({ page, login }) => {
  await signIn(page, login, '/cloud/cdn/list/no-ssl')
  await expect(page.getByRole('link', { name: 'Написать в поддержку' })).toHaveAttribute('href', /prefilledTicket/)
  await button(page, 'Период: За месяц').first().click()
  await chooseInMenu(page, 'За год')
  await expect(button(page, 'Период: За год')).toBeVisible()
  await page.getByRole('heading', { name: 'Количество запросов' }).click()
  await expect(page).toHaveURL(/no-ssl\/stats\?trafficConsumtionPeriod=4&numberOfRequestsPeriod=3#requests$/)
  await expect(button(page, 'За год')).toHaveAttribute('aria-pressed', 'true')
  await page.goBack()
  await expect(page).toHaveURL(/no-ssl$/)

  await page.goto('/cloud/cdn/list/documents/settings')
  await expect(page.getByText('Такого CDN-ресурса не существует')).toBeVisible()
})

test('the list finds a resource by its domain, and steps back when its last page empties', async ({ page, login }) => {
  const rows = page.locator('[st=cloud-cdn-list] > div > ul > li')
  await signIn(page, login, '/cloud/cdn/list')
  await page.getByPlaceholder('Введите имя CDN или домен').fill('client3.studio')
  await expect(rows).toHaveText([/no-ssl/])
  await page.getByPlaceholder('Введите имя CDN или домен').clear()
  await page.locator('.v-pagination').getByText('2').click()
  await button(page, 'Действия: oldest').click()
  await chooseInMenu(page, 'Удалить')
  await page.getByPlaceholder('oldest').fill('oldest')
  await page.getByRole('dialog').getByRole('checkbox').check()
  await pressInDialog(page, 'Удалить')
  await expect(rows).toHaveCount(30)
})

test('a suspended resource can be paid for, also once its sum has come late', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'CdnServiceHttpClient.getPrice', lose: 'content' })
  await signIn(page, login, '/cloud/cdn/list/unpaid-cdn')
  await button(page, 'Пополнить баланс').click()
  await expect(page.getByRole('dialog')).toContainText('Пополнение баланса')
  await expect(page.getByRole('main')).toContainText(/пополните баланс на 150/)
})

test('an order by keyboard: Enter ends an entry and orders nothing; short money asks for the payment', async ({
  page,
  request,
  login,
}) => {
  const orders = () => control(request, 'requests', { login, method: 'CloudServiceHttpClient.create' })
  await control(request, 'customer', { login, money: { balance: 0 } })
  await signIn(page, login, '/cloud/cdn/create')
  await page.getByRole('radio', { name: 'Домен', exact: true }).check()
  await field(page, 'Домен источника').pressSequentially('Пекарня.рф\n')
  await field(page, 'Поддомены').evaluate((input, text) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', text)
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, `CLIENT7.studio-${login}.ru `)
  await field(page, 'Поддомены').pressSequentially(`client8.studio-${login}.ru\n`)
  await page.keyboard.press('Escape')
  await button(page, 'Создать CDN-ресурс').click()
  await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toContainText(/не\sменее 150\sруб/)
  expect(await orders()).toMatchObject([
    {
      body: {
        cdn_params: {
          resource_domain: [`client7.studio-${login}.ru`, `client8.studio-${login}.ru`],
          source_domain: { domain: 'xn--80ajpngj0i.xn--p1ai', source_service_type: 'DOMAIN', source_service_id: '' },
        },
      },
    },
  ])
})

test('the chosen bucket is ordered: neither one that a late list proposes nor the one before a half-typed name', async ({
  page,
  request,
  login,
}) => {
  let release = () => {}
  const known = new Promise<void>((resolve) => (release = resolve))
  await page.route(/filter=type%3D%22CDN%22/, (route) => known.then(() => route.continue()))
  await signIn(page, login, '/cloud/cdn/create')
  const bucket = field(page, 'Хранилище')
  await bucket.fill('shop-images')
  await page.getByRole('option', { name: 'shop-images' }).click()
  const answer = page.waitForResponse(/filter=type%3D%22CDN%22/)
  release()
  await (await answer).finished()
  await expect(bucket).toHaveValue('shop-images')
  await bucket.fill('alb')
  await button(page, 'Создать CDN-ресурс').click()
  await expect(page.getByText('Поле обязательно для заполнения')).toBeVisible()
  await expect(bucket).toBeFocused()
  await page.keyboard.type('album-21') // "album-2" is a name, too
  await button(page, 'Создать CDN-ресурс').click()
  await expect(page).toHaveURL(/\/cloud\/cdn\/list\//)
  const [order] = await sent<{ cdn_params: object }>(request, login, 'CloudServiceHttpClient.create')
  expect(order.cdn_params).toMatchObject({ source_domain: { domain: expect.stringMatching(/^album-21\.s3\./) } })
})
