/** What protects the signed-in account: its passkeys and second-factor methods. */
import { computed } from 'vue'
import type { Resource } from '@/core/async/resource'
import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import {
  PasskeyServiceHttpClient,
  type FinishRegistrationRequest,
  type Passkey,
  type VerificationRefusal,
} from '@/service-definitions/authProtected.v1'
import { ManageServiceHttpClient, type EnableMethodRequest } from '@/service-definitions/twofa.v1'
import { createTimedMemo } from './timedMemo'
import { defineTopicStore } from './topicStore'

export interface PasskeyEntry {
  id: string
  name: string
  comment: string
  createdAt: string
}
interface TwofaMethodEntry {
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

/** The customer has to prove who he is, by one of these methods; then the request may be sent again. */
export class VerificationRequiredError extends RefusalError {
  constructor(readonly methods: string[]) {
    super('AUTH_VERIFICATION_REQUIRED')
  }
}

const toError = (refusal?: VerificationRefusal<string>) =>
  refusal?.code === 'AUTH_VERIFICATION_REQUIRED'
    ? new VerificationRequiredError(refusal.auth_verification_required_name?.name ?? [])
    : new RefusalError(refusal)

export const usePasskeyStore = defineTopicStore('passkey', (topic) => {
  const service = createServiceClient(PasskeyServiceHttpClient)
  const passkeyList = topic.resource<PasskeyEntry[]>({
    empty: () => [],
    read: async (options) => ((await service.listPasskeys({}, options)).passkey ?? []).map(toEntry),
  })
  const { load, clear } = keepForHours(passkeyList)
  topic.onReset(clear)

  async function change<Reply>(
    send: () => Promise<Reply>,
    show: (keys: PasskeyEntry[], reply: Reply) => PasskeyEntry[],
  ) {
    await passkeyList.change(send, { show })
    await passkeyList.refresh()
  }

  const addPasskey = (request: FinishRegistrationRequest) =>
    change(
      async () => {
        const known = passkeyList.isLoaded ? passkeyList.data : undefined
        const { passkey, error } = await service.finishRegistration(request).catch(
          passkeyList.unlessShown((keys) => {
            const added = known && keys.find(({ id }) => !known.some((key) => key.id === id))
            return added && { passkey: { id: added.id }, error: undefined }
          }),
        )
        if (!passkey) throw toError(error)
        return toEntry(passkey)
      },
      (keys, added) => [...keys.filter(({ id }) => id !== added.id), added],
    )

  const updatePasskey = ({ id }: Pick<PasskeyEntry, 'id'>, comment: string) =>
    change(
      async () => {
        const isRenamed = (keys: PasskeyEntry[]) =>
          keys.some((key) => key.id === id && key.comment === comment) && { passkey: { id }, error: undefined }
        const { passkey, error } = await service
          .updatePasskeyComment({ id, comment })
          .catch(passkeyList.unlessShown(isRenamed))
        if (!passkey) throw toError(error)
      },
      (keys) => keys.map((key) => (key.id === id ? { ...key, comment } : key)),
    )

  const removePasskey = ({ id }: Pick<PasskeyEntry, 'id'>) =>
    change(
      async () => {
        const isGone = (keys: PasskeyEntry[]) =>
          !keys.some((key) => key.id === id) && { success: true, error: undefined }
        const { success, error } = await service.deletePasskey({ id }).catch(passkeyList.unlessShown(isGone))
        if (!success) throw toError(error)
      },
      (keys) => keys.filter((key) => key.id !== id),
    )

  return {
    passkeyList,
    passkeys: computed(() => passkeyList.data),
    loadPasskeys: load,
    clearPasskeysCache: clear,
    startRegistration: () => topic.unlessLeft(service.startRegistration({})),
    addPasskey,
    updatePasskey,
    removePasskey,
  }
})

export const useTwofaStore = defineTopicStore('twofa', (topic) => {
  const service = createServiceClient(ManageServiceHttpClient)
  const methodList = topic.resource<TwofaMethodEntry[]>({
    empty: () => [],
    async read(options) {
      const { method = [] } = await service.getMethods({}, options)
      return method.map(({ name = '', available = false, enabled = false }) => ({ name, available, enabled }))
    },
  })
  const { load, clear } = keepForHours(methodList)
  topic.onReset(clear)

  /** `alreadySo` is the refusal that says: it is as you want it. */
  async function switchTo(
    name: string | undefined,
    send: () => Promise<{ error?: VerificationRefusal<string> }>,
    alreadySo: string,
  ) {
    await methodList.change(
      async () => {
        const isInForce = (methods: TwofaMethodEntry[]) =>
          methods.find(({ enabled }) => enabled)?.name === name && { error: undefined }
        const { error } = await send().catch(methodList.unlessShown(isInForce))
        if (error && error.code !== alreadySo) throw toError(error)
      },
      { show: (methods) => methods.map((method) => ({ ...method, enabled: method.name === name })) },
    )
    await methodList.refresh()
  }

  async function generateTotpConfig() {
    const { config, error } = await topic.unlessLeft(service.generateTotpConfig({}))
    if (!config) throw toError(error)
    return config
  }

  async function getBackupCodes() {
    const { result, error } = await topic.unlessLeft(service.getBackupCodes({}))
    if (!result) throw toError(error)
    return (result.code ?? []).map(({ code = '' }) => code)
  }

  return {
    methods: computed(() => methodList.data),
    loadMethods: load,
    clearMethodsCache: clear,
    getMethodStatus: (name: string) => topic.unlessLeft(service.getMethodStatus({ name })),
    enableMethod: (request: EnableMethodRequest) =>
      switchTo(request.name, () => service.enableMethod(request), 'METHOD_ALREADY_ENABLED'),
    disableCurrentMethod: () => switchTo(undefined, () => service.disableCurrentMethod({}), 'NO_METHODS_ENABLED'),
    generateTotpConfig,
    getBackupCodes,
  }
})
