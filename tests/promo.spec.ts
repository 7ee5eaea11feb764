import type { Locator, Page } from '@playwright/test'
import { chooseInMenu, control, expect, seeToast, setFeatures, signIn, test } from './provider'

const button = (where: Page | Locator, name: string | RegExp) => where.getByRole('button', { name })
const project = (page: Page) => page.getByRole('group', { name: 'Ваш проект' })
const verdict = (page: Page, title: string | RegExp) => page.getByRole('dialog', { name: title })
const entry = (page: Page, name: string) =>
  page.getByRole('button').filter({ has: page.getByText(name, { exact: true }) })

const solutions = [
  ['S3', 'DBaaS', 'Бэкапы'],
  ['CDN', 'DBaaS', 'Бэкапы'],
  ['VPN/Приватная сеть', 'Бэкапы'],
  ['S3', 'CDN', 'IPv6'],
  ['Канал связи', 'IPv6', 'DBaaS', 'Бэкапы'],
]

async function startQuest(page: Page, login: string) {
  await signIn(page, login, '/main?new-year-2027')
  await button(page, 'Перейти к заданиям').click()
  await button(page, 'Начать выполнение').first().click()
}

async function playToTheEnd(
  page: Page,
  press: (target: Locator) => Promise<void>,
  add: (name: string) => Promise<void>,
) {
  for (const [place, components] of solutions.entries()) {
    for (const name of ['Сервер (compute)', ...components]) await add(name)
    if (place === 1) {
      await press(button(page, 'Отправить на проверку'))
      await expect(verdict(page, /DDoS/)).toContainText('Идёт DDoS атака!')
      await press(button(page, 'Вернуться к проекту'))
      await expect(verdict(page, /DDoS/)).toBeHidden()
      await press(project(page).locator('.v-slider-track').first())
    }
    await press(button(page, 'Отправить на проверку'))
    await press(button(verdict(page, 'Поздравляем!'), place < 4 ? 'Следующее задание' : 'Вернуться на страницу акции'))
  }
  await expect(page.getByText('Выполнено заданий: 5 из 5')).toBeVisible()
}

test('the quest is played with a mouse', async ({ page, request, loginOf }) => {
  const login = loginOf('developer')
  await startQuest(page, login)
  await expect(page).toHaveURL('/main')

  await entry(page, 'DBaaS').dragTo(project(page), { steps: 8 })
  await project(page).locator('.v-select').click()
  await chooseInMenu(page, 'LARGE')
  await expect(page.getByText(/^200 \/ 2\s000 Кредитов/)).toBeVisible()
  await control(request, 'rule', { login, method: 'submitExercise', status: 400 })
  await button(page, 'Отправить на проверку').click()
  await seeToast(page, 'Не удалось проверить задание')
  await button(page, 'Отправить на проверку').click()
  await expect(verdict(page, 'Упс!')).toContainText('Компонент настроен неверно')
  const [sent] = await control(request, 'requests', { login, method: 'submitExercise' })
  expect(sent.body).toEqual({
    exercise_type: 'SCENARIO_TYPE_ONLINE_LEARNING_PLATFORM',
    dbaas: { size: 'DBAAS_SIZE_LARGE' },
  })
  await button(page, 'Вернуться к проекту').click()
  await button(project(page), 'Удалить').click()

  await control(request, 'rule', { login, method: 'submitExercise', lose: 'content' })
  await playToTheEnd(
    page,
    (target) => target.click(),
    (name) => entry(page, name).click(),
  )
})

/** Faster than any finger, it would pass for the second half of the tap before, had that not been elsewhere. */
async function tap(target: Locator) {
  await target.page().evaluate(() => void dispatchEvent(new PointerEvent('click', { detail: 1, clientX: -100 })))
  await target.tap()
}

test.describe('on a phone', () => {
  test.use({ viewport: { width: 360, height: 740 }, hasTouch: true })

  test('the quest is played with a finger', async ({ page, loginOf }) => {
    await startQuest(page, loginOf('developer'))
    await playToTheEnd(page, tap, async (name) => {
      await tap(button(page, 'Добавить компонент'))
      await tap(entry(page, name))
      await expect(project(page).getByRole('group', { name })).toBeVisible()
    })
  })
})

test('who sees no campaign loads nothing of one', async ({ page, login }) => {
  const loaded: string[] = []
  page.on('request', (request) => loaded.push(request.url()))
  await signIn(page, login, '/support?new-year-2027')
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await page.goto('/mysql')
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  expect(loaded.filter((url) => /Ny2027|NewYear|PromoBanner|PromoModal|promo.*\.png|paid-support/.test(url))).toEqual(
    [],
  )
})

test('the free plan leads from its mail to the paid one', async ({ page, loginOf }) => {
  await signIn(page, loginOf('free'), '/main')
  await page.getByRole('navigation').getByText('Почта').click()
  await page.getByRole('link', { name: 'Перейти на платный тариф' }).last().click()
  await expect(page).toHaveURL('/switchtopaid')
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('banners lead to their offers, and stay away once closed', async ({ page, loginOf }) => {
  await signIn(page, loginOf('cloud'), '/support')
  const administration = page.getByText('Расширенное администрирование VPS!')
  await page.locator('[st=cp-banner-vps-extended-administration-click] + button').click()
  await expect(administration).toBeHidden()

  await setFeatures(page, 'cloud-promo')
  await signIn(page, loginOf('freedays'), '/mysql')
  await page.getByRole('link', { name: /1₽ за первые три месяца/ }).click()
  await expect(page).toHaveURL(/\/cloud\/databases\/create/)
})

test('the ranking shows the own place and offers what the next one costs', async ({ page, login }) => {
  await signIn(page, login, '/new-year-2025')
  await expect(page.getByRole('main').getByRole('listitem')).toHaveText([
    /Полярная сова/,
    /Вы: Снежный барс и 2 участника/,
    /олень и 5 участников/,
  ])
  await button(page, /^\+250/).click()
  await expect(page.getByRole('dialog').getByRole('textbox').first()).toHaveValue(/250/)
})

test('the partners’ ranking leads free hosting to no closed page', async ({ page, loginOf }) => {
  const login = loginOf('free')
  const result = { customer: { partner: { nickname: 'Барс', rank: 2, promo_balance: 900, amount_to_next_rank: 250 } } }
  await control(page.request, 'rule', { login, method: 'getLeaderboards', body: { result } })
  await signIn(page, login, '/new-year-2025/partners')
  await expect(page.getByRole('definition').filter({ hasText: /^\s*\+\d/ })).toBeVisible()
  await expect(button(page, /^\+\d/)).toBeHidden()
})
