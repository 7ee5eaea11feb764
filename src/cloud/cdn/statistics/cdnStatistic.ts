import { ref } from 'vue'
import { sizeChart, statsPeriodName, useStats, type StatsPeriod } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { CdnStatisticServiceHttpClient, type CdnRequests, type CdnTraffic } from '@/service-definitions/cloudCdn.v1'

/** The requests and, where it was asked for, the transfer rate: they follow one period. */
export type CdnLoad = CdnRequests & CdnTraffic

/** The statistics of one card or page, from their first periods on. */
export function useCdnStatistic(
  service_id: string,
  periods: Record<'traffic' | 'requests', StatsPeriod>,
  { withRate = false } = {},
) {
  const client = createServiceClient(CdnStatisticServiceHttpClient)
  const asked = (period: StatsPeriod) => ({ service_id, period: statsPeriodName(period) })
  const hasLoaded = ref(false)
  const traffic = useStats({
    period: periods.traffic,
    hasLoaded,
    request: (period, options) => client.getTraffic(asked(period), options),
  })
  const load = useStats({
    period: periods.requests,
    hasLoaded,
    async request(period, options): Promise<CdnLoad> {
      const [{ code_2xx }, rate] = await Promise.all([
        client.getRequest(asked(period), options),
        withRate ? client.getNetwork(asked(period), options) : undefined,
      ])
      return { code_2xx, data_tx: rate?.data_tx }
    },
  })
  return { traffic, load }
}

export const sentLine = () => ({ [t('Исходящий трафик (TX)')]: (reply: CdnTraffic) => reply.data_tx })
export const cdnTrafficChart = (isCut = false) => sizeChart(t('Расход трафика'), sentLine(), isCut)
