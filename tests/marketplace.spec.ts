/** The catalogue, the software's fields and the access block, as the configurator shows them. */
import type { Page } from '@playwright/test'
import { calls, control, expect, holdReply, seeToast, signIn, test } from './provider'
import { button } from './screen'

const create = '/cloud/servers/create'
const catalogue = `${create}/marketplace`
const checkDomain = 'checkSoftwareRequirements'

const marked = (page: Page, mark: string) => page.locator(`[st="${mark}"]`)
const order = (page: Page) => button(page, 'Создать сервер')
const dialog = (page: Page) => page.getByRole('dialog', { name: 'Каталог приложений' })
const card = (page: Page, name: string) => dialog(page).getByTitle(name, { exact: true }).first()
const back = (page: Page) => dialog(page).getByRole('button', { name: 'Назад' }).click()
const groups = (page: Page) => dialog(page).getByRole('heading', { level: 3 })
const isAt = (page: Page, path: string) => expect(page).toHaveURL((url) => url.pathname === path)

async function take(page: Page, login: string, slug: string) {
  await signIn(page, login, `${catalogue}/software/${slug}`)
  await dialog(page).getByRole('button', { name: 'Выбрать' }).click()
  await expect(dialog(page)).toBeHidden()
}
const picker = (page: Page) =>
  page.locator('.v-autocomplete').filter({ has: marked(page, 'cloud-create-vps-solution-domain-input') })
async function pickDomain(page: Page, name: string) {
  await picker(page).click()
  await marked(page, 'cloud-create-vps-solution-domain-input').fill(name)
  await page.getByRole('option', { name, exact: true }).click()
  await expect(page.getByRole('listbox')).toBeHidden()
}

test('the catalogue walks with the history, and the form behind it stands', async ({ page, login }) => {
  await signIn(page, login, create)
  const name = marked(page, 'input-vps-create-vps-name')
  await name.fill('my-shop')
  await marked(page, 'show-all-apps-button').click()
  await button(page, 'Сайты и CMS').click()
  await isAt(page, `${catalogue}/category/cms`)
  await expect(groups(page)).toHaveText(['Сайты и CMS'])
  await page.goBack()
  await expect(groups(page).first()).toHaveText('Самые популярные')
  await page.goBack()
  await expect(dialog(page)).toBeHidden()
  await expect(name).toHaveValue('my-shop')

  await page.goForward()
  await dialog(page).getByRole('textbox').fill('git')
  await isAt(page, `${catalogue}/search/git`)
  await expect(groups(page)).toHaveText(['Свой фильтр'])
  await card(page, 'Gitea').click()
  await isAt(page, `${catalogue}/software/gitea`)
  await back(page)
  await isAt(page, `${catalogue}/search/git`)
  await expect(card(page, 'Gitea')).toBeFocused()
  await page.keyboard.press('Enter')
  await dialog(page).getByRole('button', { name: 'Выбрать' }).click()
  await isAt(page, create)
  await expect(button(page, 'Gitea')).toHaveAttribute('aria-pressed', 'true')
  await expect(name).toHaveValue('my-shop')
  await marked(page, 'common-back-button').click()
  await isAt(page, '/cloud/create')
})

test('the licence that was clicked is the one taken; what is unavailable cannot be', async ({ page, login }) => {
  await signIn(page, login, `${catalogue}/software/unknown`)
  await card(page, 'Joomla').click()
  await expect(dialog(page).getByRole('button', { name: 'Выбрать' })).toBeDisabled()
  await back(page)
  await card(page, 'Debian 12').click()
  await expect(dialog(page)).toContainText('пока нет документации')
  await back(page)
  await card(page, 'HostDesk Pro').click()
  await dialog(page).getByRole('button', { name: 'Выбрать' }).click()
  await expect(dialog(page)).toBeHidden()
  await expect(button(page, 'HostDesk Pro')).toHaveAttribute('aria-pressed', 'true')
})

test('late documentation is dropped, and its markup runs nothing', async ({ page, login }) => {
  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/website/pages/browser*', async (route) => {
    const isLate = route.request().url().includes('docker')
    if (isLate) await held
    const content = isLate ? '<p>late</p>' : '<p>own<img src="/none" onerror="document.title = 1"></p>'
    await route.fulfill({ json: { page: { content } } })
  })
  await signIn(page, login, catalogue)
  await card(page, 'Docker').click()
  await back(page)
  await card(page, 'GitLab').click()
  await expect(dialog(page)).toContainText('own')
  const late = page.waitForResponse(/browser.*docker/)
  release()
  await (await late).finished()
  await expect(page.locator('.software-documentation')).toHaveText('own')
  await expect(page.locator('[onerror]')).toHaveCount(0)
})

test('documentation: listings, folds and galleries', async ({ page, login }) => {
  await signIn(page, login, `${catalogue}/software/docker`)
  await button(page, 'Скопировать').click()
  await expect(dialog(page).getByText('Скопировано')).toBeVisible()
  expect(await page.evaluate('navigator.clipboard.readText()')).toMatch(
    /^ssh root@203\.0\.113\.10\r?\ncat \/root\/\.credentials$/,
  )
  await back(page)
  await card(page, 'WordPress').click()

  const listing = page.locator('pre', { hasText: 'WP_DEBUG' })
  await expect(listing).toBeHidden()
  await button(page, 'Как включить отладку?').press('Enter')
  await expect(listing.locator('span').first()).toBeVisible()

  const lightbox = page.locator('.pswp')
  await button(page, '#1').click()
  await expect(lightbox).toHaveCount(1)
  await lightbox.getByRole('button', { name: 'Закрыть' }).click()
  await expect(lightbox).toHaveCount(0)

  await button(page, 'Изображение 2').click()
  await button(page, '#3').click()
  await expect(lightbox).toContainText('2 / 3')
  await lightbox.getByRole('button', { name: 'Вправо' }).click()
  await page.keyboard.press('Escape')
  await expect(lightbox).toHaveCount(0)
  await expect(button(page, 'Изображение 3')).toHaveAttribute('aria-current', 'true')
  await isAt(page, `${catalogue}/software/wordpress`)
})

