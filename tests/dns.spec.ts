import type { Page } from '@playwright/test'
import { control, endJobs, expect, holdReply, seeToast, sent, signIn, test } from './provider'
import { act, field, lookAway, press } from './screen'

const chooser = (page: Page) => page.getByRole('combobox', { name: 'Домен', exact: true })
const zone = (page: Page) => page.getByRole('region', { name: 'Подзоны и записи' })
const addForm = (page: Page) => page.getByRole('form', { name: 'Добавление записи' })
const dialog = (page: Page) => page.getByRole('dialog').last()

/** A real click scrolls the page while the menu is still opening, and that closes it. */
async function pick(page: Page, name: string) {
  const option = page.getByRole('option', { name, exact: true })
  await option.dispatchEvent('click')
  await expect(option).toBeHidden()
}
async function choose(page: Page, name: string) {
  await chooser(page).click()
  await chooser(page).fill(name)
  await pick(page, name)
}
async function openZone(page: Page, login: string, name: string) {
  await signIn(page, login, '/dns')
  await choose(page, name)
  await expect(zone(page).getByRole('button', { name, exact: true })).toBeVisible()
}

async function addRecord(page: Page, type: string, values: Record<string, string>, node?: string) {
  const form = addForm(page)
  if (node) await form.getByRole('combobox', { name: 'Домен или подзона' }).fill(node)
  await form.getByRole('combobox', { name: 'Тип записи' }).press('Enter')
  await pick(page, type)
  for (const [label, value] of Object.entries(values)) await field(form, label).fill(value)
  await press(form, 'Добавить')
}

test('a new Cyrillic domain gets a subdomain, mail records and a green lock', async ({ page, request, login }) => {
  const name = `пекарня-${login}.рф`
  await signIn(page, login, '/domains')
  const newDomain = page.getByRole('form', { name: 'Добавить домен или поддомен' })
  for (const added of [name, `заказ.${name}`]) {
    await newDomain.getByRole('combobox', { name: 'Домены и поддомены' }).and(page.locator('input')).fill(added)
    await press(newDomain, 'Добавить')
    await seeToast(page, `${added} успешно добавлен`)
  }

  // By the panel's own links: each section must know what the one before has done.
  const follow = (path: string) => page.locator(`a[href="${path}"]:visible`).first().click()
  await follow('/dns')
  await choose(page, name)
  await expect(zone(page).getByRole('button', { name: `заказ.${name}`, exact: true })).toBeVisible()
  await addRecord(page, 'MX', { 'Почтовый сервер': `почта.${name}` })
  await expect(zone(page)).toContainText(`10 почта.${name}.`)
  await addRecord(page, 'TXT', { 'Текст записи': 'baked=daily' })
  await expect(zone(page)).toContainText('baked=daily')

  await follow('/domains')
  await expect(newDomain).toBeVisible()
  await page.getByRole('textbox', { name: 'Фильтр' }).fill(name)
  const certificateLinks = page.locator('main a[href$="/ssl"]')
  await expect(certificateLinks.filter({ visible: true }).nth(2)).toBeHidden()
  await certificateLinks.first().click()
  await page.getByLabel('Поддомен', { exact: true }).press('Enter')
  await page.getByRole('option', { name: 'Выбрать все' }).dispatchEvent('click')
  await page.keyboard.press('Escape')
  await press(page, 'Установить')
  await seeToast(page, 'Заявка на выпуск сертификата успешно отправлена')

  await follow('/main')
  await follow('/sites')
  const locks = (title: string) =>
    page.getByRole('listitem').filter({ hasText: name }).getByRole('img', { name: title, exact: true })
  await expect(locks("Ожидается SSL Let's Encrypt")).toHaveCount(2)
  await endJobs(request, login)
  await expect(locks("Установлен SSL Let's Encrypt")).toHaveCount(2)
})

