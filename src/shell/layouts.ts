import { shallowReactive, type App, type Component } from 'vue'
import type { RouteLocationNormalized, RouteMeta } from 'vue-router'
import { loadTexts, type TextSource } from '@/core/i18n'
import { useAuthStore } from '@/session/auth'
import { installWidgetSet } from '@/uikit/widgets'
import { router } from './router'

export type LayoutName = NonNullable<RouteMeta['layout']>

const sources: Record<LayoutName, () => Promise<Component | { default: Component }>> = {
  default: () => import('./layouts/DefaultLayout.vue'),
  login: () => import('./layouts/LoginLayout.vue'),
  logout: () => import('./layouts/LogoutLayout.vue'),
}

/** The layouts loaded so far. */
export const layouts = shallowReactive<Partial<Record<LayoutName, Component>>>({})

const texts = Object.values(import.meta.glob('/src/shell/**/en.json')) as TextSource[]
export const loadShellTexts = () => loadTexts(...texts)

async function load(name: LayoutName, app: App) {
  const isSignedIn = name === 'default'
  const [layout] = await Promise.all([
    sources[name](),
    isSignedIn && installWidgetSet(app),
    isSignedIn && loadShellTexts(),
  ])
  layouts[name] = 'default' in layout ? layout.default : layout
}

/** A page appears together with its layout. What only signed-in customers see loads with theirs. */
export function loadLayouts(app: App) {
  const layoutOf = (to: RouteLocationNormalized) => to.meta.layout ?? 'default'
  // The signed-in layout is already on its way while the guards ask for the account.
  router.beforeEach(async (to) => {
    const name = layoutOf(to)
    if (!layouts[name] && (await useAuthStore().isAuthorized())) load(name, app).catch(() => {})
  })
  router.beforeResolve(async (to) => {
    const name = layoutOf(to)
    if (!layouts[name]) await load(name, app)
  })
}
