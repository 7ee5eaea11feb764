import { computed, shallowReactive, watch } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import type { AiModel } from '@/service-definitions/llmManagerPublic.v1'
import { readModelFullInfo } from '../models/catalogueStore'

/** The catalogue's models and, inactive, those of `ids` that it no longer lists. */
export function useCompletedModelList(models: () => AiModel[], ids: () => string[]) {
  const missingIds = computed(() => [...new Set(ids())].filter((id) => !models().some((model) => model.id === id)))
  const fetched = shallowReactive(new Map<string, AiModel>())

  async function fetchModel(id: string) {
    const { model_base_info: model } = await readModelFullInfo(id)
    if (model?.id === id) fetched.set(id, model)
  }
  watch(missingIds, (missing) => missing.forEach((id) => fetchModel(id).catch(GlobalErrorHandler.handleIfThrowable)), {
    immediate: true,
  })

  return computed((): AiModel[] => [
    ...models(),
    ...missingIds.value.map((id) => {
      const model = fetched.get(id)
      return { ...model, id, active: false, display_name: model?.display_name || t('Модель {0}', [id]) }
    }),
  ])
}
