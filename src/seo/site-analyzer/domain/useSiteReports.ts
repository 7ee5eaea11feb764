import { onScopeDispose, watch } from 'vue'
import { createPolling } from '@/core/async/polling'
import { outcomeOf } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { createAbortError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { downloadReport, warnOfFailure } from '@/seo'
import type { RequestOptions } from '@/service-definitions/request'
import { AnalyzerServiceHttpClient } from '@/service-definitions/siteAnalyzer.v2'
import type { DomainEntry, PreparationStatus } from '@/service-definitions/siteAnalyzer.v2'
import { useRunning } from '@/uikit/actions/useRunning'
import { allowsReports, hostOf, pollingInterval } from '../common/analysis'
import { generateReportPdf } from '../report/generateReportPdf'

/** What the back end prepares on request: `get` asks until it is ready. All who wait share one polling and its result. */
function preparation<Data extends { status?: PreparationStatus }>(
  ask: (options: RequestOptions) => Promise<{ data?: Data }>,
) {
  let result: Promise<Data> | undefined
  let callOff: (() => void) | undefined

  const prepare = () =>
    new Promise<Data>((resolve, reject) => {
      function fail(error: unknown) {
        polling.stop()
        result = callOff = undefined
        reject(error)
      }
      /** The back end has begun to prepare the report: from then on a failed poll means nothing. */
      let isBeingPrepared = false
      const polling = createPolling({
        ask: (options) =>
          ask(options).then(
            ({ data }) => ({ data, error: undefined }),
            (error: unknown) => {
              if (isBeingPrepared && outcomeOf(error) === 'unknown') throw error
              return { data: undefined, error }
            },
          ),
        apply({ data, error }) {
          isBeingPrepared = data?.status === 'PROCESSING'
          if (isBeingPrepared) return
          if (data?.status !== 'COMPLETED') return fail(error ?? new RefusalError())
          polling.stop()
          callOff = undefined
          resolve(data)
        },
        interval: pollingInterval,
      })
      callOff = () => fail(createAbortError())
      void polling.start()
    })

  return {
    get: () => (result ??= prepare()),
    /** Stops asking; what is ready stays. */
    stop: () => callOff?.(),
    /** What is ready belongs to an older check. What is still being prepared belongs to the newest anyway. */
    renew() {
      if (!callOff) result = undefined
    },
  }
}

/** The spreadsheet of a site's last analysis, and the PDF, which links to it. */
export function useSiteReports(site: Resource<DomainEntry | undefined, string>, domain_id: string) {
  const analyzer = createServiceClient(AnalyzerServiceHttpClient)
  const spreadsheet = preparation(async (options) => {
    const { data } = await analyzer.getDomainLastAnalysisXlsxReport({ domain_id }, options)
    return data?.status === 'COMPLETED' && !data.url ? {} : { data }
  })
  const aggregates = preparation((options) => analyzer.getDomainLastAnalysisAggregates({ domain_id }, options))
  const [xlsx, pdf] = [useRunning(), useRunning()]

  const renew = () => [spreadsheet, aggregates].forEach((prepared) => prepared.renew())
  watch(() => site.data?.summary?.started_at, renew, { flush: 'sync' }) // before the `load` that brings it has ended
  onScopeDispose(() => [spreadsheet, aggregates].forEach((prepared) => prepared.stop()))

  async function download({ run }: typeof pdf, make: () => Promise<unknown>) {
    if (!allowsReports(site.data?.summary?.status)) return
    await run(make).catch(warnOfFailure)
    if (pdf.isRunning.value) return
    aggregates.stop()
    if (!xlsx.isRunning.value) spreadsheet.stop()
  }

  const downloadXlsx = () =>
    download(xlsx, async () => downloadReport((await spreadsheet.get()).url!, 'site-analyzer-report.xlsx'))

  /** The page may have stood open since an older check, and a newer one may end while the parts are prepared. */
  async function makePdf(): Promise<void> {
    const before = await site.load(domain_id)
    if (!allowsReports(before?.summary?.status)) return
    const [{ url }, pageChecksData] = await Promise.all([spreadsheet.get(), aggregates.get()])
    const checked = await site.load(domain_id)
    if (checked?.summary?.started_at !== before?.summary?.started_at) {
      renew()
      return makePdf()
    }
    const { score, updated_at, factors_groups = [] } = checked?.summary ?? {}
    await generateReportPdf({
      reportType: 'domain',
      address: hostOf(checked),
      domain: hostOf(checked),
      updatedAt: updated_at,
      groups: factors_groups,
      link: url,
      score,
      pageChecksData,
    })
  }
  const downloadPdf = () => download(pdf, makePdf)

  return { downloadXlsx, downloadPdf, isXlsxBusy: xlsx.isRunning, isPdfBusy: pdf.isRunning }
}
