import { shallowReactive, shallowRef, type App, type Component } from 'vue'
import type { RouteMeta } from 'vue-router'
import { loadTexts, type TextSource } from '@/core/text/i18n'
import { AuthEvent, useAuthStore } from '@/session/auth'
import { installWidgetSet } from '@/uikit/look/widgets'
import { loadMarkdown } from '@/uikit/text/markdown'
import { router } from '../routing/router'

export type LayoutName = NonNullable<RouteMeta['layout']>

const sources: Record<LayoutName, () => Promise<Component | { default: Component }>> = {
  default: () => import('./DefaultLayout.vue'),
  login: () => import('./LoginLayout.vue'),
  logout: () => import('./LogoutLayout.vue'),
}

/** The layouts loaded so far. */
export const layouts = shallowReactive<Partial<Record<LayoutName, Component>>>({})

/** Whether the layout may hold its page. The first is built after its layout, while the splash hides both. */
export const isPageDue = shallowRef(false)

const texts = Object.values(import.meta.glob('/src/{kit,shell}/**/en.json')) as TextSource[]
export const loadShellTexts = () => loadTexts(...texts)

async function load(name: LayoutName, app: App) {
  const isSignedIn = name === 'default'
  const [layout] = await Promise.all([
    sources[name](),
    isSignedIn && installWidgetSet(app),
    isSignedIn && import('@/kit/plugin').then(({ installKit }) => installKit(app)),
    isSignedIn && loadShellTexts(),
  ])
  layouts[name] = 'default' in layout ? layout.default : layout
}

/** A page appears together with its layout. What only signed-in customers see loads with theirs. */
export function loadLayouts(app: App) {
  router.beforeResolve(async (to) => {
    const name = to.meta.layout ?? 'default'
    if (!layouts[name]) await load(name, app)
  })
}

/** One letter out of each font file that a signed-in page needs, so that these files load. */
const letters = 'Aя₽' // ru only

/** Sent for as soon as there is a session, and not only when the guards have the account. Who needs it reports a failure. */
export function loadAhead(app: App) {
  const auth = useAuthStore()
  const start = () => {
    // By itself the browser asks for them when the first text stands, and the text jumps when they come.
    void document.fonts.load('1em "Golos Text Variable"', letters).catch(() => {})
    void loadMarkdown() // for the banners, which the first page waits for
    void Promise.allSettled([load('default', app), import('../routing/pages'), import('../routing/account')])
      // Whoever signs out is out at once, also where the connection has just gone.
      .then(() => Promise.allSettled([sources.logout(), import('@/session/SignOutPage.vue')]))
  }
  auth.subscribe(AuthEvent.Login, start)
  void auth.isAuthorized().then((isAuthorized) => isAuthorized && start())
}
