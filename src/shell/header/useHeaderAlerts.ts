import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { toShownName } from '@/core/text/domainNames'
import { useCustomerStore } from '@/session/customer'
import { hasDialog } from '../sections/dialogs'
import type { BlockedSessionSummary } from '../sections/doors'

export const antivirusDialog = 'openAntivirusModal'

/** What the header has to warn about. */
export function useHeaderAlerts(blockedSessions: MaybeRefOrGetter<BlockedSessionSummary[] | undefined>) {
  const { customer } = useCustomerStore()

  const hasViruses = computed(
    () => customer.isVirusDetected() && customer.isAntivirusAvailable() && hasDialog(antivirusDialog),
  )
  const hasBlockedSessions = computed(() => customer.isPhpSessionBlocked() && Boolean(toValue(blockedSessions)?.length))
  /** The notice of a finished analysis: the site and the way to its report. */
  const analysis = computed(() => {
    const address = customer.getSiteAnalyzerUrl()
    const domain = address.replace(/^https?:\/\/([^/]*)/, (_, host: string) => toShownName(host))
    const ids = [
      customer.getSiteAnalyzerDomainId(),
      customer.getSiteAnalyzerPageId(),
      customer.getSiteAnalyzerAnalysisId(),
    ]
    if (!customer.isSiteAnalyzerAlertVisible() || !domain || !ids.every(Boolean)) return undefined
    return { domain, link: `/cloudservices/site-analyzer/history/${ids.join('/')}` }
  })
  const hasAlerts = computed(() => hasViruses.value || hasBlockedSessions.value || Boolean(analysis.value))
  return { hasViruses, hasBlockedSessions, analysis, hasAlerts }
}
