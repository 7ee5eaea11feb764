import { computed, nextTick, reactive, ref, watch } from 'vue'
import { editOf, isSame } from '@/core/changes/edits'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { t } from '@/core/text/i18n'
import { DomainPersonType, type DomainPerson, type PersonControl } from '@/service-definitions/domainPersons'
import { DocumentType } from '@/service-definitions/vinta.v1'
import { toShownName } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { formatPersonControlName, isLegalEntity } from '../../persons/administrators'
import { NEW_PERSON_ID } from '../../persons/personForm'
import { differingLists, withOneRowAtLeast } from '../record/contacts'
import { describeAdministrator } from '../record/fields'
import * as record from '../record/record'

const { PhysicalPerson, SoleTrader, LegalEntity } = DomainPersonType

/** What was typed, to go over newer data of the same person, or into the form when it is opened again. */
export interface UnfinishedAdministrator {
  /** Of the domain that the form was opened for. */
  fqdn: string
  kind: DomainPersonType
  choice: string | number
  hasPostalAddress: boolean
  typeInto: (person: DomainPerson) => DomainPerson
}

/**
 * The data of the one who is to take the domains over: a new person, or one whom the account knows. It starts with `current`
 * and follows it, for a domain that is taken out must leave nothing behind; what has been typed stays.
 */
export function useNewAdministrator(
  current: () => PersonControl,
  isStructured: boolean,
  unfinished?: UnfinishedAdministrator,
) {
  const store = useDomainStore()

  const kinds = computed(() => [
    { value: PhysicalPerson, title: t('Физическое лицо') },
    ...(isStructured ? [{ value: SoleTrader, title: t('Индивидуальный предприниматель') }] : []),
    { value: LegalEntity, title: t('Юридическое лицо') },
  ])
  function kindOf({ person }: PersonControl) {
    // The registrar keeps a sole trader as a natural person with a taxpayer number, and the list calls him one.
    if (isStructured && !isLegalEntity(person) && person.taxpayer_number?.trim() && person.identity_document)
      return SoleTrader
    return kinds.value.find(({ value }) => value === person.person_type)?.value ?? PhysicalPerson
  }
  const kind = ref<DomainPersonType>(kindOf(current()))

  /** A known person goes by his domain: each has a record of its own. */
  const choice = ref<string | number>(current().fqdn)
  const isOfKind = ({ person }: PersonControl) => isLegalEntity(person) === (kind.value === LegalEntity)
  const choices = computed(() => [
    { value: NEW_PERSON_ID, title: t('Новая персона') },
    ...store.personControls
      .filter((control) => isOfKind(control) && !record.isHidden(control))
      .map((control) => ({
        value: control.fqdn,
        title: formatPersonControlName(control),
        props: { subtitle: toShownName(control.fqdn) },
      })),
  ])

  const person = ref<DomainPerson>({})
  const hasPostalAddress = ref(true)
  const write = (path: string, value: string) =>
    (isStructured ? record.writeStructuredField : record.writeOlderField)(person.value, path, value)

  /** `taken`: the record that the form was filled from. `untouched`: the form right after that, to tell what was typed. */
  let taken: DomainPerson
  let untouched = ''
  const words = () => JSON.stringify(person.value)
  function take(source: DomainPerson) {
    taken = source
    void nextTick(() => (untouched = words()))
    const copy = isStructured ? record.structuredCopy(source) : record.copyOf(source)
    // The registrar checks a sole trader's passport only under the type of a natural person.
    const person_type = kind.value === LegalEntity ? LegalEntity : PhysicalPerson
    person.value = { ...copy, ...withOneRowAtLeast(copy), person_type }
    record.completeLatin(person.value)
    hasPostalAddress.value = !isStructured || kind.value !== LegalEntity || record.hasSeparatePostalAddress(copy)
    if (!isStructured) return
    if (kind.value === PhysicalPerson) person.value.taxpayer_number = ''
    // What the form shows for an empty field is also what is sent.
    for (const path of ['post_address.country_code', 'legal_address.country_code'])
      record.writeField(person.value, path, record.readField(copy, path))
    if (!Object.hasOwn(DocumentType, copy.identity_document?.type ?? ''))
      write('identity_document.type', DocumentType.RF_PASSPORT)
    person.value.sms_security_phone ??= { country_code: person.value.post_address?.country_code }
  }

  function choose(chosen: string | number) {
    choice.value = chosen
    const known = store.personControls.find(({ fqdn }) => fqdn === chosen)
    if (known && kindOf(known) === SoleTrader) kind.value = SoleTrader // else his number would go
    take(known?.person ?? record.newPerson(kind.value))
  }
  function chooseKind(chosen: DomainPersonType) {
    kind.value = chosen
    choose(NEW_PERSON_ID)
  }

  function readTyped(): UnfinishedAdministrator {
    const typed = person.value
    const before = JSON.parse(untouched) as DomainPerson
    const edit = editOf(before, typed)
    // A list goes out as it was typed: the contacts of another person get none of his.
    const lists = Object.fromEntries(differingLists([before, typed]).map((list) => [list, typed[list]]))
    return {
      fqdn: current().fqdn,
      kind: kind.value,
      choice: choice.value,
      hasPostalAddress: hasPostalAddress.value,
      typeInto: (person) => ({ ...edit(person), ...lists }),
    }
  }
  async function typeAgain(typed: UnfinishedAdministrator) {
    await nextTick()
    person.value = typed.typeInto(person.value)
    hasPostalAddress.value = typed.hasPostalAddress
  }

  if (unfinished) {
    kind.value = unfinished.kind
    choose(unfinished.choice)
    void typeAgain(unfinished)
  } else take(current().person)

  watch(
    () => current().fqdn,
    (fqdn, before) => {
      if (choice.value !== before || words() !== untouched) return
      kind.value = kindOf(current())
      choose(fqdn)
    },
  )

  // His contacts were changed on another device: the order must not bring back the old ones. What is typed here stays.
  watch(
    () => store.personControls.find(({ fqdn }) => fqdn === choice.value)?.person,
    async (newest) => {
      if (!newest || newest.id !== taken.id || isSame(newest, taken)) return
      const typed = readTyped()
      take(newest)
      await typeAgain(typed)
    },
  )

  watch(
    [() => person.value.legal_address, hasPostalAddress],
    () => hasPostalAddress.value || record.followLegalAddress(person.value),
    { immediate: true },
  )

  const groups = computed(() => describeAdministrator(person.value, isStructured, kind.value === SoleTrader))
  const values = computed(() =>
    Object.fromEntries(
      groups.value.flatMap(({ fields }) => fields).map(({ name }) => [name, record.readField(person.value, name)]),
    ),
  )

  /** Before it is sent. */
  async function update() {
    await ifSoon(store.loadPersonControls(), slowLine)
    await nextTick() // now the newest data are taken
    await nextTick() // and here what was typed is back in them
  }

  return reactive({
    kinds,
    kind,
    chooseKind,
    choices,
    choice,
    choose,
    person,
    hasPostalAddress,
    groups,
    values,
    write,
    update,
    /** Nothing where the customer has left all as it was. */
    getUnfinished: () => (words() === untouched ? undefined : readTyped()),
  })
}
