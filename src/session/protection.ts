/** What protects the signed-in account: its passkeys and second-factor methods. */
import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { accept, ifNotFound, ifRefused, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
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
  const passkeyList: Resource<PasskeyEntry[]> = topic.resource<PasskeyEntry[]>({
    empty: () => [],
    async read(options) {
      // Once the only key is deleted, nothing is what the list holds.
      const refusesEmpty = options.refusesEmpty && passkeyList.data.length > 1
      const { passkey = [] } = await service.listPasskeys({}, { ...options, refusesEmpty })
      return passkey.map(toEntry)
    },
  })
  const { load, clear } = keepForHours(passkeyList)
  topic.onReset(clear)

  const change: typeof passkeyList.change = async (send, options) => {
    const reply = await passkeyList.change(send, options)
    await passkeyList.refresh()
    return reply
  }

  /** Another device may have added a key, too: only a sign-in tells whether this one is known. */
  const addPasskey = (request: FinishRegistrationRequest) =>
    change(
      async () =>
        toEntry(
          await attempt(() => accept(service.finishRegistration(request), 'passkey', toError), {
            doubt: t(
              'Подтверждения нет, но ключ мог быть добавлен. Добавьте его ещё раз: если он уже есть, мы скажем об этом',
            ),
          }),
        ),
      { show: (keys, added) => [...keys.filter(({ id }) => id !== added.id), added] },
    )

  const updatePasskey = ({ id }: Pick<PasskeyEntry, 'id'>, comment: string) =>
    change<unknown>(() => accept(service.updatePasskeyComment({ id, comment }), 'passkey', toError), {
      show: (keys) => keys.map((key) => (key.id === id ? { ...key, comment } : key)),
    })

  function removePasskey({ id }: Pick<PasskeyEntry, 'id'>) {
    const send = () => accept(service.deletePasskey({ id }), 'success', toError).catch(ifNotFound())
    const isGone = async () => (await passkeyList.lookUp()).every((key) => key.id !== id)
    return change<unknown>(() => attempt(send, { done: isGone }), {
      show: (keys) => keys.filter((key) => key.id !== id),
    })
  }

  return {
    passkeyList,
    passkeys: computed(() => passkeyList.data),
    loadPasskeys: load,
    clearPasskeysCache: clear,
    startRegistration: () => service.startRegistration({}),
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
      () => {
        const sent = unlessRefused(send(), toError)
        return alreadySo ? sent.catch(ifRefused(alreadySo)) : sent
      },
      { show: (methods) => methods.map((method) => ({ ...method, enabled: method.name === name })) },
    )
    await methodList.refresh()
  }

  const generateTotpConfig = () => accept(service.generateTotpConfig({}), 'config', toError)

  async function getBackupCodes() {
    const result = await accept(service.getBackupCodes({}), 'result', toError)
    return (result.code ?? []).map(({ code = '' }) => code)
  }

  return {
    methods: computed(() => methodList.data),
    loadMethods: load,
    clearMethodsCache: clear,
    getMethodStatus: (options: RequestOptions, name: string) => service.getMethodStatus({ name }, options),
    /** An authenticator app has a key of its own: that one is connected already says nothing of this one. */
    enableMethod: (request: EnableMethodRequest) =>
      request.totp
        ? switchTo(request.name, () => service.enableMethod(request, { retry: false }))
        : switchTo(request.name, () => service.enableMethod(request), 'METHOD_ALREADY_ENABLED'),
    disableCurrentMethod: () => switchTo(undefined, () => service.disableCurrentMethod({}), 'NO_METHODS_ENABLED'),
    generateTotpConfig,
    getBackupCodes,
  }
})
