/** Input masks for text fields: `<VTextField v-mask="ipv4Mask" />` */
import { Maskito, type MaskitoOptions, type MaskitoPostprocessor, type MaskitoPreprocessor } from '@maskito/core'
import type { Directive } from 'vue'

const masks = new WeakMap<HTMLElement, Maskito>()

function apply(element: HTMLElement, options?: MaskitoOptions | null) {
  masks.get(element)?.destroy()
  masks.delete(element)
  // On a component the directive lands on what stands around the field.
  const fields = 'input, textarea'
  const field = element.matches(fields) ? element : element.querySelector<HTMLElement>(fields)
  if (options && field) masks.set(element, new Maskito(field as HTMLInputElement, options))
}

export const vMask: Directive<HTMLElement, MaskitoOptions | null | undefined> = {
  mounted: (element, { value }) => apply(element, value),
  updated: (element, { value, oldValue }) => void (value !== oldValue && apply(element, value)),
  unmounted: (element) => apply(element),
}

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

/** Without leading zeros, and no number above 255. */
export const ipv4MaskPostprocessor: MaskitoPostprocessor = ({ value, selection }) => {
  const [from, to] = selection
  let dropped = 0
  const plain = value.replace(/(^|\.)(0+)(?=\d)/g, (_, dot: string, zeros: string, at: number) => {
    if (at < from && from === to) dropped += zeros.length
    return dot
  })
  return {
    value: plain.replace(/\d+/g, (number) => String(Math.min(Number(number), 255))),
    selection: [from - dropped, to - dropped],
  }
}

export const ipv4Mask: MaskitoOptions = {
  mask: /^((\d*\.){0,3}\d*)$/,
  overwriteMode: 'replace',
  preprocessors: [ipv4MaskPreprocessor],
  postprocessors: [ipv4MaskPostprocessor],
}

/** For an address in a network: of its first `most` numbers, those that all its addresses share can't be typed over. */
export function subnetMask(subnet: string, prefixLength = 16, most = 2): MaskitoOptions {
  const shared = subnet.split('.').slice(0, Math.min(most, Math.floor(prefixLength / 8)))
  const prefix = shared.map((number) => `${number}.`).join('')
  const keepPrefix: MaskitoPostprocessor = (state, before) => {
    if (state.value.startsWith(prefix)) return state
    if (!prefix.startsWith(state.value) && before.value.startsWith(prefix)) return before
    return { value: prefix, selection: [prefix.length, prefix.length] }
  }
  return { ...ipv4Mask, postprocessors: [ipv4MaskPostprocessor, keepPrefix] }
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
  function fitting(mask: (RegExp | string)[], value: string) {
    const slots = mask.filter((slot) => typeof slot !== 'string')
    const typed = [...value].filter((sign) => !mask.includes(sign))
    const misfit = typed.findIndex((sign, place) => !slots[place]?.test(sign))
    return misfit < 0 ? typed.length : misfit
  }
  const key = String(patterns)
  if (!patternMasks.has(key))
    patternMasks.set(key, {
      mask: ({ value }) => masks.reduce((best, mask) => (fitting(mask, value) > fitting(best, value) ? mask : best)),
    })
  return patternMasks.get(key)!
}
