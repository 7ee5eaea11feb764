/** One person may be the administrator of many domains: how he is named and told from others. */
import { t } from '@/core/text/i18n'
import { DomainPersonType, type DomainPerson, type PersonControl } from '@/service-definitions/domainPersons'

export const isEsiaConfirmed = (person: DomainPerson) => Boolean(person.is_esia_confirmed)

export const isLegalEntity = (person: DomainPerson) => person.person_type === DomainPersonType.LegalEntity

export function formatPersonControlName({ person }: PersonControl) {
  if (!person.hash) return t('Имя администратора скрыто')
  if (isLegalEntity(person)) return person.company_name ?? ''
  return [person.last_name, person.first_name, person.middle_name].filter(Boolean).join(' ') || (person.full_name ?? '')
}

export function getPersonUniqueParam({ person }: PersonControl) {
  if (isLegalEntity(person)) return { type: t('ИНН'), value: person.taxpayer_number ?? '' }
  const { series, number, identifier } = person.identity_document ?? {}
  return { type: t('Документ'), value: [series, number].join('') || (identifier ?? '').replace(/\s/g, '') }
}

/** In the order in which each person first occurs; all hidden ones form one group. */
export function groupPersonControls(controls: PersonControl[]) {
  const groups = new Map<string, PersonControl[]>()
  for (const control of controls) {
    const hash = control.person.hash ?? ''
    if (!groups.has(hash)) groups.set(hash, [])
    groups.get(hash)!.push(control)
  }
  return [...groups].map(([uid, personControlList]) => ({
    uid,
    formattedName: formatPersonControlName(personControlList[0]!),
    uniqueParam: getPersonUniqueParam(personControlList[0]!),
    personControlList,
    fqdnCount: personControlList.length,
    esiaConfirmed: personControlList.every(({ person }) => isEsiaConfirmed(person)),
  }))
}
export type AdministratorGroup = ReturnType<typeof groupPersonControls>[number]
