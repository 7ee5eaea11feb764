import { computed, reactive, watch } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { ifRefused, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { Message } from '@/service-definitions/defineService'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient } from '@/service-definitions/vpsImageManager.v1'
import { priceIn } from '@/uikit/text/prices'
import { validateLink } from '../rules'
import type { ImageDraft } from './useImageDraft'

type Query = Message<typeof ManageServiceHttpClient.endpoints.getCalculation>

const typingPause = 500

async function calculate(options: RequestOptions, query: Query) {
  const service = createServiceClient(ManageServiceHttpClient)
  const failure = t('Не удалось подсчитать цену, попробуйте позже')
  const request = unlessRefused(service.getCalculation(query, options), {}, failure)
  return (await request.catch(ifRefused('IMPOSSIBLE_TO_CALCULATE')))?.price_calculation_info
}

/** What keeping the image will cost. The price of one source is never shown beside another. */
export function useImagePrice(draft: ImageDraft) {
  const ofGigabyte = useResource({ read: (options) => calculate(options, { file_size: '1' }) })
  const ofSource = useResource({ waits: true, read: calculate })

  const query = computed((): Query | undefined => {
    if (draft.file) return { file_size: String(draft.file.size) }
    if (draft.server) return { vps_id: draft.server.id }
    return validateLink(draft.link) === true ? { link: draft.link.trim() } : undefined
  })
  watch(
    query,
    (asked, _, onCleanup) => {
      if (!asked) return
      const load = () => ofSource.load(asked).catch(GlobalErrorHandler.handleError)
      const timer = setTimeout(load, asked.link ? typingPause : 0)
      onCleanup(() => {
        clearTimeout(timer)
        ofSource.reset()
      })
    },
    { immediate: true },
  )

  return reactive({
    isLoading: computed(() => ofGigabyte.isLoading),
    isFetching: computed(() => ofSource.isFetching),
    ofSource: computed(() => ofSource.data),
    /** The only one that an order needs: nobody can tell the size behind some links. */
    ofGigabyte: computed(() => priceIn(ofGigabyte.data ?? ofSource.data, 'price_month_gb')),
    reload: () => Promise.all([ofGigabyte.ensureFresh(), query.value && ofSource.ensureFresh(query.value)]),
  })
}
