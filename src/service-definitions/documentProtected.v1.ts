/** The customer's contract and closing documents. */
import { confidential, defineService, get, post, put, type Empty, type Refusal } from './defineService'

// structures

/** "PREPAY" is a bill. */
export type DocumentType =
  | 'DOCUMENT_TYPE_UNSPECIFIED'
  | 'INVOICE'
  | 'ACT'
  | 'PREPAY'
  | 'DOCUMENT_ACT'
  | 'DOCUMENT_ACT_CORRECTION'
  | 'DOCUMENT_INVOICE'
  | 'DOCUMENT_INVOICE_CORRECTION'
  | 'UTD_STATUS_1'
  | 'UTD_STATUS_2'
  | 'UCD_STATUS_1'
  | 'UCD_STATUS_2'
  | 'RECONCILIATION'
  | 'DOCUMENT_ADVANCE_INVOICE'
  | 'DOCUMENT_ADVANCE_INVOICE_CORRECTION'
export type PaperOrderStatus =
  | 'PAPER_DOCUMENT_STATUS_UNSPECIFIED'
  | 'NEW'
  | 'PRINTING'
  | 'POST'
  | 'GROUP'
  | 'TRACK'
  | 'SENT'
  | 'CANCELED'
  | 'NO_STATUS'
  | 'ERROR'
export type PaperSubscribeType = 'PAPER_SUBSCRIBE_TYPE_UNSPECIFIED' | 'MONTH' | 'QUARTER' | 'YEAR'

interface AccountingDocument {
  type?: DocumentType
  year?: number
  /** 1 to 12. */
  month?: number
  /** Roubles; empty or 0 where it names none. */
  amount?: number | string
}

// paper

export interface PaperDocument extends AccountingDocument {
  id?: number | string
  document_number?: string
  /** Its files: plain, and with stamp and signature. */
  file_path?: string
  file_path_stamp?: string
  /** Above 0: the bill that it belongs to. */
  prepay_id?: number | string
  order_status?: PaperOrderStatus
}
/** An order of printed papers by post. */
export interface PaperOrder {
  id: number | string
  created_at?: string
  price?: number | string
  /** Above 0: the post's number of the letter. */
  track?: number | string
  status?: PaperOrderStatus
  address?: string
  is_cancelable?: boolean
}
export interface PaperSettings {
  postal?: { subscribed?: boolean; subscribe_type?: PaperSubscribeType }
}
type OfPaper = Pick<PaperDocument, 'id' | 'type'>
type OfOrder = Pick<PaperOrder, 'id'>
type Papers = { document?: PaperDocument[] }

export class PaperServiceHttpClient extends defineService('zorun.documentProtected.v1.paper.PaperServiceHttpClient', {
  getDocuments: get<Empty, Papers>('/v1/document-protected/paper/documents'),
  getRelatedDocuments: get<OfPaper, Papers>('/v1/document-protected/paper/documents/{type}/{id}/related'),
  getOrders: get<Empty, { order?: PaperOrder[] }>('/v1/document-protected/paper/orders', confidential),
  getOrderDetails: get<OfOrder, Papers>('/v1/document-protected/paper/orders/{id}'),
  createOrder: post<
    { item: OfPaper[]; address: string; save_address: boolean },
    { success?: Empty; error?: Refusal<'CODE_UNSPECIFIED' | 'DOCUMENT_NOT_FOUND' | 'INSUFFICIENT_FUNDS'> }
  >('/v1/document-protected/paper/orders'),
  cancelOrder: post<OfOrder, { error?: Refusal<'CODE_UNSPECIFIED' | 'ALREADY_CONFIRMED'> }>(
    '/v1/document-protected/paper/orders/{id}/cancel',
  ),
  getSettings: get<Empty, PaperSettings>('/v1/document-protected/paper/settings'),
  setEmailSubscriptionStatus: put<{ enabled: boolean }, Empty>('/v1/document-protected/paper/email-subscription'),
  setPostalSubscriptionStatus: put<{ enabled: boolean; type?: PaperSubscribeType }, Empty>(
    '/v1/document-protected/paper/postal-subscription',
  ),
}) {}

// edo

export type EdoDocumentStatus =
  | 'EDO_DOCUMENT_STATUS_UNKNOWN'
  | 'INVITE'
  | 'SENT'
  | 'ARRIVED'
  | 'ERROR'
  | 'DONE'
  | 'NOTES'
export interface EdoDocument extends AccountingDocument {
  /** Its name in the electronic document exchange. */
  uid?: string
  number?: string
  status?: EdoDocumentStatus
}

export class EdoServiceHttpClient extends defineService('zorun.documentProtected.v1.edo.EdoServiceHttpClient', {
  getDocuments: get<Empty, { document?: EdoDocument[] }>('/v1/document-protected/edo/documents'),
}) {}

// contract

export class ContractServiceHttpClient extends defineService(
  'zorun.documentProtected.v1.contract.ContractServiceHttpClient',
  {
    updateContractDetails: put<
      { signatory_basis: string; signatory_position: string; signatory_full_name: string },
      { success?: Empty; error?: Refusal<'CODE_UNSPECIFIED'> }
    >('/v1/document-protected/contract/details'),
  },
) {}
