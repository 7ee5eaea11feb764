/*
 * Covers load balancers from the order form through the list and a balancer's own page to the
 * sidebar, projects and bill. The tests fill group editors or dialogs, submit them, and compare
 * what the service received with what the page shows. Scripted refusals, lost replies and held
 * replies stand between the two, to show that work is neither repeated by mistake nor reported
 * wrongly. Several tests use a second tab in the same browser context, so both tabs share one
 * sign-in and have to cope with each other's changes.
 */
import type { Locator, Page } from '@playwright/test'
import {
  callCount,
  calls,
  chooseInMenu,
  control,
  endJobs,
  expect,
  holdReply,
  pay,
  seeToast,
  sent,
  signIn,
  test,
} from './provider'
import { act, button, confirmRemoval, dialog, field } from './screen'

const list = '/cloud/lb/list'
const main = (page: Page) => page.getByRole('main')
const group = (page: Page, name: string) => main(page).getByRole('group', { name, exact: true })
/**
 * Editors are recognised by a text inside them, not by name, because a group that is being drafted
 * can be renamed or removed at any step.
 */
const editors = (page: Page) => page.getByRole('group').filter({ hasText: 'Ресурсы группы' })
/**
 * Rows come in two forms of markup, either as panels themselves or as items of one panel, and both
 * are counted.
 */
const rows = (page: Page) =>
  page.getByRole('region', { name: 'Балансировщики', exact: true }).locator('li.panel, ul.panel > li')
const order = (page: Page) => button(page, 'Создать балансировщик нагрузки')

/**
 * Fills in the new name without confirming it. The caller decides whether to press Enter or to
 * leave the field open, and both ways are used below.
 */
async function rename(editor: Locator, name: string) {
  await button(editor, 'Переименовать группу').click()
  await field(editor, 'Название группы').fill(name)
}
async function addAddress(place: Locator, ip: string) {
  await field(place, 'IP-адрес').fill(ip)
  await field(place, 'IP-адрес').press('Enter')
}
async function actOnBalancer(page: Page, action: string) {
  await button(main(page), 'Действия').click()
  await chooseInMenu(page, action)
}
/**
 * The select is found by the text it shows now, so the second argument is the current value. Going
 * back from Астана to Санкт-Петербург needs the two swapped.
 */
async function choose(page: Page, select: string, entry: string) {
  await page.locator('.v-select').filter({ hasText: select }).click()
  await chooseInMenu(page, entry)
}

