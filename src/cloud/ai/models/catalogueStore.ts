import { accept, unlessRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import {
  ModelServiceHttpClient,
  type AiModel,
  type ModelDeveloper,
  type ModelTag,
} from '@/service-definitions/llmManagerPublic.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { gatewayRefusal } from '../gateway'

export interface Catalogue {
  models: AiModel[]
  modelTags: ModelTag[]
  modelDevelopers: ModelDeveloper[]
}

export const useCloudAiModels = defineTopicStore('aiCatalogue', (topic) => {
  const service = createServiceClient(ModelServiceHttpClient)
  const catalogue = topic.resource<Catalogue>({
    empty: () => ({ models: [], modelTags: [], modelDevelopers: [] }),
    async read(given) {
      const options = { ...given, share: false }
      const [models, tags, developers] = await Promise.all([
        unlessRefused(service.listModels({}, options), gatewayRefusal),
        unlessRefused(service.listTags({}, options), gatewayRefusal),
        unlessRefused(service.listDevelopers({}, options), gatewayRefusal),
      ])
      return {
        models: models.data?.models ?? [],
        modelTags: tags.data?.tag ?? [],
        modelDevelopers: developers.data?.developer ?? [],
      }
    },
  })
  return { catalogue }
})

/** `fallback` is the text of a refusal that has none of its own. */
export async function readModelFullInfo(id: string | undefined, fallback?: string, options?: RequestOptions) {
  if (!id) throw gatewayRefusal(undefined, fallback)
  const request = createServiceClient(ModelServiceHttpClient).getModelFullInfo({ id }, options)
  return accept(request, 'data', (error) => gatewayRefusal(error, fallback))
}
