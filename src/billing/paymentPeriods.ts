import { isAppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import { isAllPeriodsFree, type PaymentPeriod } from './paymentModels'
import { usePaymentStore } from './paymentStore'

/** The plan that a cloud customer will need. */
const DEFAULT_OPTION_TEMPLATE = 'optimal_v4'

/**
 * What the account costs for some months. A cloud account that pays for nothing yet gets the prices of the usual plan.
 * Without periods a payment goes on with a typed amount, so a refusal is only told.
 */
export async function loadPaymentPeriods({ isCloud, token }: { isCloud: boolean; token?: string }) {
  const { calculatePaymentPeriods } = usePaymentStore()
  try {
    const periods = await calculatePaymentPeriods({ token })
    if (!isCloud || !isAllPeriodsFree(periods)) return periods
    return await calculatePaymentPeriods({ optionTemplate: DEFAULT_OPTION_TEMPLATE, token })
  } catch (error) {
    if (!isAppError(error)) throw error
    showNotification({ type: 'error', message: `${t('Ошибка получения данных')}. ${error.message}` })
    return []
  }
}

/** Those that can be paid with a method of this currency. */
export const getPayablePeriods = (periods: PaymentPeriod[], currency: PaymentPeriod['currency']) =>
  periods.filter((period) => Number(period.amount) > 0 && period.currency === currency)
