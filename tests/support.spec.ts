import type { Page } from '@playwright/test'
import { generateTicketLink } from '../src/core/links/ticketLink'
import { callCount, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { barriersOn, button, field, lineStart, press } from './screen'

const enter = (page: Page, login: string, path = '/support') => signIn(page, login, path)
const message = (page: Page) => page.getByRole('textbox', { name: 'Сообщение' })
const posts = (page: Page) => page.getByRole('article')
/** The support's answer may already stand above it, and quotes it. */
const letter = (page: Page, text: string) => posts(page).filter({ hasText: text }).last()

const expectAccessible = async (page: Page) => expect(await barriersOn(page)).toEqual([])

test('a ticket is written and answered while the customer types on', async ({ page, request, login }) => {
  await enter(page, login)
  await page.getByRole('button', { name: 'Создать тикет' }).click()
  await expect(page.getByText('Поле обязательно для заполнения')).toHaveCount(2)

  await page.getByRole('textbox', { name: 'Фильтр' }).fill('dkim') // he has looked for an answer first
  await page.getByRole('textbox', { name: 'Тема' }).fill('Не работает почта на xn--80aswg.xn--p1ai')
  await message(page).fill('Письма <b>не</b> приходят, см. https://mail.example')
  const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })
  await page
    .getByLabel('Прикрепить файл', { exact: true })
    .setInputFiles([file('mailbox-errors.log'), file('b.txt'), file('c.txt')])
  await expect(page.getByText('+1')).toBeVisible()
  await page.getByRole('button', { name: 'Создать тикет' }).click()

  await expect(page).toHaveURL(/\/support\/\d+$/)
  await expect(page.getByRole('heading', { name: 'Тема: Не работает почта на сайт.рф' })).toBeVisible()
  await expect(posts(page)).toContainText('Письма <b>не</b> приходят')
  await expect(posts(page).getByRole('link', { name: 'https://mail.example' })).toHaveAttribute('rel', 'noopener')
  await posts(page).getByRole('link', { name: 'mailbox-er....log' }).click()
  await expect.poll(() => control(request, 'requests', { login, method: 'GET /support-download/{id}' })).toHaveLength(1)
  await page.getByRole('button', { name: 'Удалить файл b.txt' }).click()
  await expect(posts(page).getByText('b.txt')).toHaveCount(0)

  await message(page).fill('Проверил ещё раз')
  await message(page).press(lineStart)
  await message(page).press('ArrowRight')
  await endJobs(request, login)
  await expect(posts(page)).toHaveCount(2)
  await expect(posts(page).first()).toContainText('Спасибо, получили!')
  await expect(message(page)).toHaveValue('Проверил ещё раз')
  await expect(message(page)).toBeFocused()
  expect(await message(page).evaluate((field: HTMLTextAreaElement) => field.selectionStart)).toBe(1)
  await expectAccessible(page)

  await press(page, 'Назад')
  await expect(page.getByRole('link', { name: 'Не работает почта' })).toBeVisible()
})

test('a reply keeps its files as they are, shows in every tab, and outlives its ticket', async ({
  page,
  request,
  login,
}) => {
  await enter(page, login)
  await page.locator('[st=support-ticket-list-ticket-link]').first().click()
  await page.locator('[st=ticket-form]').getByRole('textbox', { name: 'Сообщение' }).fill('Вот журнал')
  const other = await page.context().newPage()
  await other.goto(page.url())
  await expect(posts(other).first()).toBeVisible()

  const reply = await holdReply(request, login, 'createPost')
  await page.getByRole('button', { name: 'Отправить', exact: true }).click()
  const files = page.getByLabel('Прикрепить файл', { exact: true })
  await expect(files).toBeDisabled()
  await reply.release()
  await expect(files).toBeEnabled()
  await expect(posts(other).first()).toContainText('Вот журнал')

  // Deleted elsewhere while the next one is being written.
  await message(other).fill('И ещё один')
  await control(request, 'rule', { login, method: 'TicketServiceHttpClient.get', code: 'TICKET_NOT_FOUND' })
  const asked = other.waitForResponse(/\/v1\/helpdesk\/ticket\/\d+/)
  await other.evaluate(() => window.dispatchEvent(new Event('online')))
  await (await asked).finished()
  await expect(message(other)).toHaveValue('И ещё один')
})

