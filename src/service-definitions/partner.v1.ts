import { defineService, get, type Empty } from './defineService'

export interface PartnerInfo {
  partner_balance?: number
  sum_payouts?: number
  referral_count?: number
  referral_count_active?: number
}

export class PartnerServiceHttpClient extends defineService('zorun.partner.v1.partner.PartnerServiceHttpClient', {
  getInfo: get<Empty, PartnerInfo>('/v1/partner/summary'),
}) {}