test('every type of record can be added to a Cyrillic domain', async ({ page, login }) => {
  await openZone(page, login, `пример-${login}.рф`)
  const srv = { Сервис: '_sip', Протокол: '_tcp', Порт: '5060', 'Целевой сервер': 'sip.a.ru' }
  const cases: [string, Record<string, string>, string, string?][] = [
    ['A', { 'IPv4-адрес': '\u200E192.0.2.7' }, '192.0.2.7'],
    ['AAAA', { 'IPv6-адрес': '2001:db8::7' }, '2001:db8::7'],
    ['CAA', { Значение: 'ca.test' }, '0 issue "ca.test"'],
    ['MX', { 'Почтовый сервер': 'почта.рф' }, '10 почта.рф.'],
    ['SRV', srv, '0 0 5060 sip.a.ru.'],
    ['TXT', { 'Текст записи': 'a=b&c[d]' }, 'a=b&c[d]'],
    ['TXT', { 'Текст записи': 'v=spf1 a\nmx include:b.\nru -\nall' }, 'v=spf1 a mx include:b.ru -all', 'news'],
    ['TXT', { 'Текст записи': 'v=DMARC1; p=none' }, 'v=DMARC1; p=none', '_dmarc'],
    ['NS', { 'DNS-сервер': 'ns.a.ru' }, 'ns.a.ru.', 'Офис'],
    ['CNAME', { 'Каноническое имя': 'edge.a.ru' }, 'edge.a.ru.', `cdn.пример-${login}.рф`],
  ]
  for (const [type, values, line, node] of cases) {
    await addRecord(page, type, values, node)
    await expect(zone(page).getByText(line, { exact: true })).toBeVisible()
  }
  await addRecord(page, 'NS', { 'DNS-сервер': 'NS.a.ru' }, 'офис')
  await expect(addForm(page)).toContainText('Такая NS-запись уже существует')
  await addRecord(page, 'CNAME', { 'Каноническое имя': `CDN.пример-${login}.рф` }, 'cdn')
  await expect(addForm(page)).toContainText('Запись не может указывать на саму себя')
  await addRecord(page, 'TXT', { 'Текст записи': '"v=DMARC1; p=reject"' }, '_dmarc')
  await expect(addForm(page)).toContainText('Запись DMARC уже есть')
})

test('faults stand under their fields, and a conflict is asked about', async ({ page, request, login }) => {
  await openZone(page, login, `shop-${login}.example`)
  await addRecord(page, 'A', { 'IPv4-адрес': '1.2.3' }, 'a b')
  await expect(field(addForm(page), 'IPv4-адрес')).toHaveAccessibleDescription('Укажите значение в формате 0.0.0.0')
  await expect(addForm(page)).toContainText('Некорректное имя подзоны')

  const held = await holdReply(request, login, 'addRecord')
  await addRecord(page, 'TXT', { 'Текст записи': ' first ' }, 'www')
  const text = field(addForm(page), 'Текст записи')
  await held.asked()
  await expect(addForm(page)).toHaveAttribute('inert') // what stands there is what was sent
  await held.release()
  await expect(zone(page).getByText('first', { exact: true })).toBeVisible()
  await text.fill('ad')
  await text.press('ArrowLeft')
  await page.keyboard.insertText('\u200Bb\u200B')
  await page.keyboard.type('c"')
  await expect(text).toHaveValue('abc"d')
  await text.press('Enter')
  await expect(text).toHaveAccessibleDescription('Поле содержит недопустимые символы')

  await addRecord(page, 'A', { 'IPv4-адрес': '192.0.2.9' }, 'cdn')
  await expect(dialog(page)).toContainText('NS или CNAME будут удалены')
  await press(dialog(page), 'Заменить')
  await expect(zone(page).getByText('192.0.2.9')).toBeVisible()
  await expect(zone(page).getByText('edge.cdn.example.')).toBeHidden()
  const added = await sent(request, login, 'addRecord')
  expect(added[0]).toMatchObject({ recordData: { TXTDATA: 'first' } })
  expect(added.map(({ replaceConflict }) => replaceConflict)).toEqual(['false', 'false', 'true'])
})

test('only the zone on the screen is written, and a second tab’s record stays', async ({ page, request, login }) => {
  const [slow, name] = [`shop-${login}.example`, `renew-${login}.ru`]
  await openZone(page, login, `gift-${login}.ru`)
  const held = await holdReply(request, login, 'getAllRecords')
  await choose(page, slow)
  await held.asked()
  await expect(page.getByRole('button', { name: /Редактировать подзону/ })).toHaveCount(0)
  await choose(page, name)
  await press(page, `Редактировать подзону: ${name}`)
  await held.release()
  await field(dialog(page), 'IPv4-адрес').fill('192.0.2.50')

  const other = await page.context().newPage()
  await other.goto(page.url())
  await addRecord(other, 'TXT', { 'Текст записи': 'from the second tab' })
  await seeToast(other, 'Запись успешно добавлена')

  await press(dialog(page), 'Сохранить')
  await seeToast(page, `Изменения для ${name} будут применены`)
  await expect(zone(page)).toContainText('192.0.2.50')
  await expect(zone(page)).toContainText('from the second tab')
  await expect(zone(page)).not.toContainText('198.51.100.17')
  expect((await sent(request, login, 'updateZone')).map(({ fqdn }) => fqdn)).toEqual([name])
})

