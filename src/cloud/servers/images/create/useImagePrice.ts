import { computed, reactive, watch } from 'vue'
import { isReadInTime } from '@/billing'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError } from '@/core/errors/errors'
import { ifRefused, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { Message } from '@/service-definitions/defineService'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient } from '@/service-definitions/vpsImageManager.v1'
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

  /** Only the gigabyte's price has to be known: nobody can tell the size behind some links. */
  async function confirm() {
    const seen = ofGigabyte.data?.price_month_gb
    const isRead = await isReadInTime(() => ofGigabyte.load())
    const price = ofGigabyte.data?.price_month_gb
    if (!isRead || price === undefined)
      throw new AppError(t('Не удалось узнать цену, и заказ не отправлен. Попробуйте ещё раз'))
    if (price === seen) return
    void ofSource.refresh()
    throw new AppError(t('Цена изменилась. Проверьте её и повторите заказ'))
  }

  return reactive({
    isLoading: computed(() => ofGigabyte.isLoading),
    isFetching: computed(() => ofSource.isFetching),
    ofSource: computed(() => ofSource.data),
    ofGigabyte: computed(() => ofSource.data?.price_month_gb ?? ofGigabyte.data?.price_month_gb),
    /** Throws unless the price that stands on the screen still holds. */
    confirm,
  })
}
