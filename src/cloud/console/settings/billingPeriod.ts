/*
 * Shares one billing period between a component and its descendants through Vue's injection, so
 * the provider must stand above whoever reads it.
 */
import { inject, provide, readonly, ref, type InjectionKey, type Ref } from 'vue'

export type BillingPeriod = 'hour' | 'day' | 'month'

interface BillingPeriodContext {
  billingPeriod: Readonly<Ref<BillingPeriod>>
  updateBillingPeriod(period: BillingPeriod): void
}

const key: InjectionKey<BillingPeriodContext> = Symbol('billing-periods')

/** A configurator shares the period of its prices with every component inside it. */
export function provideBillingPeriod(): BillingPeriodContext {
  const period = ref<BillingPeriod>('day')
  // Readers get a read-only view, so the period changes through `updateBillingPeriod` alone.
  const context = {
    billingPeriod: readonly(period),
    updateBillingPeriod: (chosen: BillingPeriod) => void (period.value = chosen),
  }
  provide(key, context)
  return context
}

export function useBillingPeriod() {
  const context = inject(key, undefined)
  // `inject` was given an explicit default, so this error reports a missing provider.
  if (!context) throw new Error('Missing billing periods!')
  return context
}
