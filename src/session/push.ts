import { defineStore } from 'pinia'
import { firstValueFrom, type Observable } from 'rxjs'
import { ref } from 'vue'
import { HttpClientRegistry } from '@/core/transport/clients'
import { deleteCookie, readCookie, writeCookie } from '@/core/storage/cookies'
import { createNamedError } from '@/core/errors/errors'
import { isNative } from '@/core/native/native'
import { NotificationServiceHttpClient } from '@/service-definitions/notification.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { settings } from '@/config'
import { originalImageAddress } from '@/uikit/pictures/images'
import { sleep } from '@/uikit/utilities'
import { useAuthStore } from './auth'
import { useCustomerStore } from './customer'

/** What the panel needs of a push-messaging service in the browser. */
export interface PushReceiver {
  /** Names this browser to the sender; fails or is empty where none can be had. */
  getPushToken(): Promise<string>
  /** For messages that arrive while the panel is open. */
  onMessage(listener: (message: { title?: string; body?: string }) => void): void
}

let receiver: Promise<PushReceiver | undefined> | undefined
/** Nothing is loaded and no outside host asked unless the deployment names a messaging project. */
async function getReceiver() {
  const config = settings.FIREBASE_CONFIG
  if (!config || isNative() || !('PushManager' in window)) return undefined
  receiver ??= import('./firebase').then(({ createFirebaseReceiver }) => createFirebaseReceiver(config))
  return receiver.catch(() => (receiver = undefined))
}

/** Remembers for which session the browser's token was registered last. */
const marker = 'web-push-jwt-token'
async function sessionMark() {
  const token = new TextEncoder().encode(await useAuthStore().getToken())
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', token))
  return Array.from(hash, (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** Whoever leaves an account waits no longer for a messaging service that doesn't answer. */
const patience = 5_000

/** Registers this device for push messages and takes it off again. */
export const usePushNotificationsStore = defineStore('push-notifications', () => {
  const service = HttpClientRegistry.getClient(NotificationServiceHttpClient)
  /** The phone app's own; empty until the phone has given one. */
  const nativePushToken = ref('')

  const wantsMessages = () => useCustomerStore().customer.getNotifySettings().mode === 'ask'
  const isPermitted = () => globalThis.Notification?.permission === 'granted'

  async function browserToken(from: PushReceiver) {
    const token = await from.getPushToken().catch(() => '')
    if (!token) throw createNamedError({ name: 'GetFirebaseTokenError' })
    return token
  }
  async function knownBrowserToken() {
    const browser = await getReceiver()
    return browser && browserToken(browser)
  }
  function nativeToken() {
    if (!nativePushToken.value) throw createNamedError({ name: 'GetNativePushTokenError' })
    return nativePushToken.value
  }
  async function send(request: Observable<{ result?: string }>, errorName: string) {
    const { result } = await firstValueFrom(request)
    if (result === 'FAIL') throw createNamedError({ name: errorName })
  }
  const register = (token: string) => send(service.setWebPushToken({ token }), 'SetWebPushTokenError')
  const withdraw = (token: string, session?: RequestOptions) =>
    send(service.unsetWebPushToken({ token }, { ...session, timeout: patience }), 'UnsetWebPushTokenError')

  async function setToken() {
    // The provider's own people open the account to help: its messages are not for their browsers.
    if (await useAuthStore().isStaffLogin()) return
    if (isNative()) {
      if (wantsMessages()) await register(nativeToken())
      return
    }
    if (!isPermitted() || !wantsMessages()) return
    const [mark, known] = await Promise.all([sessionMark(), readCookie(marker)])
    const browser = mark === known ? undefined : await getReceiver()
    if (!browser) return
    await register(await browserToken(browser))
    await writeCookie(marker, mark, 365)
  }

  /** `session`: with the token of a session that the device has forgotten. */
  async function unsetToken(session?: RequestOptions) {
    if (isNative()) {
      // The token stays known: the phone gives it once, and it is registered again for the next account or wish.
      if (wantsMessages()) await withdraw(nativeToken(), session)
      return
    }
    if (!isPermitted() || !(await readCookie(marker))) return
    const token = await Promise.race([knownBrowserToken(), sleep(patience)])
    if (token) await withdraw(token, session).finally(() => deleteCookie(marker))
  }

  return { nativePushToken, setToken, unsetToken }
})

/** A step of the start-up: messages that arrive while the panel is open show like the others. */
export async function showPushMessages() {
  const browser = await getReceiver()
  const icon = originalImageAddress('/legacy/i/icons/medium/icon_notify.png')
  browser?.onMessage(async ({ title = '', body }) => {
    // Phones' browsers let only a worker show them, and the messages come through one.
    const [worker] = await navigator.serviceWorker.getRegistrations()
    await worker?.showNotification(title, { body, icon })
  })
}
