/** Reconciliation acts. */
import { defineService, get, post, type Empty, type Refusal } from './defineService'

export interface ReconciliationPeriod {
  /** Of the provider's organisations that have billed the customer; `is_current`: the one that does now. */
  organization?: { organization_id?: number; is_current?: boolean; name?: string }
  /** The years for which an act can be made. */
  year?: number[]
}
/** The act itself, or the ticket in which the support will send it. */
export interface ReconciliationAct {
  download_link?: string
  ticket_id?: number | string
}
export type ReconciliationErrorCode = '_' | 'UNAVAILABLE_PERIOD' | 'ACTS_PROCESSING'

export class ReconciliationServiceHttpClient extends defineService(
  'zorun.document.v1.reconciliation.ReconciliationServiceHttpClient',
  {
    getAvailablePeriods: get<Empty, { period?: ReconciliationPeriod[] }>('/v1/document/reconciliation-act/periods'),
    requestReconciliationAct: post<
      { year: number; organization_id: number },
      { success?: ReconciliationAct; error?: Refusal<ReconciliationErrorCode> }
    >('/v1/document/reconciliation-act'),
  },
) {}