test('a balancer is ordered, changed, watched and deleted', async ({ page, request, login }) => {
  await signIn(page, login, '/cloud/lb')
  await page.getByRole('link', { name: 'Создать балансировщик' }).click()
  // The form opens with one group, so two clicks make three. The middle one is never filled in and
  // is deleted below, leaving "web" and "secure".
  await button(page, 'Добавить группу').click()
  await button(page, 'Добавить группу').click()
  await editors(page).first().getByRole('checkbox', { name: /^blog/ }).check()
  await rename(editors(page).first(), 'web') // left without saving
  // The clash is reported in the first editor although the port was typed in the last one: two
  // groups of a balancer cannot listen on the same port.
  await field(editors(page).last(), 'Порт балансировщика').fill('80')
  await expect(editors(page).first()).toContainText('Порт 80 уже используется')
  await field(editors(page).last(), 'Порт балансировщика').fill('443')
  await field(editors(page).last(), 'IP-адрес').fill('203.0.113.9') // never added by its button
  await rename(editors(page).last(), 'secure')
  await page.keyboard.press('Enter')
  await button(editors(page).nth(1), 'Удалить группу').click()
  await expect(field(group(page, 'secure'), 'Порт балансировщика')).toHaveValue('443')
  await field(page, 'Название балансировщика').fill('front')
  await page.keyboard.press('Enter')
  await expect(main(page)).toContainText(/Итого20\s₽ в день/)
  // Enter has been pressed in a group's name and in the balancer's name by now. Neither may place
  // the order.
  expect(await sent(page, login, 'createBalancer')).toEqual([])

  await control(request, 'rule', { login, method: 'createBalancer', lose: true })
  // A double click together with a lost reply is the likeliest way to order twice. The page must
  // still end up on the one balancer that was created.
  await order(page).dblclick()
  await expect(page.getByRole('heading', { name: 'front', exact: true })).toBeVisible()
  // The array has one element, so exactly one order was sent. It also contains the name that was
  // never saved and the address that was never added, which shows that open fields are taken
  // along.
  expect(await sent(page, login, 'createBalancer')).toMatchObject([
    {
      name: 'front',
      target_group: [
        { name: 'web', listen_port: 80, target: [{ type: 'VPS', name: 'blog' }] },
        { name: 'secure', listen_port: 443, target: [{ type: 'EXTERNAL_IP', ip: '203.0.113.9' }] },
      ],
    },
  ])
  // No group can be added while the balancer is being set up, and the health of its one target is
  // still unknown, hence the dash before "/1".
  await expect(button(page, 'Добавить группу')).toBeDisabled()
  await expect(group(page, 'web')).toContainText('—/1')
  await endJobs(request, login)
  await expect(group(page, 'web')).toContainText(/1\/1.*Отвечает/s)

  await act(page, 'web', 'Редактировать')
  await field(dialog(page), 'Порт балансировщика').fill('22')
  await button(dialog(page), 'Сохранить изменения').click()
  await expect(dialog(page)).toContainText('Порт 22 зарезервирован')
  await field(dialog(page), 'Порт балансировщика').fill('8000')
  await control(request, 'rule', { login, method: 'updateTargetGroup', lose: true })
  await button(dialog(page), 'Сохранить изменения').click()
  await seeToast(page, 'Изменения сохранены')
  await expect(group(page, 'web')).toContainText(':8000 → :8080')

  await button(page, 'Добавить группу').click()
  // The form proposes a free port by itself: with 443 and 8000 in use, it offers 8001.
  await expect(field(page, 'Порт балансировщика')).toHaveValue('8001')
  await rename(editors(page), 'third')
  await button(page, 'Создать целевую группу').click()
  await expect(group(page, 'third')).toContainText(':8001 → :8080')

  await main(page).getByRole('link', { name: 'Статистика' }).click()
  await button(page.locator('#requests'), 'Период: За час').click()
  await chooseInMenu(page, 'За неделю')
  // Changing the period of one chart changes all three. The two recorded reads, one for the hour
  // and one for the week, show that the charts share a reply.
  await expect(button(page, 'Период: За неделю')).toHaveCount(3)
  await expect.poll(() => sent(page, login, 'getStatistic')).toHaveLength(2)
  await expect(main(page)).not.toContainText('Н/Д')

  await button(page, 'Назад').click()
  await actOnBalancer(page, 'Удалить')
  await dialog(page).getByLabel('Сохранить на аккаунте').check()
  // Keeping the address has a price of its own, so the dialog names what goes on being charged
  // after the balancer is gone.
  await expect(dialog(page)).toContainText(/будет оплачиваться: [\d.]+, 5\s₽ в день/)
  await control(request, 'rule', { login, method: 'deleteBalancer', status: 500 })
  await confirmRemoval(page, 'front')
  await seeToast(page, 'Не удалось удалить балансировщик front')
  await control(request, 'rule', { login, method: 'deleteBalancer', lose: true })
  // The failed try leaves the dialog open with its entries, so one click is enough. The repeated
  // request finds the balancer gone, and the page takes that as success and returns to the list.
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Балансировщик уже удалён') // by the first of two requests
  await expect(page).toHaveURL(list)
  await expect(main(page)).toContainText('9/10')
})

