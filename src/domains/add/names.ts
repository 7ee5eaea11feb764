/** The names that a customer enters to add them, and what is suggested for them. */
import { readEntries, readHost } from '@/uikit/fields/typed'
import { isValidWildcard as isNameOrWildcard } from '@/uikit/fields/validators'
import type { Domain } from '../domainModel'
import { isValidWildcard, toDomainKey, toShownName } from '../domainRules'

/** Typed and pasted texts as a list of names, each once, in whichever spelling it came. */
export function toEntries(texts: string[]) {
  const names = readEntries(texts).map(readHost)
  return [...new Map(names.filter(Boolean).map((name) => [toDomainKey(name), name])).values()]
}

/** A wildcard stands right before a name of its own: "*.shop.ru", or "*.shop.spb.ru" where "spb.ru" is among `parents`. */
export function canBeAdded(entry: string, parents: ReadonlySet<string>) {
  const labels = toShownName(entry).split('.')
  const isBelowParent = labels.length <= 5 && parents.has(labels.slice(2).join('.'))
  return isNameOrWildcard(entry, isBelowParent ? 5 : 3)
}

/** What a subdomain can be put below, the newest first. */
export const accountNames = (domains: Domain[]) =>
  domains
    .flatMap((domain) => [...domain.subdomains, domain])
    .filter(({ id, name }) => id && !isValidWildcard(name))
    .sort((a, b) => b.id! - a.id!)
    .map(({ name }) => name)

/** At the last dot. Without one, all is taken for the beginning of an ending. */
export function splitSearch(search: string) {
  const text = search.trim().toLowerCase()
  const dot = text.lastIndexOf('.')
  return { name: text.slice(0, Math.max(dot, 0)), ending: text.slice(dot + 1) }
}

const maxSuggestions = 8
const maxWildcardSuggestions = 20
const wildcardLabelBound = 5

const isIdn = (name: string) => toDomainKey(name) !== toShownName(name)

interface Sources {
  zones: string[]
  accountNames: string[]
  isSNG: boolean
  /** The ending that was chosen before anything was typed. */
  pinned?: string
}

/** Zones and names of the account with which the typed text may end. */
export function suggestEndings(search: string, { zones, accountNames, isSNG, pinned }: Sources) {
  const { name, ending } = splitSearch(search)
  const ownNames = accountNames.filter((own) => own.startsWith(ending))
  const fittingZones = zones
    .filter((zone) => zone.startsWith(ending) && (!isIdn(name) || isIdn(zone)))
    .sort((a, b) => a.length - b.length)

  if (name === '*')
    return ownNames.filter((own) => own.split('.').length < wildcardLabelBound).slice(0, maxWildcardSuggestions)
  if (isValidWildcard(name)) return fittingZones.slice(0, maxSuggestions)

  const defaultZones = [...(isSNG ? ['ru', 'org', 'com'] : ['com', 'org', 'net']), 'рф', 'дети'] // ru only
  const found = ending
    ? [...fittingZones, ...ownNames].slice(0, maxSuggestions)
    : [...defaultZones.filter((zone) => isIdn(zone) === isIdn(name)), ...ownNames.slice(0, maxSuggestions)]
  return [...new Set(pinned ? [pinned, ...found] : found)]
}
