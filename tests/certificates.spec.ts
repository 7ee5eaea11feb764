/** Free certificates, bought ones and the customer's own. */
import type { Page } from '@playwright/test'
import {
  control,
  correctElsewhere,
  endJobs,
  expect,
  holdReply,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { barriersOn, button, pressInDialog } from './screen'

const install = (page: Page) => button(page, 'Установить').click()
const requested = (page: Page) =>
  page.getByRole('main').getByText('Заявка на выпуск сертификата успешно отправлена', { exact: true })

async function choose(page: Page, label: string, ...options: (string | RegExp)[]) {
  await page.getByLabel(label, { exact: true }).press('Enter')
  await expect(page.getByRole('listbox').locator(':focus')).toBeVisible()
  for (const name of options) await page.getByRole('option', { name }).press('Enter')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('listbox')).toBeHidden()
}

async function agreeToReplace(page: Page) {
  await page.getByLabel('Согласен удалить старый сертификат').check()
  await button(page, 'Продолжить установку').click()
}

const expectAccessible = async (page: Page) =>
  expect(await barriersOn(page, '[st=main-content-domains-page]', 'minor')).toEqual([])

async function openPaid(page: Page, login: string) {
  await setFeatures(page, 'ssl-paid')
  await signIn(page, login, `/domains/studio-${login}.ru/ssl?AlphaSSL&from=mail`)
  await expect(page.getByLabel('Фамилия')).toHaveValue('Klimova')
}

test('a Cyrillic domain gets a free certificate, once, and its lock turns green', async ({ page, request, login }) => {
  const name = `магазин-${login}.рф`
  await signIn(page, login, `/domains/${name}/ssl?AlphaSSL`)
  await expect(page.getByRole('heading', { name: `Сертификат для ${name}` })).toBeVisible()
  await expect(page.getByRole('radio')).toHaveCount(1)
  const held = await holdReply(request, login, 'setLetsencryptSsl')
  await button(page, 'Установить').press('Enter')
  await held.asked()
  await page.keyboard.press('Enter')
  await held.release()
  await expect(requested(page)).toBeVisible()
  expect(await sent(page, login, 'setLetsencryptSsl')).toMatchObject([
    { domain: new URL(`http://${name}`).host, ip: '' },
  ])

  await page.goto('/sites')
  const row = page.getByRole('listitem').filter({ hasText: name }).last()
  await expect(row.getByRole('img', { name: "Ожидается SSL Let's Encrypt" })).toBeVisible()
  await endJobs(request, login)
  await expect(row.getByRole('img', { name: "Установлен SSL Let's Encrypt" })).toBeVisible()
})

test('a free certificate waits for no other service, and none is ordered for who has left', async ({
  page,
  request,
  login,
}) => {
  await setFeatures(page, 'ssl-paid')
  for (const method of ['getSslTypeList', 'loadPersonControls'])
    await control(request, 'rule', { login, method, times: 99, hold: true })
  await signIn(page, login, `/domains/studio-${login}.ru/ssl`)
  const check = await holdReply(request, login, 'checkDomainTransferAvailable')
  await install(page)
  await check.asked()
  await page.getByRole('link', { name: 'Почта', exact: true }).click()
  await expect(page).toHaveURL('/mail')
  await check.release()
  await page.goBack()
  await install(page)
  await expect(requested(page)).toBeVisible()
  expect(await sent(page, login, 'setLetsencryptSsl')).toHaveLength(1)
})

test('the names of the certificate are read anew, and dropping one is told', async ({ page, request, login }) => {
  const domain = `studio-${login}.ru`
  await signIn(page, login, '/domains')
  await page.locator(`a[href="/domains/${domain}/ssl"]`).click()
  await choose(page, 'Поддомен', 'Выбрать все')
  await expect(page.getByText('+41')).toBeVisible()
  await install(page)
  await seeToast(page, 'Максимальное количество поддоменов - 39')
  await choose(page, 'Поддомен', 'Выбрать все', `почта.${domain}`, `client1.${domain}`)
  await install(page)
  await expect(requested(page)).toBeVisible()

  await page.reload()
  await expect(page.getByText('У вас имеются заявки в обработке')).toBeVisible()
  await expect(button(page, 'Установить')).toBeHidden()
  await endJobs(request, login)
  await page.locator('.v-chip', { hasText: 'client1' }).getByRole('button').click()
  await choose(page, 'Поддомен', `client2.${domain}`)
  await expect(page.getByText('В сертификат будут включены только выбранные')).toBeVisible()
  await install(page)
  await agreeToReplace(page)
  await expect(requested(page)).toBeVisible()
  expect((await sent(page, login, 'setLetsencryptSsl'))[1]).toMatchObject({
    subdomains: [`xn--80a1acny.${domain}`, `client2.${domain}`],
  })
})

