import { outcomeOf } from '@/core/changes/outcome'
import '@/uikit/style.css'
import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { configureApiClient } from '@/core/transport/apiConfig'
import { nextTask } from '@/uikit/browser/nextTask'
import { allBuilt } from '@/uikit/browser/turns'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { i18n, loadTexts, setLocale, t, type TextSource } from '@/core/text/i18n'
import { findStartLocale } from '@/core/text/language'
import { MainService } from '@/core/transport/mainService'
import { isNative, loadNativeBridge } from '@/core/native/native'
import { useService } from '@/core/services'
import { useAppStore } from '@/session/appStore'
import { connectSession } from '@/session/connect'
import { showPushMessages } from '@/session/push'
import App from '@/shell/App.vue'
import { connectShell } from '@/shell/connect'
import { showErrorPage } from '@/shell/routing/errorPage'
import { isPageDue, loadAhead, loadLayouts } from '@/shell/layouts/layouts'
import { startMetrics, vMetrics } from '@/shell/statistics/metrics'
import { router } from '@/shell/routing/router'
import { guardTouchScroll } from '@/shell/device/touchScrollGuard'
import { closeReturned } from '@/uikit/browser/returnedWindow'
import { dropPastedMarks, stopCorrections } from '@/uikit/fields/pastedMarks'

const texts = import.meta.glob('/src/{core,uikit,session}/**/en.json') as Record<string, TextSource>

/** The steps of the start-up, in the order in which they need each other. */
async function start() {
  // The page's first script refuses frames too, but an error there does not keep this module from running.
  if (window.top !== window) throw new Error('Application Error: Iframe loading is forbidden')

  // Another's settings would do harm: a domain was ordered with the demo's name servers. The page has said that it failed.
  if (!window.ZORUN_CONFIG) return

  if (closeReturned()) return

  // No page of the panel, and its fragment holds a password: that goes before anything could read the address.
  if (/^\/adminer\/?$/.test(location.pathname)) {
    const fragment = location.hash
    history.replaceState(null, '', '/adminer')
    return (await import('@/shell/device/adminerBridge')).handOverToAdminer(fragment)
  }

  await loadNativeBridge() // everything later asks on which platform it runs
  // The phone's page reaches under its notch and home bar, and only its own gestures zoom it.
  if (!isNative()) {
    // Without a limit Safari on iPhones, which alone knows this property, zooms into the page at each field that is tapped.
    // Fingers zoom there all the same.
    const limit = CSS.supports('-webkit-touch-callout', 'none') ? ', maximum-scale=1.0' : ''
    const viewport = `width=device-width, initial-scale=1.0${limit}`
    document.querySelector('meta[name=viewport]')!.setAttribute('content', viewport)
  }

  await nextTask() // reading all these modules took one
  const app = createApp(App).use(createPinia()) // the steps below keep their state in stores
  GlobalErrorHandler.install(app, router) // before anything that could fail
  connectSession() // what requests and errors need of the floors above them
  connectShell(router)
  configureApiClient() // before the first request
  loadAhead(app) // the signed-in panel travels while the steps below run
  await setLocale(await findStartLocale()) // before the first text
  await loadTexts(...Object.values(texts))
  app.use(i18n).directive('metrics', vMetrics)

  await useAppStore().initColorScheme() // before the first page is drawn
  await useService(MainService).refreshSession() // drops what another session has stored, before the guards read it
  startMetrics(router)
  void showPushMessages()
  guardTouchScroll()
  dropPastedMarks()
  stopCorrections()

  const loader = document.getElementById('app-loader')
  const word = setTimeout(() => {
    const text = t('Сервер отвечает дольше обычного. Подождите немного или обновите страницу.')
    loader?.append(Object.assign(document.createElement('p'), { role: 'status', textContent: text }))
  }, 5_000)
  loadLayouts(app) // before the router, whose installation begins the first navigation
  app.use(router)
  // The splash stays until the first page can be drawn. Without one, the customer is told so.
  await router.isReady().catch((error) => outcomeOf(error) === 'left' || showErrorPage(503))
  await nextTask()
  app.mount('#app')
  await allBuilt()
  await nextTask()
  isPageDue.value = true
  await nextTick()
  await allBuilt()
  clearTimeout(word)
  loader?.remove()
  document.documentElement.setAttribute('data-app-ready', '')
}

void start()
