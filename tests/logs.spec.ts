import { readFile } from 'node:fs/promises'
import { chooseInMenu, control, endJobs, expect, holdReply, seeToast, sent, signIn, test } from './provider'

test('a domain gets its access log and its statistics, also after a reload', async ({ page, request, login }) => {
  const domain = `blog-${login}.example`
  await signIn(page, login, '/log')
  const accessLog = page.getByRole('switch', { name: 'Журналы доступа' })
  await expect(accessLog).toBeVisible()
  // Nothing of the first domain can be switched under the name of the second.
  const settings = await holdReply(request, login, 'getDomainSettings')
  await page.getByRole('combobox', { name: 'Ваш домен:' }).last().fill('blog ') // as names are pasted
  await chooseInMenu(page, domain)
  await settings.asked()
  await expect(accessLog).toHaveCount(0)
  await settings.release()

  await accessLog.click()
  await seeToast(page, 'Журналы доступа включены')
  await expect(page.getByText(`~/${domain}/${domain}.access.log`)).toBeVisible()
  await page.getByRole('button', { name: 'Установить' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Имя пользователя').fill('stats')
  await dialog.getByLabel('Пароль', { exact: true }).fill('with-dash')
  await page.keyboard.press('Enter')
  await expect(dialog).toContainText('От 6 до 64 символов')
  await dialog.getByLabel('Пароль', { exact: true }).fill('Secret[1]')
  await page.keyboard.press('Enter')
  await seeToast(page, 'AWStats успешно установлен')

  await page.reload()
  await page.getByRole('button', { name: 'Показать пароль' }).click()
  await expect(page.getByText('Secret[1]')).toBeVisible()
  await page.getByRole('link', { name: 'FTP-сервер' }).click()
  await page.waitForURL('**/log/ftp**')
  await page.getByRole('link', { name: 'Веб-сервер' }).click()
  await expect(page).toHaveURL(`/log/web/${domain}`)
  // A page from before another device has installed it.
  const [{ domain_id: id }] = await sent(page, login, 'createAwstats')
  const earlier = { id, fqdn: domain, site_name: domain, access_log: true }
  await control(request, 'rule', { login, method: 'getDomainSettings', body: earlier })
  await page.reload()
  await expect(page.getByRole('button', { name: 'Установить' })).toBeVisible()
  await accessLog.click()
  await expect(dialog).toContainText('будет удален AWStats')
  await page.keyboard.press('Escape')
  await expect(accessLog).toBeChecked()
  await page.getByRole('button', { name: 'Удалить приложение' }).click()
  await dialog.getByRole('button', { name: 'Удалить' }).click()
  await expect(page.getByRole('button', { name: 'Установить' })).toBeVisible()
})

test('an unknown domain and a failed load end on the error page, a late failure nowhere', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/log/web/nobody.ru')
  await expect(page.getByText('Такого домена не существует')).toBeVisible()

  await control(request, 'rule', { login, method: 'getLogs', status: 400, hold: true })
  await page.goto('/log/ftp')
  await expect.poll(() => control(request, 'requests', { login, method: 'getLogs' })).toHaveLength(1)
  await page.getByRole('link', { name: 'Веб-сервер' }).click()
  const failure = page.waitForResponse(/ftp-log$/)
  await control(request, 'release', { login })
  await failure
  await page.getByRole('switch', { name: 'Журнал ошибок' }).click()
  await seeToast(page, 'Журналы ошибок включены')

  await control(request, 'rule', { login, method: 'getLogs', status: 400 })
  await page.getByRole('link', { name: 'FTP-сервер' }).click()
  await expect(page.getByRole('link', { name: 'Перейти на главную' })).toBeVisible()
})

test.describe('in Vladivostok', () => {
  test.use({ timezoneId: 'Asia/Vladivostok' })

  test('an FTP log is ordered for the days shown, downloaded once it is ready, and deleted', async ({
    page,
    request,
    login,
  }) => {
    await page.clock.install()
    await signIn(page, login, '/log/ftp')
    const start = page.getByLabel('Начало периода')
    const today = (await start.inputValue()).split('.').reverse().join('-')
    await start.press('Enter')
    await expect(page.getByRole('dialog').locator(':focus')).toHaveText(String(Number(today.slice(-2))))
    await page.getByRole('dialog').getByRole('button').filter({ hasText: /^1$/ }).first().click()
    await expect(start).toBeFocused()
    const first = today.replace(/\d\d$/, '01')
    const ordered = page.waitForResponse((reply) => reply.request().method() === 'POST')
    await page.getByRole('button', { name: 'Сформировать журнал' }).click()
    await (await ordered).finished()
    await page.clock.runFor(3000)
    await seeToast(page, 'Лог успешно создан')

    const log = page.getByRole('listitem').filter({ hasText: `${first}_${today}.log` })
    await expect(log).toBeVisible()
    await endJobs(request, login)
    await page.clock.runFor(5000)
    await log.getByRole('link').waitFor()
    const download = page.waitForEvent('download')
    await log.getByRole('button', { name: /^Скачать файл/ }).click()
    expect(await readFile(await (await download).path(), 'utf8')).toContain(`${login}_shop STOR`)
    // A plain link, as in a ticket's text, is left to the browser too.
    await log.getByRole('link').evaluate((link) => link.removeAttribute('download'))
    await Promise.all([page.waitForEvent('download'), log.getByRole('link').click()])
    await expect(page).toHaveURL('/log/ftp')

    await log.getByRole('button', { name: /^Удалить файл/ }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
    await seeToast(page, 'FTP-журнал удален')
    await expect(log).toHaveCount(0)
  })
})
