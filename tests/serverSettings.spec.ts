/*
 * Browser tests of a cloud server's settings page: reinstall, resize, licence change, file manager
 * access, password reset and removal. The usual path is to sign in straight onto the settings URL,
 * script the next reply with `control` or `holdReply`, act through the page, then compare what the
 * user sees with the requests recorded for that login. A rule has to be set before the click that
 * triggers its request, and a held reply has to be released before its outcome can be checked.
 * Assertions on the recorded requests carry much of the weight, since they show that nothing was
 * ordered twice or sent after a refusal.
 */
import type { Page } from '@playwright/test'
import { calls, control, endJobs, expect, holdReply, pay, seeToast, signIn, test } from './provider'
import { button } from './screen'

const settingsOf = (slug: string) => `/cloud/servers/${slug}/settings`
/**
 * The closing `$` keeps the settings URL from matching: `/cloud/servers/blog` passes,
 * `/cloud/servers/blog/settings` does not. A check against it therefore proves that the app has
 * left the settings.
 */
const pageOf = (slug: string) => new RegExp(`/cloud/servers/${slug}$`)
/**
 * Takes the same arguments as `calls`. `toMatchObject` also compares array lengths, so expecting a
 * one-element array here asserts both the content and that the request went out once.
 */
const bodies = async (...of: Parameters<typeof calls>) => (await calls(...of)).map(({ body }) => body)

/**
 * Works only while a single dialog is open, because the locator is strict. It can be repeated on a
 * dialog that stayed open after a refusal: `fill` replaces the old text and `check` leaves a
 * ticked box ticked.
 */
async function confirmByName(page: Page, name: string, action: string) {
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox').fill(name)
  await dialog.getByRole('checkbox').check()
  await button(dialog, action).click()
}

/**
 * Waits for the password button as the sign that the form is there. Tests then press
 * «Переустановить» again to submit, the same label as the button that opened the form, so
 * returning earlier could let that press land on the wrong one.
 */
async function openReinstall(page: Page, login: string, slug: string) {
  await signIn(page, login, settingsOf(slug))
  await button(page, 'Переустановить').click()
  await button(page, 'Задать пароль').waitFor()
}

test('a busy server has no settings; an archived one is switched on', async ({ page, request, login }) => {
  await signIn(page, login, settingsOf('migrating'))
  await expect(page).toHaveURL(/\/cloud\/\w+\/list$/)

  await page.goto(settingsOf('archived'))
  await expect(page).toHaveTitle(/^Настройки \| archived \| Облачные/)
  // A count of zero also holds on a page that has not rendered yet, so the title is checked first.
  await expect(button(page, 'Переустановить')).toHaveCount(0)
  await button(page, 'Включить').click()
  await expect(page).toHaveURL(pageOf('archived'))
  expect(await calls(request, login, 'unarchive')).toHaveLength(1)
})

test('a reinstall asks for the name, keeps the keys, and goes out once though its reply is lost', async ({
  page,
  request,
  login,
}) => {
  await openReinstall(page, login, 'crimson-heron')
  await page.getByRole('button', { name: /Debian/ }).click()
  await button(page, 'Переустановить').click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Будет установлено ПО: Debian 12')
  // An empty name and one that differs only in case are both refused. The later attempt with
  // spaces around `Crimson Heron` passes, so outer spaces are forgiven and case is not.
  for (const wrong of ['', 'crimson heron']) {
    await confirmByName(page, wrong, 'Переустановить')
    await expect(dialog).toContainText('Название не совпадает. Введите: Crimson Heron')
  }

  // Set only after the refused names, so that it meets the one request that is really sent. The
  // reply is lost, yet the page has to end in success without sending the reinstall again.
  await control(request, 'rule', { login, method: 'reinstall', lose: true })
  await confirmByName(page, ' Crimson Heron ', 'Переустановить')
  await seeToast(page, 'Установка ОС Debian 12 запущена')
  await expect(page).toHaveURL(pageOf('crimson-heron'))
  const sent = await bodies(request, login, 'reinstall')
  expect(sent).toMatchObject([{ ssh_keys: [1], password: expect.stringMatching(/^.{12}$/) }])
  // The password shown must be the very one in the request body. The lost reply could not have
  // supplied it.
  await expect(page.getByRole('dialog', { name: 'Доступы к серверу' })).toContainText(
    (sent[0] as { password: string }).password,
  )
})

