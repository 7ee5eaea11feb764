import { expect, test } from 'vitest'
import type { RegisterRequest } from '@/service-definitions/domainRegistrar.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../../domainStore'
import { useRegistration } from './registerOrder'

test('an order whose reply was lost is found by the next attempt, which orders nothing more', async () => {
  const orders = '/v1/domainRegistrar/register'
  const list = 'domains.get_domains_list'
  const { answers, count } = await fakeBackend({ [list]: [] })
  const cut = () => {
    throw new TypeError('Failed to fetch')
  }
  await useDomainStore().loadDomains()
  const register = useRegistration()
  const request = { fqdn: 'shop.ru' } as RegisterRequest
  Object.assign(answers, { [orders]: cut, [list]: cut })
  await expect(register(request)).rejects.toThrow('мог быть принят')
  answers[list] = [{ fqdn: 'shop.ru', register_order_id: 7, access_token: 'abc' }]
  expect(await register(request)).toBe('abc')
  expect(count(orders)).toBe(1)
})