test('a private address: outside targets go, and taken or missing addresses stop the order', async ({
  page,
  request,
  login,
}) => {
  // A locator is looked up anew at each use, so it can be defined here, before the form has
  // switched to a private address and the field exists.
  const address = field(page, 'Приватный IP-адрес')
  await signIn(page, login, '/cloud/lb/create')
  await addAddress(editors(page), '203.0.113.9')
  await editors(page).getByRole('checkbox', { name: /^blog/ }).check()
  await page.getByRole('button', { name: /^Приватный/ }).click()
  // Only the outside address is counted for removal. The server "blog" stays in the group and is
  // marked as out of reach, until it is taken out by hand.
  await expect(dialog(page)).toContainText('Ресурсы с внешними IP (1)')
  await control(request, 'rule', { login, method: 'getPrivateNetwork', code: 'INTERNAL_ERROR' })
  await button(dialog(page), 'Переключить').click()
  await button(main(page), 'Повторить').click()
  await expect(address).toHaveValue('10.16.0.4')
  await expect(editors(page)).toContainText(/blog.*Недоступен этому балансировщику/)
  await button(editors(page), 'Убрать из группы: blog').click()
  await expect(editors(page)).toContainText('В группе нет целевых ресурсов')

  await address.fill('10.16.0.2')
  await order(page).click()
  await expect(main(page)).toContainText('Адрес уже занят')
  await editors(page)
    .getByRole('checkbox', { name: /^shop-api/ })
    .check()
  await choose(page, 'Санкт-Петербург', 'Астана')
  await expect(main(page)).toContainText('В приватной подсети нет свободных адресов')
  await expect(editors(page)).toContainText(/В приватной сети нет серверов.*В группе нет целевых ресурсов/)

  await choose(page, 'Астана', 'Санкт-Петербург')
  await expect(address).toHaveValue('10.16.0.4')
  await holdReply(request, login, 'checkPrivateIp', 2) // the order goes out without the verdict
  await address.fill('10.16.0.99')
  // Since the check gives no answer, the refusal comes from the order itself. The page then
  // replaces the typed address with a free one, while the recorded order still holds 10.16.0.99.
  await control(request, 'rule', { login, method: 'createBalancer', code: 'IP_NOT_AVAILABLE' })
  await order(page).click()
  await seeToast(page, 'Этот IP-адрес уже занят')
  await expect(address).toHaveValue('10.16.0.4')
  expect(await sent(page, login, 'createBalancer')).toMatchObject([
    { access_type: 'PRIVATE', ip_address: '10.16.0.99' },
  ])
})

test('free days are given up, one order takes the free address, and then the limit is reached', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'customer', { login, freeDays: 5 })
  await control(request, 'rule', { login, method: 'getCustomer', lose: 'content' }) // would know of no free days
  await signIn(page, login, '/cloud/lb/create')
  // The second read brings the customer with the five free days, and so the order has to be
  // confirmed in a dialog that warns of giving them up.
  await button(page, 'Повторить').click()
  await choose(page, 'Новый IPv4', '198.51.100.201')
  await order(page).click()
  await button(dialog(page), 'Подтвердить').click()
  await expect(button(main(page), '198.51.100.201')).toBeVisible()
  expect(await sent(page, login, 'createBalancer')).toHaveLength(1)
  await page.goto('/cloud/lb/create')
  // That one order took the last place of ten, so the form opened again must refuse another before
  // anything is filled in.
  await expect(main(page)).toContainText('Достигнут лимит: 10 из 10')
  await expect(order(page)).toBeDisabled()
})

test('the list: retry, search, and the actions of a row', async ({ page, request, login }) => {
  await control(request, 'rule', { login, method: 'getBalancerList', code: 'INTERNAL_ERROR' })
  await signIn(page, login, list)
  await button(main(page), 'Повторить').click()
  await expect(rows(page)).toHaveCount(10)
  const picture = page.getByRole('img', { name: 'Балансировщики нагрузки' })
  // An image that failed to load has a natural width of 0, so this tells a picture that is really
  // shown from a broken one.
  await expect(picture).not.toHaveJSProperty('naturalWidth', 0)

  await button(page, 'Закрепить: ingress-web').click()
  await expect(button(page, 'Открепить: ingress-web')).toBeVisible()
  await act(page, 'ingress-web', 'Сменить проект')
  await dialog(page).getByRole('combobox').last().click()
  await chooseInMenu(page, 'Песочница')
  await button(dialog(page), 'Сменить проект').click()
  const search = page.getByPlaceholder('Введите название балансировщика')
  await expect(dialog(page)).toBeHidden()
  // The search also matches the name of a project. Finding the row by its new project shows that
  // the move has reached the list.
  await search.fill('Песочница')
  await expect(rows(page)).toHaveText([/ingress-web/])

  // Found by its private address, it still has a public one to keep.
  await search.fill('10.16.15.250')
  await act(page, 'shop-front', 'Удалить')
  await page.locator('#lb-delete-ip-keep').check()
  await confirmRemoval(page, 'shop-front')
  await button(page, 'Сбросить фильтр.').click()
  await expect(main(page)).toContainText('8/10')
  // The choice to keep the address travels in the request's URL, so the recorded call is checked
  // there.
  expect((await calls(page, login, 'deleteBalancer'))[0]!.url).toContain('ip_action=KEEP')
})

