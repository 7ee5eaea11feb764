import { isSame, type Edit } from '@/core/changes/edits'
import { createEachOnce, unlessDone } from '@/core/errors/lostReply'
import { accept, ifRefused, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { ApiKeyServiceHttpClient, type ApiKey, type ApiKeySettings } from '@/service-definitions/llmManagerProtected.v1'
import type { GatewayReply } from '@/service-definitions/llmManagerPublic.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { gatewayRefusal } from '../gateway'
import { isActiveKey, settingsOf } from './apiKeys'

/** A change is answered without the key's usage. */
const mergeApiKey = (keys: ApiKey[], changed: ApiKey) =>
  keys.map((key) => {
    const { spendings, requests_count, last_used_at } = key
    return key.id === changed.id ? { ...key, ...changed, spendings, requests_count, last_used_at } : key
  })

const changedKey = (request: Promise<GatewayReply<{ api_key?: ApiKey }, string>>) =>
  accept(accept(request, 'data', gatewayRefusal), 'api_key', gatewayRefusal)

export const useAiKeysStore = defineTopicStore('aiKeys', (topic) => {
  const service = createServiceClient(ApiKeyServiceHttpClient)
  const read = async (options: RequestOptions) =>
    (await unlessRefused(service.listApiKeys({}, options), gatewayRefusal)).data?.api_keys ?? []
  const keys = topic.resource({ empty: (): ApiKey[] => [], read })
  const lookUp = async (id: string) => (await keys.readNewest()).find((key) => key.id === id)
  const unlessStored = (id: string, isChanged: (stored: ApiKey) => boolean) =>
    unlessDone(() => lookUp(id).then((stored) => stored && isChanged(stored) && stored))

  const toCreated = (key: ApiKey, secret?: string) => ({ id: key.id ?? '', created_at: key.created_at, key, secret })
  const sendKey = createEachOnce({
    async create(settings: ApiKeySettings) {
      const data = accept(service.createApiKey(settings), 'data', gatewayRefusal)
      return toCreated(await accept(data, 'api_key', gatewayRefusal), (await data).key)
    },
    findNamesakes: async ({ name }) =>
      (await keys.readNewest()).filter((key) => key.name === name).map((key) => toCreated(key)),
    known: () => keys.data.map((key) => toCreated(key)),
  })

  /** Gives the key's secret, which is kept nowhere. Nothing when the key was made and its secret lost on the way. */
  async function createApiKey(settings: ApiKeySettings) {
    const { secret } = await keys.change(() => sendKey(settings), {
      show: (list, { id, key }) => [key, ...list.filter((known) => known.id !== id)],
    })
    return secret
  }

  /** The service takes all settings at once: those that were not edited go back as they are now, not as they were shown. */
  const updateApiKey = (id: string, edit: Edit<ApiKeySettings>) =>
    keys.edit(
      async (newest) => {
        const key = newest.find((known) => known.id === id)
        if (!key) {
          keys.update(() => newest)
          throw gatewayRefusal({ code: 'KEY_NOT_FOUND' })
        }
        const settings = edit(settingsOf(key))
        // Two devices have each taken away what the other had left, and a key without models may be one for all.
        if (key.model_access?.model_id?.length && !settings.model_access?.model_id?.length)
          throw new RefusalError(undefined, {}, t('Выберите хотя бы одну модель'))
        const isSaved = (stored: ApiKey) => isSame(settingsOf(stored), settings)
        const changed = await changedKey(service.updateApiKey({ id, ...settings })).catch(unlessStored(id, isSaved))
        // The reply may leave out what is empty now: the old description or limit must not stay on show.
        return { ...settings, ...changed }
      },
      { show: mergeApiKey },
    )

  /** The key that is being enabled or disabled. */
  const activityKey = topic.state<string | undefined>(() => undefined)
  function setApiKeyActive(id: string, active: boolean) {
    activityKey.value = id
    const isSet = (stored: ApiKey) => isActiveKey(stored) === active
    const send = () => changedKey(service.setApiKeyActivity({ id, active })).catch(unlessStored(id, isSet))
    return keys.change(send, { show: mergeApiKey }).finally(() => (activityKey.value = undefined))
  }

  const deleteApiKey = (id: string) =>
    keys.change<unknown>(
      () => unlessRefused(service.deleteApiKey({ id }), gatewayRefusal).catch(ifRefused('KEY_NOT_FOUND')),
      {
        found: (list) => list.every((key) => key.id !== id),
        show: (list) => list.filter((key) => key.id !== id),
      },
    )

  return { keys, activityKey, createApiKey, updateApiKey, setApiKeyActive, deleteApiKey }
})