test('nothing can be edited without the records', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'getAllRecords', body: { code: 'INTERNAL_ERROR' } })
  await signIn(page, login, '/dns')
  await expect(zone(page)).toContainText('Не удалось загрузить данные')
  await expect(addForm(page)).toBeHidden()
  await press(zone(page), 'Повторить')
  await expect(addForm(page)).toBeVisible()
})

test('a subzone is added from templates, edited, reset and deleted', async ({ page, login }) => {
  const name = `лавка.renew-${login}.ru`
  await openZone(page, login, `renew-${login}.ru`)
  await press(page, 'Добавить подзону')
  await field(dialog(page), 'Имя подзоны:').fill('Лавка')
  await dialog(page).getByLabel('Выбор шаблона для MX-записей').check()
  await press(dialog(page), 'Yandex')
  await dialog(page).getByLabel('Web-master: проверка прав').check()
  await field(dialog(page), 'Verification code:').fill('c0de\u200B')
  await press(dialog(page), 'Добавить')
  await expect(zone(page)).toContainText(
    /лавка.*198\.51\.100\.17.*mx\.yandex\.net.*spf1.*google-site-verification=c0de/s,
  )

  await press(page, `Редактировать подзону: ${name}`)
  const policy = field(dialog(page), 'Текст записи').last()
  for (const text of ['v=DMARC1; p=none', 'v=DMARC1; p=reject']) {
    await press(dialog(page), 'Добавить запись TXT')
    await policy.fill(text)
  }
  await press(dialog(page), 'Сохранить')
  await expect(policy).toHaveAccessibleDescription(/Запись DMARC уже есть/)
  await press(dialog(page), 'Удалить запись: TXT v=DMARC1; p=reject')
  await field(dialog(page), 'IPv4-адрес').fill('0.0.0.0')
  await press(dialog(page), 'Сохранить')
  await expect(field(dialog(page), 'IPv4-адрес')).toHaveAccessibleDescription('Укажите значение в формате 0.0.0.0')
  await field(dialog(page), 'IPv4-адрес').fill('')
  await field(dialog(page), 'IPv4-адрес').press('Enter')
  await expect(field(dialog(page), 'IPv4-адрес')).toHaveAccessibleDescription('Укажите значение в формате 0.0.0.0')
  await dialog(page).getByRole('radio', { name: 'CNAME', exact: true }).check()
  await field(dialog(page), 'Каноническое имя').fill(name)
  await press(dialog(page), 'Сохранить')
  await expect(dialog(page)).toContainText('Запись не может указывать на саму себя')
  await dialog(page).getByRole('radio', { name: 'NS', exact: true }).check()
  await expect(dialog(page)).toContainText('кроме NS будут удалены')
  await press(dialog(page), 'Сохранить')
  await expect(dialog(page)).toContainText('Нельзя сохранить пустой список')
  await field(dialog(page), 'DNS-сервер').fill('ns.a.ru')
  await press(dialog(page), 'Сохранить')
  await seeToast(page, 'Для подзоны лавка были установлены следующие DNS-сервера: ns.a.ru.')
  await expect(zone(page)).not.toContainText('mx.yandex.net')

  await press(page, `Редактировать подзону: ${name}`)
  await press(dialog(page), 'Сбросить настройки подзоны')
  await press(dialog(page), 'Восстановить')
  await seeToast(page, 'Установлены настройки по умолчанию для поддомена лавка')
  await press(page, `Удалить подзону: ${name}`)
  await press(dialog(page), 'Удалить')
  await expect(zone(page)).not.toContainText('лавка')
})

test('a look into another window is no end of a search', async ({ page, login }) => {
  await signIn(page, login, '/dns')
  await chooser(page).fill('shop')
  await lookAway(page)
  await page.keyboard.type('-demo')
  await expect(chooser(page)).toHaveValue('shop-demo')

  // A chosen name is none: the next one takes its place.
  await page.keyboard.press('Enter')
  await expect(zone(page)).toContainText(`shop-${login}.example`)
  await lookAway(page)
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toBe(`shop-${login}.example`)
})

test('a link to a domain that the account lacks says whose zone it opens instead', async ({ page, login }) => {
  await signIn(page, login, '/dns/99999')
  await expect(page.getByText('Домена из ссылки нет на этом аккаунте. Открыт домен')).toBeVisible()
})

