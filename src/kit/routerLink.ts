import { getCurrentInstance, type Component } from 'vue'

/** The application's link component, absent without a router. */
export const findRouterLink = (): Component | undefined =>
  getCurrentInstance()?.appContext.components.RouterLink as Component | undefined
