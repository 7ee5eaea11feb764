import { ref, shallowRef, watch } from 'vue'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { PersonType, type RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import { useDomainStore } from '../domainStore'
import { isCorrected, kindOfPerson, typedPersonRequest } from './registrant'
import { noteChange } from './corrections'
import { changesBeside, toPersonForm } from './fieldSets'
import type { PersonForm } from './personForm'

/**
 * The person in a form with these `fields`: a copy of a saved one, or a new one. Corrected on another device, he must not go out
 * with the old passport. What is typed here stays, and who was typed over him gets nothing of his.
 */
export function useChosenPerson(fields: () => { name: string }[]) {
  const store = useDomainStore()
  const person = ref(toPersonForm({ type: PersonType.PERSON }))
  /** Whom the form was filled from, as he was. Absent for a new person, and once he has been deleted elsewhere. */
  const source = shallowRef<RegistrarPerson>()

  function choose(saved: RegistrarPerson | undefined, blank: PersonForm) {
    source.value = saved
    person.value = saved ? toPersonForm(saved) : blank
  }

  watch(
    () => store.persons.find(({ id }) => id === source.value?.id),
    (saved) => {
      const before = source.value
      if (!before || !saved) return void (source.value = undefined)
      if (JSON.stringify(saved.field) === JSON.stringify(before.field)) return
      const newest = noteChange(before, saved)
      const typed = typedPersonRequest({ ...person.value, id: before.id }, fields(), kindOfPerson(before))
      if (isCorrected(before, typed, false))
        Object.assign(person.value.fields, changesBeside(person.value, toPersonForm(before), toPersonForm(newest)))
      source.value = newest
    },
  )

  /** Before each sending, in `showChangesFirst`. */
  const update = async () => source.value && ifSoon(store.loadPersons(), slowLine)

  return { person, source, choose, update }
}
