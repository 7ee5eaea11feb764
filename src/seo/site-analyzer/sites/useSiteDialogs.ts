import type { DomainEntry } from '@/service-definitions/siteAnalyzer.v2'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { useSiteAnalyzerStore } from '../analyzerStore'
import { hostOf } from '../common/analysis'
import AutoAnalyzeModal from './CloudservicesSiteAnalyzerCommonAutoAnalyzeModal.vue'
import CancelModal from './CloudservicesSiteAnalyzerCommonCancelModal.vue'

const named = (entry: DomainEntry) => ({ domainId: entry.domain?.domain_id ?? '', domain: hostOf(entry) })

/** The two dialogs of a site, for the list and for the site's own page. */
export function useSiteDialogs() {
  const dialog = useDialog()
  const { site, sites } = useSiteAnalyzerStore()
  const newest = (entry: DomainEntry) =>
    [site.data, ...sites.data.items].find((one) => one?.domain?.domain_id === entry.domain?.domain_id) ?? entry
  return {
    dialog,
    openCancel: (entry: DomainEntry) => dialog.open(CancelModal, named(entry)),
    openSchedule: (entry: DomainEntry) =>
      dialog.open(AutoAnalyzeModal, () => ({ ...named(entry), schedule: newest(entry).domain?.schedule })),
  }
}
