/** "+79215550110", whether the back end keeps the number with its plus or without. No number, no text. */
export function formatPhone(phone: string) {
  const number = phone.replace(/[\s+]/g, '')
  return number && `+${number}`
}

/** What is compared of two numbers, however they were typed. */
export const phoneDigits = (phone: string) => phone.replace(/\D/g, '')
