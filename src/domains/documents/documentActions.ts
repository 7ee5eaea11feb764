/** Ordering papers from a row of a list. */
import { latest } from '@/core/async/latest'
import { isFeatureEnabled } from '@/core/features'
import { DomainServiceName } from '@/service-definitions/domains.legacy'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import type { Domain } from '../domainModel'
import { documentTitle, loadDocumentOffer, type DocumentName } from './documentOrders'
import DomainsDocumentOrderForm from './DomainsDocumentOrderForm.vue'

export const documentActions = (order: (name: DocumentName) => void): RowAction[] =>
  (isFeatureEnabled('domain-documents') ? Object.values(DomainServiceName) : []).map((name) => ({
    title: documentTitle(name),
    icon: 'document-16-outlined',
    isRare: true,
    run: () => order(name),
  }))

/** Opens the form for the newest request, unless the customer has opened something else meanwhile. */
export function useDocumentOrder(dialog: Dialog) {
  const offers = latest()
  return async (name: DocumentName, domain: Domain) => {
    const isNewest = offers.begin()
    const offer = await loadDocumentOffer(name, domain)
    if (isNewest() && !dialog.isOpen) dialog.open(DomainsDocumentOrderForm, offer)
  }
}
