import { computed, onMounted, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { allBuilt } from '@/uikit/browser/turns'
import { native, type NativeBridge } from '@/core/native/native'
import { useAuthStore } from '@/session/auth'
import { usePushNotificationsStore } from '@/session/push'
import type { LayoutName } from '../layouts/layouts'
import { isUpdatePromptOpen } from './updatePrompt'

interface StatusBar {
  overlay: boolean
  text: 'dark' | 'light'
  background: string
}

/** The bar takes the colour of what lies under it: the dark header while it is in view. */
function statusBarOf(layout: LayoutName, isHeaderVisible: boolean): StatusBar {
  if (layout === 'login') return { overlay: false, text: 'dark', background: '#F1F5F9' }
  if (layout === 'logout') return { overlay: true, text: 'dark', background: '#FFFFFF' }
  if (isHeaderVisible) return { overlay: false, text: 'light', background: '#383847' }
  return { overlay: false, text: 'dark', background: '#FFFFFF' }
}

async function initPush({ push, localNotifications }: NativeBridge) {
  const store = usePushNotificationsStore()
  try {
    push.onToken(async (token) => {
      store.nativePushToken = token
      // The account's first page calls `setToken`, perhaps before the phone has given a token.
      if (await useAuthStore().isAuthorized()) store.setToken().catch(() => {})
    })
    push.onError((error) => {
      console.error('[useNativeUI] Push registration error:', error)
      store.nativePushToken = ''
    })
    // The system shows no push message while the app is open.
    push.onMessage(({ title = '', body = '' }) => {
      const now = Date.now()
      void localNotifications.schedule({ id: now % 2147483647, title, body, at: now + 1000 })
    })
    // The listeners above are set in any case: the customer may allow messages later, in the settings.
    if (!(await push.requestPermission())) return console.warn('[useNativeUI] Push permission not granted')
    await push.register()
  } catch (error) {
    console.error('[useNativeUI] Failed to init push notifications:', error)
  }
}

/** What the phone draws around the panel, and what it does for it. Nothing in a browser. */
export function useNativeUI() {
  const bridge = native()
  if (!bridge) return

  const route = useRoute()
  const router = useRouter()
  const layout = computed(() => route.meta.layout ?? 'default')
  const isReady = ref(false)
  const isHeaderVisible = ref(false)
  const applyStatusBar = () =>
    void bridge.setStatusBar({
      ...statusBarOf(layout.value, isHeaderVisible.value),
      ...(isUpdatePromptOpen.value && { overlay: true }),
    })

  applyStatusBar()
  watch([layout, isHeaderVisible, isReady, isUpdatePromptOpen], applyStatusBar)

  const headerObserver = new IntersectionObserver(
    ([entry]) => void (isHeaderVisible.value = (entry?.intersectionRatio ?? 0) >= 0.1),
    { threshold: 0.1 },
  )
  watch(
    [layout, isReady],
    async () => {
      headerObserver.disconnect()
      await allBuilt() // the header is one of the page's pieces
      const header = isReady.value && layout.value === 'default' && document.querySelector('header')
      if (header) headerObserver.observe(header)
      else isHeaderVisible.value = false
    },
    { flush: 'post' },
  )

  onMounted(() => {
    setTimeout(() => {
      void bridge.hideSplash()
      isReady.value = true
    }, 2000)
    void initPush(bridge)
    bridge.localNotifications.onTap((url) => url && void router.push(url))
    document.addEventListener('click', (event) => {
      const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href]')
      // The panel's pages have been followed by now. Of what else its host hands out, such as files, the app has nothing.
      if (!link || event.defaultPrevented || !/^(\/|https?:|capacitor:)/i.test(link.getAttribute('href')!)) return
      event.preventDefault()
      void bridge.browser.openSystem(link.href.replace(/^capacitor:/, 'https:'))
    })
    bridge.browser.onSystemClosed(applyStatusBar)
  })
}
