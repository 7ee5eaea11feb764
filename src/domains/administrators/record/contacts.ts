/** The lists of contact phones and e-mail addresses, which can be changed without a statement. */
import type { DomainPerson, PersonPhone } from '@/service-definitions/domainPersons'
import { readPhone } from '@/uikit/fields/typed'
import type { ContactList } from '../../persons/payloads'

export type Contacts = Required<Pick<DomainPerson, ContactList>>
const contactLists: ContactList[] = ['phones', 'emails']

const emptyPhone = (): PersonPhone => ({ country_code: 'RU', number: '' })

/** Without empty rows, and each number as "+" and digits. */
export const filledContacts = ({ phones, emails }: DomainPerson): Contacts => ({
  phones: (phones ?? [])
    .map(({ country_code, number }) => ({ country_code, number: readPhone(number) }))
    .filter(({ number }) => number),
  emails: (emails ?? []).map((email) => email.trim()).filter(Boolean),
})

export const withOneRowAtLeast = ({ phones, emails }: DomainPerson): Contacts => ({
  phones: phones?.length ? phones : [emptyPhone()],
  emails: emails?.length ? emails : [''],
})

/** The lists in which these persons don't all agree. */
export const differingLists = (persons: DomainPerson[]) =>
  contactLists.filter((list) => new Set(persons.map((person) => JSON.stringify(filledContacts(person)[list]))).size > 1)

/** A list that differs starts empty. */
export function commonContacts(persons: DomainPerson[]): Contacts {
  const contacts = filledContacts(persons[0] ?? {})
  for (const list of differingLists(persons)) contacts[list] = []
  return contacts
}
