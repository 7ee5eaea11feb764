/**
 * Notes which fields of a saved person are out of date. Not in the store, since few pages need the field sets that it imports.
 */
import type { RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import { useDomainStore } from '../domainStore'
import { outdatedBy } from './fieldSets'
import { getPersonFieldValue } from './personForm'

/** Gives the saved record without the fields that are out of date. */
export const noteCorrection = (saved: RegistrarPerson, corrected: string[]) =>
  useDomainStore().noteOutdated(saved, corrected, outdatedBy(corrected, saved))

/** The same for one who was corrected elsewhere while a form showed him as `before`. */
export const noteChange = (before: RegistrarPerson, saved: RegistrarPerson) =>
  noteCorrection(
    saved,
    (saved.field ?? [])
      .filter(({ name, value = '' }) => value !== getPersonFieldValue(before, name))
      .map(({ name }) => name),
  )
