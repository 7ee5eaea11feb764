/** Campaigns of the provider. */
import { defineService, post, type Refusal } from './defineService'

export class SignupCashback2025ServiceHttpClient extends defineService(
  'zorun.promo.v1.signupCashback2025.SignupCashback2025ServiceHttpClient',
  {
    activate: post<{ bonus: number }, { error?: Refusal<'HAS_PAYMENTS' | 'CONTACT_ALREADY_PARTICIPATED'> }>(
      '/v1/promo/signupcashback2025/activate',
    ),
  },
) {}
