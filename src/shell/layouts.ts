import { shallowReactive, type App, type Component } from 'vue'
import type { RouteMeta } from 'vue-router'
import { loadTexts, type TextSource } from '@/core/i18n'
import { installWidgetSet } from '@/uikit/widgets'
import { landed } from './landing'
import { router } from './router'

export type LayoutName = NonNullable<RouteMeta['layout']>

const sources: Record<LayoutName, () => Promise<Component | { default: Component }>> = {
  default: landed('shell/layouts/DefaultLayout.vue'),
  login: () => import('./layouts/LoginLayout.vue'),
  logout: () => import('./layouts/LogoutLayout.vue'),
}

/** The layouts loaded so far. */
export const layouts = shallowReactive<Partial<Record<LayoutName, Component>>>({})

const texts = Object.values(import.meta.glob('/src/shell/**/en.json')) as TextSource[]
export const loadShellTexts = () => loadTexts(...texts)

/** A page appears together with its layout. What only signed-in customers see loads with theirs. */
export function loadLayouts(app: App) {
  router.beforeResolve(async (to) => {
    const name = to.meta.layout ?? 'default'
    if (layouts[name]) return
    const isSignedIn = name === 'default'
    const [layout] = await Promise.all([
      sources[name](),
      isSignedIn && installWidgetSet(app),
      isSignedIn && loadShellTexts(),
    ])
    layouts[name] = 'default' in layout ? layout.default : layout
  })
}
