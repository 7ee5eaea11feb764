import { useRouter } from 'vue-router'
import { AppError } from '@/core/errors/errors'
import { MetricsCounters } from '@/shell/statistics/metrics'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { useDocumentOrder } from '../documents/documentActions'
import type { Domain, Subdomain } from '../domainModel'
import DomainsCommonSslCertificateInfoModal from '../certificates/DomainsCommonSslCertificateInfoModal.vue'
import { useDomainStore } from '../domainStore'
import { awaitedConfirmation, openConfirmation } from '../esia/flows'
import DomainsCommonMoveToCustomerModal from '../moves/DomainsCommonMoveToCustomerModal.vue'
import DomainsCommonRenewModal from '../renewal/DomainsCommonRenewModal.vue'
import DomainsTransferZorunTicketModal from '../transfer/DomainsTransferZorunTicketModal.vue'
import { openTransfer } from '../transfer/openTransfer'
import DomainsCommonAuthInfoCheckModal from './dialogs/DomainsCommonAuthInfoCheckModal.vue'
import DomainsCommonBlockedDomainModal from './dialogs/DomainsCommonBlockedDomainModal.vue'
import DomainsCommonCancelRegistrationModal from './dialogs/DomainsCommonCancelRegistrationModal.vue'
import DomainsCommonCancelTransferModal from './dialogs/DomainsCommonCancelTransferModal.vue'
import DomainsCommonDeleteModal from './dialogs/DomainsCommonDeleteModal.vue'
import type { RowRequest } from './rowActions'

/** Answers the rows' requests. */
export function useRowDialogs(addSubdomain: (domain: Domain) => void) {
  const store = useDomainStore()
  const router = useRouter()
  const dialog = useDialog()
  const orderDocument = useDocumentOrder(dialog)

  const answers: Record<RowRequest, (domain: Domain, subdomain?: Subdomain) => void> = {
    'add-subdomain': addSubdomain,
    confirm: (domain) => openConfirmation(router, domain),
    renew(domain) {
      // It is ordered and paid for already.
      if (awaitedConfirmation(domain)) return openConfirmation(router, domain)
      MetricsCounters.writeGoal('renew:click-renew-table')
      const zone = store.getRegisterZoneById(domain.tld_id)
      if (!zone) throw new AppError()
      dialog.open(DomainsCommonRenewModal, { domain, zone })
    },
    'zorun-transfer'(domain) {
      MetricsCounters.writeGoal('transfer:click-on-transfer')
      if (domain.domain_blocked || domain.has_blocked_url)
        dialog.open(DomainsTransferZorunTicketModal, { domains: [domain.name] })
      else openTransfer(dialog, domain)
    },
    delete: (domain, subdomain) => dialog.open(DomainsCommonDeleteModal, { domain, subdomain }),
    'show-ssl': (domain, subdomain) =>
      dialog.open(DomainsCommonSslCertificateInfoModal, { domain: { id: (subdomain ?? domain).id! } }),
    'auth-info-check': (domain) => dialog.open(DomainsCommonAuthInfoCheckModal, { domain }),
    'order-certificate': (domain) => orderDocument('cert', domain),
    'order-voucher': (domain) => orderDocument('voucher', domain),
    move: (domain) => dialog.open(DomainsCommonMoveToCustomerModal, { domain }),
    blocked: (domain) => dialog.open(DomainsCommonBlockedDomainModal, { domain }),
    'cancel-registration': (order) => dialog.open(DomainsCommonCancelRegistrationModal, { order }),
    'cancel-transfer': (domain) => dialog.open(DomainsCommonCancelTransferModal, { domain }),
  }

  const answer = (request: RowRequest, domain: Domain, subdomain?: Subdomain) => answers[request](domain, subdomain)
  return { dialog, answer }
}
