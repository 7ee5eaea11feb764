/*
 * Remembers in IndexedDB which groups a customer has folded, and keeps a reactive copy in memory
 * that the component reads. Changes go to the copy at once and to the database in the background.
 */
import { promisifyRequest } from 'idb-keyval'
import { reactive } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { remembered } from '@/core/constants'
import { useCustomerStore } from '@/session/customer'

interface Expansion {
  customer_id: string
  expansion_id: string
  item_id: string
  expanded: boolean
  updated_at: number
}

const maxRecords = 10_000
const byOwner = '[customer_id+expansion_id]'

/**
 * `use` should await nothing but requests of this store, since an idle IndexedDB transaction
 * commits by itself. The database is closed whether `use` succeeds or fails.
 */
async function withItems<Result>(mode: IDBTransactionMode, use: (items: IDBObjectStore) => Promise<Result>) {
  const opening = indexedDB.open(remembered.foldedGroupsDatabase, 1)
  // Runs only where this version doesn't exist yet, so a changed layout needs a higher number
  // above.
  opening.onupgradeneeded = () => {
    const items = opening.result.createObjectStore('items')
    items.createIndex(byOwner, ['customer_id', 'expansion_id'])
    items.createIndex('updated_at', 'updated_at')
  }
  const database = await promisifyRequest(opening)
  return use(database.transaction('items', mode).objectStore('items')).finally(() => database.close())
}

const write = (record: Expansion) =>
  withItems('readwrite', async (items) => {
    // Leaves room for one more: with 10,000 stored, the surplus is 1 and the record with the
    // oldest update goes; with 9,999 it is 0.
    const surplus = (await promisifyRequest(items.count())) - maxRecords + 1
    const oldest = surplus > 0 ? await promisifyRequest(items.index('updated_at').getAllKeys(null, surplus)) : []
    for (const key of oldest) items.delete(key)
    await promisifyRequest(items.put(record, `${record.customer_id}+${record.expansion_id}+${record.item_id}`))
  })

/** Which groups of a component this customer has folded. A browser that can't store them only forgets them. */
export async function useExpansionState(expansion_id: string) {
  const customer_id = String(useCustomerStore().customer.getId())
  const states = reactive(new Map<string, boolean>())
  const reading = withItems('readonly', async (items) => {
    const stored = await promisifyRequest<Expansion[]>(items.index(byOwner).getAll([customer_id, expansion_id]))
    // A group toggled before a late read ends keeps the customer's newer choice.
    for (const { item_id, expanded } of stored) if (!states.has(item_id)) states.set(item_id, expanded)
  })
  await ifSoon(reading, 500) // it may answer late or never

  // A group with no record counts as expanded.
  const isExpanded = (itemId: string) => states.get(itemId) !== false
  function setExpand(item_id: string, expanded: boolean) {
    states.set(item_id, expanded)
    write({ customer_id, expansion_id, item_id, expanded, updated_at: Date.now() }).catch(() => {})
  }
  return { isExpanded, setExpand, toggleExpand: (itemId: string) => setExpand(itemId, !isExpanded(itemId)) }
}
