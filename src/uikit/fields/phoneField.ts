/** Countries, their dial codes and the form of their numbers, on a text field. Comes with large tables, so it loads later. */
import IMask from 'imask'
import intlTelInput, { type SomeOptions } from 'intl-tel-input'
import { ru } from 'intl-tel-input/locale'
import 'intl-tel-input/styles'
import { currentLocale, t } from '@/core/text/i18n'
import { overlayAround } from '../dialogs/overlayAround'
import { readPhone } from './typed'

export type PhoneOptions = SomeOptions
interface Reports {
  number(number: string, dialCode: string): void
  country(code: string): void
}

const longestNumber = 15
const dialCodes = intlTelInput.getAllCountries().map(({ dialCode }) => dialCode)
const digitsOf = (text: string) => text.replace(/\D/g, '')

function createEngine(input: HTMLInputElement, options: PhoneOptions) {
  const locale = currentLocale()
  const dialog = overlayAround(input)
  return intlTelInput(input, {
    initialCountry: 'ru',
    countryOrder: ['ru', 'by', 'ua', 'kz'],
    countryNameLocale: locale,
    uiTranslations: {
      ...(locale === 'ru' && ru),
      searchPlaceholder: t('Поиск'),
      searchEmptyState: t('Нет данных'),
    },
    // In a dialog, what covers the whole screen would cover only the dialog.
    ...(dialog && { countrySelectorMode: 'DROPDOWN', dropdownParent: dialog }),
    ...options,
    loadUtils: () => import('intl-tel-input/utils'),
    separateDialCode: true,
    placeholderNumberPolicy: 'AGGRESSIVE',
    customPlaceholder: (example) => example.replace(/-/g, ' ').replace(/\d/g, '9'),
    formatAsYouType: false, // the mask below does
    strictMode: false,
  })
}

/** The engine moves the field into a frame of its own, beside the choice of the country. Nobody has left it by that. */
function keepFocus(input: HTMLInputElement, signal: AbortSignal, move: () => void) {
  let isMoving = document.activeElement === input
  const onBlur = (event: FocusEvent) => {
    if (isMoving || input.parentElement?.contains(event.relatedTarget as Node | null)) event.stopImmediatePropagation()
  }
  input.addEventListener('blur', onBlur, { capture: true, signal })
  move()
  if (isMoving) input.focus()
  isMoving = false
}

export async function startPhoneField(input: HTMLInputElement, options: PhoneOptions, report: Reports) {
  const listeners = new AbortController()
  const { signal } = listeners
  let engine!: ReturnType<typeof createEngine>
  keepFocus(input, signal, () => (engine = createEngine(input, options)))
  await engine.promise.catch((error) => {
    listeners.abort()
    engine.destroy()
    throw error
  })
  const toMask = () => input.placeholder.replace(/\d/g, '0') || '0'.repeat(longestNumber)
  const country = () => engine.getSelectedCountry()
  // Half a number comes back as it was typed.
  const reportNumber = () => report.number(engine.getNumber().replace(/[^+\d]/g, ''), country()?.dialCode ?? '')

  const isTooLong = () => digitsOf(input.value).length > digitsOf(toMask()).length

  /** Reads what may be more than the country's own digits: a dial code, or the "8" of calls inside the country. */
  function readWhole() {
    const digits = digitsOf(input.value)
    const hasDialCode = !input.value.includes('+') && isTooLong() && digits.startsWith(country()?.dialCode ?? '+')
    engine.setNumber(hasDialCode ? `+${digits}` : input.value.replace(/^\+.+/, readPhone))
  }
  if (input.value) readWhole()
  const mask = IMask(input, { mask: toMask() }).on('accept', reportNumber)
  if (input.value) reportNumber()

  /** The engine has written into the field. */
  function follow() {
    mask.mask = toMask()
    mask.updateValue()
    mask.updateControl()
    reportNumber()
  }
  /** Whether there is only a plus, and digits that belong to no country yet. */
  function isUndecided() {
    const digits = digitsOf(readPhone(input.value))
    return input.value.startsWith('+') && !dialCodes.some((code) => digits.startsWith(code))
  }
  /** Whether the input is a whole number: pasted, filled in by the browser, typed with its dial code or on past the end. */
  function isWhole({ inputType = '', data }: InputEvent) {
    if (input.value.startsWith('+')) return true
    if (input.value.includes('+')) return data !== '+'
    const isTyped = inputType === 'insertText' ? data?.length === 1 : /^(insertComp|delete|history)/.test(inputType)
    return !isTyped || (isTooLong() && input.selectionStart === input.value.length)
  }
  function onInput(event: Event) {
    const isEngines = event instanceof CustomEvent
    if (!isEngines && !isWhole(event as InputEvent)) return
    event.stopImmediatePropagation() // the mask would take the first digits for the country's own
    if (isEngines) return
    if (isUndecided()) return report.number('', '') // or the number before would still count
    // As Belarusians dial at home: the last digit is still to come.
    if (isTooLong() && /^80\d{8}$/.test(digitsOf(input.value))) return
    readWhole()
    follow()
  }
  function onCountry() {
    report.country(country()?.iso2 ?? '')
    follow()
  }
  /** At a plus the engine would open the list of countries, and search there for what is typed on. */
  function onKeydown(event: KeyboardEvent) {
    if (event.key === '+' || isUndecided()) event.stopImmediatePropagation()
  }
  input.addEventListener('keydown', onKeydown, { capture: true, signal })
  input.addEventListener('input', onInput, { capture: true, signal })
  input.addEventListener('countrychange', onCountry, { signal })

  return {
    setNumber(number: string) {
      engine.setNumber(number)
      follow()
    },
    isValid: () => engine.isValidNumber() === true,
    stop() {
      listeners.abort()
      mask.destroy()
      engine.destroy()
    },
  }
}