test('a form that was left for a domain comes back for its own server alone', async ({ page, login }) => {
  await openReinstall(page, login, 'blog')
  // Locators are looked up anew at each use, so `key` can be defined before the key is added and
  // later serves for another server's form too.
  const [key, name] = [button(page, 'new@laptop'), page.getByRole('textbox', { name: 'Логин администратора' })]
  await button(page, 'Добавить новый SSH-ключ').click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('ssh-ed25519 AAAAC3Nza new@laptop')
  await button(page, 'Применить ключ').click()
  await expect(key).toHaveAttribute('aria-pressed', 'true')
  await button(page, 'Где лежат файлы').click()
  await expect(page.getByText('/var/www/wordpress')).toBeVisible()
  await name.fill('vera')
  // Goes to another system and back: the typed login has to survive the switch, not just stay in
  // an untouched field.
  await page.getByRole('button', { name: /Debian/ }).click()
  await page.getByRole('button', { name: /^WordPress/ }).click()
  await expect(name).toHaveValue('vera')

  await page.locator('form').getByText('blog.zorun-apps.example').click()
  // Dispatches the event directly, which skips Playwright's checks that the option is visible,
  // stable and not covered.
  await page.getByRole('option', { name: 'Добавить домен' }).dispatchEvent('click')
  await button(page, 'Перейти в раздел Управление доменами').click()
  await expect(page).toHaveURL(/\/domains/)
  await page.goBack()
  await expect(name).toHaveValue('vera')
  await expect(key).toHaveAttribute('aria-pressed', 'true')

  // Moves by the app's own links instead of `goto`. A full load would discard whatever the app
  // holds in memory, and a form leaking from one server to the next could go unnoticed.
  await page
    .getByRole('navigation')
    .getByRole('link', { name: /shop-api/ })
    .click()
  await page
    .locator(`a[href="${settingsOf('shop-api')}"]`)
    .first()
    .click()
  await button(page, 'Переустановить').click()
  // The added key is offered here as well, but must not be selected. Waiting for it also proves
  // that the form has rendered, without which the zero count on the next line would mean little.
  await expect(key).toHaveAttribute('aria-pressed', 'false')
  await expect(name).toHaveCount(0)
})

test('what the back end refuses in a reinstall stands under its field', async ({ page, request, login }) => {
  await openReinstall(page, login, 'blog')
  const variable_error = { error: [{ variable: 'zorun_db_name', error_text_ru: 'Имя занято' }] }
  // Pairs of a scripted error and the text expected for it. `as const` keeps them as tuples, so
  // that destructuring in the loop gives `text` the type of a string rather than a union with the
  // error object.
  const refusals = [
    [{ code: 'SOFTWARE_VARIABLE_INVALID', variable_error }, 'Имя занято'],
    [{ code: 'BLACKLISTED_PASSWORD' }, 'комбинацию букв, цифр и символов'],
    [{ code: 'INVALID_PASSWORD' }, 'Пароль содержится в черном списке'],
  ] as const
  await expect(page.locator('form')).toContainText('blog.zorun-apps.example')
  for (const [error, text] of refusals) {
    await control(request, 'rule', { login, method: 'reinstall', body: { error } })
    await button(page, 'Переустановить').click()
    await confirmByName(page, 'blog', 'Переустановить')
    // A refusal closes the confirmation and leaves the form open, which is why the next round can
    // start again from the form's own button.
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect(page.getByText(text)).toBeVisible()
  }
})

