import { defineAsyncComponent } from 'vue'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { Domain } from '../domainModel'
import DomainsTransferZorunAcceptedModal from './DomainsTransferZorunAcceptedModal.vue'

const DomainsTransferZorunModal = defineAsyncComponent(() => import('./DomainsTransferZorunModal.vue'))

/** Leads through the transfer of a domain of the account, in its caller's dialog. */
export function openTransfer(dialog: Dialog, domain: Domain, onOrdered?: () => void) {
  const props = {
    domain,
    onSuccess(fqdn: string) {
      dialog.open(DomainsTransferZorunAcceptedModal, { fqdn })
      onOrdered?.()
    },
    onEsiaSuccess() {
      dialog.close()
      onOrdered?.()
    },
  }
  // A click beside it would throw away a typed passport.
  dialog.open(DomainsTransferZorunModal, props, { persistent: true })
}
