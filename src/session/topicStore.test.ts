import { expect, test } from 'vitest'
import { isAbortError } from '@/core/errors/errors'
import { useAuthStore } from './auth'
import { fakeBackend } from './fakeBackend'
import { defineTopicStore } from './topicStore'

const useStore = defineTopicStore('example', (topic) => ({
  list: topic.resource({ empty: (): string[] => [], read: async () => ['secret'] }),
  note: topic.state(() => ''),
  send: () => topic.unlessLeft(Promise.resolve()),
}))

test.each(['syncLogin', 'notifyAboutSwitch'] as const)('%s empties a store and drops its requests', async (event) => {
  await fakeBackend({})
  const store = useStore()
  await store.list.load()
  store.note = 'secret'
  const sent = store.send()
  useAuthStore()[event]()
  expect([store.list.data, store.list.isLoaded, store.note]).toEqual([[], false, ''])
  expect(await sent.catch(isAbortError)).toBe(true)
})
