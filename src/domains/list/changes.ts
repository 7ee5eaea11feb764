import { attempt } from '@/core/changes/outcome'
import { accept, isNo } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { RegistrationServiceHttpClient, TransferServiceHttpClient } from '@/service-definitions/domainRegistrar.v1'
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { withFacts, type Domain, type Subdomain } from '../domainModel'
import { useDomainStore } from '../domainStore'

/** Whatever has failed, a refusal too: the lists on the screen may be old, since another device was faster. */
export function showNewest(error: unknown): never {
  const { domainList, moveOrderList } = useDomainStore()
  void domainList.refresh()
  void moveOrderList.refresh()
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

  const store = useDomainStore()
  const remove = () =>
    accept(
      createServiceClient(LegacyDomainsClient)
        .deleteDomain({ id: (subdomain?.id ?? id)! })
        .then((reply) => ({ isRemoved: !isNo(reply?.answer ?? false) })),
      'isRemoved',
    )
  await store.domainList.change(remove, { show: without }).catch(showNewest)
  if (subdomain) return
  void store.personControlList.refresh() // its administrator has one domain less
  void useCustomerStore().reloadCustomer(true)
}

export async function cancelRegistration({ register_order_id: orderId }: Domain) {
  const store = useDomainStore()
  const failure = t('Что-то пошло не так. Повторите попытку позже')
  const refusals = { ORDER_PROCESSED: t('Заявка уже обработана, отменить её нельзя') }
  const service = createServiceClient(RegistrationServiceHttpClient)
  const cancel = () => accept(service.cancel({ id: String(orderId) }), 'success', refusals, failure)
  await store.domainList
    .change(() => attempt(cancel, { failure }), {
      show: (all) => all.filter((known) => known.id || known.register_order_id !== orderId),
      reload: true,
    })
    .catch(showNewest)
  void store.personControlList.refresh()
  void useCustomerStore().reloadCustomer(true) // the money is back
}

export async function cancelTransfer({ fqdn }: Domain) {
  await useDomainStore()
    .domainList.change(
      () =>
        accept(createServiceClient(TransferServiceHttpClient).cancelTransferOrder({ fqdn }), 'transfer_order', {
          CANCELATION_FAILED: t('Не удалось отменить перенос'),
        }),
      { show: (all) => withFacts(all, fqdn, { transfer_status: undefined }) },
    )
    .catch(showNewest)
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
