import type { Page } from '@playwright/test'
import { calls, control, expect, holdReply, seeToast, setFeatures, signIn, test } from './provider'
import { button, lineEnd } from './screen'

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true })

async function openEditor(page: Page) {
  await button(page, 'Редактировать').click()
  await button(page, 'Отправить код').click()
  await field(page, 'Кoд подтверждения').fill('12345678')
  await expect(field(page, 'Фамилия')).toHaveValue('Климова')
}

test('the owner confirms the phone and a code, and corrects the passport', async ({ page, request, login }) => {
  await control(request, 'customer', { login, isPhoneVerificationNeeded: true })
  await signIn(page, login, '/settings')
  await expect(page).toHaveURL('/settings/info/contacts')
  await button(page, 'Редактировать').click()
  await expect(page.getByText('Это ваш номер +79215550110?')).toBeVisible()
  await button(page, 'Это мой номер').click()
  await button(page, 'Отправить код').click()
  const code = field(page, 'Кoд подтверждения')
  await code.fill('00000000')
  await expect(page.getByText('Истёк срок действия кода')).toBeVisible()

  const check = await holdReply(request, login, 'checkVerificationCode')
  await code.fill('12345678')
  await code.press('Enter')
  await check.release()
  await field(page, 'Фамилия').fill('Орлова')
  expect(await calls(request, login, 'checkVerificationCode')).toHaveLength(2)

  await field(page, 'Дата рождения').fill('31.02.1988')
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Введите дату в формате ДД.ММ.ГГГГ')).toBeVisible()
  await field(page, 'Дата рождения').fill('1.3.1988')
  await button(page, 'Выбрать дату').last().click()
  await page.locator('.v-menu').getByText('15', { exact: true }).click()
  await field(page, 'E-mail').fill(' vera@почта.рф ')

  await control(request, 'rule', { login, method: 'updateProfile', code: 'CANNOT_EDIT' })
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Редактирование данных недоступно')
  await control(request, 'rule', { login, method: 'updateProfile', status: 0 })
  await button(page, 'Сохранить').click()
  await seeToast(page, 'запрос мог быть принят')
  // The code has expired over the typing: a new one, and what was typed is saved.
  await control(request, 'rule', { login, method: 'updateProfile', code: 'CODE_EXPIRED' })
  await control(request, 'rule', { login, method: 'updateProfile', lose: true })
  await button(page, 'Сохранить').click()
  await button(page, 'Отправить код').click()
  await code.fill('12345678')
  await seeToast(page, 'Данные успешно изменены')
  await expect(page.getByRole('heading', { name: 'Орлова Вера Андреевна' })).toBeVisible()
  expect((await calls(request, login, 'updateProfile')).at(-1)!.body).toMatchObject({
    person: {
      birth_date: '01.03.1988',
      pp_date: '15.05.2014',
      pp_num: '345678',
      cont_mail: 'vera@xn--80a1acny.xn--p1ai',
    },
  })
})

test('a person becomes an organisation; a refusal of the suggestion service disturbs nothing', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/settings')
  await openEditor(page)
  await field(page, 'Имя').clear()
  await field(page, 'Имя').pressSequentially('Анна Марфа') // its blank is for a moment the last character
  for (let sign = 0; sign < 5; sign++) await page.keyboard.press('Backspace')
  await page.keyboard.type('Мария') // and stays when the word behind it goes
  await page.getByRole('tab', { name: 'Юридическое лицо' }).click()
  await expect(field(page, 'Имя')).toHaveValue('Анна Мария')

  const inn = page.locator('#taxpayerNumber')
  const refused = page.waitForResponse((reply) => reply.status() === 403)
  await inn.fill('403')
  await refused
  await inn.fill('Северов')
  await page.getByRole('option', { name: /ИП Северов/ }).click()
  await expect(inn).toHaveValue('500100732259')
  await expect(field(page, 'Почтовый адрес')).toHaveValue('г Тверь, ул Новая, д 1')
  await field(page, 'Телефон организации').fill('+7 482 555 01 01')
  await button(page, 'Сохранить').click()
  await expect(page.getByRole('link', { name: 'Данные для договора' })).toBeVisible()
  expect((await calls(request, login, 'updateProfile'))[0]!.body).toMatchObject({
    legal: { cont_fio: 'Климова Анна Мария Андреевна', inn: '500100732259', kpp: '' },
  })
})

