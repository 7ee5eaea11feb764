/** Pages and layouts whose files are still on their way; each line goes when its file is there. */
import { defineComponent, h, type Component } from 'vue'

const files = import.meta.glob<{ default: Component }>(['/src/shell/layouts/*.vue', '/src/shell/main/MainPage.vue'])

export const landed = (path: string) => (): Promise<Component> => {
  const load = files[`/src/${path}`]
  if (load) return load().then((module) => module.default)
  return Promise.resolve(
    defineComponent(
      (_, { slots }) =>
        () =>
          slots.default?.() ?? h('main', path),
    ),
  )
}

interface Banners {
  useBannerStore(): { ensureBanners(): Promise<unknown>; ensureClosedBanners(): Promise<unknown> }
}
const bannerStores = import.meta.glob<Banners>('/src/shell/banners/store.ts')
export const loadBannerStore = async () => {
  const store = await Object.values(bannerStores)[0]?.()
  return store?.useBannerStore() ?? { ensureBanners: async () => {}, ensureClosedBanners: async () => {} }
}
