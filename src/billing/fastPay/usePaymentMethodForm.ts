import { computed, onActivated, reactive, ref, shallowRef } from 'vue'
import { generateTicketLink } from '@/core/links/ticketLink'
import { t } from '@/core/text/i18n'
import { AccountType, Country, PaymentSource, PaymentType } from '@/service-definitions/payment.v1'
import { useCustomerStore } from '@/session/customer'
import { usePresence } from '@/uikit/actions/usePresence'
import { beginPayment, isDocumentMethod } from '../beginPayment'
import type { CreatePaymentModel } from '../paymentCreateStore'
import { createEmptyPayer, isSbpMethod, type PaymentMethodModel } from '../paymentModels'
import type { FastPayAccount, FastPaySuccess } from './behavior'
import { countries, getDefaultMethod, getOfferedMethods } from './offeredMethods'
import { usePayAmount } from './usePayAmount'

/** The payment dialog's form: method, amount, payer, and the way to the gateway. */
export function usePaymentMethodForm(
  account: FastPayAccount,
  neededRoubles: number,
  succeed: (success: FastPaySuccess) => void,
) {
  const { customer } = useCustomerStore()
  const offered = getOfferedMethods(account.paymentMethods)
  const methodsOf = (country: Country | undefined) => offered.filter((method) => method.country === country)
  const openCountries = countries.filter((country) => methodsOf(country).length > 0)

  const home = customer.isUA() ? Country.OTHER : Country.RU
  const country = ref<Country | undefined>(openCountries.includes(home) ? home : openCountries[0])
  const paymentMethod = shallowRef<PaymentMethodModel | undefined>(getDefaultMethod(methodsOf(country.value)))
  function setCountry(next: Country) {
    country.value = next
    paymentMethod.value = getDefaultMethod(methodsOf(next))
  }

  /** Bills go to organisations, receipts to persons. */
  function payerOf(type: 'org' | 'person') {
    const payers = account.paymentPersons.filter((payer) => payer.type === type)
    return payers.find((payer) => payer.default) ?? payers[0] ?? createEmptyPayer(type)
  }
  /** Of a receipt; the customer may write another name and address. */
  const payer = reactive({ name: payerOf('person').name, address: payerOf('person').address })

  const createAccountingDocuments = ref<boolean | null>(paymentMethod.value?.defaultAccountType === AccountType.ORG)
  const amount = usePayAmount(paymentMethod, neededRoubles)

  async function getModel(method: PaymentMethodModel): Promise<CreatePaymentModel> {
    const charge = await amount.confirmCharge()
    const chosenType = createAccountingDocuments.value ? AccountType.ORG : AccountType.PERSON
    return {
      ...charge,
      ...(!method.currency && { currency: null }),
      accountType: method.canChangeAccountType ? chosenType : method.defaultAccountType,
      recipient: account.recipientLogin,
      returnUrl: location.href,
      source: PaymentSource.CP_MODAL,
      ...(method.type === PaymentType.RECEIPT && payer),
      ...(method.type === PaymentType.BILL && { repeatInMonths: 0 }),
    }
  }

  const presence = usePresence()
  const loading = ref(false)
  /** Returns whether the dialog goes on. */
  async function pay(method: PaymentMethodModel) {
    const shown = { amount: Number(amount.amount.value), currency: amount.currency.value }
    const place = await beginPayment(method, 'window', () => getModel(method), presence.begin())
    if (!place || isDocumentMethod(method)) return false
    const skipOtherStages = method.type === PaymentType.LINKED_CARD
    succeed({ ...shown, paymentId: place.payment_id ?? 0, skipOtherStages })
    return true
  }
  async function onSubmit(validation: PromiseLike<{ valid: boolean }>) {
    const method = paymentMethod.value
    if (loading.value || !method || isSbpMethod(method)) return
    loading.value = true
    let goesOn = false
    try {
      goesOn = (await validation).valid && (await pay(method))
    } finally {
      // The form stands a moment longer when the dialog goes on, and must not take a second payment.
      loading.value = goesOn
    }
  }
  onActivated(() => (loading.value = false))

  return {
    ...amount,
    openCountries,
    country,
    setCountry,
    paymentMethods: computed(() => methodsOf(country.value)),
    paymentMethod,
    payer,
    organization: payerOf('org').name,
    createAccountingDocuments,
    createChangeOwnerTicketLink: computed(() =>
      generateTicketLink({ subject: t('Изменение реквизитов владельца аккаунта'), text: '' }),
    ),
    loading,
    onSubmit,
  }
}
