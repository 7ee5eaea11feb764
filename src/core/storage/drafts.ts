/**
 * What the customer has typed and not sent yet, by login. It outlasts a reload and the end of the session, lies in this tab's
 * storage alone, and is for nobody but him: all of it goes when he signs out, or when an account asks that isn't in there. A
 * linked one is in there once he has switched to it.
 */
import { isNative } from '../native/native'
import { quietly } from './storageAdapter'

const key = 'zorun-drafts'
/** A phone may end the app behind a call, and its only page's session storage with it. */
const storage = () => (isNative() ? localStorage : sessionStorage)
const read = () => quietly(() => JSON.parse(storage().getItem(key) ?? '{}') as Record<string, object>) ?? {}

export const forgetDrafts = () => void quietly(() => storage().removeItem(key))

export function readDrafts<Drafts extends object>(login: string): Partial<Drafts> {
  const drafts = read()[login]
  if (!drafts) forgetDrafts()
  return drafts ?? {}
}

export const writeDrafts = (login: string, drafts: object) =>
  void quietly(() => storage().setItem(key, JSON.stringify({ ...read(), [login]: drafts })))

export interface AccountSwitch {
  from: string
  to: string
}
/** The customer switches between two accounts of his: what he has typed in each waits there. */
export function linkDrafts({ from, to }: AccountSwitch) {
  writeDrafts(from, readDrafts(from)) // the first to ask, it forgets what somebody else has left
  writeDrafts(to, read()[to] ?? {})
}
