import { readCookie, writeCookie } from '../storage/cookies'
import { currentLocale, setLocale, type Locale } from './i18n'

/** Shared with the provider's other pages on this host. */
const cookie = 'zorun_language'
const locales: readonly string[] = ['ru', 'en'] satisfies Locale[]

export const rememberLocale = (locale: Locale) => writeCookie(cookie, locale, 365)

/** The customer's choice; on a first visit the browser's language. */
export async function findStartLocale(): Promise<Locale> {
  const chosen = await readCookie(cookie)
  if (locales.includes(chosen)) return chosen as Locale
  if (location.pathname !== '/') return 'ru'
  const languages = navigator.languages.map((language) => language.slice(0, 2))
  const preferred = (languages.find((language) => locales.includes(language)) ?? 'ru') as Locale
  void rememberLocale(preferred) // else the next page would speak another one
  return preferred
}

/** For each navigation: another tab may have changed the language, and the back end answers in that one now. */
export async function followLocale() {
  const chosen = await readCookie(cookie, 365)
  if (!locales.includes(chosen) || chosen === currentLocale()) return
  // If the texts of the new language don't arrive, the page stays in the old one.
  await setLocale(chosen as Locale).catch(() => undefined)
}
