import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { RegistrationServiceHttpClient, TransferServiceHttpClient } from '@/service-definitions/domainRegistrar.v1'
import {
  DomainRegisterOrderStage,
  DomainTransferStatus,
  LegacyDomainsClient,
} from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { withFacts, type Domain } from '../domainModel'
import { useDomainStore } from '../domainStore'

/** `isMade` gets the domains as they are now; `reply` stands in for the lost one. */
const unlessListed = <Reply>(isMade: (all: Domain[]) => boolean, reply: Reply) =>
  useDomainStore().domainList.unlessShown((all) => isMade(all) && reply)

/** Answers with the state now in force. */
export const setAutoRenew = ({ id, fqdn }: Domain, isOn: boolean) =>
  useDomainStore().domainList.change(
    async () => {
      const wish = { id: id!, status: isOn ? 1 : 0 } as const
      const isSet = (all: Domain[]) => all.some((known) => known.id === id && Boolean(known.auto_prod) === isOn)
      const { status } = await createServiceClient(LegacyDomainsClient)
        .setAutoRenew(wish)
        .catch(unlessListed(isSet, wish))
      if (status === undefined || status === null) throw new RefusalError()
      return Number(status) !== 0
    },
    { show: (all, auto_prod) => withFacts(all, fqdn, { auto_prod }) },
  )

/** `id`: of the domain itself, or of one of its subdomains. */
export async function deleteDomain({ fqdn }: Domain, id: number, isSubdomain: boolean) {
  const without = (all: Domain[]) =>
    all.flatMap((known) => {
      if (known.fqdn !== fqdn) return known
      return isSubdomain ? { ...known, subdomains: known.subdomains.filter((other) => other.id !== id) } : []
    })
  const store = useDomainStore()
  const customerStore = useCustomerStore()
  const isGone = (all: Domain[]) =>
    all.every((known) => known.id !== id && known.subdomains.every((subdomain) => subdomain.id !== id))
  await store.domainList.change(
    async () => {
      const { answer } = await createServiceClient(LegacyDomainsClient)
        .deleteDomain({ id })
        .catch(unlessListed(isGone, { answer: true }))
      // Another tab may have deleted it before.
      if (answer !== true && !isGone(await store.domainList.readNewest())) throw new RefusalError()
    },
    { show: without },
  )
  if (isSubdomain) return customerStore.clearCache()
  void store.personControlList.refresh() // its administrator has one domain less
  void customerStore.reloadCustomer(true)
}

export async function cancelRegistration(orderId: number) {
  const store = useDomainStore()
  const fqdn = store.domains.find((known) => known.register_order_id === orderId)?.fqdn
  // An order that has ended meanwhile by bringing the domain was not cancelled.
  const isCancelled = (all: Domain[]) =>
    all.every(
      (known) =>
        known.fqdn !== fqdn ||
        known.register_order_stage === DomainRegisterOrderStage.Cancel ||
        (!known.is_our && known.register_order_id !== orderId),
    )
  await store.domainList.change(
    async () => {
      await accept(
        createServiceClient(RegistrationServiceHttpClient)
          .cancel({ id: String(orderId) })
          .catch(unlessListed(isCancelled, { success: true, error: undefined })),
        'success',
      )
    },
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
    async () => {
      await accept(
        createServiceClient(TransferServiceHttpClient)
          .cancelTransferOrder({ fqdn })
          .catch(unlessListed(isCancelled, { transfer_order: {}, error: undefined })),
        'transfer_order',
        { CANCELATION_FAILED: t('Не удалось отменить перенос') },
      )
    },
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
