/** The outside counters: their scripts, and what they are told of each page. Loaded only where a deployment names one. */
import type { Router } from 'vue-router'
import { deleteCookie, readCookie, sharedDomain, writeCookie } from '@/core/storage/cookies'
import { isFeatureEnabled } from '@/core/features'
import { platform } from '@/core/native/native'
import { settings } from '@/config'
import { hideTyping } from './film'
import { GoalTracker, GtagClient, MetricsCounters, publicAddress, toCounter, toMetrica } from './metrics'

const { metricaId, googleTagId, googleTagHost, vkPixelId, topRatingId } = settings
const hasGoogleTag = Boolean(googleTagId && googleTagHost) && isFeatureEnabled('gtag')

function addScript(src: string, start?: () => void) {
  const onload = start && (() => toCounter(start))
  toCounter(() => document.head.append(Object.assign(document.createElement('script'), { src, async: true, onload })))
}

function addCounterScripts() {
  if (metricaId) {
    hideTyping()
    const calls: unknown[][] = []
    window.ym ??= Object.assign((...call: unknown[]) => void calls.push(call), { a: calls, l: Date.now() })
    addScript('https://mc.yandex.ru/metrika/tag.js')
    toMetrica('init', {
      defer: true, // pages are reported below, without what their addresses hold
      clickmap: true,
      webvisor: true,
      trackLinks: true,
      accurateTrackBounce: true,
      trackHash: true,
      ut: 'noindex',
      triggerEvent: true,
    })
  }
  if (hasGoogleTag) addScript(`${googleTagHost}/gtag/js?id=${googleTagId}`)
  if (vkPixelId)
    addScript('https://vk.com/js/api/openapi.js?169', () => {
      window.VK?.Retargeting.Init(vkPixelId)
      window.VK?.Retargeting.Hit()
      MetricsCounters.vkGoal('page_view_cp.zorun')
    })
  if (topRatingId) {
    window._tmr ??= []
    addScript('https://top-fwz1.mail.ru/js/code.js', () =>
      window._tmr!.push({
        type: 'pageView',
        id: topRatingId,
        goal: 'page_view_cp.zorun',
        url: location.origin + publicAddress(location.href),
      }),
    )
  }
}

function startGoogleTag() {
  window.dataLayer ??= []
  // The tag tells a command from other entries by its being an `arguments` object.
  window.gtag ??= function () {
    // eslint-disable-next-line prefer-rest-params
    window.dataLayer!.push(arguments)
  }
  GtagClient.js()
  GtagClient.config({
    send_page_view: false,
    linker: { domains: [settings.siteDomain, location.hostname] },
    custom_map: { dimension1: 'clientId' },
    transport_url: googleTagHost,
  })
}

/** Called twice for a visitor who is sent to the sign-in first. */
async function reportOnce(goals: string[]) {
  const mark = 'i_init_metrics'
  if (await readCookie(mark)) return deleteCookie(mark)
  if (location.pathname === '/login' && new URLSearchParams(location.search).has('next')) await writeCookie(mark, '1')
  goals.forEach(MetricsCounters.writeGoal)
}

const channelGoals: Record<string, string | undefined> = {
  vk: 'private-network-vk',
  mail: 'private-network-mail',
  blog: 'private-network-blog',
}

/** What the provider's site wants reported of the visitor that it has sent here. */
async function reportArrival() {
  const cookie = 'init_metrics'
  const [goal, channel = ''] = (await readCookie(cookie)).split('|')
  void deleteCookie(cookie)
  void deleteCookie(cookie, sharedDomain())
  const goals = [channelGoals[channel] ?? '', goal ?? ''].filter(Boolean)
  if (goals.length) document.addEventListener(`yacounter${metricaId}inited`, () => void reportOnce(goals))
}

/** The counters' scripts also read where the visitor came from, and of the panel's own pages the browser tells everything. */
function cleanReferrer() {
  const { referrer } = document
  if (referrer.startsWith(`${location.origin}/`))
    Object.defineProperty(document, 'referrer', {
      value: location.origin + publicAddress(referrer),
      configurable: true,
    })
}

export function startCounters(router: Router) {
  cleanReferrer()
  if (hasGoogleTag) startGoogleTag()
  void reportArrival()
  if (platform() !== 'android') addCounterScripts()

  let previous = ''
  function reportPage(fullPath: string) {
    const path = publicAddress(fullPath)
    const { title } = document
    GtagClient.set({ page_location: location.origin + path })
    GtagClient.event('page_view', { page_path: path, page_title: title })
    toMetrica('hit', path, { referer: previous, title })
    if (previous) GoalTracker.reachGoal('page-leave', { path: previous })
    GoalTracker.reachGoal('page-enter', { path })
    previous = path
  }

  // The title comes a moment after the page. If the customer leaves sooner, the page is reported at that moment.
  let due = ''
  let timer: ReturnType<typeof setTimeout>
  function reportDue() {
    clearTimeout(timer)
    if (due) reportPage(due)
    due = ''
  }
  function reportSoon(path: string) {
    due = path
    timer = setTimeout(reportDue, 1000)
  }
  router.beforeEach(reportDue)
  window.addEventListener('pagehide', reportDue)
  router.afterEach((to, _from, failure) => void (failure || reportSoon(to.fullPath)))
  const { matched, fullPath } = router.currentRoute.value
  if (matched.length) reportSoon(fullPath)
}
