/** The address lists, the API, and the journals that show who came in. */
import type { Page } from '@playwright/test'
import { calls, control, expect, holdReply, seeToast, setFeatures, signIn, test } from './provider'
import { button, dialog, field, press, pressInDialog } from './screen'

const rows = (page: Page, list: string) => page.getByRole('region', { name: list }).getByRole('listitem')

test('the allow list comes into force with its first address and not before', async ({ page, login }) => {
  const allowList = page.getByRole('radio', { name: 'Белый список' })
  await signIn(page, login, '/settings/security/ip')

  await control(page.request, 'rule', { login, method: 'setMode', status: 400 })
  await allowList.click()
  await expect.poll(() => calls(page, login, 'setMode')).toHaveLength(1)
  await expect(page.getByRole('radio', { name: /Черный список.*сейчас/ })).toBeChecked()
  await allowList.click()
  await seeToast(page, 'Режим изменен')

  await button(page, 'Удалить: 203.0.113.24').click()
  await button(page, 'Удалить').click()
  await expect(page.getByRole('radio', { name: /Черный список.*сейчас/ })).toBeChecked()

  await allowList.click()
  await expect(page.getByText('начнёт действовать, когда вы добавите первый адрес')).toBeVisible()
  expect(await calls(page, login, 'setMode')).toHaveLength(2)
  const address = page.getByRole('textbox', { name: 'IP-адрес' })
  await address.fill('10.0.0.0/8')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Неверный формат адреса')).toBeVisible()
  // A change of mind that the address on its way would overrule is not taken.
  const held = await holdReply(page.request, login, 'addAllowedIp')
  await address.fill('2001:db8::1')
  await page.keyboard.press('Enter')
  await held.asked()
  await page.getByRole('radio', { name: 'Черный список' }).click({ force: true })
  await expect(page.getByText('Убедитесь, что ваш IP-адрес')).toBeVisible()
  await expect(allowList).toBeChecked()
  await held.release()
  await pressInDialog(page, 'Включить без моего адреса')
  await expect(page.getByRole('radio', { name: /Белый список.*сейчас/ })).toBeChecked()
  await expect(address).toHaveValue('')
  await address.fill('2001:db8::1')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Адрес 2001:db8::1 уже добавлен в список разрешенных')).toBeVisible()

  await page.reload()
  await expect(allowList).toBeChecked()
  await expect(rows(page, 'Список IP-адресов')).toHaveText([/2001:db8::1/])
})

test('lost replies: a removed address is gone, and the first allowed one brings its list into force', async ({
  page,
  login,
}) => {
  await signIn(page, login, '/settings/security/ip')
  await page.getByRole('radio', { name: 'Белый список' }).click()
  await expect(page.getByRole('radio', { name: /Белый список.*сейчас/ })).toBeChecked()
  // With one more from another device it is not the last, which would open the panel for all.
  const body = { mode: 'ACCESS_MODE_ALLOW_LIST', allowed_ip: [{ ip: '203.0.113.24' }, { ip: '10.0.0.2' }] }
  await control(page.request, 'rule', { login, method: 'getAccessPolicy', body })
  await button(page, 'Удалить: 203.0.113.24').click()
  await expect(dialog(page)).toContainText('панель закроется для вас')
  await page.keyboard.press('Escape')

  await control(page.request, 'rule', { login, method: 'removeAllowedIp', lose: true })
  await button(page, 'Удалить: 203.0.113.24').click()
  await expect(page.getByRole('dialog')).toContainText('последний адрес белого списка')
  await button(page, 'Удалить').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.getByRole('radio', { name: 'Белый список' }).click()
  await expect(page.getByText('начнёт действовать')).toBeVisible()

  await page.getByRole('textbox', { name: 'IP-адрес' }).fill('10.0.0.1')
  await page.keyboard.press('Enter')
  await seeToast(page, 'Адрес 10.0.0.1 успешно добавлен')
  await pressInDialog(page, 'Добавить мой адрес')
  await expect(page.getByRole('radio', { name: /Белый список.*сейчас/ })).toBeChecked()
  await control(page.request, 'rule', { login, method: 'getAccessPolicy', body: {} }) // no proof that nobody is kept out
  await field(page, 'IP-адрес').fill('10.0.0.2')
  await page.keyboard.press('Enter')
  await expect(field(page, 'IP-адрес')).toHaveValue('')
  await expect(rows(page, 'Список IP-адресов')).toHaveText([/10\.0\.0\.1/, /203\.0\.113\.24/, /10\.0\.0\.2/])
})

