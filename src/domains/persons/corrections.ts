/** Notes what no longer holds of a saved person. Apart from the store: it brings the field sets, which few pages need. */
import type { RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import { useDomainStore } from '../domainStore'
import { outdatedBy } from './fieldSets'
import { getPersonFieldValue } from './personForm'

/** Gives what still holds of the saved record. */
export const noteCorrection = (saved: RegistrarPerson, corrected: string[]) =>
  useDomainStore().noteOutdated(saved, corrected, outdatedBy(corrected, saved))

/** The same for one who was corrected elsewhere while a form showed him as `before`. */
export const noteChange = (before: RegistrarPerson, saved: RegistrarPerson) =>
  noteCorrection(
    saved,
    (saved.field ?? [])
      .filter(({ name, value }) => value !== getPersonFieldValue(before, name))
      .map(({ name }) => name),
  )
