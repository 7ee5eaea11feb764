/** "+79215550110", whether the back end keeps the number with its plus or without. No number, no text. */
export { readPhone as formatPhone } from '@/uikit/fields/typed'

/** What is compared of two numbers, however they were typed. */
export const phoneDigits = (phone: string) => phone.replace(/\D/g, '')
