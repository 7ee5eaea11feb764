/** An address in its parts, as one line, and as the suggestion service gives it. */
import { t } from '@/core/text/i18n'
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

export const formatStreetLine = ({ STREET, HOUSE, BUILDING, FRAME, FLAT }: Address) =>
  joined([
    STREET,
    HOUSE && t('д. {0}', [HOUSE]),
    BUILDING && t('стр. {0}', [BUILDING]),
    FRAME && t('корп. {0}', [FRAME]),
    FLAT && t('кв. {0}', [FLAT]),
  ])

/** A city that is a region of its own is named once. */
export const formatAddress = (address: Address) =>
  joined([address.REGION, address.AREA, address.CITY !== address.REGION ? address.CITY : '', formatStreetLine(address)])

export function toAddress({ data = {} }: Suggestion): Required<Address> {
  const blockAs = (type: string) => (data.block_type_full === type && data.block) || ''
  const [FRAME, BUILDING] = [blockAs(blockTypes.frame), blockAs(blockTypes.building)]
  return {
    POSTAL_CODE: data.postal_code ?? '',
    REGION: data.region_with_type || data.region || '',
    AREA: data.area_with_type || data.area || '',
    CITY: data.city_with_type || data.city || data.settlement_with_type || data.settlement || '',
    STREET: data.street_with_type || data.street || '',
    HOUSE: data.house ?? '',
    BUILDING,
    FRAME,
    FLAT: data.flat ?? '',
    ADDITIONAL_INFO: data.block && !FRAME && !BUILDING ? joined([data.block_type, data.block], ' ') : '',
  }
}

const placeIn = (text: string, part: string) => text.toLowerCase().indexOf(part.toLowerCase())

/** The text from the street on; all of it where the street is not found. */
export const fromStreet = (text: string, street: string) => text.slice(Math.max(placeIn(text, street), 0))

/** What a suggested address says beyond region and city. */
export function belowCity({ value = '', data = {} }: Suggestion) {
  if (data.street_with_type) return fromStreet(value, data.street_with_type)
  const city = `${data.city_with_type}, `
  const place = data.settlement_with_type && data.city_with_type ? placeIn(value, city) : -1
  return place < 0 ? '' : value.slice(place + city.length)
}