test('a letter stays until it is sent, whatever comes between', async ({ page, request, login }) => {
  const link = (name: string) => page.getByRole('link', { name })
  await enter(page, login)
  await field(page, 'Тема').fill('Перенос')
  await message(page).fill('Долгое письмо ')
  await link('Договор: изменение реквизитов').click()
  await expect(button(page, 'Отправить')).toBeVisible() // the list's form has such a field too
  await message(page).fill('Ответ юристам')
  await control(request, 'rule', { login, method: 'POST /upload', hold: true })
  const files = page.getByLabel('Прикрепить файл', { exact: true })
  await files.setInputFiles({ name: 'act.txt', mimeType: 'text/plain', buffer: Buffer.from('1') })
  await page.reload()
  await expect(message(page)).toHaveValue('Ответ юристам')
  await expect(page.getByText('Прикрепите заново: act.txt')).toBeVisible() // or the letter would go without it

  // The session ends while the letter is sent, and the customer signs in again.
  await control(request, 'rule', { login, method: 'createPost', status: 401 })
  await press(page, 'Отправить')
  await expect(page).toHaveURL(/\/login/)
  await enter(page, login)
  await expect(message(page)).toHaveValue('Долгое письмо ')
  await link('Договор: изменение реквизитов').click()
  await expect(message(page)).toHaveValue('Ответ юристам')

  // Left while it is on its way, it can't go out twice; refused, it is there again.
  const reply = await holdReply(request, login, 'createPost')
  await press(page, 'Отправить')
  await reply.asked()
  await press(page, 'Назад')
  await link('Договор: изменение реквизитов').click()
  await expect(message(page)).toBeDisabled()
  await reply.release()
  await expect(message(page)).toHaveValue('')
  await expect(letter(page, 'Ответ юристам')).toBeVisible()
  await expect(page.getByText('Прикрепите заново')).toBeHidden()

  // A reload that cuts the sending off leaves nothing to send again.
  const cutOff = await holdReply(request, login, 'createPost')
  await message(page).fill('И ещё один')
  await press(page, 'Отправить')
  await cutOff.asked()
  await page.reload()
  await expect(letter(page, 'И ещё один')).toBeVisible()
  await expect(message(page)).toHaveValue('')
  // The same words once more are another letter: refused, it stays.
  await control(request, 'rule', { login, method: 'createPost', code: 'LONG_TEXT' })
  await message(page).fill('И ещё один')
  await press(page, 'Отправить')
  await seeToast(page, 'Слишком длинный текст')
  await expect(message(page)).toHaveValue('И ещё один')
  // Cut off on its way there, it stays as well.
  await control(request, 'rule', { login, method: 'createPost', code: 'LONG_TEXT', hold: true })
  const letters = await callCount(page, login, 'createPost')
  await press(page, 'Отправить')
  await expect.poll(() => callCount(page, login, 'createPost')).toBeGreaterThan(letters)
  await page.reload()
  await expect(letter(page, 'И ещё один')).toBeVisible()
  await expect(message(page)).toHaveValue('И ещё один')
  await message(page).fill('')

  // A link's letter comes first, the customer's own after it.
  await page.goto(generateTicketLink({ subject: 'Лимиты', text: 'Расширьте лимиты' }))
  await expect(message(page)).toHaveValue('Расширьте лимиты')
  await control(request, 'rule', { login, method: 'TicketServiceHttpClient.create', code: 'LONG_TEXT' })
  await message(page).fill('Расширьте лимиты, пожалуйста ')
  await press(page, 'Создать тикет')
  await seeToast(page, 'Слишком длинный текст')
  await expect(message(page)).toHaveValue('Расширьте лимиты, пожалуйста')
  await press(page, 'Создать тикет')
  await expect(page).toHaveURL(/\/support\/\d+$/)
  await press(page, 'Назад')
  await expect(field(page, 'Тема')).toHaveValue('Перенос')

  await page.goto('/logout')
  await expect(page).toHaveURL(/\/login/)
  expect(await page.evaluate(() => JSON.stringify({ ...sessionStorage }))).not.toContain('Долгое письмо')
})

test('a file that did not upload can be chosen again', async ({ page, login }) => {
  await enter(page, login)
  const chosen = page.locator('[st=support-ticket-uploaded-file]')
  const choose = (name: string) =>
    page
      .getByLabel('Прикрепить файл', { exact: true })
      .setInputFiles([{ name, mimeType: 'text/plain', buffer: Buffer.from(name) }])
  await choose('a.txt')
  await expect(chosen).toHaveText([/a\.txt/])
  await page.route('**/upload*', (route) => route.abort(), { times: 1 })
  await choose('b.txt')
  await seeToast(page, 'Не удалось загрузить файл b.txt')
  await expect.poll(() => page.locator('input[type=file]').evaluate((input: HTMLInputElement) => input.value)).toBe('')
  await choose('b.txt')
  await expect(chosen).toHaveText([/a\.txt/, /b\.txt/])
})

