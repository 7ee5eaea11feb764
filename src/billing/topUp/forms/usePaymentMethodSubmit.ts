import { useTimeoutFn } from '@vueuse/core'
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { native } from '@/core/native/native'
import { setStorageItem } from '@/core/storage/storage'
import { AccountType, PaymentSource } from '@/service-definitions/payment.v1'
import { useCustomerStore } from '@/session/customer'
import { leaveNote } from '@/session/pageNotes'
import { tellOfDroppedPayment } from '@/shell/layouts/paymentNotes'
import { GoalTracker } from '@/shell/statistics/metrics'
import { usePresence } from '@/uikit/actions/usePresence'
import { toAbsoluteUrl } from '@/uikit/browser/openUrl'
import { useForm } from '@/uikit/fields/useForm'
import { beginPayment, isDocumentMethod } from '../../beginPayment'
import type { CreatePaymentModel } from '../../paymentCreateStore'
import { isSbpMethod, type PaymentMethodModel } from '../../paymentModels'

/** In ms. Who has stopped the browser on its way to the gateway gets his form back. */
const longestLeaving = 15_000
/** In seconds. For so long the money may be on its way, and all the panel still asks for it. */
const longestCrediting = 3_600

/** What stood in the form before the gateway opened: the browser's Back brings it with it. */
interface Filled {
  amount: string
  accountType: AccountType | null
}
/** Another tab may have switched the account meanwhile. */
const nameOf = (login: string) => `payment of ${login}`
const storedForm = (login: string) => (history.state as Record<string, Filled> | null)?.[nameOf(login)]
const storeForm = (login: string, { amount, accountType }: Filled) =>
  history.replaceState({ ...(history.state as object), [nameOf(login)]: { amount, accountType } }, '')

/**
 * The payment page's way to the gateway, which takes the page's place; documents open in a window of their own. `fields` is
 * what only this method asks for.
 */
export function usePaymentMethodSubmit(
  method: PaymentMethodModel,
  fields: CreatePaymentModel = {},
  check?: () => Promise<unknown>,
) {
  const { customer } = useCustomerStore()
  const model = reactive({
    amount: '',
    accountType: method.defaultAccountType,
    ...storedForm(customer.getLogin()),
    currency: method.currency,
    returnUrl: toAbsoluteUrl('/pay'),
    source: PaymentSource.CP_PAY,
  })
  /** The chosen period's name for the statistics; empty while none is chosen. */
  const periodLabel = ref('')
  const createAccountingDocuments = computed({
    get: () => model.accountType === AccountType.ORG,
    set: (wanted: boolean | null) => (model.accountType = wanted ? AccountType.ORG : AccountType.PERSON),
  })

  /** Leaves notes for the page that the gateway leads back to. */
  function leaveMarks() {
    setStorageItem('payForOrg', createAccountingDocuments.value, 'pay')
    setStorageItem('payForVps', customer.isCloudPlan(), 'pay')
  }
  function reportPayment() {
    if (!periodLabel.value) return
    const sums = { value: model.amount, order_price: model.amount }
    GoalTracker.reachGoal('payment_sendForm-toPay', {
      event_category: 'payment',
      event_label: periodLabel.value,
      ...sums,
    })
  }

  const presence = usePresence()
  /** While the gateway is on its way into this page, nobody pays a second time. */
  const isLeaving = ref(false)
  const form = useForm(async () => {
    if (isLeaving.value || isSbpMethod(method)) return // Enter in the QR form: the code is what pays
    leaveMarks()
    storeForm(customer.getLogin(), model)
    const target = isDocumentMethod(method) ? 'window' : 'page'
    const getModel = async () => {
      await check?.()
      return { ...model, ...fields }
    }
    if (!(await beginPayment(method, target, getModel, presence.begin()))) return
    isLeaving.value = target === 'page'
    if (isLeaving.value) leaveNote('payment', 'balance', () => false, longestCrediting)
    wakeUpLater.start()
    reportPayment()
  })
  const wakeUp = () => void (isLeaving.value = false)
  const wakeUpLater = useTimeoutFn(wakeUp, longestLeaving, { immediate: false })
  const submitLoading = computed(() => form.isSending || isLeaving.value)

  const release = native()?.browser.onSystemClosed(() => {
    wakeUp()
    void tellOfDroppedPayment() // the app has stayed on this page
  })
  onScopeDispose(() => release?.())

  return { model, periodLabel, createAccountingDocuments, submitLoading, form }
}
