/** Names with letters beyond Latin, as people read them and as the domain name system holds them ("xn--…"). */
import { decode, encode } from 'punycode/punycode.es6.js'

/** Converts a host name label by label; of an e-mail address only what follows the first "@". */
function convertLabels(name: string, convert: (label: string) => string) {
  const hostStart = name.indexOf('@') + 1
  const labels = name.slice(hostStart).split(/[.\u3002\uFF0E\uFF61]/)
  return name.slice(0, hostStart) + labels.map(convert).join('.')
}

/** Throws a RangeError for a label that decodes to nothing. */
export const toUnicode = (name: string) =>
  convertLabels(name, (label) => (label.startsWith('xn--') ? decode(label.slice(4).toLowerCase()) : label))

/** The form in which names are shown. One that can't be decoded is shown as it is. */
export function toShownName(name: string) {
  try {
    return toUnicode(name)
  } catch {
    return name
  }
}

/** Capitals are encoded as small letters: phones begin a typed name with one, and no domain is registered so. */
export const toAsciiDomain = (name: string) =>
  convertLabels(name, (label) => (/[^\0-\x7E]/.test(label) ? `xn--${encode(label.normalize().toLowerCase())}` : label))
