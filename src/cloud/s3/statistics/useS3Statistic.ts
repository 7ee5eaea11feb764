import { ref } from 'vue'
import { requestChart, sizeChart, statsPeriodName, useStats, type StatsPeriod } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { S3StatisticServiceHttpClient, type S3Requests, type S3Traffic } from '@/service-definitions/cloudS3.v1'
import type { RequestOptions } from '@/service-definitions/request'

type Client = InstanceType<typeof S3StatisticServiceHttpClient>
type Method = 'getRequest' | 'getTraffic' | 'getNetwork' | 'getQuota'

/** The statistics of one card or page. The result starts one of them, with its first period. */
export function useS3Statistic(id: string) {
  const hasLoaded = ref(false)
  return <Name extends Method>(method: Name, period: StatsPeriod) =>
    useStats({
      period,
      hasLoaded,
      request: (asked: StatsPeriod, options: RequestOptions) =>
        createServiceClient(S3StatisticServiceHttpClient)[method](
          { service_id: id, period: statsPeriodName(asked) },
          options,
        ) as Promise<Awaited<ReturnType<Client[Name]>>>,
    })
}

export const requestLines = {
  POST: (reply?: S3Requests) => reply?.method_post,
  PUT: (reply?: S3Requests) => reply?.method_put,
  DELETE: (reply?: S3Requests) => reply?.method_delete,
  GET: (reply?: S3Requests) => reply?.method_get,
  HEAD: (reply?: S3Requests) => reply?.method_head,
  OPTIONS: (reply?: S3Requests) => reply?.method_options,
}

export const trafficLines = () => ({
  [t('Входящий трафик (RX)')]: (reply: S3Traffic) => reply.data_rx,
  [t('Исходящий трафик (TX)')]: (reply: S3Traffic) => reply.data_tx,
})

export const storageTrafficChart = () => sizeChart(t('Расход трафика'), trafficLines())
export const storageRequestChart = () => requestChart<S3Requests>(requestLines, 's3-statistics')
