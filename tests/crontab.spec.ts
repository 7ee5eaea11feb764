import type { Page } from '@playwright/test'
import { chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { lineEnd } from './screen'

const marked = (page: Page, name: string) => page.locator(`[st="${name}"]`)
const row = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text })
const commandField = (page: Page) => page.getByLabel('Команда', { exact: true })
const generalFailure = 'Что-то пошло не так'

async function chooseTemplate(page: Page, name: string) {
  await marked(page, 'select-crontab-command-template').click()
  await chooseInMenu(page, name)
}
async function act(page: Page, task: string, action: string) {
  await row(page, task)
    .getByRole('button', { name: /^Действия/ })
    .click()
  await chooseInMenu(page, action)
}

test('a task is made with the wizard: a script is picked, and a wrong interval keeps it back', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/crontab')
  await chooseTemplate(page, 'PHP 8.3')
  await commandField(page).click()
  for (const key of [lineEnd, 'Backspace', 'Backspace', 'Backspace']) await page.keyboard.press(key)
  await expect(commandField(page)).toHaveValue('')
  for (const name of ['scripts', 'old jobs', 'clean up;1.php']) await page.getByRole('option', { name }).click()
  const command = '/usr/local/bin/php8.3 ~/scripts/old\\ jobs/clean\\ up\\;1.php > /dev/null'
  await page.keyboard.type(' > /dev/null')
  await expect(commandField(page)).toHaveValue(command.slice('/usr/local/bin/php8.3 ~/'.length))
  const listings = await control(request, 'requests', { login, method: 'listFiles' })
  expect(new Set(listings.map(({ body }) => (body as { path: string }).path))).toEqual(
    new Set(['', 'scripts/', 'scripts/old jobs/']),
  )
  await page.getByLabel('Краткое описание').fill('Уборка')

  await page.getByRole('button', { name: /^Дни недели/ }).click()
  for (const name of ['Пт.', 'Пн.']) await page.getByRole('button', { name, exact: true }).click()
  await page.keyboard.press('Escape')
  const minutes = page.getByRole('button', { name: /^Минуты/ })
  const step = page.getByLabel('Каждую N-ю минуту')
  await minutes.click()
  await step.fill('60')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Добавить задание' }).click()
  await expect(minutes).toBeFocused()
  await minutes.click()
  await step.fill('15')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Добавить задание' }).click()

  await seeToast(page, 'Задание успешно добавлено')
  const added = await control(request, 'requests', { login, method: 'addCronEntry' })
  expect(added).toMatchObject([{ body: { command, minutes: '*/15', hours: '1', day_of_week: '1,5' } }])
  await expect(row(page, 'Уборка')).toBeVisible()
  await expect(commandField(page)).toHaveValue('')
  await expect(minutes).toHaveText('В указанные минуты: 1')
})

test('a time menu is worked by keyboard, and passing through it changes nothing', async ({ page, login }) => {
  await signIn(page, login, '/crontab/master')
  const hours = page.getByRole('button', { name: /^Часы/ })
  await hours.press('Enter')
  const list = page.getByRole('textbox', { name: 'В указанные часы' })
  await expect(page.getByRole('radio', { name: 'В указанные часы' })).toBeFocused()
  await page.keyboard.press('Tab')
  await expect(list).toBeFocused()
  await expect(hours).toHaveText('В указанные часы: 1')
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('ArrowUp')
  await page.keyboard.type('6')
  await page.keyboard.press('Enter')
  await expect(hours).toHaveText('Каждый 6-й час')
  await expect(hours).toBeFocused()
})

test('a late listing does not bring back the command of another template', async ({ page, request, login }) => {
  await signIn(page, login, '/crontab/master')
  const listing = await holdReply(request, login, 'listFiles')
  await chooseTemplate(page, 'PHP 8.3')
  await listing.asked()
  await chooseTemplate(page, 'Произвольная команда')
  await listing.release()
  await commandField(page).click()
  await expect(commandField(page)).toHaveValue('')
  await expect(marked(page, 'file-list-tree')).toHaveCount(0)
})

