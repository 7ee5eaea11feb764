import { outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createAbortError } from '@/core/errors/errors'
import { isUnanswered } from '@/core/errors/lostReply'
import { useCustomerStore } from '@/session/customer'
import { phoneDigits } from './formatPhone'

/** For one form. Its save ends well once `phone` is the account's, whatever becomes of the reload, which reports its own failure. */
export function useNewPhone() {
  const customerStore = useCustomerStore()
  const { customer } = customerStore
  let mayBeSaved = false

  return async function saveNewPhone(phone: string, save: () => Promise<unknown>) {
    const account = customer.getId()
    try {
      await save()
    } catch (error) {
      // Perhaps only the reply was lost, to this press or an earlier one. Then the codes are spent, and another is refused.
      mayBeSaved ||= isUnanswered(error)
      if (!mayBeSaved || outcomeOf(error) === 'left') throw error
      await customerStore.reloadCustomer(true)
      if (phoneDigits(customer.getTel()) !== phoneDigits(phone)) throw error
    }
    if (customer.getId() !== account) throw createAbortError()
    customerStore.noteChange({ phone: phoneDigits(phone) })
    customerStore.reloadCustomer().catch(GlobalErrorHandler.handleError)
  }
}