test('the editor closes by the way back, and after half an idle hour', async ({ page, login }) => {
  await page.clock.install()
  await signIn(page, login, '/settings')
  await openEditor(page)
  await page.clock.fastForward('20:00')
  await field(page, 'Имя').press(lineEnd)
  await page.clock.fastForward('20:00')
  await expect(field(page, 'Имя')).toBeVisible()
  await page.clock.fastForward('30:05')
  await openEditor(page)
  await button(page, 'Назад').click()
  await expect(button(page, 'Редактировать')).toBeVisible()
  await button(page, 'Назад').click()
  await expect(page).toHaveURL('/main')
})

test('an organisation completes its requisites and its contract', async ({ page, request, loginOf }) => {
  const login = loginOf('company')
  await signIn(page, login, '/settings/info/agreement?activeField=%23bik&from=letter')
  const bik = page.locator('#bik')
  await expect(bik).toBeFocused()
  await expect(page).toHaveURL('/settings/info/agreement?from=letter')
  await expect(field(page, 'ОГРН')).toHaveValue('1027801234564')

  await bik.fill('0445')
  await page.getByRole('option', { name: /Первый речной/ }).click()
  await expect(bik).toHaveValue('044525901')
  await expect(field(page, 'Корр. счет')).toHaveValue('30101810400000000901')
  await page.locator('#postalAddress').fill('Мясницкая')
  await page.getByRole('option', { name: /Мясницкая/ }).click()

  await page.getByRole('link', { name: 'Данные для договора' }).click()
  await page.getByLabel('Укажите ФИО лица').fill('Климова В. А.')
  await button(page, 'Сохранить').click()
  await seeToast(page, 'Данные успешно обновлены')

  // Changed elsewhere while the form was open: saving must not bring the old address back.
  await control(request, 'customer', { login, billingEmail: 'books@wind.example' })
  await page.getByRole('link', { name: 'Данные организации' }).click()
  await expect(bik).toBeVisible() // the page before has such a button, too
  await Promise.all([page.waitForResponse(/profile\/org$/), button(page, 'Сохранить').click()])

  await page.goto('/settings/info/agreement?activeField=%23a%20b')
  await expect(page).toHaveURL('/settings/info/agreement')
  await expect(field(page, 'Название банка')).toHaveValue('АО «Первый речной банк»')
  await expect(field(page, 'E-mail бухгалтерии')).toHaveValue('books@wind.example')
  await expect(page.locator('#postalAddress')).toHaveValue('101000, г Москва, ул Мясницкая, д 26')
  await page.getByRole('link', { name: 'Данные для договора' }).click()
  await expect(page.getByLabel('Укажите ФИО лица')).toHaveValue('Климова В. А.')
  const download = page.waitForEvent('download')
  await page.getByRole('link', { name: 'Скачать договор без печати' }).click()
  expect((await download).suggestedFilename()).toBe('contract.pdf')
})

