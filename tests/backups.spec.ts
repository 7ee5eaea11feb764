import type { Page } from '@playwright/test'
import { day, russianDay } from '../demo-provider/server/dates'
import {
  chooseInMenu,
  control,
  endJobs,
  expect,
  holdReply,
  seeToast,
  sent,
  setFeatures,
  signIn,
  test,
} from './provider'
import { button } from './screen'

const tick = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true })
const confirm = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).click()

async function chooseCopy(page: Page, text: string) {
  await page.locator('[st=backup_copy_select], [st=backup-on-demand-select-input]').click()
  await chooseInMenu(page, text)
}
async function openWithAllFeatures(page: Page, login: string, path: string) {
  await setFeatures(page, 'all')
  await page.clock.install()
  await signIn(page, login, path)
}

test('restores two files of a copy and exports a database of the same day', async ({ page, request, login }) => {
  await signIn(page, login, '/backup/history?time=1&from=mail')
  await expect(page).toHaveURL('/backup?from=mail')
  await chooseCopy(page, russianDay(-2))
  await expect(tick(page, `orders-${day(-2)}.csv`)).toBeVisible()
  await button(page, `shop-${login}.example`).click()
  await button(page, 'public_html').click()

  async function restore(...names: string[]) {
    for (const name of names) await tick(page, name).check()
    await button(page, 'Восстановить').click()
    await expect(page.getByRole('dialog')).toContainText(`Копия от ${russianDay(-2)} 04:10`)
    await confirm(page, 'Восстановить')
  }
  await control(request, 'rule', { login, method: 'restoreBackupFile', lose: true })
  await restore('price list.xlsx', 'index.php')
  await seeToast(page, 'Идет восстановление')
  const paths = ['price list.xlsx', 'index.php'].map((name) => `/shop-${login}.example/public_html/${name}`)
  expect(await sent(request, login, 'restoreBackupFile')).toMatchObject([{ backup_id: '998', paths }])

  await restore('index.php')
  await seeToast(page, 'уже находятся в задании по восстановлению')
  await confirm(page, 'Закрыть')

  await button(page, 'Базы данных').click()
  await tick(page, `${login}_shop`).check()
  await button(page, 'Выгрузить').click()
  await confirm(page, 'Выгрузить')
  await seeToast(page, 'Резервная копия создаётся')
  expect(await sent(request, login, 'dumpBackupBase')).toMatchObject([
    { backup_id: '1998', bases: [`${login}_shop`], inline_param: 'account' },
  ])

  await chooseCopy(page, 'Текущее состояние')
  await expect(tick(page, `${login}_shop`)).toBeVisible()
  await expect(button(page, 'Восстановить')).toHaveCount(0)
})

test('nothing of one copy can be restored under the name of another', async ({ page, request, login }) => {
  await signIn(page, login, '/backup')
  await tick(page, '.bashrc').check()
  const first = await holdReply(request, login, 'getFileList')
  await chooseCopy(page, russianDay(-1))
  await first.asked()
  await expect(tick(page, '.bashrc')).toBeHidden()
  await expect(button(page, 'Восстановить')).toBeDisabled()

  await control(request, 'rule', { login, method: 'getFileList', status: 404 })
  await chooseCopy(page, russianDay(-2))
  await expect(page.getByText('Не удалось загрузить данные')).toBeVisible()
  await first.release()
  await button(page, 'Повторить').click()
  await expect(tick(page, `orders-${day(-2)}.csv`)).toBeVisible()
  await tick(page, 'Выбрать все').check()
  await button(page, 'Восстановить').click()
  await confirm(page, 'Восстановить')
  await seeToast(page, 'Идет восстановление')
  const [order] = (await sent(request, login, 'restoreBackupFile')) as { backup_id: string; paths: string[] }[]
  expect(order).toMatchObject({ backup_id: '998', paths: expect.arrayContaining([`/orders-${day(-2)}.csv`]) })
  expect(order!.paths.filter((path) => !/^\/.*\w$/.test(path))).toEqual([])
})

