import { computed, shallowRef } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { ALL_ITEMS_ID } from './catalogue'

/** What the catalogue shows: a category by its `sys_name`, what a text finds, or documentation by its slug. */
export interface CatalogueView {
  kind: 'category' | 'search' | 'software'
  value: string
}
export const allItems: CatalogueView = { kind: 'category', value: ALL_ITEMS_ID }

const configurator = '/cloud/servers/create'
const catalogue = `${configurator}/marketplace`

export function pathOfView(view?: CatalogueView) {
  if (!view) return configurator
  if (view.kind === 'category' && view.value === ALL_ITEMS_ID) return catalogue
  return `${catalogue}/${view.kind}/${encodeURIComponent(view.value)}`
}

export function viewOfPath(path: string): CatalogueView | undefined {
  if (!`${path}/`.startsWith(`${catalogue}/`)) return undefined
  const [, kind, value = ''] = path.slice(catalogue.length).split('/')
  if (kind !== 'category' && kind !== 'software' && !(kind === 'search' && value)) return allItems
  try {
    return { kind, value: decodeURIComponent(value) }
  } catch {
    return allItems
  }
}

/**
 * No view: the catalogue is closed. In the configurator the address alone says which it is, so links and the browser's
 * history work by themselves; elsewhere the address is left alone.
 */
export function useCatalogueView() {
  const route = useRoute()
  const router = useRouter()
  const isRouted = `${route.path}/`.startsWith(`${configurator}/`) // no server named "create-2"
  const own = shallowRef<CatalogueView>()

  const view = computed({
    get: () => (isRouted ? viewOfPath(route.path) : own.value),
    set(next) {
      if (isRouted) void router.push({ path: pathOfView(next), query: route.query })
      else own.value = next
    },
  })
  return { view, isRouted }
}
