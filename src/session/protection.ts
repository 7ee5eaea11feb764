/** What protects the signed-in account: its passkeys and second-factor methods. */
import { firstValueFrom } from 'rxjs'
import { computed } from 'vue'
import type { Resource } from '@/core/async/resource'
import { HttpClientRegistry } from '@/core/transport/clients'
import { PasskeyServiceHttpClient, type Passkey } from '@/service-definitions/authProtected.v1'
import { ManageServiceHttpClient } from '@/service-definitions/twofa.v1'
import { createTimedMemo } from './timedMemo'
import { defineTopicStore } from './topicStore'

export interface PasskeyEntry {
  id: string
  name: string
  comment: string
  createdAt: string
}
export interface TwofaMethodEntry {
  name: string
  available: boolean
  enabled: boolean
}

const toEntry = ({ id, name = '', comment = '', created_at = '' }: Passkey): PasskeyEntry => ({
  id,
  name,
  comment,
  createdAt: created_at,
})

/** Asked for once in five hours. `clear` is for after a change on the back end: the next load asks again. */
function keepForHours<Data>(resource: Resource<Data>) {
  const memo = createTimedMemo(() => resource.load())
  function clear() {
    memo.clear()
    if (resource.isFetching) void resource.refresh()
  }
  return { load: memo.execute, clear }
}

export const usePasskeyStore = defineTopicStore('passkey', (topic) => {
  const service = HttpClientRegistry.getClient(PasskeyServiceHttpClient)
  const list = topic.resource({
    empty: (): PasskeyEntry[] => [],
    read: async () => ((await firstValueFrom(service.listPasskeys())).passkey ?? []).map(toEntry),
  })
  const { load, clear } = keepForHours(list)
  topic.onReset(clear)

  return {
    list,
    passkeys: computed(() => list.data),
    loadPasskeys: load,
    clearPasskeysCache: clear,
    addPasskey: (entry: PasskeyEntry) => list.update((all) => [...all.filter(({ id }) => id !== entry.id), entry]),
    removePasskey: ({ id }: Pick<PasskeyEntry, 'id'>) => list.update((all) => all.filter((other) => other.id !== id)),
    updatePasskey: ({ id }: Pick<PasskeyEntry, 'id'>, changes: Partial<PasskeyEntry>) =>
      list.update((all) => all.map((other) => (other.id === id ? { ...other, ...changes } : other))),
  }
})

export const useTwofaStore = defineTopicStore('twofa', (topic) => {
  const service = HttpClientRegistry.getClient(ManageServiceHttpClient)
  const list = topic.resource({
    empty: (): TwofaMethodEntry[] => [],
    async read() {
      const { method = [] } = await firstValueFrom(service.getMethods())
      return method.map(({ name = '', available = false, enabled = false }) => ({ name, available, enabled }))
    },
  })
  const { load, clear } = keepForHours(list)
  topic.onReset(clear)

  return { list, methods: computed(() => list.data), loadMethods: load, clearMethodsCache: clear }
})