test('after a switch of accounts nothing of the first is left', async ({ page, login, loginOf }) => {
  await signIn(page, login, '/backup')
  await chooseCopy(page, russianDay(-1))
  await tick(page, `shop-${login}.example`).check()
  await page.getByRole('button', { name: 'Меню аккаунта' }).click()
  await page.getByText(loginOf('free')).click()
  await expect(page.getByText('недоступно на бесплатном хостинге')).toBeVisible()
  await expect(tick(page, '.bashrc')).toBeVisible()
  await expect(tick(page, `shop-${login}.example`)).toBeHidden()
  await expect(button(page, 'Выгрузить')).toBeDisabled()
  await expect(page).toHaveURL('/backup')
})

test('a manual copy is ordered once though its reply is lost, made anew and removed', async ({
  page,
  request,
  login,
}) => {
  await openWithAllFeatures(page, login, '/backup/manual')
  const chosen = page.locator('[st=backup-on-demand-select-input]')
  async function finishCopy(name: string) {
    await expect(chosen).toContainText('Создается...')
    await expect(button(page, 'Создать')).toBeDisabled()
    await endJobs(request, login)
    await expect(async () => {
      await page.clock.fastForward(10_000)
      await expect(chosen).toContainText(`${name} ${russianDay()}`, { timeout: 1000 })
    }).toPass()
    await expect(tick(page, `orders-${day()}.csv`)).toBeVisible()
  }
  await expect(page.locator('[st=backup-on-demand-cost]')).toHaveText('2,00 ₽ в сутки')
  await control(request, 'rule', { login, method: 'getBackupManualCreate', lose: true })
  await page.getByLabel('Комментарий').fill('<b>Релиз</b>')
  await button(page, 'Создать').click()
  await expect(page.getByLabel('Комментарий')).toBeEmpty()
  // A round that fails does not end the waiting.
  const failed = page.waitForResponse((reply) => reply.status() === 500)
  await control(request, 'rule', { login, method: 'getBackupManualList', status: 500 })
  await page.clock.fastForward(10_000)
  await failed
  await finishCopy('<b>Релиз</b>')
  expect(await sent(request, login, 'getBackupManualCreate')).toHaveLength(1)

  await chooseCopy(page, 'До обновления магазина')
  await button(page, 'Пересоздать').click()
  await control(request, 'rule', { login, method: 'getBackupManualRecreate', lose: true })
  await confirm(page, 'Перезаписать')
  await seeToast(page, /./)
  await confirm(page, 'Перезаписать')
  await seeToast(page, 'Backup пересоздается!')
  expect(await sent(request, login, 'getBackupManualRecreate')).toHaveLength(1)
  await finishCopy('До обновления магазина')

  await chooseCopy(page, 'Релиз')
  // The list loads anew when the page is shown again; the choice stays.
  await page.getByRole('link', { name: 'История заданий' }).click()
  await expect(chosen).toBeHidden()
  const reload = page.waitForResponse(/get_backup_manual_list/)
  await page.getByRole('link', { name: 'Backup по требованию' }).click()
  await (await reload).finished()
  await expect(chosen).toContainText('Релиз')
  await button(page, 'Удалить').click()
  await expect(page.getByRole('dialog')).toContainText('«<b>Релиз</b>, ')
  await confirm(page, 'Удалить')
  await seeToast(page, 'Резервная копия удалена!')
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(button(page, 'Удалить')).toBeDisabled()
  await expect(tick(page, '.bashrc')).toBeHidden()
})

test('the report of an export follows its job to the download', async ({ page, request, login }) => {
  await openWithAllFeatures(page, login, '/backup/history')
  await expect(page.getByText('Недостаточно места')).toBeVisible()
  await page.getByRole('link', { name: 'Автоматическое копирование' }).click()
  await tick(page, '.bashrc').check()
  await button(page, 'Выгрузить').click()
  await confirm(page, 'Выгрузить')
  await seeToast(page, 'Резервная копия создаётся')
  expect(await sent(request, login, 'dumpBackupFile')).toMatchObject([{ backup_id: '', inline_param: 'browser' }])

  await page.getByRole('link', { name: 'История заданий' }).click()
  await page.getByRole('button', { name: 'В обработке' }).click()
  await endJobs(request, login)
  await endJobs(request, login)
  await page.clock.fastForward(10_000)
  await expect(page.getByRole('dialog')).toContainText('Выполнено')
  const download = page.waitForEvent('download')
  await page.getByRole('dialog').getByRole('link').click()
  expect((await download).suggestedFilename()).toMatch(/\.tar\.gz$/)
})
