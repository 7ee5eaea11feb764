import { createHash, randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Download, Page } from '@playwright/test'
import { callCount, chooseInMenu, control, endJobs, expect, holdReply, seeToast, sent, signIn, test } from './provider'
import { act, button, pressInDialog } from './screen'

const files = '/cloud/s3/documents/files'
const rows = (page: Page) => page.getByRole('region', { name: 'Файлы' }).getByRole('listitem')
const tick = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true }).check()
const bigFile = { name: 'big.bin', mimeType: 'application/octet-stream', buffer: Buffer.alloc(5 * 1024 ** 2) }
const textFile = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(`This is ${name}`) })
const digest = (content: Buffer) => createHash('sha1').update(content).digest('hex')

/** "big.bin" passes for 20 times its size: its parts are the smallest that the storage takes. */
function magnifyBigFiles() {
  const sizeOf = Object.getOwnPropertyDescriptor(Blob.prototype, 'size')!.get!
  const scaleOf = ({ name }: File) => (name === 'big.bin' ? 20 : 1)
  Object.defineProperty(File.prototype, 'size', {
    get(this: File) {
      return sizeOf.call(this) * scaleOf(this)
    },
  })
  File.prototype.slice = function (this: File, start = 0, end = this.size) {
    return Blob.prototype.slice.call(this, start / scaleOf(this), end / scaleOf(this))
  }
}

async function rename(page: Page, name: string, to: string) {
  await act(page, name, 'Переименовать')
  await page.getByRole('dialog').getByRole('textbox').fill(to)
  await pressInDialog(page, 'Переименовать')
}

test('a new bucket takes files, gives them back, and is empty when their folder has gone', async ({
  page,
  request,
  login,
}) => {
  const calls = (method: string) => control(request, 'requests', { login, method })
  await page.addInitScript(magnifyBigFiles)
  await signIn(page, login, '/cloud/s3/create')
  await page.getByLabel('Название', { exact: true }).fill('Мой склад.')
  await expect(page.getByText(/-moi-sklad$/)).toBeVisible()
  await button(page, 'Создать хранилище').dblclick()
  await expect(page).toHaveURL(/\/cloud\/s3\/\w+-moi-sklad$/)
  expect(await calls('CloudServiceHttpClient.create')).toHaveLength(1)
  await endJobs(request, login)
  await page.getByRole('link', { name: 'Управление файлами' }).click()

  await button(page, 'Создать папку').click()
  await page.getByLabel('Имя папки').fill('.')
  await pressInDialog(page, 'Добавить')
  await expect(page.getByText('Папка не может называться .')).toBeVisible()
  await page.getByLabel('Имя папки').fill('фото & 100%')
  await pressInDialog(page, 'Добавить')
  await rows(page).getByRole('link', { name: 'фото & 100%' }).click()
  await expect(page.getByText('В этой папке пока нет файлов')).toBeVisible()

  const contents = {
    'big.bin': randomBytes(5.5 * 1024 ** 2),
    'a+b.txt': Buffer.from('small'),
    'empty.txt': Buffer.alloc(0),
  }
  const chosen = Object.entries(contents).map(([name, buffer]) => ({ name, mimeType: '', buffer }))
  await page.locator('input[type=file]').setInputFiles(chosen)
  await expect(rows(page)).toHaveCount(3)
  expect(await calls('UploadPart')).toHaveLength(2)

  const saved: Download[] = []
  page.on('download', (download) => saved.push(download))
  await tick(page, 'Выбрать все')
  await button(page, 'Скачать файлы (3)').click()
  await expect.poll(() => saved.length).toBe(3)
  for (const download of saved)
    expect(digest(readFileSync(await download.path()))).toBe(
      digest(contents[download.suggestedFilename() as 'big.bin']),
    )

  await rename(page, 'a+b.txt', 'отчёт #1.txt')
  await act(page, 'отчёт #1.txt', 'Получить ссылку')
  const link = await page.getByText(/^http.*X-Amz-Expires=3600/).innerText()
  expect(await (await request.get(link)).text()).toBe('small')
  expect((await request.get(link.replace('Expires=3600', 'Expires=3601'))).status()).toBe(403)
  await pressInDialog(page, 'Закрыть')

  await page.getByRole('navigation', { name: 'Путь к папке' }).getByRole('link').click()
  await tick(page, 'фото & 100%')
  await button(page, 'Удалить').click()
  await pressInDialog(page, 'Удалить')
  await expect(page.getByText('В этой папке пока нет файлов')).toBeVisible()
  await button(page, 'Назад').click()
  await expect(page.getByText('0 Б', { exact: true })).toBeVisible()
})

