/**
 * What the customer has typed and not sent yet. It outlasts a reload and the end of the session, lies in this tab's storage
 * alone, and is for nobody but him: it goes when he signs out, or when another account asks.
 */
import { quietly } from './storageAdapter'

const key = 'zorun-drafts'

export const forgetDrafts = () => void quietly(() => sessionStorage.removeItem(key))

export function readDrafts<Drafts extends object>(owner: string): Partial<Drafts> {
  const stored = quietly(() => JSON.parse(sessionStorage.getItem(key) ?? '{}') as { owner?: string; drafts?: Drafts })
  if (stored?.owner === owner) return stored.drafts ?? {}
  forgetDrafts()
  return {}
}

export const writeDrafts = (owner: string, drafts: object) =>
  void quietly(() => sessionStorage.setItem(key, JSON.stringify({ owner, drafts })))
