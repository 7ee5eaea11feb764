import type { Edit } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { accept, ifRefused, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { ApiKeyServiceHttpClient, type ApiKey, type ApiKeySettings } from '@/service-definitions/llmManagerProtected.v1'
import type { GatewayReply } from '@/service-definitions/llmManagerPublic.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { gatewayRefusal } from '../gateway'
import { settingsOf } from './apiKeys'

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

  /** Gives the key's secret, which is kept nowhere and never sent again. */
  function createApiKey(settings: ApiKeySettings) {
    const send = () => accept(accept(service.createApiKey(settings), 'data', gatewayRefusal), 'key', gatewayRefusal)
    const doubt = t('Значение ключа не удалось получить. Если ключ {0} есть в списке, удалите его и создайте новый', [
      settings.name,
    ])
    return keys.change(() => attempt(send, { doubt }))
  }

  /** The service takes all settings at once: those that were not edited go back as they are now, not as they were shown. */
  const updateApiKey = (id: string, edit: Edit<ApiKeySettings>) =>
    keys.edit(
      async (newest) => {
        const key = newest.find((known) => known.id === id)
        if (!key) throw gatewayRefusal({ code: 'KEY_NOT_FOUND' })
        const settings = edit(settingsOf(key))
        // Two devices have each taken away what the other had left, and a key without models may be one for all.
        if (key.model_access?.model_id?.length && !settings.model_access?.model_id?.length)
          throw new RefusalError(undefined, {}, t('Выберите хотя бы одну модель'))
        const changed = await changedKey(service.updateApiKey({ id, ...settings }))
        // The reply may leave out what is empty now: the old description or limit must not stay on show.
        return { ...settings, ...changed }
      },
      { show: mergeApiKey },
    )

  /** The key that is being enabled or disabled. */
  const activityKey = topic.state<string | undefined>(() => undefined)
  function setApiKeyActive(id: string, active: boolean) {
    activityKey.value = id
    return keys
      .change(() => changedKey(service.setApiKeyActivity({ id, active })), { show: mergeApiKey })
      .finally(() => (activityKey.value = undefined))
  }

  const deleteApiKey = (id: string) =>
    keys.change(() => unlessRefused(service.deleteApiKey({ id }), gatewayRefusal).catch(ifRefused('KEY_NOT_FOUND')), {
      show: (list) => list.filter((key) => key.id !== id),
    })

  return { keys, activityKey, createApiKey, updateApiKey, setApiKeyActive, deleteApiKey }
})
