/** What a new person takes over from the account and from the suggestion service: values by field name. */
import {
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import type { OrganizationInfo, Suggestion } from '@/settings'
import { belowCity } from '../../persons/fields/address'
import { toStraightQuotes } from '../../persons/fields/personFields'

export type Filling = Record<string, string>

export function contactsOf(
  Field: Record<'SECURITY_VOICE' | 'SECURITY_EMAIL', string>,
  info: OrganizationInfo,
  phone: string,
): Filling {
  // A phone gets exactly one leading plus: 79990000000 and +79990000000 both give +79990000000. An
  // empty phone stays empty instead of becoming a lone plus.
  return {
    [Field.SECURITY_VOICE]: phone && `+${phone.replace(/^\+/, '')}`,
    [Field.SECURITY_EMAIL]: info.email || info.billingEmail,
  }
}

/**
 * The flat set holds the full name in one field and the passport's series and number in another,
 * while the normalised set has a field for each part. The caller must pass the flag of the form it
 * fills, because the returned keys belong to one set.
 */
export function personOf(info: OrganizationInfo, isNormalized: boolean): Filling {
  // The trim matters where series or number is empty: no stray space is left, and with both empty
  // the value is an empty string.
  if (!isNormalized)
    return {
      [PersonField.LOCAL_NAME]: info.fullName,
      [PersonField.RUSSIAN_ID_NUMBER]: `${info.passportSeries} ${info.passportNumber}`.trim(),
      [PersonField.RUSSIAN_BIRTHDAY]: info.birthDate,
      [PersonField.RUSSIAN_ID_ISSUED_BY]: info.passportIssuedBy,
      [PersonField.RUSSIAN_ID_ISSUED_DATE]: info.passportIssueDate,
      [PersonField.RUSSIAN_TAXPAYER_NUMBER]: info.taxpayerNumber,
    }
  // Relies on the surname standing first. Four words, A B C D, give the surname A, the first name
  // B and the middle name "C D". A blank name splits into one empty string, so the parts come out
  // empty, not undefined.
  const [lastName = '', firstName = '', ...patronymic] = info.fullName.trim().split(/\s+/)
  return {
    [NormalizedPersonField.LAST_NAME]: lastName,
    [NormalizedPersonField.FIRST_NAME]: firstName,
    [NormalizedPersonField.MIDDLE_NAME]: patronymic.join(' '),
    [NormalizedPersonField.ID_SERIES]: info.passportSeries,
    [NormalizedPersonField.ID_NUMBER]: info.passportNumber,
    [NormalizedPersonField.BIRTHDAY]: info.birthDate,
    [NormalizedPersonField.ID_ISSUED_BY]: info.passportIssuedBy,
    [NormalizedPersonField.ID_ISSUED_DATE]: info.passportIssueDate,
    [NormalizedPersonField.TAXPAYER_NUMBER]: info.taxpayerNumber,
  }
}

/** What the company's record lacks comes from the account, where that is given. */
export function organizationOf({ data = {} }: Suggestion, isNormalized: boolean, info?: OrganizationInfo): Filling {
  // Here `||` lets an empty string in the record fall through to the account, which `??` would not
  // do.
  const name = data.name?.short_with_opf || info?.companyName || ''
  const taxpayerNumber = data.inn || info?.taxpayerNumber || ''
  const kpp = data.kpp || info?.kpp || ''
  // Without address data the address keys are left out altogether, so filling a form with the
  // result does not blank an address that already stands there.
  const place = data.address?.data
  const address: Suggestion = { value: data.address?.value ?? '', data: place ?? {} }
  const postalCode = place?.postal_code ?? ''
  const country = place?.country_iso_code || 'RU'
  const city = place?.city_with_type || place?.settlement_with_type || ''

  // The suggestion has one address, which serves as both the legal and the postal one. The street
  // is not filled in this set.
  if (isNormalized)
    return {
      [NormalizedOrgField.ORG]: toStraightQuotes(name),
      [NormalizedOrgField.TAXPAYER_NUMBER]: taxpayerNumber,
      [NormalizedOrgField.KPP_NUMBER]: kpp,
      ...(place && {
        [NormalizedOrgField.LEGAL_POSTAL_CODE]: postalCode,
        [NormalizedOrgField.POSTAL_CODE]: postalCode,
        [NormalizedOrgField.LEGAL_COUNTRY]: country,
        [NormalizedOrgField.COUNTRY]: country,
        [NormalizedOrgField.LEGAL_CITY]: city,
        [NormalizedOrgField.CITY]: city,
      }),
    }

  return {
    [LegalField.RUSSIAN_TAXPAYER_NUMBER]: taxpayerNumber,
    [LegalField.RUSSIAN_KPP_NUMBER]: kpp,
    [LegalField.LOCAL_ORG]: toStraightQuotes(name),
    [LegalField.LOCAL_NAME]: data.management?.name || info?.fullName || '',
    ...(place && {
      [LegalField.COUNTRY]: country,
      [LegalField.RUSSIAN_LEGAL_COUNTRY]: country,
      ...flatAddressOf(LegalField.LOCAL_ADDRESS, address),
      ...flatAddressOf(LegalField.RUSSIAN_LEGAL_ADDRESS, address),
    }),
  }
}

/**
 * Both field sets use the same key names here, so one function serves them. The legal address has
 * keys of its own and is written out below.
 */
const postAddress = (Field: typeof PersonField | typeof LegalField) => ({
  country: Field.COUNTRY,
  postalCode: Field.POSTAL_CODE,
  state: Field.LOCAL_STATE,
  city: Field.LOCAL_CITY,
})

/** The flat set's addresses, by the field that holds street and house. */
export const FLAT_ADDRESSES = {
  [PersonField.LOCAL_ADDRESS]: postAddress(PersonField),
  [LegalField.LOCAL_ADDRESS]: postAddress(LegalField),
  [LegalField.RUSSIAN_LEGAL_ADDRESS]: {
    country: LegalField.RUSSIAN_LEGAL_COUNTRY,
    postalCode: LegalField.RUSSIAN_LEGAL_POSTAL_CODE,
    state: LegalField.RUSSIAN_LEGAL_STATE,
    city: LegalField.RUSSIAN_LEGAL_CITY,
  },
}
export type FlatAddressField = keyof typeof FLAT_ADDRESSES

/**
 * Returns four keys even for an empty suggestion, with empty strings for what is unknown, so that
 * parts of a former address do not survive beside the new one. The country is not among them and
 * is left to the caller.
 */
export function flatAddressOf(name: FlatAddressField, suggestion: Suggestion): Filling {
  const { postalCode, state, city } = FLAT_ADDRESSES[name]
  const { data = {} } = suggestion
  // A village is known by its district.
  const district = data.city ? '' : data.area_with_type
  // With a city the state is the bare region. Without one, "Тверская обл" and the district
  // "Калининский р-н" give "Тверская обл, Калининский р-н", and the settlement takes the city's
  // place.
  return {
    [postalCode]: data.postal_code ?? '',
    [state]: district ? `${data.region_with_type || data.region}, ${district}` : (data.region ?? ''),
    [city]: data.city || data.settlement_with_type || data.settlement || '',
    [name]: belowCity(suggestion),
  }
}
