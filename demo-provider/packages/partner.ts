import { PartnerServiceHttpClient } from '@/service-definitions/partner.v1'
import { implement } from '../server/implement'

export default implement(PartnerServiceHttpClient, {
  getInfo: (_, { kind }) =>
    kind === 'demo'
      ? { partner_balance: 3_420.75, sum_payouts: 18_200, referral_count: 14, referral_count_active: 9 }
      : { partner_balance: 0, sum_payouts: 0, referral_count: 0, referral_count_active: 0 },
})
