import {
  computed,
  effectScope,
  shallowRef,
  toValue,
  watch,
  type App,
  type MaybeRefOrGetter,
  type Ref,
  type Directive,
} from 'vue'
import { vClickOutside } from './clickOutside'
import { layersKey, themeKey } from './context'
import { vIntersect } from './intersect'
import { vRipple } from './ripple'
import { emptyTheme, mergeThemes, rootThemeVars, type KitTheme } from './theme'
import { tokenStyles } from './themes'

export type ColorScheme = 'light' | 'dark'

interface UiKitOptions {
  theme?: MaybeRefOrGetter<KitTheme>
  layers?: MaybeRefOrGetter<(KitTheme | undefined)[]>
  /** A theme laid over all others. */
  override?: MaybeRefOrGetter<KitTheme | undefined>
  colorScheme?: ColorScheme
  /** false: leaves the application's directives alone. */
  directives?: boolean
  /** false: writes nothing on the page's root element. */
  root?: boolean
}

const colorSchemeKey = Symbol.for('zui:color-scheme')

export function provideColorScheme(app: App, scheme: ColorScheme = 'light') {
  const colorScheme = shallowRef(scheme)
  app.provide(colorSchemeKey, colorScheme)
  watch(colorScheme, (value) => document.documentElement.setAttribute('data-color-scheme', value), { immediate: true })
  return colorScheme
}

/** Keeps the root element's inline variables equal to what the theme changes. */
function writeRoot(theme: Readonly<Ref<KitTheme>>) {
  const root = document.documentElement
  let written: string[] = []
  watch(
    theme,
    (value) => {
      const vars = rootThemeVars(value)
      written.filter((name) => !(name in vars)).forEach((name) => root.style.removeProperty(name))
      Object.entries(vars).forEach(([name, text]) => root.style.setProperty(name, text))
      written = Object.keys(vars)
      root.setAttribute('data-zui-theme', value.name ?? '')
    },
    { immediate: true },
  )
}

function addTokenStyles() {
  const id = 'zui-tokens'
  if (document.getElementById(id)) return
  const style = Object.assign(document.createElement('style'), { id, textContent: tokenStyles() })
  document.head.append(style)
}

export function createUiKit(options: UiKitOptions = {}) {
  const layers = computed(() =>
    [...(toValue(options.layers) ?? []), toValue(options.override)].filter((layer) => layer !== undefined),
  )
  const theme = computed(() => mergeThemes(toValue(options.theme) ?? emptyTheme, ...layers.value))

  function install(app: App) {
    app.provide(themeKey, theme)
    app.provide(layersKey, layers)
    if (options.directives !== false)
      for (const [name, directive] of Object.entries<Directive>({
        'click-outside': vClickOutside,
        intersect: vIntersect,
        ripple: vRipple,
      }))
        if (!app.directive(name)) app.directive(name, directive)
    const scope = effectScope(true)
    scope.run(() => {
      addTokenStyles()
      provideColorScheme(app, options.colorScheme)
      if (options.root !== false) writeRoot(theme)
    })
    app.onUnmount(() => scope.stop())
  }
  return { install, theme, layers }
}
