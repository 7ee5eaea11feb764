import { shallowRef } from 'vue'

export interface PageError {
  statusCode: number
  message: string
}

/** Set while the error page stands in place of the page; the next navigation clears it. */
export const pageError = shallowRef<PageError>()

/** For a page that cannot be shown, e.g. the address of a server that does not exist: `showErrorPage(404)`. */
export const showErrorPage = (statusCode: number, message = '') => void (pageError.value = { statusCode, message })
export const clearErrorPage = () => void (pageError.value = undefined)
