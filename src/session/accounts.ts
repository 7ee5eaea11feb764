import { firstValueFrom } from 'rxjs'
import { reactive } from 'vue'
import { accept, isRefusal } from '@/core/errors/refusals'
import { HttpClientRegistry } from '@/core/transport/clients'
import { lookUpOptions, noCacheOptions } from '@/core/transport/requestPresets'
import { latest } from '@/core/async/latest'
import { createAbortError } from '@/core/errors/errors'
import { unlessDone } from '@/core/errors/lostReply'
import { MultiaccountServiceHttpClient, type MultiAccountRecord } from '@/service-definitions/customer.v1'
import { BillingGroupServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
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
const group = () => HttpClientRegistry.getClient(MultiaccountServiceHttpClient)

/** The accounts to which the customer may switch. One instance: `useService(AccountsService)`. */
export class AccountsService {
  readonly billingAccounts = observed(new BillingAccountCollection())
  readonly multiAccounts = observed(new MultiAccountCollection())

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

  /**
   * Past the cache: balances and passwords of the other accounts change without this one's doing. After a change,
   * `share: false`: a request that is on its way knows nothing of it.
   */
  async getMultiAccounts(options?: RequestOptions) {
    const isNewest = this.multiRequests.begin()
    const { account = [] } = await firstValueFrom(group().getList({}, { ...noCacheOptions(), ...options }))
    if (isNewest()) this.multiAccounts.reset(account)
    return this.getLoadedMultiAccounts()
  }

  async addMultiAccount({ login, ...others }: { login: string; password: string; name: string; code: string }) {
    const isNew = !this.find(login)
    const request = firstValueFrom(group().attachToGroup({ customer_login: login, ...others }))
    const added = accept(request, 'account', (error) => new AddMultiAccountError(error))
    return this.hold(await this.change(added, () => isNew && this.recordOf(login)()))
  }

  async removeMultiAccount(account: MultiAccount) {
    const request = firstValueFrom(group().detachFromGroup({ customer_login: account.login }))
    const removed = accept(request, 'success', (error) => new RemoveMultiAccountError(error))
    await this.change<unknown>(removed, () => !this.find(account.login)).catch(async (error: unknown) => {
      // Refused perhaps because another device has removed it.
      if (!isRefusal(error) || !(await this.isGoneByNow(account))) throw error
    })
    this.multiRequests.drop()
    this.multiAccounts.remove(account)
  }

  async renameMultiAccount({ login }: MultiAccount, name: string) {
    const request = firstValueFrom(group().updateName({ customer_login: login, name }))
    const renamed = accept(request, 'account', () => new RenameMultiAccountError())
    const isRenamed = (account: MultiAccount) => account.name === name
    this.hold(await this.change(renamed, this.recordOf(login, isRenamed)))
  }

  async confirmPasswordMultiAccount(asking: MultiAccount, password: string, code: string) {
    const [login, hasAsked] = [asking.login, asking.isPasswordChanged()]
    const request = firstValueFrom(group().updateChangedPassword({ customer_login: login, password, code }))
    const confirmed = accept(request, 'account', (error) => new ConfirmPasswordMultiAccountError(error))
    const isConfirmed = (account: MultiAccount) => hasAsked && !account.isPasswordChanged()
    this.hold(await this.change(confirmed, this.recordOf(login, isConfirmed)))
  }

  /** Fails with the code "TARGET_PASSWORD_REQUIRED" when the account asks for its own password. */
  async switchAccount({ login }: BillingAccount | MultiAccount, url?: string) {
    await useCustomerStore().switchUserPanel({ login, url })
    useNotifications().resetNotifications()
  }

  private find = (login: string) =>
    this.getLoadedMultiAccounts().find((account) => account.login.toLowerCase() === login.trim().toLowerCase())

  /** From the loaded list, if the account is as it was to be. */
  private recordOf =
    (login: string, isChanged: (account: MultiAccount) => boolean = () => true) =>
    () => {
      const account = this.find(login)
      return account && isChanged(account) && (account.toJSON() as MultiAccountRecord)
    }

  /** Where only the reply is lost, `findResult` looks for the change in the list, which has been loaded anew. */
  private change<Result>(request: Promise<Result>, findResult: () => Result | false | undefined) {
    const session = this.session
    const isSameSession = () => session === this.session
    return request
      .catch(
        unlessDone(async () => {
          if (!isSameSession()) return undefined
          await this.getMultiAccounts(lookUpOptions())
          return findResult()
        }),
      )
      .finally(() => {
        if (!isSameSession()) throw createAbortError()
      })
  }

  private async isGoneByNow({ login }: MultiAccount) {
    const { session } = this
    const isLoaded = await this.getMultiAccounts(lookUpOptions()).then(
      () => true,
      () => false,
    )
    if (session !== this.session) throw createAbortError()
    return isLoaded && !this.find(login)
  }

  /** Shows a changed record; a list that was asked for before knows nothing of it. */
  private hold(account: MultiAccountRecord) {
    this.multiRequests.drop()
    return this.multiAccounts.add(account)
  }
}
