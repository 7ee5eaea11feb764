import { firstValueFrom } from 'rxjs'
import { reactive } from 'vue'
import { HttpClientRegistry } from '@/core/transport/clients'
import { latest } from '@/core/async/latest'
import { MultiaccountServiceHttpClient } from '@/service-definitions/customer.v1'
import { BillingGroupServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import { useNotifications } from '@/uikit/feedback/notifications'
import { AuthEvent, useAuthStore } from './auth'
import {
  BillingAccountCollection,
  MultiAccountCollection,
  type BillingAccount,
  type MultiAccount,
} from './billingAccounts'
import { useCustomerStore } from './customer'

const observed = <Collection extends object>(collection: Collection) => reactive(collection) as Collection

/** The accounts to which the customer may switch. One instance: `useService(AccountsService)`. */
export class AccountsService {
  readonly billingAccounts = observed(new BillingAccountCollection())
  readonly multiAccounts = observed(new MultiAccountCollection())

  private readonly billingRequests = latest()
  private readonly multiRequests = latest()

  constructor() {
    // Not on a switch: it stays within these accounts.
    useAuthStore().subscribe([AuthEvent.Login, AuthEvent.Logout], () => {
      this.billingRequests.drop()
      this.multiRequests.drop()
      this.billingAccounts.reset()
      this.multiAccounts.reset()
    })
  }

  /** As last loaded. */
  getLoadedBillingAccounts = () => this.billingAccounts.getAll()
  getLoadedMultiAccounts = () => this.multiAccounts.getAll()

  async getBillingAccounts() {
    const service = HttpClientRegistry.getClient(BillingGroupServiceHttpClient)
    const isNewest = this.billingRequests.begin()
    const { billing_account = [] } = await firstValueFrom(service.getBillingAccounts({}, { share: true }))
    if (!isNewest()) return this.getLoadedBillingAccounts()
    this.billingAccounts.reset(
      billing_account.map((account) => ({
        cust_id: Number(account.cust_id) || 0,
        cust_login: account.cust_login ?? '',
        plan_name: account.plan_name ?? '',
        plan_type: account.plan_type ?? '',
        BillingMaster: Number(account.billing_master) || 0,
        BillingMasterLogin: account.billing_master_login ?? '',
        current: account.current ?? false,
      })),
    )
    return this.getLoadedBillingAccounts()
  }

  async getMultiAccounts() {
    const service = HttpClientRegistry.getClient(MultiaccountServiceHttpClient)
    const isNewest = this.multiRequests.begin()
    const { account = [] } = await firstValueFrom(service.getList({}, { share: true }))
    if (isNewest()) this.multiAccounts.reset(account)
    return this.getLoadedMultiAccounts()
  }

  /** Fails with the code "TARGET_PASSWORD_REQUIRED" when the account asks for its own password. */
  async switchAccount({ login }: BillingAccount | MultiAccount, url?: string) {
    await useCustomerStore().switchUserPanel({ login, url })
    useNotifications().resetNotifications()
  }
}
