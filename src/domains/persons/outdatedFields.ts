/**
 * The registrar keeps a person in two field sets and tells the age of neither. So this browser remembers, also after a
 * sign-out, which of his fields still say what has been corrected since in the other set.
 */
import { forever, getStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { digest } from '@/core/transport/digest'
import type { RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'

const namespace = 'domains-outdated-fields'

/**
 * By the names of the fields that belong together, a mark of what they said. Where they say something else by now, they were
 * corrected elsewhere, and hold again.
 */
export type OutdatedFields = Record<string, string>

/** A short hash, from which nobody can read the values. */
const markOf = ({ field = [] }: RegistrarPerson, names: string[]) =>
  digest(names.map((name) => field.find((entry) => entry.name === name)?.value)).slice(0, 2)

/** By the person's id. */
export async function readOutdatedFields(personIds: string[]) {
  const read = async (id: string) => [id, (await getStorageItem<OutdatedFields>(id, namespace)) ?? {}] as const
  return new Map(await Promise.all(personIds.map(read)))
}

export const writeOutdatedFields = (personId: string, fields: OutdatedFields) =>
  setStorageItem(personId, fields, namespace, { lifetime: forever, tags: [StorageTag.KEPT] })

export function withoutOutdated(person: RegistrarPerson, outdated: OutdatedFields = {}): RegistrarPerson {
  const groups = Object.keys(outdated).map((key) => key.split(' '))
  const names = groups.filter((group) => markOf(person, group) === outdated[group.join(' ')]).flat()
  return { ...person, field: person.field?.filter(({ name }) => !names.includes(name)) }
}

/** `corrected`: the fields that the customer has gone through; `groups`: those that no longer say the same. */
export function addOutdated(
  earlier: OutdatedFields = {},
  saved: RegistrarPerson,
  corrected: string[],
  groups: string[][],
): OutdatedFields {
  const kept = Object.entries(earlier).filter(([key]) => !key.split(' ').some((name) => corrected.includes(name)))
  return Object.fromEntries([...kept, ...groups.map((names) => [names.join(' '), markOf(saved, names)])])
}
