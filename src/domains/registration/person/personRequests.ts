/*
 * Sends a registrant to the registrar to be checked or saved, and turns a refusal into an error
 * that carries the faulty fields. Saving creates or updates according to the request's id and
 * keeps the shared `personList` in step with the reply. Creation is guarded against duplicates
 * twice: by the list at hand before the request, and by a fresh look-up within the attempt.
 */
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept, unlessRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  PersonServiceHttpClient,
  type PersonRefusal,
  type RegistrarPerson,
} from '@/service-definitions/domainRegistrar.v1'
import { useDomainStore } from '../../domainStore'
import { noteCorrection } from '../../persons/corrections'
import { getPersonFieldValue, isSoleTraderPerson } from '../../persons/personForm'
import { NEW_PERSON, type PersonRequest } from '../../persons/registrant'

/** The registrar does not take the person, and may say which fields are at fault. */
export class RegistrantRefusal extends AppError {
  override name = 'RegistrantRefusal'
  readonly fieldErrors: NonNullable<PersonRefusal['field_error']>

  constructor(refusal: PersonRefusal | undefined) {
    super()
    // Without details the list is empty, so a reader of the error can loop over it unchecked.
    this.fieldErrors = refusal?.field_error ?? []
  }
}

const refusalOf = (refusal?: PersonRefusal) => new RegistrantRefusal(refusal)

/**
 * The id travels as a field named `person`. One already in the request is dropped, so the name
 * cannot occur twice with different values.
 */
const fieldList = ({ id, field }: PersonRequest) => [
  { name: 'person', value: id },
  ...field.filter(({ name }) => name !== 'person'),
]

export async function validatePerson(request: PersonRequest) {
  const service = createServiceClient(PersonServiceHttpClient)
  await unlessRefused(service.validate({ type: request.type, field: fieldList(request) }), refusalOf)
}

/** `isUnchanged`: a saved person goes back as he is, so nothing that is cached gets old. */
export async function savePerson(request: PersonRequest, { isUnchanged = false } = {}) {
  const { personList } = useDomainStore()
  const service = createServiceClient(PersonServiceHttpClient)

  // The reply may have been lost, to this attempt or to an earlier one.
  const findTwin = (persons: RegistrarPerson[]) =>
    persons.find(
      (saved) =>
        saved.type === request.type &&
        isSoleTraderPerson(saved) === isSoleTraderPerson(request) &&
        request.field.every(({ name, value }) => getPersonFieldValue(saved, name) === value),
    )
  // A twin has the same type, the same sole trader standing and an equal value for each requested
  // field; fields it has beyond those do not matter.
  const twin = findTwin(personList.data)
  if (request.id === NEW_PERSON && twin) return twin

  const { id, type } = request
  const field = fieldList(request)
  const create = () =>
    attempt(() => accept(service.create({ type, field }), 'person', refusalOf), {
      // Searches the looked-up list, since `personList.data` was already searched before the
      // request.
      done: async () => findTwin(await personList.lookUp()),
    })
  const update = () =>
    accept(service.update({ id, field }, isUnchanged ? noInvalidateOptions() : undefined), 'person', refusalOf)
  // A person whose id is already listed is replaced in place, otherwise he is appended. A twin
  // found after a creation therefore does not appear twice.
  const saved = await personList.change(id === NEW_PERSON ? create : update, {
    show: (persons, person) =>
      persons.some((saved) => saved.id === person.id)
        ? persons.map((saved) => (saved.id === person.id ? person : saved))
        : [...persons, person],
  })
  // A person sent back as he was has no corrected fields to note; otherwise the names of the
  // requested fields are passed on.
  const corrected = isUnchanged ? [] : request.field.map(({ name }) => name)
  return noteCorrection(saved, corrected)
}