test('odd folders survive a reload, long ones are paged, and a late listing changes nothing', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, files)
  for (const [path, file] of [
    [['100%', 'c#d?e'], 'odd name+.txt'],
    [['a', '(без имени)'], 'b'],
  ] as const) {
    for (const name of path) await rows(page).getByRole('link', { name, exact: true }).click()
    await expect(button(page, `Действия: ${file}`)).toBeVisible()
    await page.reload()
    await expect(button(page, `Действия: ${file}`)).toBeVisible()
    await page.getByRole('link', { name: 'documents' }).click()
  }
  await expect(rows(page)).toHaveCount(10)
  const slow = await holdReply(request, login, 'ListObjectsV2')
  await page.getByRole('link', { name: 'contracts' }).click()
  await slow.asked()
  await page.goBack()
  await page.getByRole('link', { name: 'scans' }).click()
  await expect(rows(page).first()).toHaveAttribute('aria-setsize', '999')
  await slow.release()
  await button(page, 'Загрузить еще').click()
  await expect(rows(page).first()).toHaveAttribute('aria-setsize', '1030')

  await page.reload()
  await page.getByRole('checkbox', { name: 'Выбрать все' }).check()
  await button(page, 'Удалить').click()
  await button(page.getByRole('dialog'), 'Удалить').click()
  await expect(rows(page).first()).toHaveAttribute('aria-setsize', '31') // the rest doesn't hide behind an empty page
})

test('renames overwrite nothing and land after their dialog has closed; what is not deleted stays', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, files)
  for (const [name, taken] of [
    ['readme.txt', 'tagged.txt'],
    ['contracts', 'no-marker'],
  ]) {
    await rename(page, name, taken)
    await expect(page.getByText('Такое имя в этой папке уже занято')).toBeVisible()
    await pressInDialog(page, 'Закрыть')
  }
  await rename(page, 'scans', 'old scans')
  await seeToast(page, 'В папке слишком много файлов')
  await pressInDialog(page, 'Закрыть')
  expect(await control(request, 'requests', { login, method: 'CopyObject' })).toEqual([])

  const copy = await holdReply(request, login, 'CopyObject')
  await rename(page, 'no-marker', 'moved')
  await expect(page.getByText('Удалено 1 файл из 2')).toBeVisible()
  await pressInDialog(page, 'Закрыть')
  await copy.release()
  await seeToast(page, 'Файл переименован')
  await expect(rows(page).getByRole('link')).toHaveText(['100%', 'a', 'contracts', 'moved', 'scans'])

  await page.getByRole('link', { name: 'contracts' }).click()
  await expect(rows(page)).toHaveCount(2)
  await tick(page, 'Выбрать все')
  await button(page, 'Удалить').click()
  await pressInDialog(page, 'Удалить')
  await seeToast(page, 'Не удалось удалить файлы')
  await pressInDialog(page, 'Закрыть')
  await expect(rows(page)).toHaveText([/signed\.txt/])
})

test('a second attempt to rename a folder puts no old file over a newer one', async ({ page, login }) => {
  await signIn(page, login, files)
  await rename(page, 'contracts', 'signed')
  await seeToast(page, 'Не удалось переименовать папку')
  await pressInDialog(page, 'Закрыть')
  await page.getByRole('link', { name: 'signed', exact: true }).click()
  await expect(rows(page)).toHaveCount(2)
  await page.locator('input[type=file]').setInputFiles(textFile('signed.txt'))
  await pressInDialog(page, 'Заменить')
  await seeToast(page, 'Загрузка файлов в хранилище завершена')
  await page.getByRole('navigation', { name: 'Путь к папке' }).getByRole('link').first().click()
  await rename(page, 'contracts', 'signed')
  await expect(page.getByText('Такое имя в этой папке уже занято')).toBeVisible()
})

