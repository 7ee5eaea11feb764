import { apiOrigin, isProviderAddress } from '@/core/transport/apiSettings'
import { appConstants } from '@/core/constants'
import { readCookie } from '@/core/storage/cookies'
import { t } from '@/core/text/i18n'
import { isNative, native, platform } from '@/core/native/native'
import { isSafari } from './devices'
import { showNotification } from '../feedback/notifications'
import { openUrl } from './openUrl'

/** The session token goes to the provider's own servers alone. */
async function fetchFile(address: string) {
  const url = new URL(address, apiOrigin())
  const headers = new Headers({ 'X-Platform': platform() })
  if (isProviderAddress(url)) headers.set('Authorization', `Bearer ${await readCookie(appConstants.JWT_COOKIE_KEY)}`)
  const reply = await fetch(url, { headers })
  if (!reply.ok) throw new Error(`The file was refused with status ${reply.status}`)
  return reply.blob()
}

/** On phones into the documents that the customer can open, in a browser into its downloads. */
async function saveFile(name: string, content: Blob) {
  const phone = native()
  if (phone) return phone.saveFile(name, content)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000) // the browser reads it after the click
}

/** Saves a file that only the signed-in customer may read. Toasts tell how it goes; it never fails its caller. */
export async function useMobileFileDownloader(address: string, fileName: string) {
  showNotification({ type: 'success', message: t('Скачивание запущено') })
  try {
    await saveFile(fileName, await fetchFile(address))
  } catch {
    showNotification({ type: 'error', message: t('Загрузка файлов прервалась. Попробуйте снова.') })
    return
  }
  const message =
    platform() === 'android'
      ? t('Скачивание завершено. Проверьте папку Documents')
      : t('Скачивание завершено. Проверьте папку приложения')
  showNotification({ type: 'success', message })
}

type Fields = Record<string, string | number | boolean>

/** The form's own properties come first: a field named "target" or "submit" takes their place. */
function submitForm(address: string, method: string, fields: Fields, target: string) {
  const form = document.createElement('form')
  Object.assign(form, { hidden: true, action: address, method, target })
  for (const [name, value] of Object.entries(fields))
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value: String(value) }))
  document.body.append(form)
  HTMLFormElement.prototype.submit.call(form)
  form.remove()
}

/** A window of its own for each form. */
const createWindowName = () => `window-${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`

/**
 * A window for a form that is filled in later. It opens within the click, or the browser blocks it; nothing is returned
 * when the customer's browser lets no window open. In the phone app the in-app browser takes its place.
 */
export function openFormWindow() {
  if (isNative())
    return {
      submit(address: string, method: string, fields: Fields) {
        submitHiddenForm(address, method, fields)
        return true
      },
      close() {},
    }
  const name = createWindowName()
  const opened = openUrl('', name)
  if (!opened) return undefined
  opened.document.body.textContent = t('Загрузка...')
  return {
    /** False: the customer has closed the window meanwhile. */
    submit(address: string, method: string, fields: Fields) {
      if (opened.closed) return false
      submitForm(address, method, fields, name)
      return true
    },
    close: () => opened.close(),
  }
}

/**
 * Takes the customer to another site together with some fields: a payment page, the database tool, webmail. In the phone
 * app `nativeMode` decides: the in-app browser, this page itself, or a download.
 */
export function submitHiddenForm(
  address: string,
  method: string,
  fields: Fields,
  target = '_self',
  nativeMode: 'open' | 'submit' | 'download' = 'open',
) {
  if (isNative() && nativeMode !== 'submit') {
    const query = new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]))
    const full = `${address}?${query}`
    if (nativeMode === 'open') openUrl(full)
    else void useMobileFileDownloader(full, address.split('/').at(-1)!)
    return
  }
  if (isNative() || isSafari) return submitForm(address, method, fields, '_self')
  if (target !== '_blank') return submitForm(address, method, fields, target)
  openFormWindow()?.submit(address, method, fields)
}
