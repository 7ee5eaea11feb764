import { toShownName } from '@/core/text/domainNames'
import type { CustomerInfo } from '@/service-definitions/customerProtected.v1'

/** The owner, contacts, requisites and notification flags of the account. Dates are "dd.MM.yyyy". */
export type OrganizationInfo = ReturnType<typeof toOrganizationInfo>

export function toOrganizationInfo(reply: CustomerInfo) {
  const { hosting_info: hosting, contract_signatory: signatory, passport, notification } = reply
  return {
    isOrganization: Boolean(reply.is_organization),
    isIndividualEntrepreneur: Boolean(reply.is_individual_entrepreneur),
    isLoggedInAsMaster: Boolean(reply.is_logged_in_as_master),
    isDedicatedServer: Boolean(hosting?.is_dedicated_server),
    isFreeHosting: Boolean(hosting?.is_free_hosting),
    fullName: reply.full_name ?? '',
    email: reply.email ?? '',
    extraEmails: reply.extra_email ?? [],
    phone: reply.phone ?? '',
    icq: reply.icq ?? '',
    payout: Number(reply.payout) || 0,
    companyName: reply.company_name ?? '',
    taxpayerNumber: reply.taxpayer_number ?? '',
    kpp: reply.kpp ?? '',
    ogrn: reply.ogrn ?? '',
    okved: reply.okved ?? '',
    legalAddress: reply.legal_address ?? '',
    postalAddress: reply.postal_address ?? '',
    organizationPhone: reply.organization_phone ?? '',
    billingEmail: toShownName(reply.billing_email ?? ''),
    bankName: reply.bank_name ?? '',
    bik: reply.bik ?? '',
    settlementAccount: reply.settlement_account ?? '',
    correspondentAccount: reply.correspondent_account ?? '',
    receivePaperInvoices: Boolean(reply.receive_paper_invoices),
    contractBasis: signatory?.basis ?? '',
    contractPosition: signatory?.position ?? '',
    contractFullName: signatory?.full_name ?? '',
    hasPassport: Boolean(passport?.has_passport),
    birthDate: reply.birth_date ?? '',
    passportSeries: passport?.series ?? '',
    passportNumber: passport?.number ?? '',
    passportIssueDate: passport?.issue_date ?? '',
    passportIssuedBy: passport?.issued_by ?? '',
    passportDepartmentCode: passport?.department_code ?? '',
    isSmsEnabled: Boolean(notification?.sms),
    isSmsBillingEnabled: Boolean(notification?.sms_billing),
    isSmsServicesEnabled: Boolean(notification?.sms_services),
    isSmsAccountEnabled: Boolean(notification?.sms_account),
    isEmergencySmsEnabled: Boolean(notification?.emergency_sms),
    isEmailMarketingEnabled: Boolean(notification?.email_marketing),
    isReceiveNewsEnabled: Boolean(notification?.receive_news),
  }
}

/** What the provider may write to the customer about. */
export type SettingsContacts = ReturnType<typeof contactsOf>

export const contactsOf = (info: OrganizationInfo) => ({
  receiveSmsAccount: info.isSmsAccountEnabled,
  receiveSmsBilling: info.isSmsBillingEnabled,
  receiveSmsServices: info.isSmsServicesEnabled,
  receiveMarketing: info.isEmailMarketingEnabled,
})

/** Who signs the contract. */
export type Signatory = ReturnType<typeof signatoryOf>

export const signatoryOf = (info: OrganizationInfo) => ({
  contractBasis: info.contractBasis,
  contractPosition: info.contractPosition,
  contractFullName: info.contractFullName,
})

/** What an organisation may change by itself. */
export type Requisites = ReturnType<typeof requisitesOf>

export const requisitesOf = (info: OrganizationInfo) => ({
  ogrn: info.ogrn,
  okved: info.okved,
  bik: info.bik,
  settlementAccount: info.settlementAccount,
  bankName: info.bankName,
  correspondentAccount: info.correspondentAccount,
  postalAddress: info.postalAddress,
  organizationPhone: info.organizationPhone,
  billingEmail: info.billingEmail,
  receivePaperInvoices: info.receivePaperInvoices,
  isReceiveNewsEnabled: info.isReceiveNewsEnabled,
})
