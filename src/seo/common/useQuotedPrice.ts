import { computed } from 'vue'
import type { Resource } from '@/core/changes/resource'
import { t } from '@/core/text/i18n'
import { warnOfFailure } from './failures'

/** The price in a confirmation. A summary that has failed is asked for again, and its zeros never pass for the price. */
export function useQuotedPrice(summary: Pick<Resource<unknown>, 'isLoaded' | 'ensure'>, price: () => string) {
  summary.ensure().catch(warnOfFailure)
  return computed(() => (summary.isLoaded ? price() : t('столько, сколько указано в тарифе')))
}
