/** The browser's push messages through Firebase. Loaded only where the deployment has a messaging project. */
import { initializeApp } from '@firebase/app'
import { getMessaging, getToken, isSupported, onMessage } from '@firebase/messaging'
import type { Settings } from '@/config'
import { sleep } from '@/uikit/utilities'
import type { PushReceiver } from './push'
import workerUrl from './pushWorker?worker&url'

export async function createFirebaseReceiver({
  vapidKey,
  ...project
}: NonNullable<Settings['FIREBASE_CONFIG']>): Promise<PushReceiver | undefined> {
  if (!(await isSupported())) return undefined
  const messaging = getMessaging(initializeApp(project))
  return {
    async getPushToken() {
      // The worker shows what arrives while no page of the panel is open. It knows no settings but its own address.
      const url = `${workerUrl}${workerUrl.includes('?') ? '&' : '?'}project=${encodeURIComponent(JSON.stringify(project))}`
      const registration = await navigator.serviceWorker.register(url, {
        type: import.meta.env.DEV ? 'module' : 'classic',
      })
      // Before a new worker is at work the browser refuses every token, and the library waits for none but its own.
      while (!registration.active && (registration.installing || registration.waiting)) await sleep(50)
      return getToken(messaging, { vapidKey, serviceWorkerRegistration: registration })
    },
    onMessage: (listener) => void onMessage(messaging, ({ notification }) => listener(notification ?? {})),
  }
}
