import { expect, test, vi } from 'vitest'
import { useCustomerStore } from '@/session/customer'
import { fakeBackend } from '@/session/fakeBackend'
import { loadCloudProducts, loadEntityKinds } from './cloudProducts'

const asked = vi.hoisted((): string[] => [])

vi.mock('@/shell/routing/access', () => ({
  findRedirect: async ({ path }: { path: string }) => (path === '/cloud/closed' ? '/main' : undefined),
}))
vi.mock('@/shell/sections/sections', () => {
  const product = (path: string, type: string, isForDevelopers = false) => ({
    cloudProducts: [{ path, isForDevelopers, load: async () => asked.push(path) && { kind: { type } } }],
  })
  return {
    sections: [
      {},
      product('/cloud/k8s', 'K8S'),
      product('/cloud/closed', 'REGISTRY', true),
      product('/cloud/lb', 'LB'),
      product('/cloud/servers', 'VPS'),
    ],
  }
})

test('a product that is closed is asked only for developer customers who have it all the same', async () => {
  await fakeBackend({})
  await loadCloudProducts()
  expect(asked).toEqual(['/cloud/k8s', '/cloud/lb', '/cloud/servers'])
  expect((await loadEntityKinds()).map(({ type }) => type)).toEqual(['VPS', 'CLOUD', 'K8S', 'LB'])

  Object.assign(useCustomerStore().customer, { getLogin: () => 'dev', isDev: () => true })
  expect((await loadEntityKinds()).map(({ type }) => type)).toEqual(['VPS', 'CLOUD', 'K8S', 'LB', 'REGISTRY'])
})
