import { AppError } from '@/core/errors/errors'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  ImunifyServiceHttpClient,
  type ImunifySite,
  type Scan,
  type ScanMode,
} from '@/service-definitions/microserviceProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { inParts } from '@/uikit/utilities'
import { toPairs, type StatisticPair } from '../../common/statistic'

export interface ScanChoice {
  mode: ScanMode
  /** An e-mail tells of the end. */
  notify: boolean
}

function newestFirst({ end_date: one = '' }: Scan, { end_date: other = '' }: Scan) {
  return Number(one < other) - Number(one > other)
}

/** The scanner that the customer starts himself. */
export const useScannerStore = defineTopicStore('imunify-scanner', (topic) => {
  const service = createServiceClient(ImunifyServiceHttpClient)
  const sites = topic.resource({
    empty: (): ImunifySite[] => [],
    read: async (options) => (await service.getSites({}, options)).site ?? [],
  })
  const cpStatistic = topic.resource({
    empty: (): StatisticPair[] => [],
    read: async (options) => toPairs(await service.getCpuStatistic({}, options)),
  })
  const reports = topic.resource({
    empty: (): Scan[] => [],
    read: async (options, site_id: string) =>
      [...((await service.getSiteReports({ site_id }, options)).scan ?? [])].sort(newestFirst),
  })

  /** Gives the ids of the scans. */
  const startScans = (chosen: ImunifySite[], choice: ScanChoice) =>
    sites.change(
      async () => {
        const site = chosen.map(({ id }) => ({ site_id: id, ...choice }))
        const { scan = [] } = await accept(service.startScan({ site }), 'success', (error) => {
          if (error?.code !== 'DISK_QUOTA_EXCEEDED') return new AppError(t('При запуске проверки произошла ошибка :('))
          const advice = t(
            'Недостаточно места на аккаунте, чтобы запустить проверку.<br>Удалите лишние файлы или перейдите на тариф с большей дисковой квотой.',
          )
          return new AppError(advice, error.code, true)
        })
        return scan.flatMap(({ scan_id }) => scan_id ?? [])
      },
      { reload: false },
    )

  async function readScans(ids: number[], options: RequestOptions) {
    const replies = await Promise.all(inParts(ids, 100).map((scan_id) => service.getScans({ scan_id }, options)))
    return replies.flatMap(({ scan = [] }) => scan)
  }

  return {
    sites,
    cpStatistic,
    reports,
    startScans,
    readScans,
    /** Shows the newest scan of each site, whatever order they come in. */
    showScans: (scans: Scan[]) =>
      sites.update((all) =>
        all.map((site) => ({
          ...site,
          last_scan: scans
            .filter(({ site_id }) => site_id === site.id)
            .reduce((last, scan) => ((scan.id ?? 0) < (last?.id ?? 0) ? last : scan), site.last_scan),
        })),
      ),
  }
})
