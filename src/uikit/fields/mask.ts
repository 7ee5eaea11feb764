/**
 * Input masks for text fields: `<VTextField v-mask="ipv4Mask" />`. A mask sets the signs that stand between what is typed. It
 * must not swallow what has a meaning ("80,5" would become 805): a number has a plain field, and `readNumber` reads it.
 */
import { Maskito, type MaskitoOptions, type MaskitoPostprocessor, type MaskitoPreprocessor } from '@maskito/core'
import type { Directive } from 'vue'
import { readExactly } from './pastedMarks'
import { isIpv4 } from './validators'

/** A mask hears of a paste before the page does. */
const readPasted: MaskitoPreprocessor = ({ elementState, data }) => ({ elementState, data: readExactly(data) })

const masks = new WeakMap<HTMLElement, Maskito>()

function apply(element: HTMLElement, options?: MaskitoOptions | null) {
  masks.get(element)?.destroy()
  masks.delete(element)
  // On a component the directive lands on what stands around the field.
  const fields = 'input, textarea'
  const field = element.matches(fields) ? element : element.querySelector<HTMLElement>(fields)
  if (!options || !field) return
  const preprocessors = [readPasted, ...(options.preprocessors ?? [])]
  masks.set(element, new Maskito(field as HTMLInputElement, { ...options, preprocessors }))
}

export const vMask: Directive<HTMLElement, MaskitoOptions | null | undefined> = {
  mounted: (element, { value }) => apply(element, value),
  updated: (element, { value, oldValue }) => void (value !== oldValue && apply(element, value)),
  unmounted: (element) => apply(element),
}

/** Phones' Russian keypads have a comma in place of the dot. In the other layout the dot's key writes "ю" or "/". */
const readDot: MaskitoPreprocessor = ({ elementState, data }) => ({
  elementState,
  data: /^[,/ю]$/i.test(data) ? '.' : data, // ru only
})

/** Sets the dots of an address that is typed digit by digit, and leads the typing from one number to the next. */
export const ipv4MaskPreprocessor: MaskitoPreprocessor = ({ elementState, data: given }, action) => {
  const { value, selection } = elementState
  const data = given.trim().replace(/[^\d.].*/s, '') // a port or a network's size is no part of the address
  const [caret, end] = selection
  const unchanged = { elementState, data }
  if (action !== 'insert' || caret !== end) return unchanged

  const [before, after] = [value.slice(0, caret), value.slice(caret)]
  const typed = before.split('.').at(-1)!
  const numbers = value.split('.').length
  const isFull = typed.length === 3
  const continued = (value: string, data: string, caret = value.length) => ({
    elementState: { value, selection: [caret, caret] as const },
    data,
  })

  if (data === '.') {
    if (after.startsWith('.')) return unchanged // it is typed over
    // A whole address has no room for a fifth number: what is left of this one goes.
    const rest = numbers === 4 ? after.replace(/^\d+/, '') : `.${after}`
    // Without a number before it, it was most often typed right after a dot that came by itself.
    return typed && rest ? continued(before + rest, data, caret) : { elementState, data: '' }
  }
  if (!/^\d/.test(data)) return unchanged

  if (!after) {
    if (isFull && numbers === 4) return { elementState, data: '' }
    const start = isFull ? `${value}.` : value
    // No number goes on after a zero, so the next one begins at once.
    if (data === '0' && start.endsWith('.') && start.split('.').length < 4) return continued(`${start}0`, '.')
    return continued(start, data)
  }
  if (after.startsWith('.') && data.length === 1) {
    // What is typed replaces what follows it: here itself, or the beginning of the next number.
    if (!isFull && typed !== '0') return continued(before + data + after, data, caret)
    const next = data === '0' ? after.replace(/^\.\d*/, '.0') : after
    return continued(before + next, data, caret + 1)
  }
  return unchanged
}

/** Without leading zeros. A number above 255 stays, and the field's rule refuses it: 10.0.0.300 is no slip for 10.0.0.255. */
export const ipv4MaskPostprocessor: MaskitoPostprocessor = ({ value, selection }) => {
  const [from, to] = selection
  let dropped = 0
  const plain = value.replace(/(^|\.)(0+)(?=\d)/g, (_, dot: string, zeros: string, at: number) => {
    if (at < from && from === to) dropped += zeros.length
    return dot
  })
  return { value: plain, selection: [from - dropped, to - dropped] }
}

export const ipv4Mask: MaskitoOptions = {
  mask: /^((\d*\.){0,3}\d*)$/,
  overwriteMode: 'replace',
  preprocessors: [readDot, ipv4MaskPreprocessor],
  postprocessors: [ipv4MaskPostprocessor],
}

/** "2003-02-01" and "1/2/2003" as "01.02.2003". */
function readDay(text: string) {
  const [, year, month, day] = /^(\d{4})\D(\d\d?)\D(\d\d?)(?!\d)/.exec(text) ?? []
  const [, dayFirst, monthSecond, yearLast] = /^(\d\d?)\D(\d\d?)\D(\d{4})(?!\d)/.exec(text) ?? []
  const [date, ofMonth, ofYear] = [day ?? dayFirst, month ?? monthSecond, year ?? yearLast]
  return date && ofMonth && ofYear && `${date.padStart(2, '0')}.${ofMonth.padStart(2, '0')}.${ofYear}`
}

