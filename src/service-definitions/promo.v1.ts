/** Campaigns of the provider. */
import { defineService, get, post, type Empty, type Refusal } from './defineService'

export class SignupCashback2025ServiceHttpClient extends defineService(
  'zorun.promo.v1.signupCashback2025.SignupCashback2025ServiceHttpClient',
  {
    activate: post<{ bonus: number }, { error?: Refusal<'HAS_PAYMENTS' | 'CONTACT_ALREADY_PARTICIPATED'> }>(
      '/v1/promo/signupcashback2025/activate',
    ),
  },
) {}

export interface HostingDatabase {
  name?: string
  /** Bytes. */
  size?: number | string
}

/** A cloud database for one rouble, into which those of the customer's hosting are moved. */
export class Cloud1Ruble2022ServiceHttpClient extends defineService(
  'zorun.promo.v1.cloud1ruble2022.Cloud1Ruble2022ServiceHttpClient',
  {
    init: post<Empty, object>('/v1/promo/cloud1ruble2022'),
    getInfo: get<Empty, { database?: HostingDatabase[] }>('/v1/promo/cloud1ruble2022/info'),
    getTransferingDb: get<Empty, { database_uuid?: string[] }>('/v1/promo/cloud1ruble2022/transfering'),
  },
) {}
