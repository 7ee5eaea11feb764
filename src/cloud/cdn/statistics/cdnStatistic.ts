import { sizeChart, statsPeriodName, useStats, type StatsPeriod } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { CdnStatisticServiceHttpClient, type CdnTraffic } from '@/service-definitions/cloudCdn.v1'

export const statisticClient = () => createServiceClient(CdnStatisticServiceHttpClient)
export const askedOf = (service_id: string, period: StatsPeriod) => ({ service_id, period: statsPeriodName(period) })

export const useTraffic = (id: string, period: StatsPeriod) =>
  useStats({ period, request: (asked, options) => statisticClient().getTraffic(askedOf(id, asked), options) })

export const sentLine = () => ({ [t('Исходящий трафик (TX)')]: (reply: CdnTraffic) => reply.data_tx })
export const cdnTrafficChart = (isCut = false) => sizeChart(t('Расход трафика'), sentLine(), isCut)