test('groups: resources come and go, and an edit keeps what another tab has added', async ({
  page,
  context,
  request,
  login,
}) => {
  await signIn(page, login, `${list}/lb-no-answer`)
  await expect(group(page, 'web')).toContainText('Трафик на порт 80 не обрабатывается')
  await act(page, 'web', 'Редактировать')
  await field(dialog(page), 'Порт ресурсов').fill('9000')

  // The edit in the first tab stays open with its new port while this tab adds targets. Saving it
  // later must change the port without putting back the old list of targets.
  const other = await context.newPage()
  await other.goto(`${list}/lb-no-answer`)
  await button(group(other, 'web'), 'Добавить ресурс').click()
  await addAddress(dialog(other), '203.0.113.9')
  await expect(field(dialog(other), 'IP-адрес')).toHaveValue('')
  // The field was emptied after the first entry, so the same address can be typed again, and it
  // must be refused as a duplicate.
  await addAddress(dialog(other), '203.0.113.9')
  await expect(dialog(other)).toContainText('Этот IP уже добавлен')
  await field(dialog(other), 'Поиск по имени или IP').fill('astana')
  await expect(dialog(other).getByRole('checkbox')).toHaveCount(2)
  // Selecting all takes only what the search shows: two servers, which with the typed address make
  // the three on the button.
  await button(dialog(other), 'Выбрать все').click()
  await control(request, 'rule', { login, method: 'addTargets', code: 'TARGETS_CHANGED' })
  await button(dialog(other), 'Добавить ресурсы (3)').click()
  await seeToast(other, 'Состав группы изменился')
  // The refusal keeps the dialog and its selection, so the same three can be sent again. Together
  // with the target already there, the group then has four.
  await button(dialog(other), 'Добавить ресурсы (3)').click()
  await expect(group(other, 'web').getByRole('listitem')).toHaveCount(4)
  await other.close()

  await button(dialog(page), 'Сохранить изменения').click()
  await expect(group(page, 'web')).toContainText(':9000')
  await button(group(page, 'web'), 'Убрать из группы: stopped').click() // once the dialog has gone
  // The three left are exactly those added in the other tab, so the save in this one has
  // overwritten none of them.
  await expect(group(page, 'web').getByRole('listitem')).toHaveText([/203.0.113.9/, /astana-1/, /astana-2/])

  await act(page, 'spare', 'Удалить')
  await control(request, 'rule', { login, method: 'deleteTargetGroup', code: 'INTERNAL_ERROR' })
  await confirmRemoval(page, 'spare')
  await expect(dialog(page).getByRole('link')).toHaveAttribute('href', /prefilledTicket/)
  await button(dialog(page), 'Удалить').click()
  await seeToast(page, 'Группа spare удалена')
  // The message appears when the deletion is accepted. The group leaves the page only after the
  // job has ended.
  await endJobs(request, login)
  await expect(group(page, 'spare')).toBeHidden()
})

test('balancers stand in sidebar, project and bill; a late reply changes no other', async ({
  page,
  request,
  login,
}) => {
  // The link is found by its address because the id stays the same when the balancer is renamed to
  // "storefront" below.
  const pinned = (name: string) => page.locator(`nav a[href="${list}/lb-${name}"]`)
  const head = page.getByRole('heading', { level: 1 }).locator('../..')
  await signIn(page, login, `${list}/lb-ingress-web`)
  await expect(button(page, 'Добавить группу')).toBeDisabled()
  await main(page).getByTitle('Закрыть').click()
  await button(head, 'Закрепить').click()
  await seeToast(page, 'Балансировщик закреплён в меню')
  await expect(button(head, 'Открепить')).toBeVisible()

  const late = await holdReply(request, login, 'getBalancer')
  // The event makes the open page read its balancer again, and that reply is the one being held.
  // It arrives when shop-front is on screen, so the recorded id must show that the rename went to
  // shop-front.
  await control(request, 'event', { login, name: 'cloud.lb.balancer.updated', payload: { id: 'lb-ingress-web' } })
  await late.asked()
  await pinned('shop-front').click()
  await expect(page.getByRole('heading', { name: 'shop-front' })).toBeVisible()
  await late.release()
  await actOnBalancer(page, 'Переименовать')
  await field(dialog(page), 'Название сервиса').fill('storefront')
  await button(dialog(page), 'Применить изменения').click()
  await expect(pinned('shop-front')).toContainText('storefront')
  expect(await sent(page, login, 'updateBalancer')).toMatchObject([{ balancer_id: 'lb-shop-front' }])
  await pinned('ingress-web').click()
  await expect(group(page, 'tcp-443')).toContainText('2/2')
  await expect(main(page)).not.toContainText('управляется Kubernetes')

  await page.goto('/cloud/projects/project-shop')
  await act(page, 'storefront', 'Удалить')
  await confirmRemoval(page, 'storefront')
  await expect(page.getByRole('link', { name: /storefront/ })).toHaveCount(0)
  await page.goto('/services')
  await expect(page.getByRole('group', { name: 'Балансировщики нагрузки' })).toContainText(/195,00\s₽\/день/)
})

