import { computed } from 'vue'
import { isAbortError, isAppError, RequestError } from '@/core/errors/errors'
import { unlessDone } from '@/core/errors/lostReply'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  InfoServiceHttpClient,
  NoticeServiceHttpClient,
  NotificationServiceHttpClient,
  ProfileServiceHttpClient,
} from '@/service-definitions/customerProtected.v1'
import { ContractServiceHttpClient } from '@/service-definitions/documentProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { createServiceError } from '../createServiceError'
import { contactsOf, requisitesOf, toOrganizationInfo } from './organizationInfo'
import type { OrganizationInfo, Requisites, SettingsContacts } from './organizationInfo'

export enum EmergencySmsErrorCode {
  AlreadyEnabled = 'ALREADY_ENABLED',
  AlreadyDisabled = 'ALREADY_DISABLED',
  NotEnoughMoney = 'INSUFFICIENT_FUNDS',
}
/** In roubles. */
export const EMERGENCY_SMS_DAILY_PRICE = 6.67

/** For a save that answers with the fields it has changed. */
const showSaved = {
  show: (info: OrganizationInfo | null, saved: Partial<OrganizationInfo>) => info && { ...info, ...saved },
}
const showEmails = (change: (emails: string[]) => string[]) => ({
  show: (info: OrganizationInfo | null) => info && { ...info, extraEmails: change(info.extraEmails) },
})

