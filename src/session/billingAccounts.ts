import { BaseCollection, BaseModel } from '@/core/models'

interface BillingAccountAttributes {
  cust_id: number
  cust_login: string
  plan_name: string
  plan_type: string
  /** Id of the group's master account, 0 when there is none. */
  BillingMaster: number
  BillingMasterLogin: string
  /** The signed-in account. */
  current: boolean
}
