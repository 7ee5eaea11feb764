/**
 * In which field set each saved person was corrected last, by his id: whether in parts. The registrar keeps the other set as
 * it was and tells the age of neither, so this browser remembers, also after a sign-out.
 */
import { forever, getStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'

const key = 'last-field-sets'
const namespace = 'domains'

interface Saved {
  customerId: number
  sets: [personId: string, isInParts: boolean][]
}

export async function readLastFieldSets(customerId: number | undefined) {
  const saved = await getStorageItem<Saved>(key, namespace)
  return new Map(saved && saved.customerId === customerId ? saved.sets : [])
}

export function writeLastFieldSets(customerId: number | undefined, sets: Map<string, boolean>) {
  if (customerId)
    setStorageItem(key, { customerId, sets: [...sets] } satisfies Saved, namespace, {
      lifetime: forever,
      tags: [StorageTag.KEPT],
    })
}
