import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept, isRefusal, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { RenewServiceHttpClient, type PayTypeRecord } from '@/service-definitions/domainRegistrar.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { useCustomerStore } from '@/session/customer'
import { withFacts, type Domain } from '../domainModel'
import { useDomainStore } from '../domainStore'

export interface Renewal {
  period: number
  pay_type: PayTypeRecord
}

export async function getRenewalPrice({ fqdn }: Domain, period: number, options: RequestOptions) {
  const refusals = {
    INVALID_DOMAIN: t('Некорректный домен.'),
    INVALID_PERIOD: t('Некорректный период регистрации домена.'),
  }
  const request = createServiceClient(RenewServiceHttpClient).getPrice({ fqdn, period }, options)
  const price = await accept(unlessRefused(request, refusals), 'price')
  if (!Number.isFinite(Number(price))) throw new RefusalError()
  return Number(price)
}

async function send(fqdn: string, renewal: Renewal) {
  const request = createServiceClient(RenewServiceHttpClient).renew({ fqdn, ...renewal })
  const refusals = {
    ORDER_EXISTS: t('В данный момент выполняется продление домена'),
    INVALID_DOMAIN: t('Данный домен не может быть продлён'),
    INVALID_PERIOD: t('Указанный домен невозможно продлить на данный срок'),
    INSUFFICIENT_FUNDS: t('У вас недостаточно средств для продления'),
    STOPLIST_DOMAIN: t('Домен находится в стоп-листе'),
  }
  try {
    return await accept(request, 'renew_order', (error) =>
      error?.code === 'RENEW_PROHIBITED'
        ? new AppError(t('Домен с ограничениями.<br> Для продления обратитесь в поддержку'), error.code, true)
        : new RefusalError(error, refusals),
    )
  } catch (error) {
    if (!isRefusal(error, 'INSUFFICIENT_FUNDS') || renewal.pay_type.value !== 'BONUS') throw error
    // No payment would help. The customer sees the price, and decides anew.
    await useCustomerStore().reloadCustomer(true)
    throw new AppError(t('Бонусный домен уже использован. Проверьте цену и повторите заказ'))
  }
}

const isRenewedSince = (seen: Domain, now: Domain) =>
  Boolean(now.renew_order_status && !seen.renew_order_status) || now.date_expire !== seen.date_expire

/**
 * Throws if the domain was renewed meanwhile, by another tab or by a press whose reply was lost: the registrar would take the
 * money for a further term. `domain` is the record as the customer saw it.
 */
export async function refuseRenewed(domain: Domain) {
  const store = useDomainStore()
  await store.loadDomains()
  const now = store.getDomainByFqdn(domain.fqdn)
  if (!now) throw new Error('An empty reply says nothing of the domain')
  if (isRenewedSince(domain, now))
    throw new RefusalError('ORDER_EXISTS', {
      ORDER_EXISTS: t('Домен уже продлён или продлевается. Проверьте срок в списке'),
    })
}

/** Gives the token of a confirmation that the renewal waits for. */
export async function renewDomain(domain: Domain, renewal: Renewal) {
  const { domainList } = useDomainStore()
  async function findRenewal() {
    const now = (await domainList.lookUp()).find(({ fqdn }) => fqdn === domain.fqdn)
    return now && isRenewedSince(domain, now) && { token: now.renew_esia_token }
  }
  const { token } = await domainList.change(
    () =>
      attempt<{ token?: string }>(() => send(domain.fqdn, renewal), {
        order: `renewal ${domain.fqdn}`,
        done: findRenewal,
      }),
    {
      // Should the reload fail, the row must not offer the renewal again.
      show: (all, { token }) =>
        withFacts(all, domain.fqdn, { renew_order_status: token ? 'esia' : 'pending', renew_esia_token: token }),
      reload: true,
    },
  )
  return token
}
