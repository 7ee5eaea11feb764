import { computed } from 'vue'
import { settings } from '@/config'
import type { Edit } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { toAsciiDomain } from '@/core/text/domainNames'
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
import { acceptSetting, createServiceError } from '../createServiceError'
import { contactsOf, requisitesOf, signatoryOf, toOrganizationInfo } from './organizationInfo'
import type { OrganizationInfo, Requisites, SettingsContacts, Signatory } from './organizationInfo'

export enum EmergencySmsErrorCode {
  AlreadyEnabled = 'ALREADY_ENABLED',
  AlreadyDisabled = 'ALREADY_DISABLED',
  NotEnoughMoney = 'INSUFFICIENT_FUNDS',
}
/** In roubles. */
export const EMERGENCY_SMS_DAILY_PRICE = settings.prices.emergencySms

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
    async read(options) {
      // A save sends whole parts of it: taken for blank fields, an empty reply would delete the stored ones.
      const request = createServiceClient(InfoServiceHttpClient).getInfo({}, { ...options, refusesEmpty: true })
      return toOrganizationInfo(await request)
    },
  })
  const notices = topic.resource({
    empty: (): string[] => [],
    read: async (options) =>
      (await createServiceClient(NoticeServiceHttpClient).getIgnoredNotices({}, options)).notice_key ?? [],
  })

  /** The service takes all requisites at once. */
  async function updateOrganizationInfo(edit: Edit<Requisites>) {
    await info.edit(async (newest) => {
      const requisites = edit(requisitesOf(newest!))
      const common = {
        bank_name: requisites.bankName,
        postal_address: requisites.postalAddress,
        email: toAsciiDomain(requisites.billingEmail),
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
      await acceptSetting(
        createServiceClient(ProfileServiceHttpClient).updateOrgDetails(
          { ...(customer.isRU() && { russian }), ...(customer.isUA() && { ukrainian: common }) },
          noInvalidateOptions(),
        ),
        ProfileServiceHttpClient.updateOrgDetailsCacheKey,
      )
      return requisites
    }, showSaved)
    void customerStore.reloadCustomer(true) // invoices take bank and addresses from there
  }

  /** One save at a time; the flags that are not named stay as they are stored. */
  function updateContacts(edited: Partial<SettingsContacts>) {
    const edit: Edit<SettingsContacts> = (stored) => ({ ...stored, ...edited })
    return info.edit(async (newest) => {
      const contacts = edit(contactsOf(newest!))
      const request = {
        sms_enabled: true,
        billing_sms_enabled: contacts.receiveSmsBilling,
        services_sms_enabled: contacts.receiveSmsServices,
        account_sms_enabled: contacts.receiveSmsAccount,
        marketing_enabled: contacts.receiveMarketing,
      }
      await acceptSetting(
        notifications.updatePreferences(request, noInvalidateOptions()),
        NotificationServiceHttpClient.updatePreferencesCacheKey,
      )
      return {
        isSmsEnabled: true,
        isSmsBillingEnabled: contacts.receiveSmsBilling,
        isSmsServicesEnabled: contacts.receiveSmsServices,
        isSmsAccountEnabled: contacts.receiveSmsAccount,
        isEmailMarketingEnabled: contacts.receiveMarketing,
      }
    }, showSaved)
  }

  const addExtraEmail = (email: string) =>
    info.change(
      async () => {
        const name = NotificationServiceHttpClient.addExtraEmailCacheKey
        await accept(notifications.addExtraEmail({ email }, noInvalidateOptions()), 'success', (error) =>
          createServiceError(name, {}, { code: error?.code, message: t('Некорректный email') }, 'email'),
        )
      },
      showEmails((emails) => (emails.includes(email) ? emails : [...emails, email])),
    )

  const removeExtraEmail = (email: string) =>
    info.change(
      () => notifications.removeExtraEmail({ email }, noInvalidateOptions()).catch(ifNotFound()), // gone already
      showEmails((emails) => emails.filter((other) => other !== email)),
    )

  const updateContract = (edit: Edit<Signatory>) =>
    info.edit(async (newest) => {
      const signatory = edit(signatoryOf(newest!))
      const request = {
        signatory_basis: signatory.contractBasis,
        signatory_position: signatory.contractPosition,
        signatory_full_name: signatory.contractFullName,
      }
      await acceptSetting(
        createServiceClient(ContractServiceHttpClient).updateContractDetails(request, noInvalidateOptions()),
        ContractServiceHttpClient.updateContractDetailsCacheKey,
      )
      return signatory
    }, showSaved)

  const setEmergencySms = (enabled: boolean) =>
    info.change(async () => {
      const texts = {
        [EmergencySmsErrorCode.AlreadyEnabled]: t('Опция уже включена'),
        [EmergencySmsErrorCode.AlreadyDisabled]: t('Опция уже отключена'),
        [EmergencySmsErrorCode.NotEnoughMoney]: t('Недостаточно средств'),
      }
      const request = () => notifications.setEmergencySms({ enabled }, noInvalidateOptions())
      const send = () => acceptSetting(request(), 'SettingsInfoStore.SetEmergencySmsError', texts)
      const isSwitched = async () => (await info.lookUp())?.isEmergencySmsEnabled === enabled
      // Switched on, the option is charged for the day: a second request could charge again.
      await attempt(send, { done: isSwitched })
      return { isEmergencySmsEnabled: enabled }
    }, showSaved)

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