test('a reinstall with a paid licence names its price, needs that licence and asks for the money', async ({
  page,
  request,
  login,
}) => {
  // A balance of 1 is below the daily price of 10,00 checked further down, so the last press has
  // to end in the top-up dialog.
  await control(request, 'customer', { login, money: { balance: 1 } })
  await openReinstall(page, login, 'panel')
  await button(page, 'Переустановить').click()
  // The `s` flag lets `.*` run across line breaks between the licence name and its price, and `\s`
  // also matches a no-break space before the currency sign.
  await expect(page.getByRole('dialog')).toContainText(/HostDesk Lite.*В день:\s*10,00\s₽/s)
  // No longer sold: neither free, nor ordered at the next press.
  await control(request, 'rule', { login, method: 'getLicenseInfo', body: {}, times: 2 })
  await confirmByName(page, 'panel', 'Переустановить')
  await seeToast(page, 'лицензия не найдена')
  await button(page.getByRole('dialog'), 'Переустановить').click()
  // The toast from the first press may still be on screen, so its text alone would not prove a
  // second attempt. Waiting for the second lookup does.
  await expect.poll(async () => (await calls(request, login, 'getLicenseInfo')).length).toBe(2)
  await seeToast(page, 'лицензия не найдена')
  expect(await calls(request, login, 'reinstall')).toEqual([])
  // Both scripted empty replies are used up, so this lookup finds the licence again and the flow
  // gets as far as the money.
  await button(page.getByRole('dialog'), 'Переустановить').click()
  await expect(page.getByRole('dialog', { name: 'Пополнение баланса' })).toBeVisible()
})

test('a resize is paid for, and a refusal after the payment is not sent again unasked', async ({
  page,
  request,
  login,
}) => {
  // Installed before the page loads, so that the app's timers run on the controlled clock from the
  // start.
  await page.clock.install()
  await signIn(page, login, settingsOf('shop-api'))
  const list = page.getByRole('group', { name: 'Конфигурация', exact: true })
  await expect(list.getByRole('button', { disabled: true })).toHaveCount(2)
  await expect(list.getByRole('button', { pressed: true })).toContainText('40 ГБ')

  // The two rules are used up in order: the first request is refused for lack of funds, and the
  // one repeated after the payment is refused for the server's state.
  await control(request, 'rule', { login, method: 'changeConfiguration', code: 'INSUFFICIENT_FUNDS' })
  await control(request, 'rule', { login, method: 'changeConfiguration', code: 'INVALID_STATE' })
  await button(page, 'Изменить конфигурацию').click()
  await button(page, 'Применить конфигурацию').click()
  const payment = page.getByRole('dialog', { name: 'Пополнение баланса' })
  await pay(page, login, payment.getByRole('button', { name: /^Оплатить/ }), () =>
    expect(payment).toBeHidden({ timeout: 500 }),
  )
  await seeToast(page, 'Операция недоступна в данный момент')
  await button(page.getByRole('dialog'), 'Закрыть').click()

  await button(page, 'Изменить конфигурацию').click()
  // The second click of the pair must not place another order.
  await button(page, 'Применить конфигурацию').dblclick()
  await seeToast(page, 'Конфигурация успешно изменена')
  await expect(page).toHaveURL(pageOf('shop-api'))
  // Three requests in all: one refused before the payment, one repeated after it and refused, and
  // one from the double click. A fourth would mean that a refusal was resent unasked or that the
  // double click counted twice.
  expect(await bodies(request, login, 'changeConfiguration')).toMatchObject(
    Array(3).fill({ configuration_id: 'ru1_normal_cpu_2_4_40' }),
  )
})

