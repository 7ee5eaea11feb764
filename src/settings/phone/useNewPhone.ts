import { attempt } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createAbortError } from '@/core/errors/errors'
import { useCustomerStore } from '@/session/customer'
import { phoneDigits } from './formatPhone'

/** Saves a new number. Once `phone` is the account's, a failed reload is no failure of the save. */
export function useNewPhone() {
  const customerStore = useCustomerStore()
  const { customer } = customerStore

  return async function saveNewPhone(phone: string, save: () => Promise<unknown>) {
    const account = customer.getId()
    // With only the reply lost the codes are spent: no second try could succeed.
    async function isSaved() {
      await customerStore.reloadCustomer()
      return phoneDigits(customer.getTel()) === phoneDigits(phone)
    }
    await attempt(save, { done: isSaved })
    if (customer.getId() !== account) throw createAbortError()
    customerStore.noteChange({ phone: phoneDigits(phone) })
    customerStore.reloadCustomer().catch(GlobalErrorHandler.handleError)
  }
}