test('headers are saved only after they were read, and the rest of the metadata stays', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, files)
  await control(request, 'rule', { login, method: 'HeadObject', status: 403 })
  await act(page, 'tagged.txt', 'Настроить метаданные')
  await seeToast(page, 'Не удалось загрузить данные')
  await expect(button(page, 'Сохранить')).toBeHidden()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Повторить|Обновить/ })
    .click()
  const disposition = page.getByRole('combobox', { name: 'Content-Disposition', exact: true }).last()
  await disposition.fill('attachment; filename="отчёт.pdf"')
  await disposition.blur() // its suggestions open over the button
  await expect(page.getByRole('listbox')).toBeHidden()
  await pressInDialog(page, 'Сохранить')
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(await control(request, 'requests', { login, method: 'CopyObject' })).toMatchObject([
    {
      headers: {
        'content-disposition': "attachment; filename*=UTF-8''%D0%BE%D1%82%D1%87%D1%91%D1%82.pdf",
        'content-type': 'text/plain',
        'content-language': 'en',
        'x-amz-meta-author': 'anna',
      },
    },
  ])
})

test("the storage's refusal ends no session, and a failed upload leaves no parts", async ({ page, request, login }) => {
  await page.addInitScript(magnifyBigFiles)
  await signIn(page, login, files)
  await control(request, 'rule', { login, method: 'UploadPart', status: 403 })
  await page.locator('input[type=file]').setInputFiles(bigFile)
  await seeToast(page, 'Загрузка файлов прервалась')
  await expect.poll(() => callCount(request, login, 'AbortMultipartUpload')).toBe(1) // the toast doesn't wait for it
  await page.locator('input[type=file]').setInputFiles(textFile('new.txt'))
  await expect(button(page, 'Действия: new.txt')).toBeVisible()
  await seeToast(page, 'Загрузка файлов в хранилище завершена')
})

test('new keys sign at once, are stored nowhere, and the S3 client loads with the file manager alone', async ({
  page,
  request,
  login,
}) => {
  const scripts: Promise<string>[] = []
  page.on('response', (reply) => reply.url().endsWith('.js') && scripts.push(reply.text()))
  const hasClient = async () => (await Promise.all(scripts)).some((script) => script.includes('AWS4-HMAC'))
  await signIn(page, login, '/cloud/s3/documents')
  await button(page, 'Показать: Secret key').click()
  const secret = await page.getByRole('button', { name: /^[\w-]{40}$/ }).innerText()
  expect(await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))).not.toContain(secret)
  expect(await hasClient()).toBe(false)

  await page.getByRole('link', { name: 'Управление файлами' }).click()
  await expect(rows(page)).toHaveCount(10)
  await button(page, 'Назад').click()
  await page.getByRole('main').getByRole('link', { name: 'Настройки', exact: true }).click()
  await button(page, 'Изменить ключи').click()
  await expect(button(page, 'Сбросить ключи доступа')).toBeDisabled()
  await tick(page, 'Я понимаю, что ключи доступа будут изменены.')
  await control(request, 'rule', { login, method: 'changeAccessKey', lose: true })
  await pressInDialog(page, 'Сбросить ключи доступа')
  await seeToast(page, 'Новые ключи сгенерированы')
  await button(page, 'Назад').click()
  await page.getByRole('link', { name: 'Управление файлами' }).click()
  await expect(rows(page)).toHaveCount(10)
})

test('a part of another name, typed over the linked subdomain, does not unlink it; a whole one replaces it, and the site that loses it is named', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/cloud/s3/documents/settings')
  const name = page.getByRole('combobox', { name: 'Поддомен' }).last()
  async function typeOver(text: string) {
    await name.fill('')
    await name.pressSequentially(text)
    await name.blur()
  }
  await name.click()
  await page.getByRole('option').first().waitFor()
  const lostSite = page.getByText(`Сейчас на www.shop-${login}.example открывается сайт shop-${login}.example.`)
  await typeOver(`www.shop-${login}.example`)
  await expect(lostSite).toBeVisible()
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Домен успешно изменён')
  await expect(lostSite).toBeHidden()
  await typeOver('spb.')
  await expect(name).toHaveValue(`www.shop-${login}.example`)
  await expect(button(page, 'Сохранить')).toBeDisabled()
  await typeOver(`spb.franchise-${login}.example`)
  await button(page, 'Сохранить').click()
  await expect
    .poll(async () => (await sent(page, login, 'changeDomain')).map(({ fqdn }) => fqdn))
    .toEqual([`www.shop-${login}.example`, `spb.franchise-${login}.example`])
})

