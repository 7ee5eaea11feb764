import { reactive } from 'vue'
import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { lookUpOptions, noCacheOptions } from '@/core/transport/requestPresets'
import { latest } from '@/core/async/latest'
import { createAbortError } from '@/core/errors/errors'
import { outcomeOf } from '@/core/changes/outcome'
import { MultiaccountServiceHttpClient, type MultiAccountRecord } from '@/service-definitions/customer.v1'
import { BillingGroupServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { mayEndWork } from '@/uikit/browser/askToStay'
import { useNotifications } from '@/uikit/feedback/notifications'
import { AuthEvent, useAuthStore } from './auth'
import {
  BillingAccountCollection,
  MultiAccountCollection,
  type BillingAccount,
  type MultiAccount,
} from './billingAccounts'
import { useCustomerStore } from './customer'
import {
  AddMultiAccountError,
  ConfirmPasswordMultiAccountError,
  RemoveMultiAccountError,
  RenameMultiAccountError,
} from './linkedAccountErrors'

const observed = <Collection extends object>(collection: Collection) => reactive(collection) as Collection

/** The accounts to which the customer may switch. One instance: `useService(AccountsService)`. */
export class AccountsService {
  readonly billingAccounts = observed(new BillingAccountCollection())
  readonly multiAccounts = observed(new MultiAccountCollection())

  private readonly group = createServiceClient(MultiaccountServiceHttpClient)
  private readonly billingRequests = latest()
  private readonly multiRequests = latest()
  private session = 0

  constructor() {
    // Not on a switch: it stays within these accounts.
    useAuthStore().subscribe([AuthEvent.Login, AuthEvent.Logout], () => {
      this.session++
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
    const service = createServiceClient(BillingGroupServiceHttpClient)
    const isNewest = this.billingRequests.begin()
    const { billing_account = [] } = await service.getBillingAccounts({}, noCacheOptions())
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

  /**
   * Past the cache: balances and passwords of the other accounts change without this one's doing. After a change,
   * `share: false`: a request that is on its way knows nothing of it.
   */
  async getMultiAccounts(options?: RequestOptions) {
    const isNewest = this.multiRequests.begin()
    const { account = [] } = await this.group.getList({}, { ...noCacheOptions(), ...options })
    if (isNewest()) this.multiAccounts.reset(account)
    return this.getLoadedMultiAccounts()
  }

  async addMultiAccount({ login, ...others }: { login: string; password: string; name: string; code: string }) {
    const request = this.group.attachToGroup({ customer_login: login, ...others })
    return this.hold(accept(request, 'account', (error) => new AddMultiAccountError(error)))
  }

  async removeMultiAccount(account: MultiAccount) {
    const request = this.group.detachFromGroup({ customer_login: account.login })
    const removed = accept(request, 'success', (error) => new RemoveMultiAccountError(error))
    await this.unlessLeft(removed).catch(async (error: unknown) => {
      // It may be gone already: removed on another device, or by a request of which only the reply was lost.
      const accounts =
        outcomeOf(error) !== 'left' && (await this.getMultiAccounts(lookUpOptions()).catch(() => undefined))
      if (!accounts || accounts.some(({ login }) => login === account.login)) throw error
    })
    this.multiRequests.drop()
    this.multiAccounts.remove(account)
  }

  async renameMultiAccount({ login }: MultiAccount, name: string) {
    const request = this.group.updateName({ customer_login: login, name })
    await this.hold(accept(request, 'account', () => new RenameMultiAccountError()))
  }

  async confirmPasswordMultiAccount({ login }: MultiAccount, password: string, code: string) {
    const request = this.group.updateChangedPassword({ customer_login: login, password, code })
    await this.hold(accept(request, 'account', (error) => new ConfirmPasswordMultiAccountError(error)))
  }

  /** Fails with the code "TARGET_PASSWORD_REQUIRED" when the account asks for its own password. */
  async switchAccount({ login }: BillingAccount | MultiAccount, url?: string) {
    if (!mayEndWork()) throw createAbortError()
    await useCustomerStore().switchUserPanel({ login, url })
    useNotifications().resetNotifications()
  }

  /** What is answered after a sign-out changes nothing here. */
  private unlessLeft<Reply>(request: Promise<Reply>) {
    const { session } = this
    return request.finally(() => {
      if (session !== this.session) throw createAbortError()
    })
  }

  /** Shows the changed record; a list that was asked for before knows nothing of it. After a failure the list tells what is. */
  private async hold(changed: Promise<MultiAccountRecord>) {
    const account = await this.unlessLeft(changed).catch((error: unknown) => {
      if (outcomeOf(error) !== 'left') this.getMultiAccounts({ share: false }).catch(() => {})
      throw error
    })
    this.multiRequests.drop()
    return this.multiAccounts.add(account)
  }
}
