import { flushPromises } from '@vue/test-utils'
import { createApp, effectScope } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { usePrefilledTicket } from './usePrefilledTicket'

test('a late answer of the identity service does not bring back the ticket of an earlier link', async () => {
  let answer = (_: unknown) => {}
  await fakeBackend({ '/v1/esia/token': () => new Promise((resolve) => (answer = resolve)) })
  const component = {}
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/support', name: 'support-index', component }],
  })
  const follow = (subject: string, esiaToken?: string) =>
    router.push({
      path: '/support',
      query: { prefilledTicket: JSON.stringify({ subject, text: 'ИНН - ' }), esiaToken },
    })
  await follow('A', 'token')
  const app = createApp(component).use(router)
  const { prefilledTicket, isPrefillLoading } = effectScope().run(() => app.runWithContext(usePrefilledTicket))!
  await flushPromises()
  expect([prefilledTicket.value?.subject, isPrefillLoading.value]).toEqual(['A', true])

  await follow('B')
  answer({ success: { info: { org_info: { inn: '1' } } } })
  await flushPromises()
  expect([prefilledTicket.value, isPrefillLoading.value]).toEqual([{ subject: 'B', text: 'ИНН - ' }, false])
})