test('a CORS rule joins those made elsewhere; a used domain names its user; a removal leaves the page', async ({
  page,
  context,
  request,
  login,
}) => {
  async function beginRule(tab: Page, origin: string) {
    await button(tab, 'Добавить правило').click()
    await tab.getByLabel('Разрешённый источник').fill(origin)
    await tab.getByRole('dialog').locator('.v-select').click()
    await chooseInMenu(tab, 'Чтение объектов')
    await tab.keyboard.press('Escape')
  }
  await signIn(page, login, '/cloud/s3/documents/settings')
  await beginRule(page, 'https://one.example.ru')
  const other = await context.newPage()
  await other.goto('/cloud/s3/documents/settings')
  await beginRule(other, '*')
  await pressInDialog(other, 'Сохранить')
  await seeToast(other, 'Настройки CORS сохранены')
  await other.close()
  await page.getByRole('combobox', { name: 'Разрешённые заголовки запроса' }).last().fill('X-One')
  await control(request, 'rule', { login, method: 'changeCors', lose: true })
  await pressInDialog(page, 'Сохранить')
  await expect(page.getByRole('dialog')).toBeHidden()
  expect((await control(request, 'requests', { login, method: 'changeCors' })).at(-1)!.body).toMatchObject({
    cors: [{ fqdn: '*' }, { fqdn: 'https://one.example.ru', access_control_allow_headers: ['X-One'] }],
  })

  await expect(button(page, 'Сохранить')).toBeDisabled()
  await page.getByRole('combobox', { name: 'Поддомен' }).last().fill('client1.')
  await chooseInMenu(page, 'client1.studio')
  await button(page, 'Сохранить').click()
  await expect(page.getByRole('alert').getByRole('link', { name: 'shop-static' })).toBeVisible()

  await page.getByRole('switch', { name: 'Публичный доступ' }).click()
  await expect(page.getByRole('switch', { name: 'Публичный доступ' })).toBeChecked()
  const attached_cdn = { service_id: '1', service_display_name: 'of another device' }
  await control(request, 'rule', {
    login,
    method: 'CloudServiceHttpClient.get',
    body: { service: { s3: { attached_cdn } } },
  })
  await button(page, 'Удалить хранилище').click()
  await expect(page.getByText('CDN-ресурсу of another device станет неоткуда брать файлы')).toBeVisible()
  await page.getByPlaceholder('documents').fill(' documents ')
  await page.getByRole('dialog').getByRole('checkbox').check()
  await control(request, 'rule', { login, method: 'CloudServiceHttpClient.remove', body: {} })
  await pressInDialog(page, 'Удалить')
  await seeToast(page, 'Что-то пошло не так')
  await pressInDialog(page, 'Удалить')
  await seeToast(page, 'Хранилище documents успешно удалено')
  await expect(page).not.toHaveURL(/documents/)
})

test('free days are given up only for a sound form, and then exactly one order goes out', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 5, money: { balance: 5 }, promotions: ['ny2026Banner'] })
  await signIn(page, login, '/cloud/s3/create')
  const banner = page.getByRole('link', { name: /Кешбэк на облачные услуги/ }) // one, and it can be closed
  await banner.locator(':scope + button').click()
  await expect(banner).toBeHidden()
  await page.getByRole('textbox', { name: 'Название', exact: true }).fill('???')
  await button(page, 'Создать хранилище').click()
  await expect(page.getByText('Название должно начинаться с буквы или цифры')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('textbox', { name: 'Название', exact: true }).fill('photos')
  await button(page, 'Создать хранилище').click()
  await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toBeVisible() // a storage costs 0 ₽, yet needs money
  await pressInDialog(page, 'Закрыть')
  await control(request, 'customer', { login, money: { balance: 5000 } })
  await button(page, 'Создать хранилище').click()
  await pressInDialog(page, 'Подтвердить')
  await seeToast(page, 'Запущено создание хранилища')
  expect(await control(request, 'requests', { login, method: 'CloudServiceHttpClient.create' })).toHaveLength(1)
})

