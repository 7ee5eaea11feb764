import { computed, onScopeDispose, reactive, ref } from 'vue'
import { native } from '@/core/native/native'
import { setStorageItem } from '@/core/storage/storage'
import { AccountType, PaymentSource, type PaymentLocation } from '@/service-definitions/payment.v1'
import { useCustomerStore } from '@/session/customer'
import { GoalTracker } from '@/shell/statistics/metrics'
import { usePresence } from '@/uikit/actions/usePresence'
import { beginPayment, isDocumentMethod } from '../../beginPayment'
import type { CreatePaymentModel } from '../../paymentCreateStore'
import type { PaymentMethodModel } from '../../paymentModels'

/**
 * The payment page's way to the gateway, which takes the page's place; documents open in a window of their own. `fields` is
 * what only this method asks for.
 */
export function usePaymentMethodSubmit(method: PaymentMethodModel, fields: CreatePaymentModel = {}) {
  const { customer } = useCustomerStore()
  const model = reactive({
    amount: '',
    accountType: method.defaultAccountType,
    currency: method.currency,
    returnUrl: `${location.origin}/pay`,
    source: PaymentSource.CP_PAY,
  })
  /** Of the chosen period, for the statistics; empty while there is none. */
  const periodLabel = ref('')
  const createAccountingDocuments = computed({
    get: () => model.accountType === AccountType.ORG,
    set: (wanted: boolean | null) => (model.accountType = wanted ? AccountType.ORG : AccountType.PERSON),
  })

  /** For the page that the gateway leads back to. */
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
  const submitLoading = ref(false)
  async function onSubmit(validation: PromiseLike<{ valid: boolean }>) {
    if (submitLoading.value) return
    submitLoading.value = true
    let place: PaymentLocation | undefined
    try {
      if (!(await validation).valid) return
      leaveMarks()
      const target = isDocumentMethod(method) ? 'window' : 'page'
      place = await beginPayment(method, target, () => ({ ...model, ...fields }), presence.begin())
      if (place) reportPayment()
    } finally {
      // While the gateway is on its way into this page, nobody pays a second time.
      submitLoading.value = place !== undefined && !isDocumentMethod(method)
    }
  }

  const wakeUp = () => void (submitLoading.value = false)
  const release = native()?.browser.onSystemClosed(wakeUp)
  // The browser's "back" may show this very page again, as it was left.
  window.addEventListener('pageshow', wakeUp)
  onScopeDispose(() => {
    release?.()
    window.removeEventListener('pageshow', wakeUp)
  })

  return { model, periodLabel, createAccountingDocuments, submitLoading, onSubmit }
}
