import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { RefusalError } from '@/core/errors/refusals'
import { useSavedValue } from './useSavedValue'

test('the last of quick choices is saved after the first, and a refused one goes back', async () => {
  const stored = ref('7.4')
  const sent: string[] = []
  const version = useSavedValue(
    () => stored.value,
    async (wanted) => {
      sent.push(wanted)
      await Promise.resolve()
      if (wanted === '5.2') throw new RefusalError()
      stored.value = wanted
    },
  )
  for (const wanted of ['8.0', '8.1', '8.2']) version.value = wanted
  expect([version.value, sent]).toEqual(['8.2', ['8.0']])
  await vi.waitUntil(() => !version.isSaving)
  version.value = '5.2'
  await vi.waitUntil(() => !version.isSaving)
  expect([version.value, sent]).toEqual(['8.2', ['8.0', '8.2', '5.2']])
})