test('a task is written by hand, edited, switched off and removed; refusals are no successes', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/crontab/manual')
  await commandField(page).fill('echo hello')
  await page.getByLabel('Дни недели').fill('5-1')
  await page.getByRole('button', { name: 'Добавить задание' }).click()
  await expect(page.getByText('Некорректное значение')).toBeVisible()
  await page.getByLabel('Дни недели').fill('1-5')
  await control(request, 'rule', { login, method: 'addCronEntry', lose: true })
  await page.getByRole('button', { name: 'Добавить задание' }).click()
  await seeToast(page, 'Задание успешно добавлено')

  await act(page, 'echo hello', 'Редактировать')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('tab', { name: 'Вручную' }).click()
  await dialog.getByLabel('Минуты').fill('70')
  await dialog.getByLabel('Часы').fill('7')
  await dialog.getByRole('tab', { name: 'С помощью мастера' }).click()
  await expect(dialog.getByText('В указанные минуты: 1')).toBeVisible()
  await control(request, 'rule', { login, method: 'changeCronEntry', body: {} })
  await dialog.getByRole('button', { name: 'Изменить задание' }).click()
  await seeToast(page, generalFailure)
  await dialog.getByRole('button', { name: 'Изменить задание' }).click()
  await seeToast(page, 'Задание успешно обновлено')
  await expect(row(page, 'echo hello').getByRole('definition')).toHaveText(['1', '7', '*', '*', '1-5'])

  await act(page, 'Очистка загрузок', 'Редактировать')
  await dialog.getByRole('tab', { name: 'Вручную' }).click()
  await dialog.getByLabel('Краткое описание').fill('Уборка')
  await dialog.getByRole('button', { name: 'Изменить задание' }).click()
  await expect(row(page, 'Уборка').getByRole('definition')).toHaveText(['0', '4', '*', '*', '0']) // written over SSH

  const isOn = row(page, 'echo hello').getByRole('switch')
  await control(request, 'rule', { login, method: 'changeEnabledState', body: {} })
  await isOn.click()
  await seeToast(page, generalFailure)
  await expect(isOn).toBeChecked()
  await isOn.click()
  await seeToast(page, 'Задание выключено')
  await expect(isOn).not.toBeChecked()

  await control(request, 'rule', { login, method: 'runCronJob', lose: true })
  await Promise.all([page.waitForResponse(/get_cron_jobs/), act(page, 'echo hello', 'Запустить')])
  await dialog.getByRole('button', { name: 'Запустить скрипт' }).click()
  await expect(marked(page, 'cron-execute-log-modal')).toContainText('echo hello')
  await dialog.getByRole('button', { name: 'OK' }).click()

  await act(page, 'echo hello', 'Удалить')
  await dialog.getByRole('button', { name: 'Удалить' }).click()
  await seeToast(page, 'Задание успешно удалено')
  await expect(row(page, 'echo hello')).toHaveCount(0)
})

