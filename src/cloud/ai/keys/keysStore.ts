import { createServiceClient } from '@/core/transport/clients'
import { ApiKeyServiceHttpClient, type ApiKey, type ApiKeySettings } from '@/service-definitions/llmManagerProtected.v1'
import type { GatewayReply } from '@/service-definitions/llmManagerPublic.v1'
import { defineTopicStore } from '@/session/topicStore'
import { gatewayRefusal } from '../gateway'

/** A change is answered without the key's usage. */
const mergeApiKey = (keys: ApiKey[], changed: ApiKey) =>
  keys.map((key) => {
    const { spendings, requests_count, last_used_at } = key
    return key.id === changed.id ? { ...key, ...changed, spendings, requests_count, last_used_at } : key
  })

function changedKey({ data, error }: GatewayReply<{ api_key?: ApiKey }, string>) {
  if (error || !data?.api_key) throw gatewayRefusal(error)
  return data.api_key
}

export const useAiKeysStore = defineTopicStore('aiKeys', (topic) => {
  const service = createServiceClient(ApiKeyServiceHttpClient)
  const keys = topic.resource({
    empty: (): ApiKey[] => [],
    async read(options) {
      const { data, error } = await service.listApiKeys({}, options)
      if (error) throw gatewayRefusal(error)
      return data?.api_keys ?? []
    },
  })

  /** Gives the key's secret, which is kept nowhere. */
  async function createApiKey(settings: ApiKeySettings) {
    const { secret } = await keys.change(
      async () => {
        const reply = await service.createApiKey(settings)
        const created = changedKey(reply)
        if (!reply.data?.key) throw gatewayRefusal()
        return { created, secret: reply.data.key }
      },
      { show: (list, { created }) => [created, ...list.filter(({ id }) => id !== created.id)] },
    )
    return secret
  }

  // The reply may leave out what is empty now: the old description or limit must not stay on show.
  const updateApiKey = (id: string, settings: ApiKeySettings) =>
    keys.change(async () => ({ ...settings, ...changedKey(await service.updateApiKey({ id, ...settings })) }), {
      show: mergeApiKey,
    })

  /** The key that is being enabled or disabled. */
  const activityKey = topic.state<string | undefined>(() => undefined)
  function setApiKeyActive(id: string, active: boolean) {
    activityKey.value = id
    return keys
      .change(async () => changedKey(await service.setApiKeyActivity({ id, active })), { show: mergeApiKey })
      .finally(() => (activityKey.value = undefined))
  }

  const deleteApiKey = (id: string) =>
    keys.change(
      async () => {
        const { error } = await service.deleteApiKey({ id })
        if (error && error.code !== 'KEY_NOT_FOUND') throw gatewayRefusal(error)
      },
      { show: (list) => list.filter((key) => key.id !== id) },
    )

  return { keys, activityKey, createApiKey, updateApiKey, setApiKeyActive, deleteApiKey }
})
