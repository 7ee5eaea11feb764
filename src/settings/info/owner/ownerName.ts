import { toAsciiDomain } from '@/core/text/domainNames'
import { readLine, trimmed } from '@/uikit/fields/typed'

export interface OwnerName {
  lastName: string
  firstName: string
  middleName: string
  email: string
  /** What may stay empty: a patronymic, and the surname where the stored name has none. */
  optional?: string[]
}

/** Surname, name, patronymic. What has one word or more than three can't be told apart and counts as the name. */
export function splitFullName(fullName: string) {
  const words = fullName.trim().split(/\s+/)
  const [lastName = '', firstName = '', middleName = ''] = [2, 3].includes(words.length) ? words : ['', words.join(' ')]
  return { lastName, firstName, middleName }
}

export function toOwnerName(fullName: string, email: string): OwnerName {
  const parts = splitFullName(fullName)
  const hasSurname = parts.lastName || !parts.firstName
  return { ...parts, email, optional: hasSurname ? ['middleName'] : ['lastName', 'middleName'] }
}

export const toOwnerContact = ({ lastName, firstName, middleName, email }: OwnerName) => ({
  cont_fio: readLine([lastName, firstName, middleName].join(' ')),
  cont_mail: toAsciiDomain(trimmed(email)),
})