test.describe('a number that has changed', () => {
  test.beforeEach(async ({ page, request, login }) => {
    await control(request, 'customer', { login, isPhoneVerificationNeeded: true })
    await signIn(page, login, '/settings')
    await button(page, 'Редактировать').click()
    await button(page, 'Номер изменился').click()
  })

  test('is replaced with two codes, also when the reload fails', async ({ page, request, login }) => {
    await field(page, 'Новый номер телефона').fill('+79215550110')
    await button(page, 'Изменить номер').click()
    await expect(page.getByText('Ошибка: Новый телефон совпадает со старым')).toBeVisible()
    await field(page, 'Новый номер телефона').fill('+79990001122')
    await button(page, 'Изменить номер').click()
    await field(page, 'Кoд с нового телефона').fill('1234 5678')
    await button(page, 'Изменить номер').click()
    await expect(page.getByText('Неверный код')).toHaveCount(1)
    await field(page, 'Кoд cо старого телефона').fill('12345678')
    await control(request, 'rule', { login, method: 'getBalance', status: 400 })
    await button(page, 'Изменить номер').click()
    await seeToast(page, 'Телефон успешно изменен')
    await expect(button(page, 'Отправить код')).toBeVisible()
    await expect(page.getByText('+79990001122')).toBeVisible()
  })

  test('counts as replaced when only the replies are lost', async ({ page, request, login }) => {
    await field(page, 'Новый номер телефона').fill('+7 999 000-11-22')
    await control(request, 'rule', { login, method: 'sendChangeVerificationCode', lose: true })
    await button(page, 'Изменить номер').click()
    await seeToast(page, 'Если коды пришли')
    await field(page, 'Кoд cо старого телефона').fill('12345678')
    await field(page, 'Кoд с нового телефона').fill('12345678')
    await control(request, 'rule', { login, method: 'confirmPhoneChange', status: 0 })
    await button(page, 'Изменить номер').click()
    await seeToast(page, 'запрос мог быть принят')
    await control(request, 'rule', { login, method: 'confirmPhoneChange', lose: true })
    await button(page, 'Изменить номер').click()
    await seeToast(page, 'Телефон успешно изменен')
    await expect(button(page, 'Отправить код')).toBeVisible()
  })

  test('is ordered with photos when the old phone is gone', async ({ page, request, login }) => {
    const photo = (name: string) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) })
    await button(page, 'Нет доступа к старому номеру?').click()
    await expect(field(page, 'Фото с документом')).toBeAttached()
    await field(page, 'Новый номер телефона').fill('+7 (921) 555-01-10')
    await button(page, 'Получить код подтверждения').click()
    await expect(page.getByText('Номер должен отличаться от текущего')).toBeVisible()
    await expect(page.getByText('Выберите файл(ы)')).toBeVisible()

    await field(page, 'Новый номер телефона').fill('+79990001122')
    await field(page, 'Фото с документом').setInputFiles([photo('me.png'), photo('refused.png')])
    await seeToast(page, 'Не удалось загрузить файл refused.png')
    await button(page, 'Получить код подтверждения').click()
    await control(request, 'rule', { login, method: 'createAccessRestorationOrder', lose: 'content' })
    await field(page, 'Кoд подтверждения').fill('12345678')
    await button(page, 'Понятно').click()
    await expect(page.getByRole('dialog')).toBeHidden()
    const orders = await calls(request, login, 'createAccessRestorationOrder')
    expect(orders.map(({ body }) => body)).toMatchObject([{ attach: [{ name: 'me.png', size: '6' }] }])

    await button(page, 'Редактировать').click()
    await button(page, 'Номер изменился').click()
    await button(page, 'Нет доступа к старому номеру?').click()
    await expect(page.getByText('уже рассматривается')).toBeVisible()
  })
})

test('the cloud console asks a customer without a phone for one', async ({ page, request, login }) => {
  await setFeatures(page, 'phone-verify-modal')
  await control(request, 'customer', { login, phone: '', isPhoneVerificationNeeded: true })
  await page.clock.install()
  await signIn(page, login, '/cloud/create')
  await button(page, 'Указать номер телефона').click()
  await field(page, 'Новый номер телефона').fill('+7999')
  await button(page, 'Получить код подтверждения').click()
  await expect(page.getByText('Невалидный номер телефона')).toBeVisible()
  await field(page, 'Новый номер телефона').fill('+79990001122')
  await button(page, 'Получить код подтверждения').click()
  await field(page, 'Кoд подтверждения').fill('1234567')
  await button(page, 'Добавить номер').click()
  await expect(page.getByText('Неверный код')).toBeVisible()

  await page.clock.fastForward(21_000)
  await button(page, 'Отправить SMS повторно').click()
  await expect(field(page, 'Кoд подтверждения')).toBeEmpty()
  await field(page, 'Кoд подтверждения').fill('12345678')
  await seeToast(page, 'Телефон успешно добавлен')
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(await calls(request, login, 'checkVerificationCode')).toHaveLength(1)
})

test('a new owner is asked for the offer wherever the guard leaves him', async ({ page, request, login }) => {
  await control(request, 'customer', { login, userNotice: { needToAcceptOffer: true } })
  await signIn(page, login, '/ftp')
  await expect(button(page, 'Подтвердить')).toBeDisabled()
  await page.keyboard.press('Escape')
  await page.getByLabel('Подтверждаю согласие').check()
  await control(request, 'rule', { login, method: 'setNoticeIgnoreStatus', status: 500 })
  await button(page, 'Подтвердить').click()
  await expect(page.locator('[st=v-notification]')).toBeVisible()
  await button(page, 'Подтвердить').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.goto('/ftp')
  await expect(page.getByRole('heading', { name: 'Управление FTP-аккаунтами' })).toBeVisible()
})

test('a save that outlasts its editor still shows', async ({ page, request, login }) => {
  await signIn(page, login, '/settings')
  await openEditor(page)
  await field(page, 'Фамилия').fill('Орлова')
  const save = await holdReply(request, login, 'updateProfile')
  await button(page, 'Сохранить').click()
  await save.asked()
  await button(page, 'Назад').click()
  await save.release()
  await expect(page.getByRole('heading', { name: 'Орлова Вера Андреевна' })).toBeVisible()
})