test('the sliders apply only a calculated change, and give way to the list when they fail', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, settingsOf('custom-size'))
  const [apply, cores] = [button(page, 'Изменить конфигурацию'), page.getByRole('slider').first()]
  await expect(apply).toBeDisabled()
  // Holding the reply freezes the moment between moving the slider and knowing the result. In that
  // gap the change must not be applicable, while the fixed list, which needs no calculation, stays
  // usable.
  const held = await holdReply(request, login, 'getCalculation')
  await cores.press('ArrowRight')
  await held.asked()
  await expect(apply).toBeDisabled()
  await button(page, 'Фиксированная').click()
  await expect(apply).toBeEnabled()
  await button(page, 'Произвольная').click()
  // Released only after switching to the list and back, so the answer arrives for sliders that
  // were left meanwhile. The click on `apply` below waits until the button is enabled.
  await held.release()

  await control(request, 'rule', { login, method: 'changeConfiguration', code: 'INVALID_CONFIGURATION' })
  await apply.click()
  await button(page, 'Применить конфигурацию').click()
  await seeToast(page, 'Выбранный тариф не может быть применен')
  expect(await bodies(request, login, 'changeConfiguration')).toMatchObject([
    { configuration_params: { cpu_count: 4, memory: 5120, disk_size: 56_320 } },
  ])
  await button(page.getByRole('dialog'), 'Закрыть').click()

  await control(request, 'rule', { login, method: 'getCalculation', code: 'TEMPORARILY_UNAVAILABLE' })
  await cores.press('ArrowRight')
  await seeToast(page, 'Конфигуратор временно недоступен')
  await expect(page.getByRole('link', { name: 'техподдержку' })).toHaveAttribute('href', /prefilledTicket/)
  await expect(button(page, 'Фиксированная')).toHaveAttribute('aria-pressed', 'true')

  // Still the single request from before: the slider move whose calculation failed ordered
  // nothing.
  expect(await calls(request, login, 'changeConfiguration')).toHaveLength(1)
})

test('a resize in another tab locks the settings until it is over, and is not ordered again', async ({
  page,
  context,
  request,
  login,
}) => {
  await signIn(page, login, settingsOf('shop-api'))
  await expect(button(page, 'Изменить конфигурацию')).toBeEnabled()
  // A page in the same context shares its cookies, so the second tab needs no sign-in of its own.
  const other = await context.newPage()
  await other.goto(settingsOf('shop-api'))
  // Both tabs reach the confirmation before either applies it. The first tab is then left with an
  // open question that the other tab's order has made out of date.
  for (const tab of [page, other]) {
    await button(tab, 'High-Freq 5+ GHz').click()
    await button(tab, 'Изменить конфигурацию').click()
  }
  await button(other, 'Применить конфигурацию').click()
  // This tab did nothing itself, so the lock can only come from learning about the other tab's
  // resize. It lasts until `endJobs` finishes the work.
  await expect(button(page, 'Удалить')).toBeDisabled()
  await endJobs(request, login)
  await expect(page.getByText(/Сейчас: High-Freq/)).toBeVisible()
  await expect(button(page, 'Удалить')).toBeEnabled()
  await button(page, 'Применить конфигурацию').click()
  await seeToast(page, 'У сервера уже эта конфигурация')

  await button(page.getByRole('dialog'), 'Закрыть').click()
  const pick = page.getByRole('group', { name: 'Конфигурация', exact: true }).getByRole('button').last()
  // Picks another size without applying it. The other tab's resize then changes the current
  // configuration shown here, but must not reset this pending choice.
  await pick.click()
  await other.goto(settingsOf('shop-api'))
  await button(other, 'Изменить конфигурацию').click()
  await button(other, 'Применить конфигурацию').click()
  await endJobs(request, login)
  await expect(page.getByText(/Сейчас: High-Freq/)).toHaveText(/40\sГБ/)
  await expect(pick).toHaveAttribute('aria-pressed', 'true')
})

