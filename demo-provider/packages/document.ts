/** Reconciliation acts: at once from the present organisation, through the support from the former one. */
import { ReconciliationServiceHttpClient } from '@/service-definitions/document.v1'
import { papers, thisYear } from '../account/documents'
import { openTicket } from '../account/tickets'
import { implement } from '../server/implement'
import type { World } from '../server/world'

/**
 * An account without papers has no periods at all, so any request for an act is refused.
 */
const periodsOf = (world: World) =>
  papers(world).length
    ? [
        { organization: { organization_id: 1, name: 'ООО «Зорун Хостинг»' }, year: [2023, 2022] },
        {
          organization: { organization_id: 2, name: 'ООО «Зорун»', is_current: true },
          year: [thisYear() - 1, thisYear() - 2, thisYear()],
        },
      ]
    : []

export default implement(ReconciliationServiceHttpClient, {
  getAvailablePeriods: (_, world) => ({ period: periodsOf(world) }),
  requestReconciliationAct({ year, organization_id }, world) {
    const period = periodsOf(world).find(({ organization }) => organization.organization_id === organization_id)
    // An unknown organisation and a year outside its list get the same answer.
    if (!period?.year.includes(year)) return { error: { code: 'UNAVAILABLE_PERIOD' } }
    // The running year is offered by periodsOf but can't be had yet, so it must be caught before
    // the link is made.
    if (year === thisYear()) return { error: { code: 'ACTS_PROCESSING' } }
    // The former organisation has no is_current, so its requests fall through to a support ticket
    // whose number is returned instead of a link.
    if (period.organization.is_current) return { success: { download_link: `act-${year}.pdf` } }
    return { success: { ticket_id: openTicket(world, `Акт сверки за ${year} год`, 'Прошу подготовить акт сверки.') } }
  },
})
