import { toShownName } from './domainRules'

const specialZones = ['online', 'store', 'tech', 'host', 'site', 'fun', 'space', 'website', 'pw', 'press']

export const isSpecialZone = (zone: string) => specialZones.includes(toShownName(zone))
