/** What Vue accepts as `class`. */
export type ClassValue = string | false | null | undefined | readonly ClassValue[] | Record<string, unknown>

interface ClassContext {
  block: string
  part: string
  /** The component's props after the theme's defaults. */
  props: Record<string, unknown>
  theme: KitTheme
  /** What the part carries without this function. */
  base?: ClassValue
}
export type ClassFunction = (context: ClassContext) => ClassValue
type PartClass = ClassValue | ClassFunction

interface ComponentTheme {
  class?: Record<string, PartClass>
  defaults?: Record<string, Record<string, unknown>>
}

type Tokens = Record<string, string | number>

/** How the kit looks: values of the style tokens, classes and default props of every part of its components. */
export interface KitTheme {
  name?: string
  /** Begins every base class; "zui-" when absent, false for no base classes at all. */
  prefix?: string | false
  rootClass?: ClassValue
  /** By the names of their CSS variables, with or without the leading "--": "zui-radius-base". */
  tokens?: Tokens
  tokensDark?: Tokens
  components?: Record<string, ComponentTheme>
  extra?: Record<string, unknown>
  display?: { thresholds?: Record<string, number>; mobileBreakpoint?: string | number }
}

export const emptyTheme: KitTheme = { name: 'empty', prefix: 'zui-' }

export function mergeClassValue(earlier: PartClass, later: PartClass): PartClass {
  if (later == null) return earlier
  if (earlier == null) return later
  if (typeof later === 'function')
    return (context) => later({ ...context, base: typeof earlier === 'function' ? earlier(context) : earlier })
  if (typeof earlier === 'function') return (context) => [earlier(context), later]
  return [earlier, later]
}

/** Merges two maps that may be absent; keys of both go through `combine`. */
function mergeMaps<Value>(
  earlier: Record<string, Value> | undefined,
  later: Record<string, Value> | undefined,
  combine: (earlier: Value, later: Value) => Value = (_, value) => value,
) {
  if (!earlier || !later) return later ?? earlier
  const merged = { ...earlier }
  for (const [key, value] of Object.entries(later))
    merged[key] = Object.hasOwn(earlier, key) ? combine(earlier[key]!, value) : value
  return merged
}

/** Leaves out what is absent, so that a merged record has no empty entries. */
const present = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields

export const mergeComponentTheme = (earlier: ComponentTheme, later: ComponentTheme): ComponentTheme =>
  present({
    ...earlier,
    class: mergeMaps(earlier.class, later.class, mergeClassValue),
    defaults: mergeMaps(earlier.defaults, later.defaults, (own, added) => ({ ...own, ...added })),
  })

const mergeTwo = (earlier: KitTheme, layer: KitTheme): KitTheme =>
  present({
    ...earlier,
    ...present(layer),
    rootClass: layer.rootClass ? [earlier.rootClass, layer.rootClass].filter(Boolean) : earlier.rootClass,
    tokens: mergeMaps(earlier.tokens, layer.tokens),
    extra: mergeMaps(earlier.extra, layer.extra),
    components: mergeMaps(earlier.components, layer.components, mergeComponentTheme),
    display:
      earlier.display || layer.display
        ? present({
            ...earlier.display,
            ...layer.display,
            thresholds: mergeMaps(earlier.display?.thresholds, layer.display?.thresholds),
          })
        : undefined,
  })

export const mergeThemes = (base: KitTheme, ...layers: (KitTheme | undefined)[]): KitTheme =>
  layers.filter((layer) => layer !== undefined).reduce(mergeTwo, base)

const registry = new Map<string | undefined, KitTheme>()

/** Makes a theme's tokens known as the ones that the stylesheet holds for its name. */
export const registerTheme = (theme: KitTheme) => void registry.set(theme.name, theme)
export const registeredThemes = () => registry.values()

const asVariable = (token: string) => (token.startsWith('--') ? token : `--${token}`)

export const themeTokensToVars = ({ tokens = {} }: KitTheme) =>
  Object.fromEntries(Object.entries(tokens).map(([token, value]) => [asVariable(token), String(value)]))

export const themeVars = (theme: KitTheme, dark = false) =>
  themeTokensToVars(dark ? { tokens: { ...theme.tokens, ...theme.tokensDark } } : theme)

/** The variables in which a theme departs from the stylesheet's values for the theme of its name. */
export function themeTokenDiff(theme: KitTheme, dark = false) {
  const vars = themeVars(theme, dark)
  const builtIn = registry.get(theme.name)
  if (!builtIn) return vars
  const known = themeVars(builtIn, dark)
  return Object.fromEntries(Object.entries(vars).filter(([name, value]) => known[name] !== value))
}

export const rootThemeVars = (theme: KitTheme) => themeTokenDiff(theme)

/** The classes of one part of a component: its base class and what the theme adds. */
export function uiKitClass(theme: KitTheme, block: string, part: string, props: Record<string, unknown>): ClassValue {
  const prefix = theme.prefix ?? 'zui-'
  const base = prefix === false ? undefined : `${prefix}${block}${part === 'root' ? '' : `__${part}`}`
  const added = theme.components?.[block]?.class?.[part]
  if (added == null) return base
  const extra = typeof added === 'function' ? added({ block, part, props, theme, base }) : added
  return base === undefined ? extra : [base, extra]
}

export const uiKitDefaults = (theme: KitTheme, block: string, part: string) =>
  theme.components?.[block]?.defaults?.[part]
