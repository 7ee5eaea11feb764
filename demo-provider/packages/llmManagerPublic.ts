/*
 * Serves a fixed model catalogue, and adds index figures computed from the id when one model is
 * asked for in full.
 */
import { ModelServiceHttpClient } from '@/service-definitions/llmManagerPublic.v1'
import { developers, models, parametersOf, retiredModel, tags } from '../ai/catalogue'
import { implementOpen } from '../server/implement'

export default implementOpen(ModelServiceHttpClient, {
  listModels: () => ({ data: { models } }),
  listTags: () => ({ data: { tag: tags } }),
  listDevelopers: () => ({ data: { developer: developers } }),
  getModelFullInfo({ id }) {
    const model = [...models, retiredModel].find((known) => known.id === id)
    if (!model) return { error: { code: 'MODEL_NOT_FOUND' } }
    const rank = Number(id)
    // Ids below 8 get indexes: id 3 yields 59 and 54.4, id 2 yields 62 and 0. A non-numeric id
    // becomes NaN, fails the comparison and gets none.
    const indexes = rank < 8 ? { intelligence_index: 68 - rank * 3, coding_index: rank % 2 ? 57.4 - rank : 0 } : {}
    return {
      data: {
        model_base_info: model,
        model_additional_info: { ...indexes, supported_parameters: parametersOf(model) },
      },
    }
  },
})
