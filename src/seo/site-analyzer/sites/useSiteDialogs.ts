import type { DomainEntry } from '@/service-definitions/siteAnalyzer.v2'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { useSiteAnalyzerStore } from '../analyzerStore'
import { hostOf } from '../common/analysis'
import AutoAnalyzeModal from './CloudservicesSiteAnalyzerCommonAutoAnalyzeModal.vue'
import CancelModal from './CloudservicesSiteAnalyzerCommonCancelModal.vue'

const propsOf = (entry: DomainEntry) => ({
  domainId: entry.domain?.domain_id ?? '',
  domain: hostOf(entry),
  schedule: entry.domain?.schedule,
})

/** The two dialogs of a site, for the list and for the site's own page. */
export function useSiteDialogs() {
  const dialog = useDialog()
  const { site, sites } = useSiteAnalyzerStore()
  /** As the page that it was opened from has it now: what the store keeps for the other may be old. */
  function follow(opened: DomainEntry) {
    const isOfPage = opened === site.data
    const isSame = (entry?: DomainEntry) => entry?.domain?.domain_id === opened.domain?.domain_id
    return () => (isOfPage ? [site.data] : sites.data.items).find(isSame) ?? opened
  }
  return {
    dialog,
    openCancel: (entry: DomainEntry) => dialog.open(CancelModal, propsOf(entry)),
    openSchedule(entry: DomainEntry) {
      const newest = follow(entry)
      void (entry === site.data ? site : sites).refresh() // another device may have changed the schedule
      dialog.open(AutoAnalyzeModal, () => propsOf(newest()))
    },
  }
}
