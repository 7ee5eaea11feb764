/*
 * Plays through an order that reaches the backend while its reply is lost, and checks that a
 * repeated attempt reports it and doesn't order again.
 */
import { expect, test } from 'vitest'
import type { RegisterRequest } from '@/service-definitions/domainRegistrar.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { useRegistration } from './registerOrder'

test('an order whose reply was lost is told of at the next attempt, beside the annulled one, and nothing more is ordered', async () => {
  const orders = '/v1/domainRegistrar/register'
  const list = 'domains.get_domains_list'
  const annulled = { id: 1, fqdn: 'shop.ru', register_order_id: 5, register_order_stage: 'CANCEL' }
  const { answers, count } = await fakeBackend({ [list]: [annulled] })
  const cut = () => {
    throw new TypeError('Failed to fetch')
  }
  // The list fails from here on as well, so the first attempt can't find out whether the order was
  // taken.
  answers[orders] = () => {
    answers[list] = cut
    cut()
  }
  const register = useRegistration()
  const request = { fqdn: 'shop.ru' } as RegisterRequest
  await expect(register(request)).rejects.toThrow('мог быть принят')
  // Order 7 is new beside the annulled order 5, which was there before the first attempt.
  answers[list] = [annulled, { fqdn: 'shop.ru', register_order_id: 7, access_token: 'abc' }]
  await expect(register(request)).rejects.toThrow('Прошлый запрос принят')
  expect(count(orders)).toBe(1)
})
