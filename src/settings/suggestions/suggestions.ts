/** What the outside service that knows companies, banks and addresses takes and gives. */

export enum SuggestionKind {
  Address = 'address',
  Bank = 'bank',
  Inn = 'party',
}

/** How coarse or fine a suggested address may be. */
export enum SuggestionBound {
  Country = 'country',
  Region = 'region',
  Area = 'area',
  City = 'city',
  Settlement = 'settlement',
  Street = 'street',
  House = 'house',
  StreetFlat = 'street-flat',
  HouseFlat = 'house-flat',
}

export const SUGGESTION_COUNT = 3
/** Only for these countries does the service take a lower bound. */
export const FROM_BOUND_COUNTRIES = ['RU', 'KZ', 'BY']
/** Leaves out individual entrepreneurs. */
export const PARTY_TYPE_LEGAL = 'LEGAL'

/** What the service does not know is null. */
type Known<Fields> = { [Name in keyof Fields]?: Fields[Name] | null }

type Place = 'region' | 'area' | 'city' | 'settlement' | 'street'
type AddressPart = 'postal_code' | 'country_iso_code' | 'house' | 'block' | 'block_type' | 'block_type_full' | 'flat'
type AddressData = Known<Record<Place | `${Place}_with_type` | AddressPart, string>>
type CompanyData = Known<{
  inn: string
  kpp: string
  ogrn: string
  okved: string
  name: Known<{ short_with_opf: string }>
  management: Known<{ name: string }>
  address: Known<{ value: string; data: AddressData }>
  state: { status?: string }
}>
type BankData = Known<{
  bic: string
  name: Known<{ full: string; payment: string; short: string }>
  correspondent_account: string
}>

export interface Suggestion {
  /** A company's or a bank's name, or an address. */
  value?: string
  /** The same in full. */
  unrestricted_value?: string
  data?: AddressData & CompanyData & BankData
}

export const withPostalCode = (code?: string | null, address?: string | null) =>
  [code, address].filter(Boolean).join(', ')

/** A company's address as it goes on an envelope. */
export function formatSuggestionAddress({ data }: Suggestion) {
  const address = data?.address
  return (address?.data && withPostalCode(address.data.postal_code, address.value)) || undefined
}
