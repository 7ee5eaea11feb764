import { reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { TimePeriod } from '@/core/constants'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isNotFound } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import type { RequestOptions } from '@/service-definitions/request'
import { usePolling } from '@/session/usePolling'
import { showNotification, useNotifications } from '@/uikit/feedback/notifications'

export type StatsRequest<Reply> = (period: TimePeriod, options: RequestOptions) => Promise<Reply>

interface StatsOptions<Reply> {
  /** Only asks. `options` go past the cache and cancel. */
  request: StatsRequest<Reply>
  /** The first one; a ref where several statistics follow one choice. The hour by default. */
  period?: TimePeriod | Ref<TimePeriod>
  /** Whose figures these are: with another key they are dropped and asked anew. */
  key?: () => unknown
  /** Nothing is asked while this doesn't hold. */
  when?: () => boolean
  /** In ms; a minute by default. */
  interval?: number
  /** Which failures get a toast; the last figures stay. With "none" they go, and the empty chart tells. */
  toasts?: 'untilLoaded' | 'all' | 'none'
  /** For "untilLoaded", where several statistics count as loaded once one of them is. */
  hasLoaded?: Ref<boolean>
  /** A 404 means that the service is gone and leads to the console's start, unless the page sees to that itself. */
  staysIfGone?: boolean
}

export interface Stats<Reply> {
  period: TimePeriod
  /** The last reply, and the period that it is of: while another one loads, that is not the chosen one. */
  readonly shown: { reply: Reply; period: TimePeriod } | undefined
  /** The first reply for this key and period is awaited. A refresh doesn't count. */
  readonly isLoading: boolean
}

let failureToast = ''
/** The charts of a page fail together: one toast speaks for all. */
function tellFailure() {
  if (!useNotifications().hasNotification(failureToast))
    failureToast = showNotification({ type: 'error', message: t('Не удалось загрузить данные') })
}

/**
 * Figures over a period, refreshed while the screen is shown. Only the newest request counts.
 *
 *     const traffic = useStats({
 *       request: (period, options) => client.getTraffic({ service_id: props.id, period: statsPeriodName(period) }, options),
 *       key: () => props.id,
 *     })
 *     const chart = (): StatsChart<TrafficReply> => ({
 *       title: t('Расход трафика'),
 *       lines: [{ label: t('Исходящий трафик (TX)'), points: (reply, period) => fillStatsGaps(reply.data_tx, period) }],
 *       value: (bytes) => formatSize(bytes),
 *     })
 *     <CloudCommonStatsBlock id="traffic" :stats="traffic" :chart="chart()" :periods="usualPeriods" />
 *
 * Several blocks may show one `useStats`. A service's page has them `compact` in a `CloudCommonStatsCard`.
 */
export function useStats<Reply>(options: StatsOptions<Reply>): Stats<Reply> {
  const { request, key = () => '', when = () => true, interval = 60_000, toasts = 'untilLoaded' } = options
  const router = useRouter()
  const period = ref(options.period ?? TimePeriod.Hour)
  const shown = shallowRef<Stats<Reply>['shown']>()
  const isLoading = ref(when())
  const { hasLoaded = ref(false) } = options

  function fail(error: unknown) {
    isLoading.value = false
    // Figures of another period must not stand under the name of the chosen one.
    if (toasts === 'none' || shown.value?.period !== period.value) shown.value = undefined
    if (isNotFound(error)) {
      if (!options.staysIfGone) void router.replace('/cloud')
    } else if (toasts === 'all' || (toasts === 'untilLoaded' && !hasLoaded.value)) tellFailure()
  }

  const polling = usePolling({
    async ask(requestOptions) {
      const asked = period.value
      try {
        return { reply: await request(asked, requestOptions), period: asked }
      } catch (error) {
        if (!requestOptions.signal?.aborted && !GlobalErrorHandler.isThrowable(error)) fail(error)
        throw error
      }
    },
    apply(answer) {
      shown.value = answer
      isLoading.value = false
      hasLoaded.value = true
    },
    interval,
    when,
  })

  watch([period, key], ([, newKey], [, oldKey]) => {
    if (newKey !== oldKey) hasLoaded.value = false
    if (newKey !== oldKey || !when()) shown.value = undefined
    isLoading.value = when()
    void polling.start()
  })
  watch(when, (isDue) => (isLoading.value = isDue && !shown.value))

  return reactive({ period, shown, isLoading }) as Stats<Reply>
}
