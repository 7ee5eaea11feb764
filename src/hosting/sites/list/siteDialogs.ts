/** The dialogs of the site list. Each loads when it is first opened. */
import { defineAsyncComponent } from 'vue'
import { DomainsCommonSslCertificateInfoModal } from '@/domains'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { Site, SiteDomain } from '../siteModel'
import { useSitesStore } from '../sitesStore'

const SitesIndexRemoveSiteModal = defineAsyncComponent(() => import('./SitesIndexRemoveSiteModal.vue'))
const SitesIndexLinkDomainModal = defineAsyncComponent(() => import('./SitesIndexLinkDomainModal.vue'))
const SitesIndexUnlinkDomainModal = defineAsyncComponent(() => import('./SitesIndexUnlinkDomainModal.vue'))
const SitesIndexSettingsModal = defineAsyncComponent(() => import('../settings/SitesIndexSettingsModal.vue'))
const SitesIndexProfilerModal = defineAsyncComponent(() => import('../settings/SitesIndexProfilerModal.vue'))

export type SiteDialog = 'remove' | 'link'
export type DomainDialog = 'unlink' | 'settings' | 'profiler' | 'certificate'

export function openSiteDialog(dialog: Dialog, kind: SiteDialog, site: Site, onLinked: () => void) {
  if (kind === 'remove') dialog.open(SitesIndexRemoveSiteModal, { site })
  else dialog.open(SitesIndexLinkDomainModal, { site, onLinked })
}

export function openDomainDialog(dialog: Dialog, kind: DomainDialog, site: Site, domain: SiteDomain) {
  const store = useSitesStore()
  /** A reload brings newer records of what the dialog is about. */
  const newest = () => store.sites.flatMap(({ domains }) => domains).find(({ id }) => id === domain.id) ?? domain

  if (kind === 'unlink') dialog.open(SitesIndexUnlinkDomainModal, { site, domain })
  else if (kind === 'settings') dialog.open(SitesIndexSettingsModal, () => ({ domainModel: newest() }))
  else if (kind === 'profiler') dialog.open(SitesIndexProfilerModal, () => ({ domain: newest() }))
  else dialog.open(DomainsCommonSslCertificateInfoModal, { domain })
}