test('a command runs now and its output grows to the end, once failing and once well', async ({
  page,
  request,
  login,
}) => {
  await page.clock.install()
  await signIn(page, login, '/crontab/jobs')
  const log = marked(page, 'cron-execute-log-modal')
  async function watch(ending: string, state: string) {
    await expect(log.getByRole('status')).toBeVisible()
    await endJobs(request, login)
    await page.clock.runFor(2000)
    await expect(log).toContainText('[1/16]')
    await control(request, 'endJobs', { login })
    await page.clock.runFor(2000)
    await expect(log.getByRole('status')).toHaveText(state)
    await expect(log.getByText(ending)).toBeVisible()
    expect((await log.innerText()).match(/processed/g)).toHaveLength(16)
    await log.getByRole('button', { name: 'OK' }).click()
  }
  await chooseTemplate(page, 'PHP 8.3')
  await commandField(page).fill('/usr/local/bin/php8.3 ~/sync --fail')
  await expect(commandField(page)).toHaveValue('sync --fail')
  await control(request, 'rule', { login, method: 'runCronJob', lose: true })
  await page.getByRole('button', { name: 'Запустить', exact: true }).click()
  await watch('Fatal error', 'Завершено с кодом 1')
  await expect(row(page, 'sync --fail')).toContainText('Завершено с кодом 1')
  await expect(commandField(page)).toHaveValue('')
  await commandField(page).pressSequentially('next.php')
  await expect(commandField(page)).toHaveValue('next.php')

  const old = row(page, 'backup.sh')
  await expect(old.getByRole('button', { name: 'Открыть лог' })).toHaveCount(0)
  await old.getByRole('button', { name: 'Запустить команду повторно' }).click()
  await page.getByRole('button', { name: 'Запустить скрипт' }).click()
  await watch('Done.', 'Выполнено')
})

test('with following off, 50,000 lines stay where they are while more arrive', async ({ page, request, login }) => {
  await signIn(page, login, '/crontab/jobs')
  const output = Array.from({ length: 50_000 }, (_, line) => `line ${line}`)
  await control(request, 'rule', { login, method: 'getJobOutput', body: { output } })
  await control(request, 'rule', { login, method: 'getJobOutput', body: { output: ['one more'] }, hold: true })
  await row(page, 'scripts/run').getByRole('button', { name: 'Открыть лог' }).click()
  const box = page.getByRole('region', { name: 'Лог работы скрипта' })
  const position = () => box.evaluate(({ scrollTop }) => scrollTop)
  await expect.poll(position).toBeGreaterThan(900_000)
  await page.getByLabel('Автоматическая прокрутка').click()
  await box.evaluate((element) => element.scrollTo(0, 5000))
  await control(request, 'release', { login })
  await expect(box.locator('div').last()).toHaveText('one more')
  expect(await position()).toBe(5000)
})

test('long fields are shortened, the clock is the server’s, and a refused address is told', async ({ page, login }) => {
  await page.clock.setSystemTime(Date.now() - 5 * 3_600_000)
  await signIn(page, login, '/crontab/master')
  const minutes = row(page, 'Отчёт о заказах').getByRole('definition').first()
  await expect(minutes).toHaveText('0…55')
  await page.getByRole('link', { name: 'Запустить сейчас' }).click()
  await expect(minutes).toBeHidden()
  await page.getByRole('link', { name: 'Вручную' }).click()
  await expect(minutes).toHaveText('0…55')

  const sidebar = page.getByRole('complementary').filter({ hasText: 'Время на сервере' })
  const shown = Date.parse(`1970-01-01T${await sidebar.getByRole('time').innerText()}+03:00`)
  expect((Date.now() - shown + 60_000) % 86_400_000).toBeLessThan(120_000)

  await sidebar.getByTitle('Изменить email').click()
  await page.getByPlaceholder('email').fill('me@shop.invalid')
  await page.keyboard.press('Enter')
  await expect(sidebar).toContainText('Указан некорректный email')
  await page.getByPlaceholder('email').fill('me@xn--80aswg.xn--p1ai')
  await page.keyboard.press('Enter')
  await expect(sidebar.getByTitle('Изменить email')).toHaveText('me@сайт.рф')
})

test('an account that may not run commands is offered no way to', async ({ page, request, login }) => {
  await control(request, 'customer', { login, warnings: { crontabRestriction: true } })
  await signIn(page, login, '/crontab/jobs')
  await expect(page).toHaveURL('/crontab/master')
  await row(page, 'Ночная копия')
    .getByRole('button', { name: /^Действия/ })
    .click()
  await expect(page.getByText('Редактировать')).toBeVisible()
  await expect(page.getByText(/^Запустить/).or(page.getByLabel('Запустить скрипт'))).toHaveCount(0)
})