/** Who owns the account and how the provider reaches them. */
export const useSettingsInfoStore = defineTopicStore('settingsInfo', (topic) => {
  const customerStore = useCustomerStore()
  const notifications = createServiceClient(NotificationServiceHttpClient)

  const info = topic.resource({
    empty: (): OrganizationInfo | null => null,
    read: async (options) => toOrganizationInfo(await createServiceClient(InfoServiceHttpClient).getInfo({}, options)),
  })
  const notices = topic.resource({
    empty: (): string[] => [],
    read: async (options) =>
      (await createServiceClient(NoticeServiceHttpClient).getIgnoredNotices({}, options)).notice_key ?? [],
  })

  /** The service takes all requisites at once: what is not named here stays as it is stored. */
  const updateOrganizationInfo = (edited: Partial<Requisites>) =>
    info.edit(async (newest) => {
      const requisites = { ...requisitesOf(newest!), ...edited }
      const common = {
        bank_name: requisites.bankName,
        postal_address: requisites.postalAddress,
        email: requisites.billingEmail,
        bik: requisites.bik,
        receive_paper_invoices: requisites.receivePaperInvoices,
        receive_news: requisites.isReceiveNewsEnabled,
      }
      const russian = {
        ...common,
        ogrn: requisites.ogrn,
        okved: requisites.okved,
        correspondent_account: requisites.correspondentAccount,
        settlement_account: requisites.settlementAccount,
        organization_phone: requisites.organizationPhone,
      }
      const { customer } = customerStore
      const { success } = await createServiceClient(ProfileServiceHttpClient).updateOrgDetails(
        { ...(customer.isRU() && { russian }), ...(customer.isUA() && { ukrainian: common }) },
        noInvalidateOptions(),
      )
      if (!success) throw createServiceError(ProfileServiceHttpClient.updateOrgDetailsCacheKey, {})
      void customerStore.reloadCustomer(true) // invoices take bank and addresses from there
      return requisites
    }, showSaved)

  /** One save at a time; the flags that are not named stay as they are stored. */
  const updateContacts = (edited: Partial<SettingsContacts>) =>
    info.edit(async (newest) => {
      const contacts = { ...contactsOf(newest!), ...edited }
      const { success } = await notifications.updatePreferences(
        {
          sms_enabled: true,
          billing_sms_enabled: contacts.receiveSmsBilling,
          services_sms_enabled: contacts.receiveSmsServices,
          account_sms_enabled: contacts.receiveSmsAccount,
          marketing_enabled: contacts.receiveMarketing,
        },
        noInvalidateOptions(),
      )
      if (!success) throw createServiceError(NotificationServiceHttpClient.updatePreferencesCacheKey, {})
      return {
        isSmsEnabled: true,
        isSmsBillingEnabled: contacts.receiveSmsBilling,
        isSmsServicesEnabled: contacts.receiveSmsServices,
        isSmsAccountEnabled: contacts.receiveSmsAccount,
        isEmailMarketingEnabled: contacts.receiveMarketing,
      }
    }, showSaved)

  /** For a lost reply: whether the address is in the list, or out of it, as it was asked. */
  const unlessListed = (email: string, isWanted: boolean) =>
    unlessDone(
      async () => (await info.load())?.extraEmails.includes(email) === isWanted && { success: {}, error: undefined },
    )

  const addExtraEmail = (email: string) =>
    info.change(
      async () => {
        const { success, error } = await notifications
          .addExtraEmail({ email }, noInvalidateOptions())
          .catch(unlessListed(email, true))
        const refusal = { code: error?.code, message: t('Некорректный email') }
        if (!success)
          throw createServiceError(NotificationServiceHttpClient.addExtraEmailCacheKey, {}, refusal, 'email')
      },
      showEmails((emails) => (emails.includes(email) ? emails : [...emails, email])),
    )

  const removeExtraEmail = (email: string) =>
    info.change(
      () =>
        notifications
          .removeExtraEmail({ email }, noInvalidateOptions())
          .catch((error: unknown) => {
            const isGoneAlready = error instanceof RequestError && error.statusCode === 404
            if (!isGoneAlready) throw error
          })
          .catch(unlessListed(email, false)),
      showEmails((emails) => emails.filter((other) => other !== email)),
    )

  const updateContract = (basis: string, position: string, fullName: string) =>
    info.change(async () => {
      const { success } = await createServiceClient(ContractServiceHttpClient).updateContractDetails(
        { signatory_basis: basis, signatory_position: position, signatory_full_name: fullName },
        noInvalidateOptions(),
      )
      if (!success) throw createServiceError(ContractServiceHttpClient.updateContractDetailsCacheKey, {})
      return { contractBasis: basis, contractPosition: position, contractFullName: fullName }
    }, showSaved)

  const sendEmergencySms = (enabled: boolean) =>
    info.change(async () => {
      const { success, error } = await notifications.setEmergencySms({ enabled }, noInvalidateOptions())
      if (success) return { isEmergencySmsEnabled: enabled }
      const texts = {
        ALREADY_ENABLED: t('Опция уже включена'),
        ALREADY_DISABLED: t('Опция уже отключена'),
        INSUFFICIENT_FUNDS: t('Недостаточно средств'),
      }
      if (error?.code !== EmergencySmsErrorCode.NotEnoughMoney) void info.refresh() // it was switched elsewhere
      throw createServiceError('SettingsInfoStore.SetEmergencySmsError', texts, error)
    }, showSaved)

  async function setEmergencySms(enabled: boolean) {
    try {
      await sendEmergencySms(enabled)
    } catch (error) {
      if (isAppError(error) || isAbortError(error)) throw error
      // Perhaps only the reply was lost, and the day is paid for.
      const stored = await info.load().catch(() => null)
      if (stored?.isEmergencySmsEnabled !== enabled) throw error
    }
  }

  const setNoticeIgnored = (key: string, isIgnored: boolean) =>
    notices.change(() => customerStore.ignoreNotice(key, isIgnored, { reload: true }), {
      show: (keys) => [...keys.filter((other) => other !== key), ...(isIgnored ? [key] : [])],
    })

  return {
    info,
    notices,
    organizationInfo: computed(() => info.data),
    /** Keys of the notices that the customer has hidden. */
    ignoredNotices: computed(() => notices.data),
    loadOrganizationInfo: () => info.load(),
    loadIgnoredNotices: () => notices.load(),
    updateOrganizationInfo,
    updateContacts,
    addExtraEmail,
    removeExtraEmail,
    updateContract,
    setEmergencySms,
    setNoticeIgnored,
  }
})