test('a domain is checked once, and a late verdict does not land on the next', async ({ page, request, login }) => {
  await take(page, login, 'wordpress')
  await expect(picker(page)).toContainText('Бесплатный технический домен')
  expect(await calls(request, login, checkDomain)).toHaveLength(0)

  await pickDomain(page, `outside-${login}.ru`)
  const elsewhere = page.getByText('у вашего регистратора доменов')
  await expect(elsewhere).toBeVisible()
  await order(page).click()
  await expect(picker(page).locator('input:focus')).toHaveCount(1)

  const held = await holdReply(request, login, checkDomain)
  await pickDomain(page, `annulled-${login}.ru`)
  await held.asked()
  await pickDomain(page, `outside-${login}.ru`)
  const late = page.waitForResponse(/software-requirements/)
  await held.release()
  await (await late).finished()
  await expect(elsewhere).toBeVisible()
  expect(await calls(request, login, checkDomain)).toHaveLength(2)
  expect(await calls(request, login, 'createVps')).toHaveLength(0)

  await pickDomain(page, 'Добавить домен')
  await expect(picker(page)).toContainText(`outside-${login}.ru`)
  await button(page, 'Перейти в раздел Управление доменами').click()
  await isAt(page, '/domains/register')
})

test('a domain that is typed whole is chosen by the press, which waits for the verdict on it', async ({
  page,
  request,
  login,
}) => {
  await take(page, login, 'wordpress')
  await expect(picker(page)).toContainText('Бесплатный технический домен')
  async function typeAndOrder(name: string) {
    const held = await holdReply(request, login, checkDomain)
    await picker(page).click()
    await marked(page, 'cloud-create-vps-solution-domain-input').fill(name)
    await order(page).click()
    await held.release()
  }
  await typeAndOrder(`outside-${login}.ru`)
  await expect(page.getByText('у вашего регистратора доменов')).toBeVisible()
  await expect(picker(page).locator('input:focus')).toHaveCount(1)
  expect(await calls(request, login, 'createVps')).toHaveLength(0)
  await typeAndOrder(`Shop-${login}.example`)
  await seeToast(page, 'Запущено создание VPS')
  const [{ body }] = await calls(request, login, 'createVps')
  expect(body).toMatchObject({ software: { variable: { zorun_fqdn: `shop-${login}.example` } } })
})

test('a new key is named after its comment, sent once and ticked though its reply is lost; a private one stays here', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, create)
  await button(page, 'Добавить новый SSH-ключ').click()
  const key = page.getByLabel('Публичная часть вашего ключа')
  await key.fill('ssh-ed25519')
  await expect(button(page, 'Применить ключ')).toBeDisabled()
  await key.fill('-----BEGIN OPENSSH PRIVATE KEY-----\nb3BlbnNz\n-----END OPENSSH PRIVATE KEY-----')
  await button(page, 'Применить ключ').click()
  await expect(page.getByText('Это приватный ключ')).toBeVisible()
  await key.fill('ssh-ed25519 broken  my laptop')
  await expect(page.getByLabel('Название ключа')).toHaveValue('my laptop')
  await button(page, 'Применить ключ').click()
  await seeToast(page, 'Публичный ключ невалиден')
  await key.fill('ssh-ed25519 AAAAC3NzaC1 other')
  await control(request, 'rule', { login, method: 'SshKeyServiceHttpClient.add', lose: true })
  await button(page, 'Применить ключ').dblclick()
  await expect(button(page, 'my laptop')).toHaveAttribute('aria-pressed', 'true')
  expect(await calls(request, login, 'SshKeyServiceHttpClient.add')).toHaveLength(2)
})

test('a folded field and the hidden password come out when they are refused', async ({ page, request, login }) => {
  await take(page, login, 'wordpress')
  await expect(picker(page)).toContainText('Бесплатный технический домен')
  const variable_error = { error: [{ variable: 'zorun_db_name', error_text_ru: 'Имя занято' }] }
  const refuse = (error: object) => control(request, 'rule', { login, method: 'createVps', body: { error } })
  await refuse({ code: 'SOFTWARE_VARIABLE_INVALID', variable_error })
  await order(page).click()
  await expect(page.getByText('Имя занято')).toBeVisible()
  await expect(page.getByLabel('Имя базы данных')).toBeFocused()

  await refuse({ code: 'BLACKLISTED_PASSWORD', message: 'Слабый пароль' })
  await order(page).click()
  await expect(marked(page, 'input-vps-password')).toBeFocused()
})

test('a pattern that the browser cannot read does not hold up the order', async ({ page, login }) => {
  await take(page, login, 'gitea')
  await order(page).click()
  await expect(page.getByText('Выберите домен')).toBeVisible()
  await pickDomain(page, `unverified-${login}.com`)
  await expect(page.getByText('зарегистрирован недавно')).toBeVisible()
  await order(page).click()
  await seeToast(page, 'Запущено создание VPS')
})
