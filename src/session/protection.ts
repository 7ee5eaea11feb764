/** What protects the signed-in account: its passkeys and second-factor methods. */
import { firstValueFrom } from 'rxjs'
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

export const usePasskeyStore = defineTopicStore('passkey', (topic) => {
  const service = HttpClientRegistry.getClient(PasskeyServiceHttpClient)
  const passkeys = topic.state<PasskeyEntry[]>(() => [])
  const load = createTimedMemo(
    topic.loader(
      () => firstValueFrom(service.listPasskeys()),
      ({ passkey = [] }) => {
        passkeys.value = passkey.map(toEntry)
      },
    ),
  )
  topic.onReset(load.clear)

  return {
    passkeys,
    loadPasskeys: load.execute,
    /** After a change on the back end: the next load asks again. */
    clearPasskeysCache: load.clear,
    addPasskey: (entry: PasskeyEntry) => void passkeys.value.push(entry),
    removePasskey({ id }: Pick<PasskeyEntry, 'id'>) {
      passkeys.value = passkeys.value.filter((other) => other.id !== id)
    },
    updatePasskey({ id }: Pick<PasskeyEntry, 'id'>, changes: Partial<PasskeyEntry>) {
      passkeys.value = passkeys.value.map((other) => (other.id === id ? { ...other, ...changes } : other))
    },
  }
})

export const useTwofaStore = defineTopicStore('twofa', (topic) => {
  const service = HttpClientRegistry.getClient(ManageServiceHttpClient)
  const methods = topic.state<TwofaMethodEntry[]>(() => [])
  const load = createTimedMemo(
    topic.loader(
      () => firstValueFrom(service.getMethods()),
      ({ method = [] }) => {
        methods.value = method.map(({ name = '', available = false, enabled = false }) => ({
          name,
          available,
          enabled,
        }))
      },
    ),
  )
  topic.onReset(load.clear)

  return { methods, loadMethods: load.execute, clearMethodsCache: load.clear }
})
