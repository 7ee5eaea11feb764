/** How the number of an identity document is typed: `<v-text-field v-mask="patternMask(mask)" :placeholder="tip" />`. */
import { PersonType } from '@/service-definitions/domainRegistrar.v1'
import { LegalField, PersonField } from '@/service-definitions/registrantFields'
import type { PersonForm } from './personForm'

interface PassportMask {
  mask: string | string[]
  tip: string
}

const anyDocument: PassportMask = { mask: '*[*************]', tip: '' }

/**
 * 0 stands for a digit, a for a letter, and what is in brackets may be missing: for MD, A12345678
 * becomes "A 12345678". Where there are several masks, the typed text decides between them.
 */
export const PASSPORT_MASK_BY_COUNTRY: Partial<Record<string, PassportMask>> = {
  RU: { mask: '0000 000000', tip: '1111 111111' },
  UA: { mask: ['aa 000000', '000000000'], tip: 'AA 111111 / 111111111' },
  KZ: { mask: '*[*************]', tip: 'A 1111111' },
  CZ: { mask: '000000[0]', tip: '1111111' },
  BY: { mask: 'aa 0000000', tip: 'AA 1111111' },
  LT: { mask: 'aaa 00000000', tip: 'AAA 11111111' },
  MD: { mask: ['a 0000000[0]', 'aa 0000000'], tip: '(AA|A) 1111111' },
}

export const getPassportMask = (country = '') => PASSPORT_MASK_BY_COUNTRY[country] ?? anyDocument

/** The registrant forms take a Czech document in any shape. */
export function getPassportMaskForPerson({ type, fields }: PersonForm) {
  // The form holds both countries at once, so the type must choose which one counts.
  const country = fields[type === PersonType.PERSON ? PersonField.COUNTRY : LegalField.COUNTRY]
  // Only this function makes the exception: getPassportMask still gives the digit mask for CZ.
  return country === 'CZ' ? anyDocument : getPassportMask(country)
}
