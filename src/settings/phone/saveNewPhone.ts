import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createAbortError } from '@/core/errors/errors'
import { isUnanswered } from '@/core/errors/lostReply'
import { useCustomerStore } from '@/session/customer'
import { phoneDigits } from './formatPhone'

/** Ends well once `phone` is the account's, whatever becomes of the reload, which reports its own failure. */
export async function saveNewPhone(phone: string, save: () => Promise<unknown>) {
  const customerStore = useCustomerStore()
  const { customer } = customerStore
  const account = customer.getId()
  try {
    await save()
  } catch (error) {
    if (!isUnanswered(error)) throw error
    // Perhaps only the reply was lost. Then the codes are spent, and another press would be refused.
    await customerStore.reloadCustomer(true)
    if (phoneDigits(customer.getTel()) !== phoneDigits(phone)) throw error
  }
  if (customer.getId() !== account) throw createAbortError()
  customerStore.noteChange({ phone: phoneDigits(phone) })
  customerStore.reloadCustomer().catch(GlobalErrorHandler.handleError)
}
