import { expect, test } from 'vitest'
import { useCustomerStore } from '@/session/customer'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../domainStore'
import { acceptMoveOrders, cancelMoveOrder } from './moveOrders'

const order = (orderID: number, domain: string, from: string) => ({
  domain,
  params: { orderID, from, to: from === 'me' ? 'friend' : 'me', stage: 'unconfirmed' },
})

test('who answers a handover that the other account has ended is told how', async () => {
  const refusal = { error_code: 1 }
  const { answers } = await fakeBackend({
    'domains.get_move_orders': [order(1, 'mine.ru', 'me'), order(2, 'gift.ru', 'friend')],
    'domains.get_domains_list': [{ id: 1, fqdn: 'mine.ru' }],
    'domains.cancel_move_order': refusal,
    'domains.accept_move_order': refusal,
  })
  const store = useDomainStore()
  useCustomerStore().customer.getLogin = () => 'me'
  await Promise.all([store.moveOrderList.load(), store.loadDomains()])
  await expect(cancelMoveOrder(1)).rejects.not.toThrow('уже передан')

  Object.assign(answers, { 'domains.get_move_orders': [], 'domains.get_domains_list': [] })
  await Promise.all([
    expect(cancelMoveOrder(1)).rejects.toThrow('Домен mine.ru уже передан'),
    expect(acceptMoveOrders([2])).rejects.toThrow('Отправитель отменил передачу домена gift.ru'),
  ])
})
