import { isNative, native } from '@/core/native/native'
import { ports } from '@/core/ports'
import { originalImageAddress } from '../pictures/images'
import { openUrl } from '../browser/openUrl'

export interface DesktopNotificationOptions {
  id: number
  title: string
  body: string
  /** Path of the panel that a click opens. */
  url: string
}

/** A message of the system itself, where the customer allows them. Never fails. */
export async function desktopNotification({ id, title, body, url }: DesktopNotificationOptions) {
  if (isNative()) {
    await native()!
      .localNotifications.schedule({ id, title, body, url, at: Date.now() + 1000 })
      .catch(() => {})
    return
  }
  if (!('Notification' in window)) return
  const permission =
    Notification.permission === 'default'
      ? await Notification.requestPermission().catch(() => 'denied')
      : Notification.permission
  if (permission !== 'granted') return
  ports.renewPushToken().catch(() => {})
  try {
    const icon = originalImageAddress('/legacy/i/icons/medium/icon_notify.png')
    const notification = new Notification(title, { body, icon, tag: String(id) })
    notification.onclick = (event) => {
      event.preventDefault()
      openUrl(url, '_blank')
      notification.close()
    }
  } catch {
    // Some phones' browsers know the class but let only service workers use it.
  }
}

/** Fails where the browser wants a click first; callers need not care. */
export const playSound = () => new Audio('/audio/alertNotify.ogg').play()

/** The page's icon tells of unread answers. */
export function faviconChange(kind: string) {
  const address = originalImageAddress(`/legacy/i/${kind === 'unread' ? 'unread.ico' : 'favicon@2x.ico'}`)
  // Which one of several a browser shows depends on their sizes.
  for (const link of document.querySelectorAll('link[rel="shortcut icon"], link[rel="icon"]'))
    link.setAttribute('href', address)
}
