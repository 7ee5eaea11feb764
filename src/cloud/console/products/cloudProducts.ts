import { loadTexts } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { findRedirect } from '@/shell/routing/access'
import { sections } from '@/shell/sections/sections'
import type { CloudProduct, EntityKind } from './cloudProduct'
import { cloudServiceKind } from './cloudServiceKind'

/** Whether the guard lets this customer in. What leads to a closed page is not shown. */
export const isCloudPageOpen = async (path: string) => !(await findRedirect({ path, query: {} }))

async function loadOpenProducts(isDev: boolean): Promise<CloudProduct[]> {
  const loading = sections.flatMap(({ cloudProducts = [], texts }) =>
    cloudProducts.map(async ({ path, developersOnly, load }) => {
      if ((developersOnly && !isDev) || !(await isCloudPageOpen(path))) return []
      const [product] = await Promise.all([load(), texts && loadTexts(texts)])
      return [product]
    }),
  )
  return (await Promise.all(loading)).flat()
}

/** The products that this customer has, with their texts. Keep none beyond a change of account. */
export const loadCloudProducts = () => loadOpenProducts(useCustomerStore().customer.isDev())

/** For pinning or moving a record, which a product's own pages offer to everybody whom they let in. */
export async function loadEntityKind(type: string): Promise<EntityKind | undefined> {
  if (type === cloudServiceKind.type) return cloudServiceKind
  return (await loadOpenProducts(true)).find(({ kind }) => kind?.type === type)?.kind
}

/** Pinned items of equal rank stand in this order. */
const kindOrder = ['VPS', 'CLOUD', 'K8S', 'LB', 'REGISTRY']

export async function loadEntityKinds(): Promise<EntityKind[]> {
  const kinds = [cloudServiceKind, ...(await loadCloudProducts()).flatMap(({ kind }) => kind ?? [])]
  return kinds.sort((a, b) => kindOrder.indexOf(a.type) - kindOrder.indexOf(b.type))
}
