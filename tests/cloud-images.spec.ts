import { truncate, writeFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { calls, chooseInMenu, control, endJobs, expect, holdReply, seeToast, signIn, test } from './provider'
import { act, button } from './screen'

const uploadMethod = 'POST /cloud/image/upload/{region}'
const item = (page: Page, name: string) => page.locator(`[st="cloud-images-list-item-${name}"]`)

async function beginUpload(page: Page, login: string) {
  const file = test.info().outputPath('My Disk (1).raw')
  await writeFile(file, '')
  await truncate(file, 50 * 2 ** 20)
  await signIn(page, login, '/cloud/images')
  await button(page, 'Создать образ').click()
  await page.locator('input[type=file]').setInputFiles(file)
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Образ, 1 ГБ')
  await expect(button(dialog, 'Создать образ')).toBeEnabled() // once its price is there
  return dialog
}

test('an image is uploaded once, linked, renamed and deleted', async ({ page, request, login }) => {
  const dialog = await beginUpload(page, login)
  const reply = await holdReply(request, login, uploadMethod)
  await button(dialog, 'Создать образ').press('Enter')
  await reply.asked()
  await dialog.locator('form').dispatchEvent('submit')
  await page.keyboard.press('Escape')
  await expect(dialog).toContainText('100%')
  await reply.release()
  await expect(item(page, 'My Disk 1.raw')).toBeVisible()
  expect((await calls(request, login, uploadMethod)).map(({ url }) => url)).toEqual([
    '/cloud/image/upload/ru1?name=My%20Disk%201.raw',
  ])
  await endJobs(request, login)
  await seeToast(page, 'Образ успешно создан')

  await act(page, 'My Disk 1.raw', 'Скачать по ссылке')
  await expect(dialog).toContainText('https://images.')
  await button(dialog, 'Закрыть').click()
  await act(page, 'My Disk 1.raw', 'Редактировать')
  await dialog.getByRole('textbox', { name: 'Название образа' }).fill('base')
  await control(request, 'rule', { login, method: 'updateImage', lose: true })
  await button(dialog, 'Сохранить').click()
  await act(page, 'base', 'Удалить')
  await control(request, 'rule', { login, method: 'deleteImage', lose: true })
  await button(dialog, 'Удалить').click()
  await seeToast(page, 'Образ base успешно удален')
  await expect(item(page, 'base')).toHaveCount(0)
})

test('no image is ordered before its price is on the screen', async ({ page, request, login }) => {
  const calculation = await holdReply(request, login, 'getCalculation')
  await signIn(page, login, '/cloud/images')
  await button(page, 'Создать образ').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByText('По ссылке').click()
  await dialog.getByRole('textbox').first().fill('https://files.example/disk.iso')
  await dialog.getByRole('textbox').first().press('Enter')
  await expect(button(dialog, 'Создать образ')).toBeDisabled()
  await calculation.release()
  await expect(dialog).toContainText('за гигабайт в месяц')
  expect(await calls(request, login, 'createImage')).toEqual([])
})

test('no file goes up once its price can no longer be read', async ({ page, request, login }) => {
  await page.clock.install()
  const dialog = await beginUpload(page, login)
  await page.clock.fastForward('03:00') // younger prices are not read again
  await control(request, 'rule', { login, method: 'getCalculation', status: 500, times: 20 })
  await button(dialog, 'Создать образ').click()
  await seeToast(page, 'Не удалось узнать цену')
  expect(await calls(request, login, uploadMethod)).toEqual([])
})

test('nobody gives up free days for a form that is not filled in', async ({ page, request, login }) => {
  await control(request, 'customer', { login, freeDays: 3 })
  await signIn(page, login, '/cloud/images')
  await button(page, 'Создать образ').click()
  const form = page.getByRole('dialog', { name: 'Создание образа' })
  await form.getByText('По ссылке').click()
  await button(form, 'Создать образ').click()
  await expect(form).toContainText('Поле обязательно для заполнения')
  const fields = form.getByRole('textbox')
  await fields.first().fill('https://files.example/disk.iso')
  await fields.last().fill('disk')
  await button(form, 'Создать образ').click()
  await button(page.getByRole('dialog', { name: 'Отмена бесплатного периода' }), 'Подтвердить').click()
  await expect(item(page, 'disk')).toBeVisible()
})

test('an upload whose reply is lost is told as one, and a refused one as failed', async ({ page, request, login }) => {
  const dialog = await beginUpload(page, login)
  await control(request, 'rule', { login, method: uploadMethod, status: 400 })
  await button(dialog, 'Создать образ').click()
  await seeToast(page, 'Не удалось загрузить файл')
  await control(request, 'rule', { login, method: uploadMethod, lose: true })
  await button(dialog, 'Создать образ').click()
  await seeToast(page, 'образ мог быть создан')
})

test('a slow upload shows its progress, and nothing but the cross cancels it', async ({ page, request, login }) => {
  await page.clock.install()
  const dialog = await beginUpload(page, login)
  const network = await page.context().newCDPSession(page)
  const slow = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: 2 ** 18 }
  await network.send('Network.enable')
  await network.send('Network.emulateNetworkConditions', slow)
  await button(dialog, 'Создать образ').click()
  await expect(dialog.getByText(/^[1-9]\d?%$/)).toBeVisible()
  await page.clock.runFor(12_000)
  await page.keyboard.press('Escape')
  await page.mouse.click(5, 5)
  await expect(dialog.getByText(/^[1-9]\d?%$/)).toBeVisible()
  const cancelled = page.waitForEvent('requestfailed', (failed) => failed.url().includes('/image/upload/'))
  await button(dialog, 'Закрыть').click()
  await cancelled
  await expect(dialog).toBeHidden()
  await expect(page.getByText('Не удалось загрузить файл')).toHaveCount(0)
  expect(await calls(request, login, uploadMethod)).toEqual([])
})