test('a page that has heard nothing doesn’t order the licence that another device has just ordered', async ({
  page,
  browser,
  request,
  login,
}) => {
  // A handler that never connects to the server leaves the page with an open but silent socket. It
  // has to be set before the page loads, since only sockets created afterwards are routed.
  await page.routeWebSocket(/./, () => {})
  // A separate context has its own cookies and storage, which is what makes it another device; it
  // signs in with the same login.
  const other = await (await browser.newContext()).newPage()
  // Both devices are ready to confirm before either does, so the second one acts on what it loaded
  // before the change.
  for (const device of [other, page]) {
    await signIn(device, login, '/cloud/servers/panel?extra_action=change-license&new_license_id=14')
    await expect(button(device, 'Подтвердить')).toBeEnabled()
  }
  await button(other, 'Подтвердить').click()
  await seeToast(other, 'успешно измен')
  await button(page, 'Подтвердить').click()
  await seeToast(page, 'Эта лицензия уже действует на сервере')
  expect(await calls(request, login, 'changeLicensePlan')).toHaveLength(1)
})

test("the file manager's switch goes back on a failure, and shows the key that a server could not take", async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, settingsOf('silent-agent'))
  const access = page.getByRole('switch', { name: 'Файловый менеджер' })
  await control(request, 'rule', { login, method: 'changeSshAccess', code: 'SERVICE_DISABLED' })
  await access.click()
  await seeToast(page, 'Доступ к управлению VPS заблокирован')
  await expect(access).not.toBeChecked()
  // With the failing reply held, the switch can be seen in its optimistic state: on while the
  // request is under way, and back off once the 500 arrives.
  await control(request, 'rule', { login, method: 'changeSshAccess', status: 500, hold: true })
  await access.click()
  await expect(access).toBeChecked()
  // Makes sure the second request has reached the back end before the hold is released.
  await expect.poll(() => calls(request, login, 'changeSshAccess')).toHaveLength(2)
  await control(request, 'release', { login })
  await expect(access).not.toBeChecked()
  // Both rules are spent, so this attempt succeeds. The dialog shows the key for the user to
  // install, and the switch stays on.
  await access.click()
  await expect(page.getByRole('dialog')).toContainText('ssh-ed25519')
  await button(page, 'Хорошо').click()
  await expect(access).toBeChecked()
  await access.click()
  await seeToast(page, 'SSH-ключ Zorun мог на нём остаться')
  await expect(access).not.toBeChecked()
})

test('only a password that was reset is followed by a reboot', async ({ page, request, login }) => {
  await signIn(page, login, settingsOf('shop-api'))
  await control(request, 'rule', { login, method: 'resetPassword', code: 'SERVICE_DISABLED' })
  // Not consumed by the first press, because the failed reset stops before any reboot. It waits
  // for the second press, where the reset succeeds and the reboot fails.
  await control(request, 'rule', { login, method: 'rebootVps', status: 500 })
  await button(page, 'Сбросить пароль').click()
  const withReboot = button(page, 'Сбросить пароль и перезагрузить сервер')
  await withReboot.click()
  await seeToast(page, 'Операция недоступна в данный момент')
  expect(await calls(request, login, 'rebootVps')).toEqual([])
  await withReboot.click()
  await seeToast(page, 'Пароль успешно сброшен. Перезагрузить сервер не удалось.')
  // The password has already changed, so the page moves on even though the reboot failed.
  await expect(page).toHaveURL(pageOf('shop-api'))
})

