import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../domainStore'
import { cancelMoveOrder } from '../moves/moveOrders'
import { deleteDomain } from './changes'

test('after a refusal the lists are read anew: another device may have been faster', async () => {
  const lists = ['domains.get_domains_list', 'domains.get_move_orders'] as const
  const order = { domain: 'mine.ru', params: { orderID: 1, from: 'me', to: 'friend', stage: 'unconfirmed' } }
  const { answers } = await fakeBackend({
    [lists[0]]: [{ id: 1, fqdn: 'mine.ru' }],
    [lists[1]]: [order],
    'domains.remove_domain': { answer: false },
    'domains.cancel_move_order': { error_code: 1 },
  })
  const store = useDomainStore()
  const [domain] = await store.loadDomains()
  await store.moveOrderList.load()
  for (const change of [() => deleteDomain(domain!), () => cancelMoveOrder(1)]) {
    Object.assign(answers, { [lists[0]]: [{ id: 1, fqdn: 'mine.ru' }], [lists[1]]: [order] })
    await Promise.all([store.loadDomains(), store.moveOrderList.load()])
    Object.assign(answers, { [lists[0]]: [], [lists[1]]: [] }) // the receiver has accepted it
    await expect(change()).rejects.toThrow()
    await expect.poll(() => [...store.domains, ...store.moveOrderList.data]).toEqual([])
  }
})