test('a slow ticket neither replaces the one opened after it nor takes its answer', async ({
  page,
  request,
  login,
}) => {
  await enter(page, login)
  const [slow, quick] = ['Закрывающие документы за третий квартал', 'Договор: изменение реквизитов']
  const slowTicket = await holdReply(request, login, 'TicketServiceHttpClient.get')
  await page.getByRole('link', { name: slow }).click()
  await expect(page).toHaveURL(/\/support\/\d+$/)
  await slowTicket.asked()
  const cancelled = page.waitForEvent('requestfailed', (asked) => asked.url().includes('/v1/helpdesk/ticket/'))
  await page.getByRole('button', { name: 'Назад' }).click()
  await page.getByRole('link', { name: quick }).click()
  await expect(button(page, 'Отправить')).toBeVisible()
  await message(page).fill('Ответ юристам')
  await slowTicket.release()
  await cancelled
  await expect(page.getByRole('heading', { name: quick })).toBeVisible()
  await page.getByRole('button', { name: 'Отправить' }).click()
  await expect(letter(page, 'Ответ юристам')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('heading', { name: quick })).toBeVisible()
  await expect(letter(page, 'Ответ юристам')).toBeVisible()
})

test('a rating says only what was confirmed, and quick reasons are all kept', async ({ page, request, login }) => {
  await enter(page, login)
  await page.getByRole('link', { name: 'Закрывающие документы' }).click()
  const like = page.getByRole('button', { name: 'Нравится', exact: true })
  const changed = page.getByText('Оценка изменена')

  await control(request, 'rule', { login, method: 'ReactionServiceHttpClient.set', code: 'INTERNAL_ERROR' })
  await like.click()
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await expect(changed).toHaveCount(0)

  const rating = await holdReply(request, login, 'ReactionServiceHttpClient.set')
  await like.click()
  const reasons = ['Задача решена', 'Быстрый ответ'].map((name) => page.getByRole('button', { name }))
  for (const reason of reasons) await reason.click()
  await rating.release()
  await seeToast(page, 'Оценка изменена')
  for (const reason of reasons) await expect(reason).toHaveAttribute('aria-pressed', 'true')
  await expectAccessible(page)
  await page.reload()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
})

test('the list is searched, paged and cleared by keyboard', async ({ page, login }) => {
  await enter(page, login)
  const rows = page.locator('[data-ticket-id]')
  await expect(rows).toHaveCount(20)
  await expect(rows.first()).toHaveAttribute('data-message-status', 'unopened')
  await expectAccessible(page)
  await press(page, 'Перейти на страницу 2')
  await rows.getByRole('link').first().click()
  await press(page, 'Назад')
  await expect(button(page, 'Текущая страница, Страница 2')).toBeVisible()
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('dkim')
  await expect(rows).toHaveCount(1)
  await expect(page.getByRole('navigation', { name: /страниц/i })).toBeVisible()

  await page.getByRole('textbox', { name: 'Фильтр' }).fill('Как перенести домен')
  await rows.getByRole('button', { name: 'Удалить тикет' }).press('Enter')
  await expect(page.locator('[st=ticket-remove-modal] [st=ticket-remove-modal-close-button]')).toBeVisible()
  await page.locator('[st=ticket-remove-modal-submit-button]').click()
  await expect(page.getByText('Тикет успешно удалён')).toBeVisible()
  await expect(page.getByText('Ничего не найдено')).toBeVisible()
  await page.locator('[st=sites-filter-input-clear]').click()
  await expect(rows).toHaveCount(20)
})

test('a link brings a ticket along, completed by the identity service', async ({ page, login }) => {
  const ticket = { subject: 'Лимит & "ещё" + 5%', text: 'ФИО - \nПочта - a@b.ru\n#1' }
  const subject = page.getByRole('textbox', { name: 'Тема' })
  await enter(page, login, `${generateTicketLink(ticket)}&hideBackButton=true&esiaToken=bind-own&esiaCode=&tab=1`)
  await expect(subject).toHaveValue(ticket.subject)
  await expect(message(page)).toHaveValue('ФИО - Климова Вера Андреевна\nПочта - a@b.ru\n#1')
  await expect(page).toHaveURL(/\/support\?tab=1$/)
  await expect(page.getByRole('button', { name: 'Назад' })).toHaveCount(0)

  await page.goto(`/support?prefilledTicket=${encodeURIComponent(JSON.stringify({ subject: 'A', text: ['b', 'c'] }))}`)
  await expect(subject).toHaveValue('A')
  await expect(message(page)).toHaveValue('b\nc')
})

test('after an account switch nothing of the previous account shows', async ({ page, request, login, loginOf }) => {
  await enter(page, login, '/main')
  const badge = page.getByRole('link', { name: /Поддержка/ })
  await expect(badge).toContainText('3')
  // The list is on its way when the customer leaves.
  const list = await holdReply(request, login, 'TicketServiceHttpClient.getList', 2)
  const asked = page.waitForRequest(/\/v1\/helpdesk\/ticket(\?|$)/)
  await badge.click()
  await expect(page).toHaveURL(/\/support$/)
  await list.asked()
  await page.getByText(login).first().click()
  await page.getByText(loginOf('free')).click()
  await expect(page.getByText(loginOf('free')).first()).toBeVisible()
  await expect(page.getByText('Нет данных для отображения')).toBeVisible()
  await list.release()
  await (await asked).response()
  await expect(page.getByText('Нет данных для отображения')).toBeVisible()
  await expect(badge).not.toContainText('3')
})
