/** The move from free hosting or the cloud plan to paid hosting: its form, its rules and its request. */
import { settings } from '@/config'
import { attempt } from '@/core/changes/outcome'
import { accept, RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { toAsciiDomain } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  TierSwitchServiceHttpClient,
  type Plan,
  type PlanOption,
  type TierSwitch,
  type TierSwitchErrorCode,
  type TierSwitchRequest,
} from '@/service-definitions/service.v1'
import type { useCustomerStore } from '@/session/customer'
import { readCode, readPhone, trimmed } from '@/uikit/fields/typed'
import { isBillingEmail, isPhone } from '@/uikit/fields/validators'
import { MAX_INT32 } from '../plan/plans'

export const TIER_SWITCH_STATUS_POLL_INTERVAL = 5_000

export enum SwitchPersonType {
  Person,
  Org,
}

/** What those who come back pay for their first days. */
export const comeback = { price: settings.prices.comeback, days: 180 }
export const hasComebackPrice = ({ type }: Plan, customer: ReturnType<typeof useCustomerStore>['customer']) =>
  customer.comeback2021IsAvailable() && customer.comeback2021IsEnabled() && type === 'VIRTUAL_HOSTING'

export const createTierSwitchForm = () => ({
  /** Null where no payer is asked for. */
  personType: null as SwitchPersonType | null,
  planName: '',
  taxpayerNumber: '',
  orgName: '',
  country: 'RU',
  kpp: '',
  legalAddress: '',
  postalAddress: '',
  fullName: '',
  email: '',
  orgPhoneNumber: '',
})
export type TierSwitchForm = ReturnType<typeof createTierSwitchForm>

export function buildTierSwitchRequest(form: TierSwitchForm): TierSwitchRequest {
  const plan_name = form.planName
  const person_data = { full_name: trimmed(form.fullName), email: toAsciiDomain(form.email) }
  if (form.personType === SwitchPersonType.Person) return { plan_name, to_paid: { person_data } }
  if (form.personType !== SwitchPersonType.Org) return { plan_name, to_hosting: {} }
  const org_data = {
    taxpayer_number: readCode(form.taxpayerNumber),
    org_name: trimmed(form.orgName),
    country: form.country,
    kpp: form.country === 'RU' ? readCode(form.kpp) : null,
    legal_address: trimmed(form.legalAddress),
    postal_address: trimmed(form.postalAddress),
    ...person_data,
    org_phone_number: readPhone(form.orgPhoneNumber),
  }
  return { plan_name, to_paid: { org_data } }
}

export const validateFullName = (name: string) => /\S\s+\S/.test(name) || t('ФИО должно состоять минимум из двух слов')
export const validateEmailAddress = (email: string) =>
  isBillingEmail(email) || t('Допускается только корректный адрес эл.почты')
export const validateOrgPhoneNumber = (phone: unknown) => isPhone(phone) || t('Некорректный номер телефона')
export const validateInn = (inn: unknown) =>
  /^(\d{10}|\d{12})$/.test(readCode(inn)) || t('ИНН должен состоять из 10 или 12 цифр')
export const validateKpp = (kpp: unknown) => /^(\d{9})?$/.test(readCode(kpp)) || t('КПП должен состоять из 9 цифр')

export const findPlanOption = ({ plan_option = [] }: Plan, type: string) =>
  plan_option.find((option) => option.type === type)
export const isUnlimitedPlanOption = ({ value }: PlanOption) => Number(value) === MAX_INT32
export const findTierSwitch = (switches: TierSwitch[], toHosting: boolean) =>
  switches.find(({ switch_type }) => switch_type === (toHosting ? 'TO_HOSTING' : 'TO_PAID'))

const refusals = (): RefusalTable<TierSwitchErrorCode> => ({
  INVALID_TARGET_TYPE: t('Переход невозможен'),
  INVALID_TARGET_PLAN: t('Выбранный тарифный план не найден или не доступен'),
  INVALID_CUSTOMER_DATA: t('Некорректные данные пользователя'),
  ALREADY_PROCESSING: t('Переход уже выполняется'),
})

export async function isSwitching(options = freshReadOptions()) {
  const { is_processing } = await createServiceClient(TierSwitchServiceHttpClient).getStatus({}, options)
  return Boolean(is_processing)
}

export async function startTierSwitch(request: TierSwitchRequest) {
  const send = () =>
    accept(createServiceClient(TierSwitchServiceHttpClient).switch(request), 'success', (error) =>
      Object.assign(new RefusalError(error, refusals()), { name: 'TierSwitchError' }),
    )
  await attempt(send, { done: isSwitching })
}
