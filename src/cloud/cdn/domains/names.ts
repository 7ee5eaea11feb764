import { toAsciiDomain, toShownName } from '@/core/text/domainNames'

/** The one choice that a pasted text stands for, if there is just one. */
export function matchPasted(pasted: string, choices: string[]) {
  const text = pasted.trim().toLowerCase()
  if (!text) return undefined
  const similar = choices.filter((choice) => choice.toLowerCase().includes(text) || text.includes(choice.toLowerCase()))
  return similar.find((choice) => choice.toLowerCase() === text) ?? (similar.length === 1 ? similar[0] : undefined)
}

/** A typed name as the back end takes it; one that cannot be converted is left to its judgement. */
export function toSentName(name: string) {
  try {
    return toAsciiDomain(name.trim())
  } catch {
    return name
  }
}

const hostInOrigin = /[^/:]+(?=(:\d+)?\/?$)/
/** A site that may ask for content, "https://пример.рф", as browsers name it: in other words no request would fit. */
export const toSentOrigin = (typed: string) =>
  typed
    .toLowerCase()
    .replace(/([^:/])\/.*/, '$1')
    .replace(hostInOrigin, toSentName)
export const toShownOrigin = (stored: string) => stored.replace(hostInOrigin, toShownName)
