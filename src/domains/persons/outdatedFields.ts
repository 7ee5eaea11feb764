/**
 * The registrar keeps a person in two field sets and tells the age of neither. So this browser remembers, also after a
 * sign-out, which of his fields still say what has been corrected since in the other set.
 */
import { forever, getStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'

const namespace = 'domains-outdated-fields'

/** The fields' names by the person's id. */
export async function readOutdatedFields(personIds: string[]) {
  const read = async (id: string) => [id, (await getStorageItem<string[]>(id, namespace)) ?? []] as const
  return new Map(await Promise.all(personIds.map(read)))
}

export const writeOutdatedFields = (personId: string, names: string[]) =>
  setStorageItem(personId, names, namespace, { lifetime: forever, tags: [StorageTag.KEPT] })