test('a wildcard asks before it removes a bought certificate, and can be forced', async ({ page, request, login }) => {
  const domain = `shop-${login}.example`
  await signIn(page, login, `/domains/${domain}/ssl`)
  await choose(page, 'Тип сертификата', 'Wildcard-сертификат')
  await choose(page, 'Wildcard-поддомен', 'Никуда не направлять')
  await install(page)
  await button(page, 'Продолжить установку').click()
  await expect(page.getByRole('checkbox', { name: /^Согласен/ })).toHaveAttribute('aria-invalid', 'true')
  expect(await sent(page, login, 'setWildcardLE')).toEqual([])

  const body = { result: 'error', err_code: 2, domains: [{ domains: [domain] }] }
  await control(request, 'rule', { login, method: 'setWildcardLE', body })
  await control(request, 'rule', { login, method: 'addDomain', body: { errors: { [`*.${domain}`]: 1002 } } })
  await agreeToReplace(page)
  await expect(page.getByText('Сертификат может работать некорректно')).toBeVisible()
  await install(page)
  await expect(requested(page)).toBeVisible()
  await expect(page.getByText('но добавить поддомен не удалось')).toBeVisible()
  expect((await sent(page, login, 'setWildcardLE'))[1]).toMatchObject({ domain, ip: '', onlySubdomains: 'true' })
  expect(await sent(page, login, 'addDomain')).toMatchObject([{ list: [`*.${domain}`], linkType: 'none', target: '' }])
})

test('a page left open asks too, when another device has installed a certificate since', async ({ page, login }) => {
  const domain = `shop-${login}.example`
  const body = [{ id: 1, fqdn: domain, ssl_status: 'none' }]
  await control(page.request, 'rule', { login, method: 'loadDomains', body })
  await signIn(page, login, `/domains/${domain}/ssl`)
  await expect(button(page, 'Установить')).toBeVisible()
  await install(page)
  await agreeToReplace(page)
  await expect(requested(page)).toBeVisible()
  // The first press has found out by itself, and issued nothing.
  expect(await sent(page, login, 'checkDomainTransferAvailable')).toHaveLength(2)
  expect(await sent(page, login, 'setLetsencryptSsl')).toHaveLength(1)
})

test('every refusal is explained and leads back to the form', async ({ page, request, login }) => {
  const domain = `renew-${login}.ru`
  await signIn(page, login, `/domains/${domain}/ssl`)
  const domains = [{ ip: '198.51.100.7', domains: [domain] }]
  for (const [body, text] of [
    [{ result: 'error', err_code: 1, domains }, 'обнаружен фишинг'],
    [{ result: 'error', err_code: 2, domains }, 'Измените A-запись на 198.51.100.7 для'],
    [{ result: 'error', err_code: 3, domains }, 'не поддерживается работа для IPv6'],
    [{ result: 'error', err_code: 8, domains }, `Домен ${domain} необходимо делегировать`],
    [{ result: 'error', err_code: -1 }, 'Невозможно выпустить сертификат'],
  ] as const) {
    await control(request, 'rule', { login, method: 'setLetsencryptSsl', body })
    await install(page)
    await expect(page.locator('[st=domains-ssl-check-a-record]')).toContainText(text)
    await expect(page.getByRole('link', { name: 'нашу техническую поддержку' })).toBeVisible()
    await button(page, 'Повторить').click()
  }
  await control(request, 'rule', { login, method: 'setLetsencryptSsl', body: {} })
  await install(page)
  await seeToast(page, 'запрос мог быть принят')
  await control(request, 'rule', { login, method: 'checkDomainTransferAvailable', status: 400 })
  await install(page)
  await seeToast(page, 'Что-то пошло не так')
  await control(request, 'rule', { login, method: 'checkDomainTransferAvailable', body: { code: 50 } })
  await install(page)
  await seeToast(page, 'Не удалось проверить регистрационные данные')
  await control(request, 'rule', { login, method: 'checkDomainTransferAvailable', body: { code: 55 } })
  await install(page)
  await expect(page.getByText('Домен не зарегистрирован.')).toBeVisible()
  expect(await sent(page, login, 'setLetsencryptSsl')).toHaveLength(6)
})