test('a page whose domain has left the account offers no other zone', async ({ page, login }) => {
  const name = `renew-${login}.ru`
  await openZone(page, login, name)
  const list = await page.context().newPage()
  await list.goto('/domains')
  await act(list, name, 'Удалить домен')
  await press(dialog(list), 'Удалить домен')
  await expect(page.getByText('Домен не найден')).toBeVisible()
  await expect(addForm(page)).toBeHidden()
})

test('name servers are changed and given back', async ({ page, request, login }) => {
  const name = `пример-${login}.рф`
  await control(request, 'rule', { login, method: 'checkDomainTransferAvailable', body: { code: 50 } })
  await openZone(page, login, `outside-${login}.ru`)
  await seeToast(page, 'Не удалось проверить регистрационные данные домена')
  await choose(page, name)
  await expect(page.getByRole('button', { name: 'Изменить DNS-серверы' })).toBeVisible()

  await page.goto(`${page.url()}?extra=edit-ns`)
  for (const [index, server] of [`ns.${name}`, '', '', ''].entries())
    await field(dialog(page), `DNS ${index + 1}:`).fill(server)
  await expect(page).not.toHaveURL(/extra/)
  await field(dialog(page), 'DNS 1:').press('Enter')
  await expect(dialog(page)).toContainText('Необходимо заполнить 2 или более уникальных NS-сервера')
  await field(dialog(page), 'DNS 2:').fill('ns.other.ru')
  await press(dialog(page), 'Сохранить')
  await expect(dialog(page)).toContainText('Укажите значение в формате 0.0.0.0')
  await field(dialog(page), 'IPv4-адрес').fill('\u200E192.0.2.53')
  await press(dialog(page), 'Добавить DNS-сервер')
  await expect(field(dialog(page), 'DNS 3:')).toBeFocused()
  await field(dialog(page), 'DNS 3:').fill('ns1.zorun.example')
  await press(dialog(page), 'Сохранить')
  await press(dialog(page), 'Удалить и сохранить')
  await seeToast(page, `Для домена ${name} отправлена заявка`)
  const [{ ns }] = await sent(request, login, 'updateDomainNS')
  expect(ns).toEqual([{ name: `ns.${name}`, ip: '192.0.2.53' }, { name: 'ns.other.ru' }])

  const late = await holdReply(request, login, 'getDnsServers')
  await press(page, 'Изменить DNS-серверы')
  await late.asked()
  await control(request, 'rule', { login, method: 'delegateToZorun', lose: true })
  await press(page, 'Делегировать NS Zorun')
  await late.release()
  await expect(page.locator('.v-btn--loading')).toHaveCount(0)
  await expect(dialog(page)).toContainText(`обслуживают ns.${name}, ns.other.ru.`)
  await press(dialog(page), 'Делегировать')
  await seeToast(page, 'DNS-серверы успешно изменены')
  await page.reload()
  await expect(page.getByRole('region', { name: 'Домен', exact: true })).toContainText('ns1.zorun.example')
})

test('an outside service’s TXT record', async ({ page, login }) => {
  const offer = (name: string) => `/dns?${new URLSearchParams({ domain: name, 'add-txt': 'proof=1' })}`
  await signIn(page, login, offer(`<i>my</i>shop-${login}.example`))
  await expect(dialog(page)).toContainText(`отсутствует домен <i>my</i>shop-${login}.example`)

  await page.goto(offer(`https://Склад.shop-${login}.example/`))
  await press(dialog(page), 'Добавить')
  await expect(dialog(page)).toContainText('TXT-запись добавлена')

  await page.goto(offer(`cdn.shop-${login}.example`))
  await press(dialog(page), 'Добавить')
  await expect(dialog(page)).toContainText('CNAME-запись будет удалена')
  await press(dialog(page), 'Заменить запись')
  await press(dialog(page), 'Готово')
  await press(zone(page), `cdn.shop-${login}.example`)
  await expect(zone(page)).toContainText('proof=1')
})

test('a zone’s text is shown, a long one downloaded', async ({ page, login }) => {
  await openZone(page, login, `shop-${login}.example`)
  await press(page, 'Полное содержимое зоны')
  await expect(dialog(page)).toContainText(`$ORIGIN shop-${login}.example.`)
  await press(dialog(page), 'Закрыть')

  await choose(page, `blog-${login}.example`)
  await zone(page).getByRole('textbox', { name: 'Фильтр' }).fill('author499')
  await expect(zone(page).getByRole('listitem')).toHaveCount(1)
  const download = page.waitForEvent('download')
  await press(page, 'Полное содержимое зоны')
  expect((await download).suggestedFilename()).toBe(`blog-${login}.example.txt`)
})
