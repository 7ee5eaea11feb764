import { t } from '@/core/text/i18n'

let works = 0

/**
 * For work that ends with the page, such as an upload: until the release that this returns, the browser asks before the customer
 * closes the tab or loads it anew.
 */
export function askToStay() {
  function ask(event: BeforeUnloadEvent) {
    event.preventDefault()
    event.returnValue = true // Chrome before 119 asks for this alone
  }
  window.addEventListener('beforeunload', ask)
  works++
  return () => {
    window.removeEventListener('beforeunload', ask)
    works--
  }
}

/** The same question where the page stays, but not its customer. */
export const mayEndWork = () => !works || window.confirm(t('Идёт загрузка файлов. Прервать её?'))
