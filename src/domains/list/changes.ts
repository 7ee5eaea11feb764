import { outcomeOf } from '@/core/changes/outcome'
import { accept, isNo, isRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { RegistrationServiceHttpClient, TransferServiceHttpClient } from '@/service-definitions/domainRegistrar.v1'
import {
  DomainRegisterOrderStage,
  DomainTransferStatus,
  LegacyDomainsClient,
} from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { withFacts, type Domain, type Subdomain } from '../domainModel'
import { useDomainStore } from '../domainStore'

/**
 * Nothing has failed where the domains already are as wanted: only the reply was lost, or another device was faster. `isMade`
 * gets them as they are now. A refusal for any other reason means that the list on the screen may be old too.
 */
const unlessListed = (isMade: (all: Domain[]) => boolean) => async (error: unknown) => {
  if (outcomeOf(error) === 'left') throw error
  const { domainList } = useDomainStore()
  const newest = await domainList.lookUp().catch(() => undefined)
  if (newest && isMade(newest)) return undefined
  if (isRefusal(error)) void domainList.refresh()
  throw error
}

/** Answers with the state now in force. */
export const setAutoRenew = ({ id, fqdn }: Domain, isOn: boolean) =>
  useDomainStore().domainList.change(
    async () => {
      const request = createServiceClient(LegacyDomainsClient).setAutoRenew({ id: id!, status: isOn ? 1 : 0 })
      return Number(await accept(request, 'status')) !== 0
    },
    { show: (all, auto_prod) => withFacts(all, fqdn, { auto_prod }) },
  )

/** Deletes a domain from the account; with `subdomain`, only that. */
export async function deleteDomain({ id, fqdn }: Domain, subdomain?: Subdomain) {
  const isMeant = ({ fullFqdn }: Subdomain) => fullFqdn === subdomain?.fullFqdn
  const without = (all: Domain[]) =>
    all.flatMap((known) => {
      if (known.fqdn !== fqdn) return known
      return subdomain ? { ...known, subdomains: known.subdomains.filter((other) => !isMeant(other)) } : []
    })
  // Looked for by name: a domain that was deleted and added anew elsewhere has another id.
  const isGone = (all: Domain[]) =>
    all.every((known) => known.fqdn !== fqdn || !(subdomain ? known.subdomains.some(isMeant) : known.id))

  const store = useDomainStore()
  const remove = () =>
    accept(
      createServiceClient(LegacyDomainsClient)
        .deleteDomain({ id: (subdomain?.id ?? id)! })
        .then((reply) => ({ isRemoved: !isNo(reply?.answer ?? false) })),
      'isRemoved',
    )
  await store.domainList.change(() => remove().catch(unlessListed(isGone)), {
    show: without,
  })
  if (subdomain) return
  void store.personControlList.refresh() // its administrator has one domain less
  void useCustomerStore().reloadCustomer(true)
}

export async function cancelRegistration({ fqdn, register_order_id: orderId }: Domain) {
  const store = useDomainStore()
  // An order that has ended meanwhile by bringing the domain was not cancelled.
  const isCancelled = (all: Domain[]) =>
    all.every(
      (known) =>
        known.fqdn !== fqdn ||
        known.register_order_stage === DomainRegisterOrderStage.Cancel ||
        (!known.is_our && known.register_order_id !== orderId),
    )
  await store.domainList.change(
    () =>
      accept(createServiceClient(RegistrationServiceHttpClient).cancel({ id: String(orderId) }), 'success').catch(
        unlessListed(isCancelled),
      ),
    {
      show: (all) => all.filter((known) => known.id || known.register_order_id !== orderId),
      reload: true,
    },
  )
  void store.personControlList.refresh()
  void useCustomerStore().reloadCustomer(true) // the money is back
}

export async function cancelTransfer({ fqdn }: Domain) {
  const isCancelled = (all: Domain[]) =>
    all.every(
      ({ fqdn: name, is_our, transfer_status: status }) =>
        name !== fqdn || (!is_our && (!status || status === DomainTransferStatus.Delete)),
    )
  await useDomainStore().domainList.change(
    () =>
      accept(createServiceClient(TransferServiceHttpClient).cancelTransferOrder({ fqdn }), 'transfer_order', {
        CANCELATION_FAILED: t('Не удалось отменить перенос'),
      }).catch(unlessListed(isCancelled)),
    { show: (all) => withFacts(all, fqdn, { transfer_status: undefined }) },
  )
  void useCustomerStore().reloadCustomer(true)
}

/** The letter by which the administrator confirms his e-mail. */
export async function resendVerification({ fqdn }: Domain) {
  await accept(createServiceClient(RegistrationServiceHttpClient).resendVerification({ fqdn }), 'order', {
    ALREADY_SENDING: t('Письмо отправляется'),
    ALREADY_VERIFIED: t('E-mail данного домена уже подтверждён'),
    OUT_OF_LIMIT: t('Превышен лимит отправок писем. Попробуйте позднее'),
    VERIFICATION_NOT_REQUIRED: t('Подтверждение e-mail для данного домена не требуется'),
  })
}
