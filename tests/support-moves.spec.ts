import type { Page } from '@playwright/test'
import { control, endJobs, expect, seeToast, setFeatures, signIn, test } from './provider'

const field = (page: Page, name: string) => page.locator(`input[st=input-site-transfer-${name}]`)
const send = (page: Page) => page.getByRole('button', { name: 'Перенести', exact: true }).click()

async function fillRequest(page: Page, login: string, domains: string, host: string) {
  await setFeatures(page, 'sitemoves')
  await signIn(page, login, '/support')
  await page.getByRole('link', { name: 'Перенести сайт с другого хостинга' }).click()
  await field(page, 'fqdn').pressSequentially(domains)
  await field(page, 'ftp-server').fill(host)
  await field(page, 'ftp-login').fill('owner')
  await field(page, 'ftp-password').fill('secret')
}

test('a transfer is refused field by field, accepted, counted and completed', async ({ page, request, login }) => {
  await fillRequest(page, login, 'first.example, второй.рф', 'ftp.old.example')
  const form = page.locator('[st=site-move-form]')
  const error = { code: 'CONNECTION_ERROR', connection_error: { field: ['login', 'password'] } }
  await control(request, 'rule', { login, method: 'SitemoveServiceHttpClient.createTask', body: { error } })
  await send(page)
  await expect(form).toContainText('Неверный логин')
  await expect(form).toContainText('Неверный пароль')

  await send(page)
  await seeToast(page, 'Заявка на перенос принята')
  const row = page.getByRole('listitem').filter({ hasText: 'first.example,второй.рф' })
  await expect(row).toContainText('В обработке')
  await expect(page.getByTitle('Кол-во новых оповещений').and(page.locator('[st=tab-support-moves] *'))).toHaveText('3')
  await expect(field(page, 'ftp-password')).toHaveValue('')
  await expect(form).not.toContainText('Поле обязательно')

  await endJobs(request, login)
  await page.reload()
  await expect(row).toContainText('Завершена')
})

test('a site on another account of ours leads to a written ticket', async ({ page, login }) => {
  await fillRequest(page, login, 'first.example', 'other.web3.zorun.example')
  await send(page)
  await page.getByRole('dialog').getByRole('button', { name: 'Написать тикет' }).click()
  await expect(page.getByRole('textbox', { name: 'Тема' })).toHaveValue('Перенос сайта first.example между аккаунтами')
})

test('without the feature the address leads to the tickets', async ({ page, login }) => {
  await signIn(page, login, '/support/moves')
  await expect(page).toHaveURL('/support')
})
