import { loadTexts } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { findRedirect } from '@/shell/routing/access'
import { sections } from '@/shell/sections/sections'
import type { CloudProduct, EntityKind } from './cloudProduct'
import { cloudServiceKind } from './cloudServiceKind'

/** Whether the guard lets this customer in. What leads to a closed page is not shown. */
export const isCloudPageOpen = async (path: string) => !(await findRedirect({ path, query: {} }))

async function load(isDev: boolean): Promise<CloudProduct[]> {
  const loading = sections.flatMap(({ cloudProducts = [], texts }) =>
    cloudProducts.map(async ({ path, isForDevelopers, load }) => {
      if (!(isDev && isForDevelopers) && !(await isCloudPageOpen(path))) return []
      const [product] = await Promise.all([load(), texts && loadTexts(texts)])
      return [product]
    }),
  )
  return (await Promise.all(loading)).flat()
}

/** Kept for one login: a page of projects asks for the products several times for each project. */
let current: { login: string; products: Promise<CloudProduct[]> } | undefined

/**
 * The products that this customer has, with their texts: whatever he may order he can also pin, move and find in every sum.
 * Keep none beyond a change of account.
 */
export function loadCloudProducts() {
  const { customer } = useCustomerStore()
  const login = customer.getLogin()
  if (current?.login === login) return current.products
  const own = { login, products: load(customer.isDev()) }
  current = own
  const forget = () => void (current === own && (current = undefined))
  own.products.then(forget, forget)
  return own.products
}

/** Pinned items of equal rank stand in this order. */
const kindOrder = ['VPS', 'CLOUD', 'K8S', 'LB', 'REGISTRY']

export async function loadEntityKinds(): Promise<EntityKind[]> {
  const kinds = [cloudServiceKind, ...(await loadCloudProducts()).flatMap(({ kind }) => kind ?? [])]
  return kinds.sort((a, b) => kindOrder.indexOf(a.type) - kindOrder.indexOf(b.type))
}

export const loadEntityKind = async (type: string) => (await loadEntityKinds()).find((kind) => kind.type === type)