test('a blocked account is refused its order and keeps its free days, unless it has just been paid for', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 5, blocked: 'manual' })
  await signIn(page, login, '/cloud/s3/create')
  await button(page, 'Создать хранилище').click()
  await seeToast(page, 'Заказ хранилища недоступен для вашего аккаунта')
  expect(await control(request, 'requests', { login, method: 'FreeDaysServiceHttpClient.clear' })).toHaveLength(0)

  await control(request, 'customer', { login, blocked: 'money', money: { balance: -50 } })
  await page.reload()
  await expect(button(page, 'Создать хранилище')).toBeVisible()
  await control(request, 'customer', { login, money: { balance: 5000 } }) // from another device
  await button(page, 'Создать хранилище').click()
  await expect(page.getByRole('dialog')).toContainText('отмену бесплатного периода')
})

test('an upload that outlasts the file manager shows in it when it is opened again', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, files)
  await expect(rows(page)).toHaveCount(10)
  let send!: () => void
  const sent = new Promise<void>((resolve) => (send = resolve))
  await page.route(/(late|readme)\.txt\?/, (route) => sent.then(() => route.continue()))
  await page.locator('input[type=file]').setInputFiles([textFile('late.txt'), textFile('readme.txt')])
  await pressInDialog(page, 'Заменить')
  await button(page, 'Назад').click()
  await page.getByRole('link', { name: 'Управление файлами' }).click()
  await expect(page.getByText('Идёт загрузка файлов')).toBeVisible()
  await expect(rows(page)).toHaveCount(10)
  await rename(page, 'readme.txt', 'old readme.txt')
  await seeToast(page, 'Загрузка ещё идёт: readme.txt.')
  await pressInDialog(page, 'Закрыть')
  send()
  await expect(button(page, 'Действия: late.txt')).toBeVisible()
  await expect(page.getByText('Идёт загрузка файлов')).toBeHidden()

  // Left before it could ask about a taken name, it takes a free one.
  const names = await holdReply(request, login, 'ListObjectsV2')
  await page.locator('input[type=file]').setInputFiles([textFile('readme.txt'), textFile('more.txt')])
  await button(page, 'Назад').click()
  await names.release()
  await page.getByRole('link', { name: 'Управление файлами' }).click()
  await expect(button(page, 'Действия: readme (1).txt')).toBeVisible()
  await expect(button(page, 'Действия: more.txt')).toBeVisible()
})

test('an upload replaces nothing unasked, and what a reload has cut off is removed on the next visit', async ({
  page,
  request,
  login,
}) => {
  const calls = (method: string) => control(request, 'requests', { login, method })
  await page.addInitScript(magnifyBigFiles)
  await signIn(page, login, files)
  await page.locator('input[type=file]').setInputFiles([textFile('readme.txt'), textFile('new.txt')])
  await expect(page.getByRole('dialog').getByText('readme.txt', { exact: true })).toBeVisible()
  expect(await calls('PutObject')).toEqual([])
  await pressInDialog(page, 'Сохранить оба')
  await expect(button(page, 'Действия: readme (1).txt')).toBeVisible()
  expect((await calls('PutObject')).map(({ body }) => (body as { key: string }).key).sort()).toEqual([
    'new.txt',
    'readme (1).txt',
  ])

  await holdReply(request, login, 'UploadPart')
  const part = page.waitForRequest(/partNumber=1/)
  await page.locator('input[type=file]').setInputFiles(bigFile)
  await part
  const question = page.waitForEvent('dialog')
  const reloaded = page.reload()
  expect((await question).type()).toBe('beforeunload')
  await (await question).accept()
  await reloaded
  await expect.poll(async () => (await calls('AbortMultipartUpload')).length).toBe(1)
})

test('a link that is copied from a dialog left open works for as long as it says', async ({ page, login }) => {
  await page.clock.install()
  await signIn(page, login, files)
  await act(page, 'readme.txt', 'Получить ссылку')
  const link = page.getByText(/^http.*X-Amz-Expires=3600/)
  const earlier = await link.innerText()
  await page.clock.fastForward('02:00:00')
  await expect(link).not.toHaveText(earlier)
})