test('the first balancer: paid for by the month, ordered once more, and seen at once in another tab', async ({
  page,
  context,
  request,
  login,
}) => {
  await control(request, 'customer', { login, hasCreatedServer: false, money: { balance: 1 } })
  await page.clock.install()
  await signIn(page, login, list)
  await expect(page.getByRole('heading', { name: 'Без простоев' })).toBeVisible()

  const other = await context.newPage()
  await other.goto('/cloud/lb/create')
  await choose(other, 'Санкт-Петербург', 'Астана')
  await order(other).click()
  // The payment is made in the second tab while the callback watches the list in the first. Its
  // 500 ms limit leaves no room for a slow refresh.
  await pay(page, login, dialog(other).getByRole('button', { name: /^Оплатить 599\s₽/ }), () =>
    expect(rows(page)).toHaveText([/KZ-1/], { timeout: 500 }),
  )
  // The first order fails for lack of money and is sent again after the payment. The comparison
  // demands exactly one repeat with the same content.
  const [short, ...paid] = await sent(page, login, 'createBalancer')
  expect(paid).toEqual([short])
})

test('an unknown price orders nothing until it is read, and asking for it empties no cache', async ({
  page,
  request,
  login,
}) => {
  await signIn(page, login, '/cloud/lb/create')
  await expect(main(page)).toContainText(/Итого20\s₽ в день/)
  const customerReads = await callCount(page, login, 'main.get_customer')
  // The new region needs a new price, so the rule has to be in place before the region is chosen.
  // The order stays blocked until the price is known.
  await control(request, 'rule', { login, method: 'getPrice', code: 'INTERNAL_ERROR' })
  await choose(page, 'Санкт-Петербург', 'Астана')
  await expect(order(page)).toBeDisabled()
  await button(main(page), 'Повторить').click()
  await expect(order(page)).toBeEnabled()
  await button(page, 'Назад').click()
  await expect(rows(page)).toHaveCount(10)
  // Reading the price again must not make the page fetch the customer again, so the count has to
  // equal the one taken before the failure.
  expect(await callCount(page, login, 'main.get_customer')).toBe(customerReads)
})

test('ids stand in for regions that fail, and a removed resource goes though the reload fails', async ({
  page,
  request,
  login,
}) => {
  await control(request, 'rule', { login, method: 'getRegionList', status: 500, times: 99 })
  await signIn(page, login, list)
  await expect(rows(page).first()).toContainText('kz1')
  await page.getByRole('link', { name: 'no-answer', exact: true }).click()
  await expect(page.getByRole('definition').filter({ hasText: 'ru1' })).toBeVisible()

  // The rule is set only now, so the page itself could still load. Every later read of the
  // balancer fails, yet the removal succeeds and the row has to go without fresh data.
  await control(request, 'rule', { login, method: 'getBalancer', status: 500, times: 99 })
  await button(page, 'Убрать из группы: stopped').click()
  await expect(group(page, 'web')).not.toContainText('stopped')
  await seeToast(page, 'Не удалось загрузить свежие данные')
})

test("the way back from a cluster's balancer leads to the cluster", async ({ page, login }) => {
  const ofCluster = '/cloud/k8s/list/production/balancers'
  await signIn(page, login, ofCluster)
  await page.getByRole('link', { name: 'ingress-web' }).click()
  await expect(group(page, 'tcp-443')).toBeVisible()
  // The same balancer can be reached from the general list too, so the way back has to depend on
  // where the visitor came from.
  await button(page, 'Назад').click()
  await expect(page).toHaveURL(ofCluster)
})
