/** What protects the signed-in account: its passkeys and second-factor methods. */
import { computed } from 'vue'
import type { Resource } from '@/core/changes/resource'
import { accept, ifRefused, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import {
  PasskeyServiceHttpClient,
  type FinishRegistrationRequest,
  type Passkey,
  type VerificationRefusal,
} from '@/service-definitions/authProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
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

  const change: typeof passkeyList.change = async (send, options) => {
    const reply = await passkeyList.change(send, options)
    await passkeyList.refresh()
    return reply
  }

  function addPasskey(request: FinishRegistrationRequest) {
    const known = passkeyList.isLoaded ? passkeyList.data : undefined
    return change(
      async () => {
        return toEntry(await accept(service.finishRegistration(request), 'passkey', toError))
      },
      {
        found: (keys) => known && keys.find(({ id }) => !known.some((key) => key.id === id)),
        show: (keys, added) => [...keys.filter(({ id }) => id !== added.id), added],
      },
    )
  }

  const updatePasskey = ({ id }: Pick<PasskeyEntry, 'id'>, comment: string) =>
    change(
      async () => {
        await accept(service.updatePasskeyComment({ id, comment }), 'passkey', toError)
        return true
      },
      {
        found: (keys) => keys.some((key) => key.id === id && key.comment === comment),
        show: (keys) => keys.map((key) => (key.id === id ? { ...key, comment } : key)),
      },
    )

  const removePasskey = ({ id }: Pick<PasskeyEntry, 'id'>) =>
    change(
      async () => {
        await accept(service.deletePasskey({ id }), 'success', toError)
        return true
      },
      {
        found: (keys) => !keys.some((key) => key.id === id),
        show: (keys) => keys.filter((key) => key.id !== id),
      },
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
  const methodList: Resource<TwofaMethodEntry[]> = topic.resource({
    empty: (): TwofaMethodEntry[] => [],
    async read(options) {
      // An account's methods don't vanish: an empty reply, taken for none, would tell that the protection is off.
      const refusesEmpty = options.refusesEmpty || methodList.data.length > 0
      const { method = [] } = await service.getMethods({}, { ...options, refusesEmpty })
      return method.map(({ name = '', available = false, enabled = false }) => ({ name, available, enabled }))
    },
  })
  const { load, clear } = keepForHours(methodList)
  topic.onReset(clear)

  /** `alreadySo` is the refusal that says: it is as you want it. */
  async function switchTo(
    name: string | undefined,
    send: () => Promise<{ error?: VerificationRefusal<string> }>,
    alreadySo?: string,
  ) {
    await methodList.change(
      async () => {
        const sent = unlessRefused(send(), toError)
        await (alreadySo ? sent.catch(ifRefused(alreadySo)) : sent)
        return true
      },
      {
        found: (methods) => methods.find(({ enabled }) => enabled)?.name === name,
        show: (methods) => methods.map((method) => ({ ...method, enabled: method.name === name })),
      },
    )
    await methodList.refresh()
  }

  const generateTotpConfig = () => accept(topic.unlessLeft(service.generateTotpConfig({})), 'config', toError)

  async function getBackupCodes() {
    const result = await accept(topic.unlessLeft(service.getBackupCodes({})), 'result', toError)
    return (result.code ?? []).map(({ code = '' }) => code)
  }

  return {
    methods: computed(() => methodList.data),
    loadMethods: load,
    clearMethodsCache: clear,
    getMethodStatus: (options: RequestOptions, name: string) => service.getMethodStatus({ name }, options),
    /** An authenticator app has a key of its own: that one is connected already says nothing of this one. */
    enableMethod: (request: EnableMethodRequest) =>
      switchTo(request.name, () => service.enableMethod(request), request.totp ? undefined : 'METHOD_ALREADY_ENABLED'),
    disableCurrentMethod: () => switchTo(undefined, () => service.disableCurrentMethod({}), 'NO_METHODS_ENABLED'),
    generateTotpConfig,
    getBackupCodes,
  }
})
