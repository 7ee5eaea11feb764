/** The state's identity service, by which owners of domains confirm who they are. */
import { defineService, get, type Refusal } from './defineService'

export interface ConfirmedIdentity {
  /** There for a person; `registry_user_info` then says who. */
  user_info?: object
  registry_user_info?: { fio?: string; document?: string; birthday?: string }
  org_info?: { name?: string; inn?: string }
}

export class OperationServiceHttpClient extends defineService(
  'zorun.esiaProtected.operation.OperationServiceHttpClient',
  {
    get: get<
      { access_token: string; code: string; state: string },
      {
        success?: { info?: ConfirmedIdentity }
        error?: Refusal<'ACCESS_REVOKED' | 'RATE_LIMITED' | 'INVALID_STATE' | 'UNVERIFIED_ACCOUNT'>
      }
    >('/v1/esia/{access_token}', { defaults: { clientCacheable: false, backgroundInvalidateCache: false } }),
  },
) {}
