import {
  camelize,
  computed,
  getCurrentInstance,
  inject,
  provide,
  reactive,
  shallowRef,
  type InjectionKey,
  type Ref,
} from 'vue'
import './base.css'
import { emptyTheme, uiKitClass, uiKitDefaults, type ClassValue, type KitTheme } from './theme'

export const themeKey: InjectionKey<Readonly<Ref<KitTheme>>> = Symbol('zorun-uikit-theme')
export const layersKey: InjectionKey<Readonly<Ref<KitTheme[]>>> = Symbol('zorun-uikit-layers')

/** The theme of the nearest scope. */
export const useUiKitTheme = () => inject(themeKey, () => shallowRef(emptyTheme), true)
export const useUiKitLayers = () => inject(layersKey, () => shallowRef([]), true)
export const provideUiKitTheme = (theme: Readonly<Ref<KitTheme>>) => provide(themeKey, theme)

/** A component's props with the theme's defaults for what its caller left absent, and the classes of that part. */
export function useKitComponent<Props extends object>(block: string, part: string, props: () => Props) {
  const theme = useUiKitTheme()
  const instance = getCurrentInstance()
  // Vue turns an absent flag into false, so only the caller's own list tells what was left out.
  const isGiven = (name: string) =>
    Object.entries(instance?.vnode.props ?? {}).some(([key, value]) => value !== undefined && camelize(key) === name)
  const resolved = computed<Props>(() => {
    const own = { ...props() } as Record<string, unknown>
    for (const [name, value] of Object.entries(uiKitDefaults(theme.value, block, part) ?? {})) {
      const isDerived = own[name] !== undefined && own[name] !== instance?.props[name]
      if (!isDerived && !isGiven(name)) own[name] = value
    }
    return own as Props
  })
  const className = computed<ClassValue>(() =>
    uiKitClass(theme.value, block, part, resolved.value as Record<string, unknown>),
  )
  return reactive({ props: resolved, class: className }) as { readonly props: Props; readonly class: ClassValue }
}
