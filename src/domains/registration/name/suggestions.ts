/** The zones that are offered for a typed name, and their order. */
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import { toDomainKey, toShownName } from '../../domainRules'
import { splitFqdn } from '../registerDomain'
import { isInternational } from './nameRules'

const NEW_GTLD_ZONES = ['online', 'store', 'tech', 'com', 'net', 'site', 'fun', 'space', 'website', 'pw', 'press']
const cyrillicZone = 'рф' // ru only

export const findZone = (zones: Zone[], name: string) =>
  zones.find((zone) => toDomainKey(zone.name) === toDomainKey(name))

export function zoneLists(zones: Zone[], isSNG: boolean) {
  const existing = (names: string[]) => names.flatMap((name) => findZone(zones, name) ?? [])
  const base = isSNG ? ['ru', cyrillicZone, 'org', 'su'] : ['com', 'ru', cyrillicZone, 'su']
  return {
    popularZone: existing(base.toSpliced(2, 0, ...NEW_GTLD_ZONES.filter((name) => !base.includes(name)))),
    popularZoneHelper: existing(NEW_GTLD_ZONES),
  }
}

const specialZones = ['online', 'store', 'tech', 'host', 'site', 'fun', 'space', 'website', 'pw', 'press']
export const withoutSpecial = (zones: Zone[]) => zones.filter(({ name }) => !specialZones.includes(toShownName(name)))

export interface SuggestionSources {
  /** These come first, in their order. */
  popularZone: Zone[]
  /** These follow the first row once a zone is being typed; they don't count towards `limit`. */
  popularZoneHelper: Zone[]
  /** A negative number: no limit. */
  limit: number
}

export function suggestZones(text: string, zones: Zone[], sources: SuggestionSources) {
  const typedZone = toShownName(splitFqdn(text).zone)
  const isIdn = isInternational(text)
  const popular = withoutSpecial(sources.popularZone).map(({ name }) => name)
  const rank = ({ name }: Zone) => (popular.includes(name) ? popular.indexOf(name) : popular.length)

  const found = zones
    .filter(({ name }) => toShownName(name) !== cyrillicZone || !/[a-z]$/.test(text))
    .filter(({ name, is_idn }) => (is_idn || !isIdn) && toShownName(name).startsWith(typedZone))
    .sort((a, b) => rank(a) - rank(b))
    .slice(0, sources.limit < 0 ? undefined : sources.limit)
  if (!typedZone || !found.length) return found

  const exact = found.findIndex(({ name }) => toShownName(name) === typedZone)
  const ordered = exact > 0 ? found.with(0, found[exact]!).with(exact, found[0]!) : found
  const additional = withoutSpecial(sources.popularZoneHelper).filter(
    (zone) => Boolean(zone.is_idn) === isIdn && !found.some(({ name }) => name === zone.name),
  )
  return ordered.toSpliced(1, 0, ...additional)
}
