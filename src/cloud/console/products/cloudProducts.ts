import { loadTexts } from '@/core/text/i18n'
import { findRedirect } from '@/shell/routing/access'
import { sections } from '@/shell/sections/sections'
import type { CloudProduct, EntityKind } from './cloudProduct'
import { cloudServiceKind } from './cloudServiceKind'

/** Whether the guard lets this customer in. What leads to a closed page is not shown. */
export const isCloudPageOpen = async (path: string) => !(await findRedirect({ path, query: {} }))

/**
 * The products that this customer has, with their texts: whatever he may order he can also pin, move and find in every sum.
 * Keep none beyond a change of account.
 */
export async function loadCloudProducts(): Promise<CloudProduct[]> {
  const loading = sections.flatMap(({ cloudProducts = [], texts }) =>
    cloudProducts.map(async ({ path, load }) => {
      if (!(await isCloudPageOpen(path))) return []
      const [product] = await Promise.all([load(), texts && loadTexts(texts)])
      return [product]
    }),
  )
  return (await Promise.all(loading)).flat()
}

/** Pinned items of equal rank stand in this order. */
const kindOrder = ['VPS', 'CLOUD', 'K8S', 'LB', 'REGISTRY']

export async function loadEntityKinds(): Promise<EntityKind[]> {
  const kinds = [cloudServiceKind, ...(await loadCloudProducts()).flatMap(({ kind }) => kind ?? [])]
  return kinds.sort((a, b) => kindOrder.indexOf(a.type) - kindOrder.indexOf(b.type))
}

export const loadEntityKind = async (type: string) => (await loadEntityKinds()).find((kind) => kind.type === type)
