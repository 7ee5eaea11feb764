/** Who legally holds a domain: orders to change the administrator, and his confirmation by the state identity service. */
import { confidential, defineService, get, names, patch, post, type Empty, type Refusal } from './defineService'
import type { PersonAddress, PersonPhone } from './domainPersons'

type Values<T> = T[keyof T]

export const DocumentType = names('_', 'RF_PASSPORT', 'FID_DOC', 'MLTR_ID', 'FRGN_PASS')
export const MakeChangeOrderError = names(
  'INTERNAL_ERROR',
  'DOMAIN_PERSONS_ARE_DIFFERENT',
  'ACTIVE_ORDER_ALREADY_EXISTS',
  'ADMIN_CHANGE_COOLDOWN_ACTIVE',
  'ADMIN_CHANGE_COOLDOWN_ACTIVE_FOR_SU',
)
export const ExamineNormalizationErrorCode = names('_', 'NOT_FOUND', 'ALREADY_EXAMINED')
export const CreateEsiaBindErrorCode = names('_', 'ACTIVE_BIND_ALREADY_EXISTS')

export interface AdministratorName {
  last_name?: string
  first_name?: string
  middle_name?: string
}
export interface AdministratorContacts {
  post_address?: PersonAddress
  international_post_address?: PersonAddress
  phone?: PersonPhone[]
  administrative_phone?: PersonPhone
  email?: string[]
  administrative_email?: string
}
/** The older form sends name and document as one text each: `full_name`, `identifier`. */
export interface PhysicalAdministrator {
  person_name?: AdministratorName
  international_person_name?: AdministratorName
  full_name?: string
  international_full_name?: string
  resident_country_code?: string
  birthday?: string
  taxpayer_number?: string
  identity_document?: {
    document_type?: string
    series?: string
    number?: string
    issued_by?: string
    issue_id?: string
    issue_date?: string
    expiry_date?: string
    type?: string
    identifier?: string
    additional_info?: string
  }
  /** Series and number as one text. */
  document?: string
  contacts?: AdministratorContacts
}
export interface LegalAdministrator {
  full_name?: string
  international_full_name?: string
  resident_country_code?: string
  taxpayer_number?: string
  kpp_number?: string
  legal_address?: PersonAddress
  contacts?: AdministratorContacts
}
/** Without either administrator the new one enters his data himself, through the state identity service. */
export interface MakeChangeOrderRequest {
  fqdn: string[]
  physical_person?: PhysicalAdministrator
  legal_entity?: LegalAdministrator
}
export interface ChangeAdministratorOrder extends MakeChangeOrderRequest {
  id: number
  created_at?: string
  /** The statement on paper. */
  application_form_link?: string
  /** Waits for the statement. */
  pending?: boolean
  approved?: boolean
  expired?: boolean
  declined?: boolean
  completed?: boolean
  canceled?: boolean
  /** Waits for the one who confirms with this token. */
  new_admin_pending?: { token?: string }
  current_admin_pending?: { token?: string }
}
export interface PaperlessOrderRequest {
  uid: string
  name: string
  /** "yyyy-MM-dd", like the day of issue. */
  birthday: string
  phone: string
  identity_document_serial: string
  identity_document_data: { identity_document_issued_date: string; identity_document_issued_by: string }
}

/** Changes nothing that a kept reply shows. */
const keepsCache = { defaults: { invalidateCache: false } }

export class AdministratorServiceHttpClient extends defineService(
  'zorun.vinta.v1.administrator.AdministratorServiceHttpClient',
  {
    makeChangeOrder: post<
      MakeChangeOrderRequest,
      {
        success?: { change_administrator_order?: ChangeAdministratorOrder }
        error?: Values<typeof MakeChangeOrderError>
      }
    >('/v1/vinta/administrator/orders/make'),
    /** The orders hold passports. */
    getChangeOrders: get<
      Empty,
      { success?: { change_administrator_order?: ChangeAdministratorOrder[] }; error?: 'INTERNAL_ERROR' }
    >('/v1/vinta/administrator/orders', confidential),
    cancelChangeOrder: patch<{ id: number }, { success?: object; error?: 'INTERNAL_ERROR' }>(
      '/v1/vinta/administrator/orders/{id}/cancel',
    ),
    createPaperlessOrder: post<
      PaperlessOrderRequest,
      { success?: { application_form_link?: string }; error?: Refusal<'_'> }
    >('/v1/vinta/administrator/paperless', keepsCache),
    examineNormalization: post<
      { domain_person_id: number },
      { success?: object; error?: Refusal<Values<typeof ExamineNormalizationErrorCode>> }
    >('/v1/vinta/administrator/examineNormalization'),
    /** The token opens the identity flow "bind". */
    createEsiaBind: post<
      { domain_person_id: number },
      { success?: { token?: string }; error?: Refusal<Values<typeof CreateEsiaBindErrorCode>> }
    >('/v1/vinta/administrator/esia', keepsCache),
    /** The token opens the identity flow "update". */
    correction: post<{ domain_person_id: number }, { success?: { token?: string }; error?: Refusal<'_'> }>(
      '/v1/vinta/administrator/esia/correction',
      keepsCache,
    ),
  },
) {}
