import { useOrder } from '@/billing'
import { MONEY_NOT_ENOUGH_CODE, type ServicePlan } from './createInstance'

/** Its dialog waits below the payment, and charges only on a new press. */
export const useInstanceOrder = <Now = void>(
  plan: () => ServicePlan,
  send: (planName: string, now: Now) => Promise<void>,
  readNow?: () => Promise<Now>,
) =>
  useOrder({
    request: readNow,
    price: () => plan().cost,
    reloadPrice: 'fixed',
    send: (now: Now) => send(plan().name, now),
    shortCode: MONEY_NOT_ENOUGH_CODE,
    pressAgain: true,
  })