test('pages on which nothing can be ordered', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'getLeSubdomains', status: 500 })
  await signIn(page, login, `/domains/%2A.studio-${login}.ru/ssl`)
  await expect(page.getByText('Не удалось загрузить данные')).toBeVisible()
  await expect(button(page, 'Установить')).toBeHidden()
  await button(page, 'Повторить').click()
  await expect(page.locator('[st=le-install-type-wildcard]')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Установка сертификата' })).toBeDisabled()

  await page.goto(`/domains/%2A.studio-${login}.ru/ssl/install`)
  await expect(page).toHaveURL('/domains')
  await page.goto(`/domains/интернет-магазин-подарков-и-сувениров-${login}.рф/ssl`)
  await expect(page.getByText('превышает 64 символа')).toBeVisible()
  await expect(button(page, 'Установить')).toBeHidden()
  await page.goto('/domains/unknown.ru/ssl')
  await expect(page.getByText('Такой домен не зарегистрирован')).toBeVisible()
})

test('an own certificate goes to the subdomain on the screen, and its key is forgotten', async ({ page, login }) => {
  const fqdn = `client1.studio-${login}.ru`
  const pem = (kind: string, text = 'MIIB') => `-----BEGIN ${kind}-----\n${text}\n-----END ${kind}-----`
  await signIn(page, login, `/domains/${fqdn}/ssl/install`)
  const key = page.getByRole('textbox', { name: 'Приватный ключ' })
  await page.getByRole('textbox', { name: 'Сертификат', exact: true }).fill(pem('CERTIFICATE'))
  await key.fill('no key')
  await page.getByRole('link', { name: 'Каталог сертификатов' }).click()
  await expect(page.locator('.v-chip', { hasText: fqdn })).toBeVisible()
  await page.getByRole('link', { name: 'Установка сертификата' }).click()
  await expect(key).toHaveValue('no key')
  await install(page)
  await expect(page.getByText('Приватный ключ не подходит к сертификату')).toBeVisible()
  await expectAccessible(page)
  await key.fill(pem('PRIVATE KEY'))
  await control(page.request, 'rule', { login, method: 'setSslCertificate', lose: 'content' })
  await install(page)
  await seeToast(page, 'Сертификат успешно установлен')
  await expect(key).toHaveValue('')
  expect((await sent(page, login, 'setSslCertificate'))[1]).toMatchObject({ fqdn, private_key: pem('PRIVATE KEY') })

  // Installed again, for its chain was missing: the one that stands there proves nothing.
  await page.getByRole('textbox', { name: 'Сертификат', exact: true }).fill(pem('CERTIFICATE'))
  await page.getByRole('textbox', { name: 'Цепочка' }).fill(pem('CERTIFICATE', 'MIIC'))
  await key.fill(pem('PRIVATE KEY'))
  await control(page.request, 'rule', { login, method: 'setSslCertificate', status: 500 })
  await install(page)
  await seeToast(page, 'Подтверждения нет')
  await expect(key).not.toHaveValue('')
})

test('a paid certificate is ordered once more after the payment, also of a closed dialog, and then no more', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, money: { balance: 256.22 } })
  await page.clock.install()
  await openPaid(page, login)
  await expect(page).toHaveURL(/ssl\?from=mail$/)
  await expect(page.getByText(/Итого: 2\s900\s₽/)).toBeVisible()
  await expectAccessible(page)
  await choose(page, 'Email для подтверждения', /^hostmaster@/)
  await install(page)
  await expect(page.getByText(`hostmaster@studio-${login}.ru не создан`)).toBeVisible()
  await page.locator('[st=domains-admin-email-not-exist-close]').click()
  await choose(page, 'Email для подтверждения', /^admin@/)
  await install(page)

  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  const accepted = page.getByRole('dialog', { name: 'Заказ принят в обработку' })
  const opened = page.waitForEvent('popup')
  await payment.getByRole('button', { name: /^Оплатить 2\s644/ }).click()
  const bank = await opened
  await expect(payment).toContainText('Ожидаем зачисления')
  await button(payment, 'Закрыть').click()
  await install(page)
  await expect(payment.getByLabel('Сумма')).toHaveValue('2644')
  await button(bank, 'Оплатить').click()
  await endJobs(request, login)
  await expect.poll(() => bank.isClosed()).toBe(true)
  await page.clock.runFor(6000)
  await expect(accepted).toContainText(`admin@studio-${login}.ru`)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('link', { name: 'Вернуться к списку доменов' })).toBeVisible()
  await page.getByRole('radio', { name: /^EV/ }).check() // who has ordered the wrong one can order the right one
  await expect(button(page, 'Установить')).toBeVisible()
  await page.getByRole('radio', { name: /^AlphaSSL(?! W)/ }).check()
  await expect(button(page, 'Установить')).toBeHidden()
  const [, short, again, paid, ...more] = await sent(page, login, 'buySslCertificate')
  expect([again, paid, more]).toEqual([short, short, []])
})

