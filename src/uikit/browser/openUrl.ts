import { t } from '@/core/text/i18n'
import { isNative, native } from '@/core/native/native'
import { legacyOrigin } from '@/core/transport/apiSettings'
import { showNotification } from '../feedback/notifications'

/** By which the panel's own pages are reached from outside. The phone app's origin is known to no other program. */
export const toAbsoluteUrl = (path: string) => (isNative() ? `https://${location.host}` : location.origin) + path

/** Of a file that the older panel hands out below the panel's own paths. The phone app's host has none of them. */
export const fileAddress = (path: string) => (isNative() ? legacyOrigin() : location.origin) + path

/** Opens an address beside the panel: a new window, on phones the in-app browser. */
export function openUrl(url: string, target?: string, features?: string): Window | undefined {
  if (isNative()) {
    void native()!.browser.open(url.startsWith('https://') ? url : toAbsoluteUrl(url))
    return undefined
  }
  const opened = window.open(url, target ?? '_blank', features)
  if (opened && !opened.closed) return opened
  showNotification({
    type: 'error',
    message: t('Для открытия окна необходимо отключить блокировку всплывающих окон в настройках браузера'),
  })
  return undefined
}
