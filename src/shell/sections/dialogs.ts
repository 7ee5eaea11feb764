import { defineAsyncComponent, type Component } from 'vue'
import { sections } from './sections'

type LazyComponent = () => Promise<Component | { default: Component }>

const loaders: Record<string, LazyComponent | undefined> = Object.assign(
  { openUnblockIpModal: () => import('@/session/blockedIp/UnblockIpModal.vue') },
  ...sections.map(({ bannerDialogs }) => bannerDialogs),
)

/** Whether anybody has registered a dialog under this action name (`bannerDialogs` of a section). */
export const hasDialog = (name: string) => Object.hasOwn(loaders, name)

const components = new Map<string, Component>()

/** The dialog's content, loaded when it is first shown. */
export function dialogContent(name: string) {
  const load = hasDialog(name) && loaders[name]
  if (load && !components.has(name)) components.set(name, defineAsyncComponent(load as () => Promise<Component>))
  return components.get(name)
}

/** Widths by which a dialog differs from the usual 500 px. */
export const dialogWidths: Record<string, number> = {
  openUnblockIpModal: 700,
  openPromisedPayModal: 450,
  openMysqlMaxSizeModal: 700,
}
/** Is a dialog by itself, takes `v-model` and stays when it is closed: the customer goes on where he was. */
export const hasOwnFrame = (name: string) => name === 'openNewYearPromoModal'

/** Covers the whole page and is closed from inside alone. Its heading has the id "full-page-heading". */
export const isFullPage = (name: string) => name === 'openFreeHostingPromoModal'
