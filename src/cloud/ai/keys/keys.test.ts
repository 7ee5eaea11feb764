import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { createVuetify } from 'vuetify'
import { fakeBackend } from '@/session/fakeBackend'
import { GoalTracker } from '@/shell/statistics/metrics'
import DialogHost from '@/uikit/dialogs/DialogHost.vue'
import { useCloudAiModels } from '../models/catalogueStore'
import { budgetState } from './apiKeys'
import { useAiKeysStore } from './keysStore'
import { useKeyOperations } from './useKeyOperations'

const keysPath = '/v1/llm-manager/api-keys'

test.each([
  [0, 99, 'unlimited'],
  [3, '2.39', 'within'],
  [3, '2.4', 'near'],
  [3, 3, 'exceeded'],
])('a limit of %s with %s spent is %s', (monthly_price_limit, amount, state) =>
  expect(budgetState({ monthly_price_limit, spendings: [{ period_kind: 'PERIOD_KIND_MONTH', amount }] })).toBe(state),
)

test('a list that was asked for before a deletion does not bring the key back', async () => {
  const backend = await fakeBackend({ [keysPath]: { data: { api_keys: [{ id: '1' }] } } })
  const store = useAiKeysStore()
  await store.keys.load()
  let answerLate = (_reply: object) => {}
  backend.answers[keysPath] = () => new Promise((resolve) => (answerLate = resolve))
  const loading = store.keys.load()
  await vi.waitFor(() => expect(backend.count(keysPath)).toBe(2))
  backend.answers[keysPath] = { data: {} }
  await store.deleteApiKey('1')
  answerLate({ data: { api_keys: [{ id: '1' }] } })
  expect(await loading).toEqual([])
})

test('a new key starts with every active model, and its secret is shown once and stored nowhere', async () => {
  const api_keys: object[] = []
  const backend = await fakeBackend({
    '/v1/llm-manager/models': { data: { models: [{ id: '1', active: true }, { id: '2' }, { id: '3', active: true }] } },
    [keysPath](body: unknown) {
      if (!body) return { data: { api_keys } }
      api_keys.push({ id: '7' })
      return { data: { api_key: { id: '7' }, key: 'zr-top-secret' } }
    },
  })
  vi.stubGlobal('visualViewport', undefined)
  const reachGoal = vi.spyOn(GoalTracker, 'reachGoal')
  const { keys } = useAiKeysStore()
  await Promise.all([keys.load(), useCloudAiModels().catalogue.load()])
  let operations!: ReturnType<typeof useKeyOperations>
  const Page = defineComponent(() => {
    operations = useKeyOperations()
    return () => h(DialogHost, { dialog: operations.dialog })
  })
  const page = mount(Page, {
    attachTo: document.body,
    global: { plugins: [createVuetify()], stubs: { ZorunIcon: true } },
  })
  const shows = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text))
  const submit = () => document.querySelector('form')!.dispatchEvent(new Event('submit'))

  operations.openCreation()
  await shows('Все модели')
  submit()
  await shows('Поле обязательно для заполнения')
  Object.assign(document.querySelector('input')!, { value: '  My   bot ' }).dispatchEvent(new Event('input'))
  submit()
  submit()
  await shows('zr-top-secret')

  expect(backend.requests.filter(({ body }) => body).map(({ body }) => body)).toEqual([
    { name: 'My bot', description: '', model_access: { model_id: ['1', '3'] }, rpm_limit: 0, monthly_price_limit: 0 },
  ])
  expect(reachGoal).toHaveBeenCalledWith('first-ai-key-created')
  expect(keys.data).toEqual([{ id: '7' }])
  expect(JSON.stringify([{ ...localStorage }, { ...sessionStorage }])).not.toContain('zr-top-secret')
  expect(operations.dialog.opening?.persistent).toBe(true)
  ;[...document.querySelectorAll('button')].find((button) => button.textContent.includes('Я сохранил ключ'))!.click()
  expect(operations.dialog.isOpen).toBe(false)
  page.unmount()
})