test('a removal names what goes on costing, can keep the addresses, and the sidebar drops the server', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, settingsOf('crimson-heron'))
  const [dialog, pin] = [page.getByRole('dialog'), page.getByRole('navigation').getByText('Crimson Heron')]
  const keep = dialog.getByRole('radio', { name: 'Сохранить на аккаунте' })
  await expect(pin).toBeVisible()
  // Held before the dialog opens, to show that the question can be read and typed into while the
  // remaining costs are still loading.
  const costs = await holdReply(request, login, 'SnapshotServiceHttpClient.getAll')
  await button(page, 'Удалить').click()
  await expect(dialog).toContainText('Достигнут лимит IP-адресов на аккаунт')
  await expect(dialog.getByRole('textbox')).toBeFocused()
  await expect(dialog).toContainText('Узнаём, какие сетевые диски и снапшоты останутся')
  await costs.release()
  await expect(dialog).toContainText(/будут оплачиваться:.*диск uploads\s*40\s₽ в день.*Снапшот.*₽ в день/s)
  await button(dialog, 'Удалить VPS').click()
  await expect(dialog).toContainText('Поле обязательно для заполнения')
  await button(dialog, 'Закрыть').click()

  await button(page, 'Удалить').click()
  await keep.check()
  await expect(dialog).toContainText(/192\.0\.2\.10, 192\.0\.2\.11\s*10\s₽ в день/)
  // With the reply held, the server's disappearance from the sidebar cannot be credited to it.
  const held = await holdReply(request, login, 'removeVps')
  await confirmByName(page, 'Crimson Heron', 'Удалить VPS')
  await expect(pin).toHaveCount(0) // the live event is quicker than the reply
  await held.release()
  await seeToast(page, 'VPS Crimson Heron успешно удалена')
  await expect(page).toHaveURL(/\/cloud\/\w+\/list$/)
  // The choice to keep the addresses on the account is sent as `RELEASE`.
  expect(await bodies(request, login, 'removeVps')).toMatchObject([{ ip_action: 'RELEASE' }])
})

test('a question does not outlive the page of its server', async ({ page, request, login }) => {
  await signIn(page, login, settingsOf('blog'))
  await button(page, 'Удалить').click()
  await page.getByRole('dialog').getByRole('textbox').fill('blog')
  // As a jump through the history does: the same page, for another server.
  await page.evaluate((path) => {
    // `pushState` changes the address without firing `popstate`, so the event is dispatched by
    // hand for the router to notice. The document is not reloaded, and a dialog left in memory
    // would still be there.
    history.pushState(null, '', path)
    dispatchEvent(new PopStateEvent('popstate'))
  }, settingsOf('panel'))
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(await calls(request, login, 'removeVps')).toEqual([])
})

test('a removal whose reply is lost ends as a removal', async ({ page, request, login }) => {
  await signIn(page, login, settingsOf('no-address'))
  // The page gets no answer to its request, but must still report the removal and go to the list.
  await control(request, 'rule', { login, method: 'removeVps', lose: true })
  await button(page, 'Удалить').click()
  await confirmByName(page, 'no-address', 'Удалить VPS')
  await seeToast(page, 'VPS no-address успешно удалена')
  await expect(page).toHaveURL('/cloud/servers/list')
})

test('a server that is gone already leaves without a complaint', async ({ page, request, login }) => {
  await signIn(page, login, settingsOf('no-address'))
  await control(request, 'rule', { login, method: 'removeVps', status: 404 })
  await button(page, 'Удалить').click()
  await confirmByName(page, 'no-address', 'Удалить VPS')
  await expect(page).toHaveURL('/cloud/servers/list')
  // Checked after the move to the list: a zero count passes at once, and before the 404 was
  // handled it would prove nothing.
  await expect(page.locator('[st=v-notification]')).toHaveCount(0)
})

test('an address that another device has attached meanwhile does not go with the server unasked', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, settingsOf('no-address'))
  // Set after sign-in, so that opening the removal dialog meets a reply with an address this
  // server did not have before. The dialog then has to offer the choice to keep it.
  await control(request, 'rule', {
    login,
    method: 'getNetworkInfo',
    body: { additional_ip: [{ ip: '198.51.100.201' }] },
  })
  await button(page, 'Удалить').click()
  await page.getByRole('radio', { name: 'Сохранить на аккаунте' }).check()
  await confirmByName(page, 'no-address', 'Удалить VPS')
  await expect(page).toHaveURL('/cloud/servers/list')
  expect(await bodies(request, login, 'removeVps')).toMatchObject([{ ip_action: 'RELEASE' }])
})
