/** The two sides of a handover in words. */
import { t } from '@/core/text/i18n'
import type { PersonAddress } from '@/service-definitions/domainPersons'
import type { IdentityInfo } from '@/service-definitions/esiaProtected'
import type { AdministratorContacts, ChangeAdministratorOrder } from '@/service-definitions/vinta.v1'
import { toShownDate } from '../../persons/fields/personFields'
import { joined } from '../../persons/rows/personRows'
import { countryName, formatDocument, organisationCard, personCard } from '../fields'

function toPortalAddress(address: PersonAddress = {}) {
  const { country_code, area, region, city, street } = address
  const place = [country_code && countryName(country_code), area, region === city ? '' : region, city, street]
  return { ...address, address_str: joined(place, ', ') }
}

const toPortalContacts = (contacts: AdministratorContacts | undefined) => ({
  phone: contacts?.administrative_phone,
  email: contacts?.administrative_email,
})

/** In the shape of the portal's records, which the cards are made of. */
function newAdministrator({ legal_entity, physical_person: person }: ChangeAdministratorOrder) {
  if (legal_entity) {
    const { full_name: name, taxpayer_number: inn, kpp_number: kpp, legal_address, contacts } = legal_entity
    return {
      org_info: { name, inn, kpp, legal_address: toPortalAddress(legal_address), ...toPortalContacts(contacts) },
    }
  }
  const { last_name, first_name, middle_name } = person?.person_name ?? {}
  const user_info = {
    fio: joined([last_name, first_name, middle_name]),
    birthday: person?.birthday,
    document: person?.document,
    identity_document: { ...person?.identity_document, type: person?.identity_document?.document_type },
    address: toPortalAddress(person?.contacts?.post_address),
    ...toPortalContacts(person?.contacts),
  }
  return { user_info }
}

/** An organisation is its name; a person his name, his passport and his birthday. */
export function administratorLines({ org_info, user_info }: IdentityInfo | ReturnType<typeof newAdministrator> = {}) {
  if (org_info) return [org_info.name ?? '']
  if (!user_info) return []
  return [
    user_info.fio ?? '',
    `${t('Паспорт')}: ${formatDocument(user_info)}`,
    `${t('Дата рождения')}: ${toShownDate(user_info.birthday ?? '')}`,
  ]
}

export function describeNewAdministrator(order: ChangeAdministratorOrder) {
  const record = newAdministrator(order)
  const fields = record.org_info ? organisationCard(record.org_info) : personCard(record.user_info)
  return { lines: administratorLines(record), fields }
}