/** A day as dd.MM.yyyy, however it is pasted; a dot after a single digit ends the number. */
export const dateMask: MaskitoOptions = {
  mask: [...'00.00.0000'].map((sign) => (sign === '0' ? /\d/ : sign)),
  preprocessors: [
    ({ elementState, data }) => {
      const pasted = readDay(data.trim())
      if (pasted) return { elementState: { value: '', selection: [0, 0] }, data: pasted }
      const { value, selection } = elementState
      const [, before, digit] = /^(|\d\d\.)(\d)$/.exec(value) ?? []
      if (!digit || selection[0] !== value.length || !/^[./,-]$/.test(data)) return { elementState, data }
      return {
        elementState: { value: `${before}0${digit}`, selection: [value.length + 1, value.length + 1] },
        data: '.',
      }
    },
  ],
}

/**
 * For an address in a network: of its first `most` numbers, those that all its addresses share stand there from the beginning
 * and can't be typed over one by one. Whoever types or pastes the whole address gets the address that he has typed.
 */
export function subnetMask(subnet: string, prefixLength = 16, most = 2): MaskitoOptions {
  const shared = subnet.split('.').slice(0, Math.min(most, Math.floor(prefixLength / 8)))
  const prefix = shared.map((number) => `${number}.`).join('')
  const caretAfter = (value: string) => ({ value, selection: [value.length, value.length] as const })

  /** Behind the prefix a whole address has no room: what stands there is its beginning, and the prefix goes. */
  const beginAnew: MaskitoPreprocessor = ({ elementState, data }, action) => {
    const { value, selection } = elementState
    if (action !== 'insert') {
      // Deleting ends at the prefix, and the caret stays behind it: what is typed next goes there.
      const least = action !== 'validation' && value.startsWith(prefix) ? prefix.length : 0
      const [from, to] = selection
      return { elementState: { value, selection: [Math.max(from, least), Math.max(to, least)] }, data }
    }
    if (isIpv4(data.trim())) return { elementState: caretAfter(''), data }
    const typed = value.startsWith(prefix) ? value.slice(prefix.length) : ''
    const isFull = value.split('.').length === 4 && selection[0] === value.length
    if (isFull && prefix.startsWith(`${typed}.`)) {
      if (data === '.') return { elementState: caretAfter(typed), data }
      if (/\.\d{3}$/.test(value)) return { elementState: caretAfter(`${typed}.`), data }
    }
    return { elementState, data }
  }
  const keepPrefix: MaskitoPostprocessor = (state, before) => {
    if (!state.value) return caretAfter(prefix)
    const [from, to] = before.selection
    const isAllReplaced = from === 0 && to === before.value.length
    const isTouched = before.value.startsWith(prefix) && from < prefix.length && !isAllReplaced
    return isTouched && !state.value.startsWith(prefix) ? before : state
  }
  return {
    ...ipv4Mask,
    preprocessors: [readDot, beginAnew, ipv4MaskPreprocessor],
    postprocessors: [ipv4MaskPostprocessor, keepPrefix],
  }
}

const patternSigns: Partial<Record<string, RegExp>> = { '0': /\d/, a: /\p{L}/u, '*': /./ }
const patternMasks = new Map<string, MaskitoOptions>()

/**
 * "0" is a digit, "a" a letter, "*" anything; an end in square brackets may be left out. Of several patterns the one
 * holds that fits the typing best: `patternMask(['aa 000000', '000000000'])`. The same patterns give the same mask.
 */
export function patternMask(patterns: string | string[]): MaskitoOptions {
  const masks = [patterns]
    .flat()
    .map((pattern) => [...pattern.replace(/[[\]]/g, '')].map((sign) => patternSigns[sign] ?? sign))
  const slotsOf = (mask: (RegExp | string)[]) => mask.filter((slot) => typeof slot !== 'string')
  const typedInto = (mask: (RegExp | string)[], value: string) => [...value].filter((sign) => !mask.includes(sign))
  function fitting(mask: (RegExp | string)[], value: string) {
    const [slots, typed] = [slotsOf(mask), typedInto(mask, value)]
    const misfit = typed.findIndex((sign, place) => !slots[place]?.test(sign))
    return misfit < 0 ? typed.length : misfit
  }
  const key = String(patterns)
  if (!patternMasks.has(key))
    patternMasks.set(key, {
      mask({ value }) {
        const mask = masks.reduce((best, other) => (fitting(other, value) > fitting(best, value) ? other : best))
        // A digit too many stays for the field's rule to refuse: cut off, the number would be another one.
        const slots = slotsOf(mask)
        const excess = fitting(mask, value) === slots.length ? typedInto(mask, value).length - slots.length : 0
        // So does a letter in a digit's place, with all that stands around it.
        const signs = typedInto(mask, value).filter((sign) => /[\p{L}\d]/u.test(sign))
        if (signs.some((sign, place) => slots[place]?.test(sign) === false)) return /^.*$/
        return [...mask, ...Array<RegExp>(excess).fill(/\S/)]
      },
    })
  return patternMasks.get(key)!
}
