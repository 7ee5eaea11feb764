/**
 * What customers type and paste, read as they mean it. What can't be understood gives nothing, and the field's rule refuses
 * it: no field makes another value of it. So a field keeps the text as it was typed, without a mask or `maxlength` that
 * would swallow a part, and the text is read where it is judged and where it is sent. `v-model.trim` is for what holds no
 * blanks: whoever deletes the last word of a name loses the blank before it, too, and the next word sticks to the one before.
 */
import { formatNumber } from '../text/formatters'

/** Without the blanks at the ends, also those that come along from a page or a letter. */
export const trimmed = (text: unknown) =>
  String(text ?? '').replace(
    /^[\s\u200B-\u200F\u202A-\u202E\u2060-\u2069]+|[\s\u200B-\u200F\u202A-\u202E\u2060-\u2069]+$/g,
    '',
  )

/** Pages, letters and phone books bring along marks that nobody sees or types. Those that emoji and Persian words need stay. */
export const withoutMarks = (text: unknown) =>
  String(text ?? '').replace(
    /(\p{Script=Arabic}\u200C)|[\u00AD\u061C\u200B\u200C\u200E\u200F\u202A-\u202E\u2060-\u2069\uFEFF]/gu,
    '$1',
  )

/** Words with single blanks between them: papers and pages bring along tabs, unbreakable blanks and invisible marks. */
export const readLine = (typed: unknown) => withoutMarks(typed).normalize('NFC').replace(/\s+/g, ' ').trim()

/** A list's entries, each once: blanks, commas, semicolons and line breaks part them. */
export const readEntries = (typed: string[]) => [
  ...new Set(typed.flatMap((text) => withoutMarks(text).split(/[\s,;]+/)).filter(Boolean)),
]

/**
 * For `@beforeinput` of a list that ends an entry at a blank or a comma: behind a comma the widget would keep a blank in the
 * field, and end the next entry after its first letter.
 */
export const skipLoneSign = (event: InputEvent) =>
  !(event.target as HTMLInputElement).value && /^[\s,]+$/.test(event.data ?? '') && event.preventDefault()

/** In one piece, or in thousands: those behind a comma or a dot are told from a fraction by another sign or another group. */
const digits = String.raw`\d+|\d{1,3}(?:[\s']\d{3})+|\d{1,3}(?:,\d{3}){2,}|\d{1,3}(?:\.\d{3}){2,}|\d{1,3},\d{3}(?=\.)|\d{1,3}\.\d{3}(?=,)`
const numeral = new RegExp(String.raw`^([-+]?)₽?(${digits})(?:[.,](\d*))?\s*(?:₽|р\.?|руб\.?|%)?$`) // ru only

/**
 * "1 200,50" is 1200.5, and so are "1,200.50 ₽" and "₽1,200.50". Digits behind the comma beyond `fraction` are refused
 * unless they are zeros, and so is "1,200", which is read in two ways.
 */
export function readNumber(typed: unknown, fraction = 0) {
  const [, sign, whole, decimals = ''] = numeral.exec(trimmed(typed).replace('\u2212', '-')) ?? []
  if (whole === undefined || (decimals.length === 3 && fraction < 3)) return undefined
  const kept = decimals.replace(/0+$/, '')
  return kept.length > fraction ? undefined : Number(`${sign}${whole.replace(/\D/g, '')}.${kept}`)
}

/** A number as one types it: the language's decimal sign, and no groups, which would be in the way of an edit. */
export const writeNumber = (number: number) =>
  formatNumber(number, { fraction: 6, normalizeZeros: true }).replace(/\s/g, '')

/** The name or address of a host out of whatever leads there: "https://www.Shop.ru/cart?x=1", "ns1.shop.ru.". */
export const readHost = (typed: unknown) =>
  trimmed(typed)
    .replace(/^[a-z][a-z\d+.-]*:\/\/([^/?#]*@)?/i, '')
    .replace(/[/?#].*$/s, '')
    .replace(/^([^:]*):\d+$/, '$1')
    .replace(/\.$/, '')
    .toLowerCase()

/**
 * "+" and digits. The 8 of calls inside Russia and Kazakhstan is the +7 of all others; "+8 9…" and "+7 8 9…" are slips for
 * it, "8 0…" is Belarusian. A number with an extension stays as typed, and without digits there is none.
 */
export function readPhone(typed: unknown) {
  const number = withoutMarks(typed).replace(/[\s()./\p{Pd}]/gu, '')
  if (!/^\+?\d+$/.test(number)) return /\d/.test(number) ? trimmed(typed) : ''
  return `+${/^(8[3-9]|\+89|\+78[3-9])\d{9}$/.test(number) ? number.replace(/^\+?7?8/, '7') : number.replace('+', '')}`
}

/** An account's or a taxpayer's number, a code of a bank: papers write them in groups. */
export const readCode = (typed: unknown) => withoutMarks(typed).replace(/\s/g, '')
