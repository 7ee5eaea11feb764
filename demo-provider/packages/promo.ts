/*
 * Answers the activation of the signup cashback: an account that already has payments is refused
 * with HAS_PAYMENTS.
 */
import { SignupCashback2025ServiceHttpClient } from '@/service-definitions/promo.v1'
import { implement } from '../server/implement'
import { paymentsOf } from '../account/payments'

export default implement(SignupCashback2025ServiceHttpClient, {
  activate: (_, world) => (paymentsOf(world).length ? { error: { code: 'HAS_PAYMENTS' } } : {}),
})
