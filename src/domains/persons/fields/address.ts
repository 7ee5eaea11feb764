/** An address in its parts, as one line, and as the suggestion service gives it. */
import type { Suggestion } from '@/settings'

export const ADDRESS_DETAILS = [
  'REGION',
  'AREA',
  'CITY',
  'STREET',
  'HOUSE',
  'BUILDING',
  'FRAME',
  'FLAT',
  'ADDITIONAL_INFO',
] as const
export const ADDRESS_MEMBERS = ['POSTAL_CODE', ...ADDRESS_DETAILS] as const
export type AddressMember = (typeof ADDRESS_MEMBERS)[number]
export type Address = Partial<Record<AddressMember, string>>

export const ADDRESS_SUGGESTION_COUNTRIES = ['RU', 'KZ', 'UZ', 'BY']
const blockTypes = { frame: 'корпус', building: 'строение' } // ru only

const joined = (parts: (string | null | undefined)[], separator = ', ') => parts.filter(Boolean).join(separator)

/** It is written into Russian papers, whatever the language of the panel. */
export const formatStreetLine = ({ STREET, HOUSE, BUILDING, FRAME, FLAT, ADDITIONAL_INFO }: Address) =>
  joined([
    STREET,
    HOUSE && `д. ${HOUSE}`, // ru only
    BUILDING && `стр. ${BUILDING}`, // ru only
    FRAME && `корп. ${FRAME}`, // ru only
    FLAT && (/^\d/.test(FLAT) ? `кв. ${FLAT}` : FLAT), // ru only
    ADDITIONAL_INFO,
  ])

const marks: [AddressMember, RegExp][] = [
  ['HOUSE', /^(?:дом|д)[.\s]*(?=\d)/i], // ru only
  ['BUILDING', /^(?:строение|стр)[.\s]*(?=\d)/i], // ru only
  ['FRAME', /^(?:корпус|корп|к)[.\s]*(?=\d)/i], // ru only
  ['FLAT', /^(?:квартира|кв)[.\s]*(?=\d)/i], // ru only
]
const nextMark = /\s+(?=(?:дом|д|строение|стр|корпус|корп|квартира|кв)[.\s]*\d)/gi // ru only

/** The reverse of `formatStreetLine`. What it doesn't know stays with the street, or behind the house. */
export function readStreetLine(line: string): Address {
  const address: Address = { STREET: '', HOUSE: '', BUILDING: '', FRAME: '', FLAT: '', ADDITIONAL_INFO: '' }
  for (const text of line.replace(nextMark, ', ').split(',')) {
    const part = text.trim()
    const [member, mark] = marks.find(([member, mark]) => !address[member] && mark.test(part)) ?? []
    if (member) address[member] = part.replace(mark!, '')
    else if (address.STREET && !address.HOUSE && /^\d+[а-яa-z]?([/-]\d+)?$/i.test(part)) address.HOUSE = part
    else {
      const other = address.HOUSE ? 'ADDITIONAL_INFO' : 'STREET'
      address[other] = joined([address[other], part])
    }
  }
  return address
}

/** A city that is a region of its own is named once. */
const formatPlace = ({ REGION, AREA, CITY }: Address) => joined([REGION, AREA, CITY !== REGION ? CITY : ''])
export const formatAddress = (address: Address) => joined([formatPlace(address), formatStreetLine(address)])

/**
 * The address after its line was edited. Undefined if more than the part behind the city was changed: that can't be told apart.
 */
export function readAddress(line: string, address: Address): Address | undefined {
  const place = formatPlace(address)
  const rest = line.slice(place.length)
  const isSamePlace = place && line.startsWith(place) && /^(\s*,|\s*$)/.test(rest)
  return isSamePlace ? { ...address, ...readStreetLine(rest) } : undefined
}

export function toAddress({ data = {} }: Suggestion): Required<Address> {
  const blockAs = (type: string) => (data.block_type_full === type && data.block) || ''
  const [FRAME, BUILDING] = [blockAs(blockTypes.frame), blockAs(blockTypes.building)]
  return {
    POSTAL_CODE: data.postal_code ?? '',
    REGION: data.region_with_type || data.region || '',
    AREA: data.area_with_type || data.area || '',
    CITY: data.city_with_type || data.city || data.settlement_with_type || data.settlement || '',
    // No field of its own is left for a settlement that belongs to a city.
    STREET: joined([data.city && (data.settlement_with_type || data.settlement), data.street_with_type || data.street]),
    HOUSE: data.house ?? '',
    BUILDING,
    FRAME,
    FLAT: data.flat ?? '',
    ADDITIONAL_INFO: data.block && !FRAME && !BUILDING ? joined([data.block_type, data.block], ' ') : '',
  }
}

const placeIn = (text: string, part: string) => text.toLowerCase().indexOf(part.toLowerCase())

/** The text from the street on; all of it where the street is not found. */
const fromStreet = (text: string, street: string) => text.slice(Math.max(placeIn(text, street), 0))

/** What a suggested address says beyond region and city, or beyond the village without one. */
export function belowCity({ value = '', data = {} }: Suggestion) {
  const { city_with_type: city, settlement_with_type: settlement, street_with_type: street } = data
  const village = `${settlement}, `
  const behindVillage =
    settlement && placeIn(value, village) >= 0 ? fromStreet(value, village).slice(village.length) : ''
  const line = street ? fromStreet(value, street) : behindVillage
  return joined([city && settlement && placeIn(line, settlement) < 0 ? settlement : '', line])
}
