import { shallowReactive, type App, type Component } from 'vue'
import type { RouteMeta } from 'vue-router'
import { landed } from './landing'
import { router } from './router'

export type LayoutName = NonNullable<RouteMeta['layout']>

const sources: Record<LayoutName, () => Promise<Component>> = {
  default: landed('shell/layouts/DefaultLayout.vue'),
  login: landed('shell/layouts/LoginLayout.vue'),
  logout: landed('shell/layouts/LogoutLayout.vue'),
}

/** The layouts loaded so far. */
export const layouts = shallowReactive<Partial<Record<LayoutName, Component>>>({})

const widgetSet = import.meta.glob<{ installWidgetSet(app: App): Promise<unknown> }>('/src/uikit/widgets.ts')

/** A page appears together with its layout. The widget set comes with the signed-in one, so the sign-in stays light. */
export function loadLayouts(app: App) {
  router.beforeResolve(async (to) => {
    const name = to.meta.layout ?? 'default'
    if (layouts[name]) return
    const [layout] = await Promise.all([
      sources[name](),
      name === 'default' && widgetSet['/src/uikit/widgets.ts']?.().then((module) => module.installWidgetSet(app)),
    ])
    layouts[name] = layout
  })
}
