/*
 * Holds the order and the pins of the process list and writes each change to long-lived storage.
 * Reading starts at once but ends later, so the defaults serve until then. The order is common to
 * all servers, while pins are kept under the server's slug.
 */
import { ref } from 'vue'
import { forever, getStorageItem, setStorageItem } from '@/core/storage/storage'
import { processColumns } from './columns'
import type { ProcessField, ProcessSort } from './processRows'

const prefix = 'VpsStatsProcessListComponent'
const save = (key: string, value: unknown) => setStorageItem(key, value, prefix, { lifetime: forever })

/** What outlives the page: the order, and the pins of each server. */
export function useProcessSettings(slug: () => string) {
  const sort = ref<ProcessSort>({ key: 'cpu_percent', order: 'desc' })
  const pins = ref<Record<string, 0 | 1>>({})

  async function restore() {
    const [key, order, saved] = await Promise.all([
      getStorageItem<ProcessField>('sortBy', prefix),
      getStorageItem<ProcessSort['order']>('sortOrder', prefix),
      getStorageItem<typeof pins.value>(`pin-${slug()}`, prefix),
    ])
    if (key && processColumns().some((column) => column.key === key)) sort.value.key = key
    if (order) sort.value.order = order
    // Pins toggled while the storage was being read win over the saved ones. An unpinned process
    // is kept as 0 instead of being deleted, so that this merge can't bring its saved 1 back.
    pins.value = { ...saved, ...pins.value }
  }
  void restore()

  function setSort(chosen: ProcessSort) {
    sort.value = chosen
    save('sortBy', chosen.key)
    save('sortOrder', chosen.order)
  }

  function togglePin(uid: string) {
    pins.value[uid] = pins.value[uid] ? 0 : 1
    save(`pin-${slug()}`, { ...pins.value })
  }

  return { sort, setSort, isPinned: (uid: string) => pins.value[uid] === 1, togglePin }
}
