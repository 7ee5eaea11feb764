/**
 * The registrar keeps a person in two field sets and tells the age of neither. So this browser remembers, also after a
 * sign-out, which fields still say what has been corrected since in the other set: their names, by the person's id.
 */
import { forever, getStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'

const key = 'outdated-fields'
const namespace = 'domains'

interface Saved {
  customerId: number
  fields: [personId: string, names: string[]][]
}

export async function readOutdatedFields(customerId: number | undefined) {
  const saved = await getStorageItem<Saved>(key, namespace)
  return new Map(saved && saved.customerId === customerId ? saved.fields : [])
}

export function writeOutdatedFields(customerId: number | undefined, fields: Map<string, string[]>) {
  if (customerId)
    setStorageItem(key, { customerId, fields: [...fields] } satisfies Saved, namespace, {
      lifetime: forever,
      tags: [StorageTag.KEPT],
    })
}
