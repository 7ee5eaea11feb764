import { ref } from 'vue'
import { clearStorage } from '@/core/storage/storage'
import type { Locale } from '@/core/text/i18n'
import { rememberLocale } from '@/core/text/language'

/** Replies of the back end come in the interface's language: what is kept of them goes, and the page starts afresh. */
export function useLanguageChange() {
  const isChanging = ref(false)
  function changeLanguage(locale: Locale) {
    if (isChanging.value) return
    isChanging.value = true
    setTimeout(async () => {
      await clearStorage()
      await rememberLocale(locale)
      location.reload()
    }, 300)
  }
  return { isChanging, changeLanguage }
}
