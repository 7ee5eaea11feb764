/** Handing a domain to another account of the provider. */
import { attempt } from '@/core/changes/outcome'
import { accept, panelRefusal, unlessRefused, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { DomainMoveOrderError as Code, LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import type { Domain } from '../domainModel'
import { useDomainStore } from '../domainStore'
import { showNewest } from '../list/changes'

function refusals(name: string, login: string): RefusalTable<number> {
  const ofLogin = (text: string) => ({ text, field: 'login' })
  return {
    [Code.ERROR_DOMAIN_NOT_FOUND]: t('Домен {0} не найден', [name]),
    [Code.ERROR_CUSTOMER_NOT_FOUND]: ofLogin(t('Вы указали несуществующий логин')),
    [Code.ERROR_DOMAIN_IN_BLOCKLIST]: ofLogin(t('Пользователь {0} не может добавлять домены', [login])),
    [Code.ERROR_SAME_ORDER_EXISTS]: ofLogin(t('Такая заявка уже есть')),
    [Code.ERROR_CUSTOMER_INACTIVE]: ofLogin(t('Пользователь {0} удален или заблокирован', [login])),
    [Code.ERROR_CANNOT_MOVE_TO_SELF]: ofLogin(t('Нельзя передать самому себе')),
    [Code.ERROR_SITE_LIMIT_RECEIVER]: ofLogin(t('У пользователя {0} лимит сайтов', [login])),
    [Code.ERROR_DOMAIN_LIMIT_RECEIVER]: ofLogin(
      `${t('В данный момент невозможно передать домен на аккаунт {0}', [login])}. ${t('Достигнуто ограничение доменов на тестовом периоде')}`,
    ),
    [Code.ERROR_DOMAIN_UNDEFINED]: t('Ошибка'),
  }
}

export async function createMoveOrder(
  { fqdn, name }: Domain,
  { login, withSubdomains, withEmail }: { login: string; withSubdomains: boolean; withEmail: boolean },
) {
  const customerStore = useCustomerStore()
  async function create() {
    const request = {
      fullFqdn: fqdn,
      custLogin: login,
      withSubdomain: withSubdomains ? 1 : 0,
      withEmail: withEmail ? 1 : 0,
    } as const
    const send = () =>
      accept(createServiceClient(LegacyDomainsClient).createMoveOrder(request), 'order', refusals(name, login))
    const { orderID } = (await attempt(send, { failure: t('Ошибка при создании заявки') })).params
    return {
      domain: fqdn,
      params: { orderID, stage: 'unconfirmed', from: customerStore.customer.getLogin(), to: login },
    }
  }
  await useDomainStore()
    .moveOrderList.change(create, {
      show: (orders, made) => [...orders.filter(({ params }) => params.orderID !== made.params.orderID), made],
      reload: true,
    })
    .catch(showNewest)
}

/** An answered order leaves the list at once, so that it is never sent again. */
async function answerOrder(method: 'acceptMoveOrder' | 'cancelMoveOrder', orderID: number) {
  const tooLate = t('Не получилось: возможно, другая сторона уже ответила на заявку или отменила её')
  const send = () =>
    unlessRefused(
      createServiceClient(LegacyDomainsClient)[method]({ orderID }).catch(panelRefusal(tooLate)),
      {},
      tooLate,
    )
  await useDomainStore()
    .moveOrderList.change(send, { show: (orders) => orders.filter(({ params }) => params.orderID !== orderID) })
    .catch(showNewest)
}

/** Declines an incoming order, or withdraws an outgoing one. */
export const cancelMoveOrder = (orderID: number) => answerOrder('cancelMoveOrder', orderID)

/** Waits for all answers, also when one has failed. */
const answerAll = (method: Parameters<typeof answerOrder>[0], orderIds: number[]) =>
  Promise.allSettled(orderIds.map((orderID) => answerOrder(method, orderID)))

function throwFirstFailure(results: PromiseSettledResult<void>[]) {
  const failure = results.find((result) => result.status === 'rejected')
  if (failure) throw failure.reason
}

export const declineMoveOrders = (orderIds: number[]) => answerAll('cancelMoveOrder', orderIds).then(throwFirstFailure)

export async function acceptMoveOrders(orderIds: number[]) {
  const store = useDomainStore()
  const results = await store.domainList.change(() => answerAll('acceptMoveOrder', orderIds))
  void store.personControlList.refresh()
  throwFirstFailure(results)
}