test('what another device has done since, a purchase or a corrected phone, is told before a certificate is paid for', async ({
  page,
  login,
}) => {
  await openPaid(page, login)
  const body = [{ id: 1, fqdn: `studio-${login}.ru`, ssl_status: 'set' }]
  await control(page.request, 'rule', { login, method: 'loadDomains', body, delay: 2000 }) // a slow line
  await install(page)
  await seeToast(page, 'Сертификат уже установлен с другого устройства')
  await correctElsewhere(page, '+79215550110', '+79990001122')
  await install(page)
  await seeToast(page, 'Данные тем временем изменили')
  expect(await sent(page, login, 'buySslCertificate')).toEqual([])
  await install(page)
  const person = { phone: '+79990001122' }
  await expect.poll(() => sent(page, login, 'buySslCertificate')).toMatchObject([{ person }])
})

for (const [choice, ...names] of [
  ['a certificate', /^EV/],
  ['its owner', /^AlphaSSL(?! W)/, 'Организация'],
] as const)
  test(`a company that owns the domain fills the form, also when it comes after the choice of ${choice}`, async ({
    page,
    request,
    login,
  }) => {
    await setFeatures(page, 'ssl-paid')
    const held = await holdReply(request, login, 'loadPersonControls')
    await signIn(page, login, `/domains/global-${login}.com/ssl`)
    for (const name of names) await page.getByRole('radio', { name }).check()
    await held.release()
    await expect(page.getByLabel('Название организации')).toHaveValue('OOO Romashka') // the authority takes no quotes
  })

test('a paid order holds what was typed, and warns against a second one when its answer is lost', async ({
  page,
  request,
  login,
}) => {
  await openPaid(page, login)
  await page.getByLabel('Фамилия').fill('Orlova')
  const person = { hash: 'x', full_name: 'Орлов Олег Ильич', sms_security_phone: { number: '+79990001122' } }
  const body = [{ id: 1, fqdn: `studio-${login}.ru`, person }]
  await control(request, 'rule', { login, method: 'loadPersonControls', body })
  const changed = page.waitForResponse(/get_persons_list/)
  await control(request, 'event', { login, name: 'customer.cp.cache.generate' })
  await changed
  await control(request, 'rule', { login, method: 'buySslCertificate', lose: true })
  const country = page.getByRole('combobox', { name: 'Страна' })
  for (const typed of [' ', 'РФ']) {
    await country.fill(typed)
    await country.press('Tab')
    await expect(country).toHaveValue('Россия')
  }
  await country.fill('США') // the press leaves the field
  await install(page)
  await expect(page.getByRole('alert')).toContainText('заказ мог быть принят') // and nothing that says otherwise
  expect(await sent(page, login, 'buySslCertificate')).toMatchObject([
    { person: { first_name: 'Vera', last_name: 'Orlova', phone: '+79215550110', country: 'US' } },
  ])
})

test('a free address that was ordered for the certificate is chosen, and shown before the order goes out', async ({
  page,
  login,
}) => {
  await openPaid(page, login)
  await choose(page, 'Выделенный IP', /^Приобрести новый/)
  const opened = page.waitForEvent('popup')
  await page.getByRole('link', { name: 'Заказать IP-адрес' }).click()
  const addresses = await opened
  await button(addresses, 'Заказать IP-адрес').click()
  await pressInDialog(addresses, 'Заказать')
  await seeToast(addresses, 'IP-адрес успешно добавлен')
  await addresses.close()
  await install(page) // the list has not been read since
  await seeToast(page, 'Данные тем временем изменили')
  await install(page)
  await expect.poll(() => sent(page, login, 'buySslCertificate')).toMatchObject([{ order: { ip: '198.51.100.92' } }])
})

test('who leaves during a paid order and comes back is told of it before he sends a second one', async ({
  page,
  request,
  login,
}) => {
  await openPaid(page, login)
  const held = await holdReply(request, login, 'buySslCertificate')
  await install(page)
  await held.asked()
  await page.getByRole('link', { name: 'DNS', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Управление DNS' })).toBeVisible()
  await page.goBack()
  await page.getByRole('radio').nth(1).check()
  await install(page)
  await seeToast(page, 'Прошлый заказ с этой страницы остался без ответа')
  await held.release()
  await seeToast(page, 'Заказ SSL принят в обработку')
  expect(await sent(page, login, 'buySslCertificate')).toHaveLength(1)
})
