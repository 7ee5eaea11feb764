import { computed, onActivated, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { editOf } from '@/core/changes/edits'
import { DoubtError, outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { createAbortError, createNamedError, isAppError } from '@/core/errors/errors'
import { generateTicketLink } from '@/core/links/ticketLink'
import { t } from '@/core/text/i18n'
import { AccountType, Country, PaymentSource, PaymentType } from '@/service-definitions/payment.v1'
import { useCustomerStore } from '@/session/customer'
import { usePresence } from '@/uikit/actions/usePresence'
import { toAbsoluteUrl } from '@/uikit/browser/openUrl'
import { showChangesFirst } from '@/uikit/fields/showChangesFirst'
import { useForm } from '@/uikit/fields/useForm'
import { readAmount } from '../amounts'
import { beginPayment, isDocumentMethod } from '../beginPayment'
import type { CreatePaymentModel } from '../paymentCreateStore'
import { createEmptyPayer, isSbpMethod, type PaymentMethodModel, type PaymentPayer } from '../paymentModels'
import { injectPaymentWatch } from '../paymentWatch'
import type { FastPayAccount, FastPaySuccess } from './behavior'
import { countries, getDefaultMethod, getOfferedMethods } from './offeredMethods'
import { useChargeDoubt } from './useChargeDoubt'
import { usePayAmount } from './usePayAmount'

export interface FastPayNeed {
  account: FastPayAccount
  /** Unknown while the prices are on their way. */
  neededRoubles?: number
  /** Once the balance holds this, there is nothing to pay for. */
  sufficientBalance?: number
}

const nothingMissing = 'NothingMissing'

/** The payment dialog's form: method, amount, payer, and the way to the gateway. */
export function usePaymentMethodForm(need: FastPayNeed, succeed: (begun?: FastPaySuccess) => void) {
  const { account, sufficientBalance } = need
  const { customer } = useCustomerStore()
  const offered = getOfferedMethods(account.paymentMethods)
  const methodsOf = (country: Country | undefined) => offered.filter((method) => method.country === country)
  const openCountries = countries.filter((country) => methodsOf(country).length > 0)

  const home = customer.isUA() ? Country.OTHER : Country.RU
  const country = ref<Country | undefined>(openCountries.includes(home) ? home : openCountries[0])
  /** The method that was chosen last, by country. */
  const chosenMethods = shallowReactive(new Map<Country | undefined, PaymentMethodModel | undefined>())
  const paymentMethod = computed({
    get: () => chosenMethods.get(country.value) ?? getDefaultMethod(methodsOf(country.value)),
    set: (method) => chosenMethods.set(country.value, method),
  })

  /** Bills go to organisations, receipts to persons. */
  const payers = shallowRef<PaymentPayer[]>([])
  const payersOf = (type: 'org' | 'person') => payers.value.filter((payer) => payer.type === type)
  const defaultOf = (type: 'org' | 'person') => payersOf(type).find((payer) => payer.default) ?? payersOf(type)[0]
  const paymentPersons = computed(() => payersOf('person'))
  let copied = createEmptyPayer('person')
  /** Of a receipt; the customer may write another name and address. */
  const payer = reactive({ name: '', address: '' })
  /** Undefined once the customer has typed a payer himself. */
  const paymentPersonId = computed(
    () => paymentPersons.value.find(({ name, address }) => name === payer.name && address === payer.address)?.id,
  )
  function setPaymentPerson(id: number | undefined) {
    copied = paymentPersons.value.find((person) => person.id === id) ?? createEmptyPayer('person')
    Object.assign(payer, { name: copied.name, address: copied.address })
  }
  const loadPayers = async () => void (payers.value = await account.readPayers())
  function offerPayer() {
    if (!payer.name && !payer.address) setPaymentPerson(defaultOf('person')?.id)
  }
  loadPayers().then(offerPayer, GlobalErrorHandler.handleIfThrowable) // few methods need them

  /** Another device may have corrected him. Payers have no lasting ids, but keep their places while none comes or goes. */
  async function updatePayer() {
    const known = paymentPersons.value
    await loadPayers()
    const newest = paymentPersons.value
    const place = newest.length === known.length ? known.indexOf(copied) : -1
    const saved =
      newest.find(({ name, address }) => name === copied.name && address === copied.address) ?? newest[place]
    if (!saved) return
    const { name, address } = editOf(copied, { ...copied, ...payer })(saved)
    Object.assign(payer, { name, address })
    copied = saved
  }

  const createAccountingDocuments = ref<boolean | null>(paymentMethod.value?.defaultAccountType === AccountType.ORG)
  const amount = usePayAmount(paymentMethod, () => need.neededRoubles)

  async function getModel(method: PaymentMethodModel, seen: number | undefined): Promise<CreatePaymentModel> {
    const charge = await amount.confirmCharge(seen)
    const chosenType = createAccountingDocuments.value ? AccountType.ORG : AccountType.PERSON
    return {
      ...charge,
      ...(!method.currency && { currency: null }),
      accountType: method.canChangeAccountType ? chosenType : method.defaultAccountType,
      recipient: account.recipientLogin,
      returnUrl: toAbsoluteUrl(location.pathname + location.search + location.hash),
      source: PaymentSource.CP_MODAL,
      ...(method.type === PaymentType.RECEIPT && payer),
      ...(method.type === PaymentType.BILL && { repeatInMonths: 0 }),
    }
  }

  /**
   * The dialog can stand open for hours while the money comes from another device, and nobody pays for that twice. A linked
   * card's charge must not be taken for paid because of it either.
   */
  async function requireMissing(isLinkedCard: boolean) {
    if (sufficientBalance === undefined && !isLinkedCard) return
    const balance = await ifSoon(account.balance.read(), slowLine)
    if (balance !== undefined && balance >= (sufficientBalance ?? Infinity))
      throw createNamedError({ name: nothingMissing })
  }

  const presence = usePresence()
  const doubt = useChargeDoubt(account, succeed)
  /**
   * The bank has answered. The next stage of the dialog tells how; the form says it only when the customer comes back to it.
   */
  const isAnswered = ref(false)
  onActivated(() => (isAnswered.value = false))
  const isOfLinkedCard = () => paymentMethod.value?.type === PaymentType.LINKED_CARD
  const chargeDoubt = computed(() =>
    isOfLinkedCard() && !form.isSending && !isAnswered.value ? doubt.state.value : undefined,
  )

  const payments = injectPaymentWatch()
  /**
   * An earlier payment may still be on its way: the customer is warned before he pays twice. A QR code's screen does that
   * itself.
   */
  const mayBePaid = computed(
    () =>
      !chargeDoubt.value &&
      (payments?.mayBePaid(isSbpMethod(paymentMethod.value) ? 'gateway' : undefined) ||
        (!isOfLinkedCard() && Boolean(doubt.state.value))),
  )

  const form = useForm(async () => {
    const method = paymentMethod.value
    // While it fades out, the form must not take a second payment.
    if (!method || isSbpMethod(method) || !presence.isHere()) return
    const isLinkedCard = method.type === PaymentType.LINKED_CARD
    const isLocked = () => isLinkedCard && doubt.state.value === 'locked'
    if (isLocked()) return
    const shown = { amount: readAmount(amount.amount.value), currency: amount.currency.value }
    const seen = amount.charge.value?.amount
    const hasStayed = presence.begin()
    let takeBack: (() => void) | undefined
    async function prepare() {
      await requireMissing(isLinkedCard)
      if (method!.type === PaymentType.RECEIPT)
        await showChangesFirst(
          () => payer,
          () => ifSoon(updatePayer(), slowLine),
        )
      const model = await getModel(method!, seen)
      if (!hasStayed() || isLocked()) throw createAbortError() // another tab may be charging the card by now
      if (isLinkedCard) takeBack = doubt.begin(shown.amount)
      return model
    }
    try {
      const place = await beginPayment(method, 'window', prepare, hasStayed)
      isAnswered.value = isLinkedCard && Boolean(place)
      if (isAnswered.value) doubt.answered(place?.payment_id)
      if (place && !isDocumentMethod(method))
        succeed({ ...shown, paymentId: place.payment_id, skipOtherStages: isLinkedCard })
    } catch (error) {
      if (error instanceof DoubtError) return await doubt.isThere().catch(GlobalErrorHandler.ignoreUnlessThrowable)
      if (isAppError(error) && error.name === nothingMissing) return succeed()
      // After a sign-out or a switch of accounts no answer was heard: the doubt stays noted.
      if (outcomeOf(error) !== 'left') takeBack?.()
      throw error
    }
  })

  return {
    ...amount,
    openCountries,
    country,
    paymentMethods: computed(() => methodsOf(country.value)),
    paymentMethod,
    payer,
    paymentPersons,
    paymentPersonId,
    setPaymentPerson,
    organization: computed(() => defaultOf('org')?.name),
    createAccountingDocuments,
    createChangeOwnerTicketLink: computed(() =>
      generateTicketLink({ subject: t('Изменение реквизитов владельца аккаунта'), text: '' }),
    ),
    form,
    chargeDoubt,
    mayBePaid,
    checkCharge: doubt.check,
  }
}
