import { onDeactivated, ref } from 'vue'
import { outcomeOf } from '@/core/changes/outcome'
import { downloadReport, warnOfAnything, warnOfFailure } from '@/seo'
import { usePolling } from '@/session/usePolling'
import { readReport } from '../lookups'

/** Asks for a domain's spreadsheet until it is built, and saves it. */
export function useReportDownload(domainId: () => string) {
  const isBusy = ref(false)
  /** The back end has begun to build the report: from then on a failed poll means nothing. */
  let isBeingBuilt = false
  function end() {
    isBusy.value = isBeingBuilt = false
  }
  onDeactivated(end)

  usePolling({
    when: () => isBusy.value,
    interval: 2000,
    ask: (options) =>
      readReport(domainId(), options).catch((error: unknown) => {
        if (isBeingBuilt && outcomeOf(error) === 'unknown') throw error
        warnOfAnything(error)
      }),
    apply(report) {
      isBeingBuilt = report?.status === 'XLSX_REPORT_STATUS_IN_PROGRESS'
      if (isBeingBuilt) return
      end()
      if (!report) return
      if (report.status !== 'XLSX_REPORT_STATUS_GENERATED' || !report.url) warnOfFailure()
      else downloadReport(report.url, 'rank-tracker-report.xlsx').catch(warnOfFailure)
    },
  })

  return { isBusy, download: () => (isBusy.value = true) }
}
