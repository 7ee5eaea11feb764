/** Accounts beside the signed-in one: those that share its money, and those linked to it for quick switching. */
import type { MultiAccountRecord } from '@/service-definitions/customer.v1'
import { BaseCollection, BaseModel } from './models'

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

export class BillingAccount extends BaseModel<BillingAccountAttributes> {
  get id() {
    return this._attributes.cust_id
  }
  get uid() {
    return this.id
  }
  get login() {
    return this._attributes.cust_login
  }
  get planName() {
    return this._attributes.plan_name
  }
  get planType() {
    return this._attributes.plan_type
  }
  get masterId() {
    return this._attributes.BillingMaster
  }
  get masterLogin() {
    return this._attributes.BillingMasterLogin
  }

  private isPlan = (...types: string[]) => types.includes(this.planType)
  planTypeIsUnknown = () => this.isPlan('unknown')
  planTypeIsFreeHosting = () => this.isPlan('free')
  planTypeIsVirtualHosting = () => this.isPlan('hosting')
  planTypeIsVipHosting = () => this.isPlan('vipHosting')
  planTypeIsDedicatedServer = () => this.isPlan('dedicated')
  planTypeIsDedicatedServerNoAdmin = () => this.isPlan('dedicatedWithoutAdmin')
  planTypeIsVps = () => this.isPlan('vps')
  planTypeIsParking = () => this.isPlan('parking')
  planTypeIsBitrixHosting = () => this.isPlan('bitrixHosting')
  planTypeHasHostingGroup = () => this.isPlan('free', 'hosting', 'vipHosting', 'bitrixHosting')
  planTypeHasServerGroup = () => this.isPlan('dedicated', 'dedicatedWithoutAdmin')
}

/** In the order in which they were added. */
export class BillingAccountCollection extends BaseCollection<BillingAccount> {
  constructor(accounts: (BillingAccount | Partial<BillingAccountAttributes>)[] = []) {
    super(accounts, BillingAccount)
  }
}

type Nullable<T> = { [K in keyof T]: T[K] | null }

export class MultiAccount extends BaseModel<Nullable<Required<MultiAccountRecord>>> {
  protected override get defaults(): MultiAccountRecord {
    return { country: 'RU', service_type: 'UNKNOWN' }
  }

  get id() {
    return this._attributes.customer_id ?? 0
  }
  get uid() {
    return this.id
  }
  get login() {
    return this._attributes.customer_login ?? ''
  }
  /** The alias under which the account is shown. */
  get name() {
    return this._attributes.name ?? ''
  }
  get nameLowerCase() {
    return this.name.toLowerCase()
  }
  get planName() {
    return this._attributes.plan_name ?? ''
  }
  get country() {
    return this._attributes.country ?? ''
  }
  get serviceType() {
    return this._attributes.service_type ?? ''
  }
  /** The account's own money. Amounts may come as texts, which would be strung together. */
  get realBalance() {
    return Number(this._attributes.balance ?? 0)
  }
  /** The promised payment credited to it. */
  get blockedBalance() {
    return Number(this._attributes.promised_pay ?? 0)
  }
  get balance() {
    return this.realBalance + this.blockedBalance
  }
  get billingCustId() {
    return this._attributes.billing_customer_id ?? 0
  }

  /** The main account of the group. */
  isPrimary = () => this._attributes.is_primary === true
  isDeleted = () => this._attributes.is_deleted === true
  isBlocked = () => this._attributes.is_blocked === true
  /** Since it was linked: access has to be confirmed again. */
  isPasswordChanged = () => this._attributes.is_password_changed === true
  isRegistrationCompleted = () => this._attributes.is_registration_complete === true
  isEuropean = () => ['en', 'de'].includes(this.country.toLowerCase())

  private isService = (...types: string[]) => types.includes(this.serviceType)
  serviceTypeIsUnknown = () => this.isService('UNKNOWN')
  serviceTypeIsFreeHosting = () => this.isService('FREE_HOSTING')
  serviceTypeIsVirtualHosting = () => this.isService('VIRTUAL_HOSTING')
  serviceTypeIsVipHosting = () => this.isService('VIP_HOSTING')
  serviceTypeIsDedicatedServer = () => this.isService('DEDICATED_SERVER')
  serviceTypeIsDedicatedServerNoAdmin = () => this.isService('DEDICATED_SERVER_NO_ADMIN')
  serviceTypeIsVps = () => this.isService('VPS')
  serviceTypeIsParking = () => this.isService('PARKING')
  serviceTypeIsBitrixHosting = () => this.isService('BITRIX_HOSTING')
  serviceTypeHasHostingGroup = () => this.isService('FREE_HOSTING', 'VIRTUAL_HOSTING', 'VIP_HOSTING', 'BITRIX_HOSTING')
  serviceTypeHasServerGroup = () => this.isService('DEDICATED_SERVER', 'DEDICATED_SERVER_NO_ADMIN')
  serviceSectionIsUnavailable = () => this.serviceTypeIsFreeHosting() || this.serviceTypeHasServerGroup()
}

/** The main account first, the others by their number. */
export class MultiAccountCollection extends BaseCollection<MultiAccount> {
  constructor(accounts: (MultiAccount | Partial<MultiAccountRecord>)[] = []) {
    super(accounts, MultiAccount)
  }

  override add(account: MultiAccount | Partial<MultiAccountRecord>, { sort = true } = {}) {
    const added = super.add(account)
    if (sort) this.sort()
    return added
  }

  override merge(accounts: (MultiAccount | Partial<MultiAccountRecord>)[]) {
    for (const account of accounts) this.add(account, { sort: false })
    this.sort()
  }

  private sort() {
    this.models.sort((a, b) => Number(b.isPrimary()) - Number(a.isPrimary()) || a.id - b.id)
  }
}
