import { readPhone } from '@/uikit/fields/typed'

/** "+79215550110", whether the back end keeps the number with its plus or without. No number, no text. */
export { readPhone as formatPhone }

/** What is compared of two numbers, however they were typed. */
export const phoneDigits = (phone: string) => readPhone(phone).replace(/\D/g, '')
