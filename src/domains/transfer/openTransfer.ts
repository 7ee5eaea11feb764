import { defineAsyncComponent } from 'vue'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { Domain } from '../domainModel'
import DomainsTransferZorunAcceptedModal from './DomainsTransferZorunAcceptedModal.vue'

const DomainsTransferZorunModal = defineAsyncComponent(() => import('./DomainsTransferZorunModal.vue'))

/** Leads through the transfer of a domain of the account, in its caller's dialog. */
export function openTransfer(dialog: Dialog, domain: Domain, onOrdered?: () => void) {
  dialog.open(DomainsTransferZorunModal, {
    domain,
    onSuccess(fqdn) {
      dialog.open(DomainsTransferZorunAcceptedModal, { fqdn })
      onOrdered?.()
    },
    onEsiaSuccess() {
      dialog.close()
      onOrdered?.()
    },
  })
}
