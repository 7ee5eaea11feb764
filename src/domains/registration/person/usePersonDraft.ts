import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { DomainPersonType } from '@/service-definitions/domainPersons'
import { PersonType, type FieldSpecification, type RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import { LegalField, NormalizedOrgField } from '@/service-definitions/registrantFields'
import { useCustomerStore } from '@/session/customer'
import { useDadataStore, type OrganizationInfo } from '@/settings'
import { useDomainStore } from '../../domainStore'
import { noteChange } from '../../persons/corrections'
import { changesBeside, outdatedBy, toPersonForm } from '../../persons/fieldSets'
import { setPersonField } from '../../persons/fields/personFields'
import {
  DEFAULT_NORMALIZED_PERSON_FORM,
  DEFAULT_PERSON_FORM,
  getPersonFieldValue,
  type PersonForm,
} from '../../persons/personForm'
import { contactsOf, organizationOf, personOf, type Filling } from './filling'
import {
  countriesOfZone,
  fieldSetOf,
  hasPersonalTaxpayerNumber,
  isCorrected,
  kindOfPerson,
  NEW_PERSON,
  offeredPersons,
  toPersonType,
  typedPersonRequest,
} from '../../persons/registrant'

interface PersonDraft extends PersonForm {
  /** Of the saved person that it is a copy of, or `NEW_PERSON`. */
  id: string
  /** Another for every choice of a person. */
  key: number
  /** The countries in whose place the zone has put one of its own. */
  outsideZone: Filling
  /** The saved person's data as they were copied, to notice that they have changed. */
  source?: string
  /** What stood there before the customer's changes, in this form and since the last save. Absent until he makes one. */
  untouched?: PersonForm['fields']
}

/** What the customer had chosen and typed when he went back to the name. */
export interface UnfinishedPerson {
  /** The former name's zone asked for the normalised set of fields. */
  isNormalized: boolean
  kind: DomainPersonType
  drafts: PersonDraft[]
}

/** The person in the registration's form. A person and an organisation have a draft each: changing the kind loses nothing. */
export function usePersonDraft(
  zone: string,
  isNormalized: boolean,
  specifications: Record<PersonType, FieldSpecification[]>,
  unfinished?: UnfinishedPerson,
) {
  const store = useDomainStore()
  const customerStore = useCustomerStore()
  const suggestions = useDadataStore()

  const kind = ref<DomainPersonType>(DomainPersonType.PhysicalPerson)
  const type = computed(() => toPersonType(kind.value))
  const offered = computed(() => offeredPersons(store.persons, zone))
  const ofType = computed(() => offered.value.filter((person) => person.type === type.value))
  const countries = countriesOfZone(zone)

  const drafts = reactive<Partial<Record<PersonType, PersonDraft>>>({})
  const draft = computed(() => drafts[type.value])
  let choices = 0
  let customerInfo: OrganizationInfo | undefined
  let isTouched = Boolean(unfinished)
  /** Chosen by the customer: a person saved for .com has no field that would tell it. */
  let isSoleTrader = false

  let lookup: AbortController | undefined
  const isLookingUp = ref(false)
  function cancelLookup() {
    lookup?.abort()
    isLookingUp.value = false
  }
  onScopeDispose(cancelLookup)

  function fill(filling: Filling, person: PersonForm = draft.value!) {
    for (const [name, value] of Object.entries(filling)) setPersonField(person, name, value)
  }

  const asUntouched = ({ untouched, fields }: Pick<PersonDraft, 'untouched' | 'fields'>) => untouched && { ...fields }

  function take(person: PersonForm & Pick<PersonDraft, 'source' | 'untouched'>, id: string) {
    const { COUNTRY } = fieldSetOf(person.type, isNormalized)
    const outsideZone: Filling = {}
    for (const name of [COUNTRY, isNormalized ? NormalizedOrgField.LEGAL_COUNTRY : LegalField.RUSSIAN_LEGAL_COUNTRY]) {
      const country = person.fields[name] ?? ''
      if (!countries[0] || countries.includes(country)) continue
      outsideZone[name] = country
      setPersonField(person, name, countries[0])
    }
    drafts[person.type] = { ...person, id, key: ++choices, outsideZone, untouched: asUntouched(person) }
  }

  const formOf = (person: Omit<RegistrarPerson, 'id'>) =>
    toPersonForm(person, isNormalized ? DEFAULT_NORMALIZED_PERSON_FORM : DEFAULT_PERSON_FORM)
  /** What was typed in the other field set, as if it had been saved. Some fields are in one set only. */
  function toRecord({ type, fields }: PersonForm) {
    const field = Object.entries(fields).map(([name, value = '']) => ({ name, value }))
    const outdated = outdatedBy(Object.values(fieldSetOf(type, !isNormalized)), { type, field }).flat()
    return { type, field: field.filter(({ name }) => !outdated.includes(name)) }
  }
  function choose(saved?: RegistrarPerson) {
    if (type.value === PersonType.LEGAL) cancelLookup()
    const form = formOf(saved ?? { type: type.value })
    take({ ...form, source: JSON.stringify(saved?.field) }, saved?.id ?? NEW_PERSON)
  }

  /** He was corrected elsewhere, maybe in the other field set. What the customer has typed here stays. */
  function follow(saved: RegistrarPerson, person: PersonDraft) {
    const before = { ...saved, field: JSON.parse(person.source ?? '[]') as RegistrarPerson['field'] }
    const newest = noteChange(before, saved)
    if (!person.untouched) return choose(newest)
    const form = formOf(newest)
    Object.assign(person.fields, changesBeside(person, formOf(before), form))
    Object.assign(person, { source: JSON.stringify(newest.field), untouched: form.fields })
  }

  async function lookUpCompany(person: PersonDraft, info: OrganizationInfo) {
    const before = { ...person.fields }
    const { signal } = (lookup = new AbortController())
    isLookingUp.value = true
    const company = await suggestions.fetchOneParty(info.taxpayerNumber, signal).catch(() => ({}))
    if (signal.aborted) return
    // What the customer has typed meanwhile stays.
    for (const [name, value] of Object.entries(organizationOf(company, isNormalized, info)))
      if (person.fields[name] === before[name]) setPersonField(person, name, value)
    isLookingUp.value = false
  }

  function fillFromCustomer(person: PersonDraft, info: OrganizationInfo) {
    const isCompany = info.isOrganization && !hasPersonalTaxpayerNumber(info)
    if (isCompany !== (person.type === PersonType.LEGAL)) return
    fill(contactsOf(fieldSetOf(person.type, isNormalized), info, customerStore.customer.getTel()))
    if (!isCompany) fill(personOf(info, isNormalized))
    else if (info.taxpayerNumber) void lookUpCompany(person, info)
    else fill(organizationOf({}, isNormalized, info))
  }

  function chooseKind(chosen: DomainPersonType) {
    kind.value = chosen
    if (draft.value) return
    choose(ofType.value.at(-1))
    if (customerInfo && !offered.value.length) fillFromCustomer(draft.value!, customerInfo)
  }

  /** Whether the customer has typed another person's name over the saved one. */
  function isReplaced(person: PersonDraft) {
    const read = (fields = person.fields) =>
      typedPersonRequest({ ...person, fields }, specifications[person.type], kind.value)
    return !isCorrected(read(person.untouched), read(), isNormalized)
  }

  // Deleted elsewhere: what stands in the form becomes a new person. Corrected there: the old copy must not undo it.
  watch([draft, ofType], ([person, persons]) => {
    if (!person) return
    const saved = persons.find(({ id }) => id === person.id)
    if (!saved) person.id = NEW_PERSON
    else if (JSON.stringify(saved.field) !== person.source && !isReplaced(person)) follow(saved, person)
  })

  function start(firstKind: DomainPersonType, info?: OrganizationInfo) {
    customerInfo = info
    // The new name's zone may not take the saved person who was chosen for the last.
    for (const { outsideZone, ...left } of unfinished?.drafts ?? []) {
      const person = { ...left, fields: { ...left.fields } }
      fill(outsideZone, person)
      if (unfinished!.isNormalized !== isNormalized)
        Object.assign(person, formOf(toRecord(person)), { source: undefined })
      if (left.id === NEW_PERSON || offered.value.some(({ id }) => id === left.id)) take(person, left.id)
    }
    chooseKind(unfinished?.kind ?? firstKind)
  }

  /**
   * A person that was typed over another keeps nothing of him that the form doesn't show: the next zone may ask for a
   * passport.
   */
  function withoutPredecessor(person: PersonDraft): PersonDraft {
    if (!isReplaced(person)) return person
    const shown = formOf(typedPersonRequest(person, specifications[person.type], kind.value))
    return { ...person, ...shown, id: NEW_PERSON, source: undefined, outsideZone: {} }
  }

  const byCustomer =
    <Value>(change: (value: Value) => void) =>
    (value: Value) => {
      isTouched = true
      change(value)
    }

  return reactive({
    kind,
    /** Absent until `start`. */
    draft,
    offered,
    ofType,
    countries,
    isLookingUp,
    start,
    chooseKind: byCustomer((chosen: DomainPersonType) => {
      isSoleTrader = chosen === DomainPersonType.SoleTrader
      chooseKind(chosen)
    }),
    choosePerson: byCustomer((id: string) => {
      const saved = ofType.value.find((person) => person.id === id)
      if (saved && !isSoleTrader) kind.value = kindOfPerson(saved)
      choose(saved)
    }),
    fill: byCustomer((filling: Filling) => {
      const person = draft.value!
      person.untouched ??= { ...person.fields }
      fill(filling)
      for (const name of Object.keys(filling)) delete person.outsideZone[name]
    }),
    /** From now on the draft stands for this person: continuing again changes him and makes no second one. */
    markSaved(saved: RegistrarPerson) {
      const person = drafts[saved.type]
      if (!person) return
      Object.assign(person, withoutPredecessor(person))
      for (const { name } of specifications[saved.type])
        person.fields[name] = getPersonFieldValue(saved, name) || person.fields[name]!
      Object.assign(person, { id: saved.id, source: JSON.stringify(saved.field), untouched: asUntouched(person) })
    },
    /** Nothing where the customer has left all as it was offered. */
    getUnfinished: (): UnfinishedPerson | undefined =>
      isTouched && draft.value
        ? { isNormalized, kind: kind.value, drafts: Object.values(drafts).map(withoutPredecessor) }
        : unfinished,
  })
}
