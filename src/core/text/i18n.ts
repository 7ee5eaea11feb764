import { registerMessageCompiler, type MessageFunction } from '@intlify/core-base'
import { toRaw } from 'vue'
import { createI18n } from 'vue-i18n'

/** What the message functions get; normalize and interpolate are missing from the published type. */
interface Context {
  named(name: string): unknown
  list(index: number): unknown
  plural<T>(forms: T[]): T
  interpolate(value: unknown): unknown
  normalize(parts: unknown[]): string
}

/** Odd items are placeholders: the text `a {0} b` is ['a ', '0', ' b']. */
const parse = (text: string) => text.split(/\{(\w+)\}/)
const compiled = new Map<string, MessageFunction>()

/** A Russian wording with two meanings gets a second English by a mark at its end, which is never shown: `{#drive}`. */
const senseMark = /\{#\w+\}$/

/** Beside that mark `{0}` and `{name}` are the only syntax, and `|` between plural forms, in a call that gives a count. */
function compile(source: string) {
  let message = compiled.get(source)
  if (!message) {
    const text = source.replace(senseMark, '')
    const whole = parse(text)
    const forms = text.split('|').map((form) => parse(form.trim()))
    const render = (context: Context) => {
      const counted = typeof context.named('count') === 'number' || typeof context.named('n') === 'number'
      const parts = counted && forms.length > 1 ? context.plural(forms) : whole
      return context.normalize(
        parts.map((part, index) => {
          if (index % 2 === 0) return part
          return context.interpolate(/^\d/.test(part) ? context.list(+part) : context.named(part))
        }),
      )
    }
    compiled.set(source, (message = render as unknown as MessageFunction))
  }
  return message
}

const russian = new Intl.PluralRules('ru')
const form = { one: 0, few: 1, other: 1 } as Record<string, number>

// As the option `messageCompiler` the same function would log that it is experimental.
registerMessageCompiler((message) => compile(message as string))

export const i18n = createI18n({
  legacy: false,
  locale: 'ru',
  fallbackLocale: 'ru', // else the initial locale: an English start would apply English plurals to untranslated text
  fallbackFormat: true, // a key without a translation is itself the message
  missingWarn: false,
  fallbackWarn: false,
  warnHtmlMessage: false,
  messages: { ru: {}, en: {} } as Record<string, Record<string, string>>,
  // Dots are text. The answer for 'none' must not be null, which makes vue-i18n look at inherited names itself.
  messageResolver: (messages, key) =>
    (Object.hasOwn(messages as object, key) ? (messages as Record<string, string>)[key] : undefined) as string,
  pluralRules: { ru: (count, forms) => Math.min(form[russian.select(count)] ?? 2, forms - 1) },
})

export type Locale = 'ru' | 'en'
/** The language of the interface now; reactive where it is read in a template or a computed value. */
export const currentLocale = () => i18n.global.locale.value as Locale

/** A text with nothing to fill in: most are, and vue-i18n takes many times as long for one, hundreds of times a page. */
function plainText(key: string) {
  const texts: Record<string, string> = toRaw(i18n.global.getLocaleMessage(currentLocale()))
  const text = Object.hasOwn(texts, key) ? texts[key]! : key
  return text.includes('{') ? undefined : text
}

type Translate = typeof i18n.global.t
/** For components and stores alike; reactive to the locale. */
export const t = ((key: string, ...values: unknown[]) =>
  (values.length ? undefined : plainText(key)) ??
  i18n.global.t(...([key, ...values] as unknown as Parameters<Translate>))) as Translate

/** A folder's English texts: `() => import('./en.json')`. */
export type TextSource = () => Promise<{ default: Record<string, string> }>
const sources = new Map<TextSource, Promise<void> | undefined>()

const load = (source: TextSource) =>
  source().then(
    (texts) => i18n.global.mergeLocaleMessage('en', texts.default),
    (error: unknown) => {
      sources.set(source, undefined) // the next reader tries again; until then the Russian wording stands
      console.warn('[i18n] English texts did not load:', error)
    },
  )

/** Makes a folder's texts known; they are fetched only while the interface is English. */
export async function loadTexts(...added: TextSource[]) {
  for (const source of added) if (!sources.has(source)) sources.set(source, undefined)
  if (currentLocale() === 'en') await loadPending()
}

async function loadPending() {
  for (const [source, pending] of sources) if (!pending) sources.set(source, load(source))
  await Promise.all(sources.values())
}

export async function setLocale(locale: Locale) {
  if (locale === 'en') await loadPending()
  i18n.global.locale.value = locale
  document.documentElement.lang = locale
}
