import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../domainStore'
import { cancelRegistration, deleteDomain } from './changes'

test('a domain that another tab has deleted counts as deleted, one that the provider keeps does not', async () => {
  const list = 'domains.get_domains_list'
  const [shop, blog] = [
    { id: 1, fqdn: 'shop.ru', subdomains: [{ id: 11, fqdn: 'old' }] },
    { id: 2, fqdn: 'blog.ru' },
  ]
  const { answers } = await fakeBackend({ [list]: [shop, blog], 'domains.remove_domain': { answer: false } })
  const store = useDomainStore()
  const [first, second] = await store.loadDomains()
  answers[list] = [{ ...shop, subdomains: [] }]
  await expect(deleteDomain(first!)).rejects.toThrow()
  await deleteDomain(first!, first!.subdomains[0])
  await deleteDomain(second!)
  expect(store.domains.map(({ fqdn }) => fqdn)).toEqual(['shop.ru'])

  answers[list] = {} // tells nothing of what is gone
  await expect(deleteDomain(first!)).rejects.toThrow()
  answers[list] = [{ ...shop, id: 3 }] // deleted and added anew
  await expect(deleteDomain(first!)).rejects.toThrow()
  answers['domains.remove_domain'] = () => new Response('')
  await expect(deleteDomain(first!)).rejects.toThrow('Что-то пошло не так')
})

test('a registration that has ended by bringing the domain was not cancelled', async () => {
  const list = 'domains.get_domains_list'
  const { answers } = await fakeBackend({
    [list]: [{ fqdn: 'shop.ru', register_order_id: 7, register_order_stage: 'REGISTRATION' }],
    '/v1/domainRegistrar/register/7/cancel': { error: { code: 'ORDER_PROCESSED' } },
  })
  const store = useDomainStore()
  const [order] = await store.loadDomains()
  answers[list] = [{ id: 1, fqdn: 'shop.ru', is_our: true }]
  await store.loadDomains() // while the question stands open
  await expect(cancelRegistration(order!)).rejects.toThrow()
})
