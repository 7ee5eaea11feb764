/** The domains section of the older panel. */
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { certificateHandlers } from '../account/domains/certificates'
import { listHandlers } from '../account/domains/list'
import { moveHandlers } from '../account/domains/moves'
import { administratorHandlers } from '../account/domains/administrators'
import { personHandlers } from '../account/domains/persons'
import { implement } from '../server/implement'

/**
 * The groups are merged into one object, where a later group would silently replace a method of
 * the same name from an earlier one. Method names must therefore differ across all five.
 */
export default implement(LegacyDomainsClient, {
  ...listHandlers,
  ...moveHandlers,
  ...certificateHandlers,
  ...personHandlers,
  ...administratorHandlers,
})
