import { ref, watch } from 'vue'
import { native } from '@/core/native/native'
import { t } from '@/core/text/i18n'
import { usePushNotificationsStore } from '@/session/push'
import { showNotification } from '@/uikit/feedback/notifications'

async function askBrowser() {
  if (!('Notification' in window)) return false
  if (Notification.permission !== 'default') return Notification.permission === 'granted'
  // Older browsers answer through the callback alone.
  const answer = await new Promise((resolve) => void Notification.requestPermission(resolve)?.then(resolve, resolve))
  if (answer !== 'granted')
    showNotification({
      type: 'info',
      message: t('Чтобы получать push-уведомления, разрешите их получение в настройках браузера'),
    })
  return answer === 'granted'
}

/** Whenever the account wants push messages, asks the browser or the phone for them and registers the device. */
export function usePushPermission(isWanted: () => boolean) {
  const push = usePushNotificationsStore()
  const isRefused = ref(false)

  async function ask() {
    const phone = native()?.push
    const isGranted = await (phone ? phone.requestPermission() : askBrowser())
    isRefused.value = !isGranted && isWanted()
    if (!isGranted) return
    // A phone that had refused so far has no token yet: it is registered when the phone brings one.
    await (phone && !push.nativePushToken ? phone.register() : push.setToken()).catch(() => {})
  }
  watch(isWanted, (wanted) => (wanted ? ask() : (isRefused.value = false)), { immediate: true })

  return { isRefused }
}
