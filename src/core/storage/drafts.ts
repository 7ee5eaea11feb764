/**
 * What the customer has typed and not sent yet. It outlasts a reload and the end of the session, lies in this tab's storage
 * alone, and is for nobody but him: it goes when he signs out, or when another account asks. Only a linked account, to which
 * he has switched, leaves it there until he comes back.
 */
import { quietly } from './storageAdapter'

const key = 'zorun-drafts'

interface Kept {
  owner: string
  drafts: object
  hasSwitched?: boolean
  /** The drafts of the accounts from which the customer has switched. */
  others?: Record<string, object>
}
const read = () => quietly(() => JSON.parse(sessionStorage.getItem(key) ?? 'null') as Kept | null)
const write = (kept: Kept) => void quietly(() => sessionStorage.setItem(key, JSON.stringify(kept)))

export const forgetDrafts = () => void quietly(() => sessionStorage.removeItem(key))

/** `hasSwitched`: the next account that asks is a linked one. After a sign-in it can be anybody's. */
export function expectOtherAccount(hasSwitched: boolean) {
  const kept = read()
  if (kept) write({ ...kept, hasSwitched })
}

export function readDrafts<Drafts extends object>(owner: string): Partial<Drafts> {
  const kept = read()
  if (kept?.owner === owner) return kept.drafts
  if (!kept?.hasSwitched) {
    forgetDrafts()
    return {}
  }
  const { [owner]: drafts = {}, ...others } = { ...kept.others, [kept.owner]: kept.drafts }
  write({ owner, drafts, others })
  return drafts
}

export function writeDrafts(owner: string, drafts: object) {
  const kept = read()
  write({ owner, drafts, others: kept?.owner === owner ? kept.others : undefined })
}
