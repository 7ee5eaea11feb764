import { useOrder } from '@/billing'
import { MONEY_NOT_ENOUGH_CODE, type ServicePlan } from './createInstance'

/** Its dialog waits below the payment, and charges only on a new press. */
export const useInstanceOrder = (plan: () => ServicePlan, send: (planName: string) => Promise<void>) =>
  useOrder({
    price: () => plan().cost,
    reloadPrice: 'fixed',
    send: () => send(plan().name),
    shortCode: MONEY_NOT_ENOUGH_CODE,
    pressAgain: true,
  })