test('who is about to shut himself out is asked first', async ({ page, login }) => {
  await signIn(page, login, '/settings/security/ip')
  await expect(page.getByRole('radio', { name: 'Черный список' })).toBeChecked()
  // The page was opened in the office; the customer is at home by now.
  await control(page.request, 'customer', { login, clientIp: '198.51.100.9' })
  await page.getByRole('radio', { name: 'Белый список' }).click()
  await expect(dialog(page)).toContainText('198.51.100.9')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('radio', { name: /Черный список.*сейчас/ })).toBeChecked()
  expect(await calls(page, login, 'setMode')).toEqual([])
  await page.getByRole('radio', { name: 'Белый список' }).click()
  await pressInDialog(page, 'Добавить мой адрес')
  await expect(page.getByRole('radio', { name: /Белый список.*сейчас/ })).toBeChecked()

  await press(page, 'Удалить: 203.0.113.24')
  await expect(dialog(page)).not.toContainText('панель закроется')
  await page.keyboard.press('Escape')
  await press(page, 'Удалить: 198.51.100.9')
  await expect(dialog(page)).toContainText('панель закроется')
  await page.keyboard.press('Escape')

  const newest = await holdReply(page.request, login, 'getAccessPolicy', 2) // the dialog asks too
  await press(page, 'Удалить: 203.0.113.24')
  await pressInDialog(page, 'Удалить')
  await expect.poll(() => calls(page, login, 'removeAllowedIp')).toHaveLength(1)
  await expect(dialog(page), 'one is left').not.toContainText('последний адрес')
  await newest.release()
  await expect(dialog(page)).toBeHidden()

  await page.getByRole('radio', { name: 'Черный список' }).click()
  await field(page, 'IP-адрес').fill('198.51.100.9')
  await page.keyboard.press('Enter')
  await expect(dialog(page)).toContainText('С адреса 198.51.100.9 вы работаете сейчас')
  await page.keyboard.press('Escape')
  await expect(field(page, 'IP-адрес')).toHaveValue('198.51.100.9')
  expect(await calls(page, login, 'addBlockedIp')).toEqual([])

  // He has moved on, and the provider doesn't say where to: the address known from before proves nothing.
  await control(page.request, 'rule', { login, method: 'getCustomer', hold: true })
  const changes = await calls(page, login, 'setMode')
  await page.getByRole('radio', { name: 'Белый список' }).click()
  await expect(dialog(page)).toContainText('Не удалось узнать, с какого адреса вы работаете')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('radio', { name: /Черный список.*сейчас/ })).toBeChecked()
  expect(await calls(page, login, 'setMode')).toEqual(changes)

  await control(page.request, 'rule', { login, method: 'getCustomer', hold: true })
  await field(page, 'IP-адрес').fill('198.51.100.10')
  await page.keyboard.press('Enter')
  await expect(dialog(page)).toContainText('Если это ваш адрес, панель закроется')
  await pressInDialog(page, 'Заблокировать без проверки')
  await expect(rows(page, 'Список IP-адресов')).toContainText(['198.51.100.10'])
})

test('the history wakes no other screen, keeps its filter, and blocks an address', async ({ page, login }) => {
  await signIn(page, login, '/settings/security')
  await expect(button(page, 'Изменить пароль')).toBeVisible()
  await page.getByRole('link', { name: 'История', exact: true }).click()
  const actions = rows(page, 'История действий')
  await expect(actions).toHaveCount(6)
  await expect(actions.last()).toContainText('constructor_publish')
  expect(await calls(page, login, 'getAccessPolicy')).toEqual([])

  await button(page, 'Показать').click()
  await expect(page.getByRole('checkbox', { name: 'Выбрать все' })).toBeVisible()
  await page.getByRole('checkbox', { name: 'FTP' }).press('Space')
  await expect(actions).toHaveCount(4)
  await page.getByRole('checkbox', { name: 'FTP' }).press('Space')
  await expect(actions).toHaveCount(6)
  await page.keyboard.press('Escape')
  await page.getByRole('textbox', { name: 'Фильтр' }).fill('продлён')

  await page.getByRole('link', { name: 'Статистика входов' }).click()
  const block = rows(page, 'Статистика входов').filter({ hasText: '198.51.100.77' }).getByRole('button')
  await block.click()
  await seeToast(page, 'Адрес 198.51.100.77 успешно добавлен в список запрещенных')
  await block.click()
  await seeToast(page, 'Адрес 198.51.100.77 уже добавлен в список запрещенных')

  await page.getByRole('link', { name: 'История действий' }).click()
  await expect(actions).toHaveText([/продлён на 2 года/])
  await expect.poll(() => calls(page, login, 'getActivityLogs')).toHaveLength(4) // the last for the return
})

test('API access: the switch, the methods and the password', async ({ page, login }) => {
  await setFeatures(page, 'api-access')
  await signIn(page, login, '/settings/security/api')
  const access = page.getByRole('switch', { name: 'Разрешить аутентификацию по API' })
  const all = page.getByRole('checkbox', { name: 'Все функции API' })
  await control(page.request, 'rule', { login, method: 'ApiAccessServiceHttpClient.setState', lose: 'content' })
  await access.click()
  await expect(access).toBeChecked()
  await expect(all).toBeChecked()
  await all.uncheck()
  await page.getByRole('checkbox', { name: 'Управление DNS' }).check()
  await button(page, 'Применить').click()
  await seeToast(page, 'Настройки успешно сохранены')
  for (const body of ['', {}]) {
    await control(page.request, 'rule', { login, method: 'getAccessPolicy', body }) // no proof that nothing is forbidden
    await button(page, 'Применить').click()
    await seeToast(page, 'произошла ошибка')
  }

  await button(page, 'Установить новый пароль для API').click()
  const own = page.getByLabel('Введите текущий пароль аккаунта:')
  await own.fill('not-this-one')
  await button(page, 'Сгенерировать пароль').click()
  await button(page, 'Изменить пароль').click()
  await seeToast(page, 'Текущий пароль аккаунта введён неверно')
  await own.fill('demo-panel')
  await button(page, 'Изменить пароль').click()
  await seeToast(page, 'Пароль доступа к API успешно изменён')

  await page.reload()
  await expect(access).toBeChecked()
  await expect(page.getByRole('checkbox', { checked: true })).toHaveAccessibleName('Управление DNS')

  const method = 'ApiAccessServiceHttpClient.setState'
  await control(page.request, 'rule', { login, method, body: { enabled: true } }) // programs still get in
  await access.click()
  await seeToast(page, 'Что-то пошло не так')
  await expect(access).toBeChecked()
  await control(page.request, 'rule', { login, method, lose: 'content' })
  await access.click()
  await expect(access).not.toBeChecked()
})