test('the chosen server stays the one that is wiped, whatever the search finds', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/images')
  await button(page, 'web-template').click()
  const dialog = page.getByRole('dialog')
  const search = dialog.locator('[st=cloud-image-restore-modal-server-input]')
  await search.click()
  await chooseInMenu(page, 'Загрузить еще')
  await expect(page.getByText('Загрузить еще')).toHaveCount(0)
  await search.fill('blog')
  await expect(page.getByRole('option')).toHaveCount(2)
  await chooseInMenu(page, 'blog')
  await search.fill('panel')
  await expect(page.getByRole('option')).toHaveText([/Новый сервер/, /panel/])
  await search.blur()

  await dialog.getByRole('checkbox').check()
  await button(dialog, 'Продолжить').click()
  await expect(dialog).toContainText('Название не совпадает. Введите: blog')
  await dialog.getByLabel('Введите название сервера').fill('Blog')
  await control(request, 'rule', { login, method: 'restoreImage', lose: true })
  await button(dialog, 'Продолжить').click()
  await expect(page).toHaveURL(/servers\/blog$/)
  await seeToast(page, 'Установка образа запущена')
  expect(await calls(request, login, 'restoreImage')).toHaveLength(1)
})

test('without the list of servers nothing is wiped, but a new server can be ordered', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/images')
  await button(page, 'big-database').waitFor()
  await page.route(/manage\/list.*disk_size/, (route) => route.fulfill({ status: 400 }))
  await button(page, 'big-database').click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByText('Новый сервер', { exact: true })).toHaveCount(0)
  await button(dialog, 'Продолжить').click()
  await expect(dialog).toContainText('Поле обязательно')
  await dialog.locator('[st=cloud-image-restore-modal-server-input]').click()
  await chooseInMenu(page, 'Новый сервер')
  await button(dialog, 'Продолжить').click()
  await expect(page.getByRole('button', { name: /big-database/, pressed: true })).toBeVisible()
  expect(await calls(request, login, 'restoreImage')).toEqual([])
})

test('rescue mode is left once, and a lost reply makes no second image', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/images')
  await button(page, 'Создать образ').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Из сервера').check()
  await dialog.getByRole('combobox', { name: 'Сервер' }).fill('resc')
  await expect(page.getByRole('option')).toHaveCount(1)
  await chooseInMenu(page, 'rescue, 30ГБ')
  await expect(dialog).toContainText('Образ, 6 ГБ')
  await dialog.getByLabel('Остановить сервер').press('Enter') // orders nothing
  await button(dialog, 'Создать образ').click()
  await dialog.getByLabel('Выключить Rescue-режим').waitFor()
  await control(request, 'rule', { login, method: 'createImage', code: 'INTERNAL_ERROR' })
  await button(dialog, 'Создать образ').click()
  await seeToast(page, 'Не удалось создать образ')
  await control(request, 'rule', { login, method: 'createImage', lose: true })
  await button(dialog, 'Создать образ').click()
  await expect(dialog).toHaveCount(0)
  await expect(item(page, 'rescue')).toContainText('Создается')
  expect(await calls(request, login, 'stopRescue')).toHaveLength(1)
})

test('an image whose order was cut off by a reload is not ordered again unasked', async ({ page, request, login }) => {
  const dialog = page.getByRole('dialog')
  async function order() {
    await button(page, 'Создать образ').click()
    await dialog.getByText('По ссылке').click()
    await dialog.getByRole('textbox').first().fill('https://files.example/my disk.iso')
    await button(dialog, 'Создать образ').click()
  }
  const reply = await holdReply(request, login, 'createImage')
  await signIn(page, login, '/cloud/images')
  await order()
  await reply.asked()
  await page.reload()
  await order()
  await seeToast(page, 'Прошлый заказ с этой страницы остался без ответа')
  expect((await calls(request, login, 'createImage')).map(({ body }) => body)).toMatchObject([
    { source: { link: { link: 'https://files.example/my%20disk.iso' } } },
  ])
})
