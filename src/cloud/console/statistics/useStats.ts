import { computed, reactive, ref, watch, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { outcomeOf } from '@/core/changes/outcome'
import { useResource } from '@/core/changes/useResource'
import { TimePeriod } from '@/core/constants'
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
/** The charts of a page fail together: one toast speaks for all. On the return from another tab they are asked for again. */
function tellFailure() {
  if (!document.hidden && !useNotifications().hasNotification(failureToast))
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
  const { hasLoaded = ref(false) } = options

  const figures = useResource({
    waits: true,
    keepsDataBetweenKeys: true,
    keepsFailure: true,
    forgetsOnFailure: toasts === 'none',
    read: async (requestOptions, asked: { period: TimePeriod; key: unknown }) => ({
      reply: await request(asked.period, requestOptions),
      period: asked.period,
    }),
  })

  function tell(error: unknown) {
    if (isNotFound(error)) {
      if (!options.staysIfGone) void router.replace('/cloud')
    } else if (toasts === 'all' || (toasts === 'untilLoaded' && !hasLoaded.value)) tellFailure()
  }
  const polling = usePolling({
    ask: () =>
      figures.load({ period: period.value, key: key() }).catch((error: unknown) => {
        if (outcomeOf(error) !== 'left') tell(error)
        throw error
      }),
    apply: () => (hasLoaded.value = true),
    interval,
    when,
  })

  watch([period, key], ([, newKey], [, oldKey]) => {
    hasLoaded.value = false
    if (newKey !== oldKey || !when()) figures.reset()
    void polling.start()
  })

  return reactive({
    period,
    shown: computed(() => figures.data),
    isLoading: computed(() => when() && figures.isLoading),
  }) as Stats<Reply>
}
