/*
 * Turns look props such as elevation, size, corner radius and colour name into CSS values, largely
 * by looking them up in tables built once on loading. It also has the helpers that part a field's
 * attributes, wrap values as lists and compare them deeply. The functions keep no state between
 * calls. A name missing from its table is not an error: a colour passes through as it is, and a
 * radius gives no style.
 */
import type { CSSProperties } from 'vue'

/** Offset down, blur and spread of the three shadows of each level, as Material Design publishes them. */
const shadows: Record<'umbra' | 'penumbra' | 'ambient', string[]> = {
  umbra:
    '0 0 0|2 1 -1|3 1 -2|3 3 -2|2 4 -1|3 5 -1|3 5 -1|4 5 -2|5 5 -3|5 6 -3|6 6 -3|6 7 -4|7 8 -4|7 8 -4|7 9 -4|8 9 -5|8 10 -5|8 11 -5|9 11 -5|9 12 -6|10 13 -6|10 13 -6|10 14 -6|11 14 -7|11 15 -7'.split(
      '|',
    ),
  penumbra:
    '0 0 0|1 1 0|2 2 0|3 4 0|4 5 0|5 8 0|6 10 0|7 10 1|8 10 1|9 12 1|10 14 1|11 15 1|12 17 2|13 19 2|14 21 2|15 22 2|16 24 2|17 26 2|18 28 2|19 29 2|20 31 3|21 33 3|22 35 3|23 36 3|24 38 3'.split(
      '|',
    ),
  ambient:
    '0 0 0|1 3 0|1 5 0|1 8 0|1 10 0|1 14 0|1 18 0|2 16 1|3 14 2|3 16 2|4 18 3|4 20 3|5 22 4|5 24 4|5 26 4|6 28 5|6 30 5|6 32 5|7 34 6|7 36 6|8 38 7|8 40 7|8 42 7|9 44 8|9 46 8'.split(
      '|',
    ),
}
/**
 * Strength of the fallback shadow colours, used where the theme sets no `--zui-shadow-` variable.
 */
const opacity = { umbra: 0.2, penumbra: 0.14, ambient: 0.12 }

/** The shadow of an elevation level, 0 to 24. */
export function elevationShadow(level: number | string) {
  // `|| 0` catches the NaN of a text such as 'abc', which `Math.min` and `Math.max` would pass on.
  // The result must stay within 0 to 24, since each table has 25 entries.
  const index = Math.min(24, Math.max(0, Math.round(Number(level)) || 0))
  return (['umbra', 'penumbra', 'ambient'] as const)
    .map((name) => {
      // The pattern takes the minus sign along, so `2 1 -1` becomes `2px 1px -1px`. The 0 put in
      // front below is the sideways offset.
      const lengths = shadows[name][index]!.replace(/-?\d+/g, (length) => (length === '0' ? '0' : `${length}px`))
      return `0 ${lengths} var(--zui-shadow-${name}, rgba(0, 0, 0, ${opacity[name]}))`
    })
    .join(', ')
}

/**
 * Any number passes, but a string must be plain digits with an optional fraction: '12.5' does,
 * '-3' and '50%' do not.
 */
const isDecimal = (value: string | number) => typeof value === 'number' || /^\d+(\.\d+)?$/.test(value)

const size = [String, Number]
/** For `defineProps`; in `buildDimensionStyles` a bare number means pixels. */
export const dimensionProps = {
  width: size,
  height: size,
  minWidth: size,
  maxWidth: size,
  minHeight: size,
  maxHeight: size,
}
type DimensionProps = Partial<Record<keyof typeof dimensionProps, string | number>>

const dimensions = {
  width: 'width',
  height: 'height',
  minWidth: 'min-width',
  maxWidth: 'max-width',
  minHeight: 'min-height',
  maxHeight: 'max-height',
} as const

export type StyleRecord = Record<string, string>

/** Sizes as inline styles; a bare number means pixels. */
export const buildDimensionStyles = (props: DimensionProps): StyleRecord =>
  Object.fromEntries(
    Object.entries(dimensions).flatMap(([name, style]) => {
      const value = props[name as keyof DimensionProps]
      // A size of 0 is kept as `0px`; `null`, `undefined` and the empty string leave the property
      // out.
      return value == null || value === '' ? [] : [[style, isDecimal(value) ? `${value}px` : String(value)]]
    }),
  )

export const styleOrNothing = (style: StyleRecord) => (Object.keys(style).length ? style : undefined)
/**
 * Made for spreading: without styles the result has no `style` key, so it cannot overwrite one set
 * earlier.
 */
export const toStyleBinding = (style?: StyleRecord) => (style && styleOrNothing(style) ? { style } : {})

const radii: Record<string, string> = { '0': '0', sm: '2px', lg: '8px', xl: '24px', pill: '9999px', circle: '50%' }

export function radiusStyle(rounded: boolean | string | number | undefined): CSSProperties | undefined {
  if (rounded === undefined || rounded === false) return undefined
  if (rounded === true || rounded === '') return { borderRadius: 'var(--zui-radius-base, 4px)' }
  // The table comes first, so 0 gives `0` and not `0px`; 6 is not in it and becomes `6px`. A text
  // that is neither a known name nor a bare number, such as 'md', ends as `undefined`.
  const borderRadius = radii[rounded] ?? (isDecimal(rounded) ? `${rounded}px` : undefined)
  return borderRadius === undefined ? undefined : { borderRadius }
}

/** Colour names of the kit: the colour and the text colour on it. */
const named = (name: string) => [`var(--zui-color-${name})`, `var(--zui-color-on-${name}, #fff)`]
/**
 * Text on these falls back to the theme's `on-surface` colour, not to white as with `named`.
 */
const area = (name: string) => [
  `var(--zui-color-${name})`,
  `var(--zui-color-on-${name}-fill, var(--zui-color-on-surface))`,
]
const dimmed = (name: string) => [`var(--zui-color-${name})`, '#000']
/**
 * Each pair is the colour, then the text colour on it. `danger` is a second name for `error`, and
 * `currentColor` has no text colour.
 */
const colors: Record<string, (string | undefined)[]> = {
  primary: named('primary'),
  secondary: named('secondary'),
  tertiary: named('tertiary'),
  success: named('success'),
  warning: named('warning'),
  error: named('error'),
  danger: named('error'),
  info: named('info'),
  surface: area('surface'),
  background: area('background'),
  'info-dimmed': dimmed('info-dimmed'),
  'success-dimmed': dimmed('success-dimmed'),
  'warning-dimmed': dimmed('warning-dimmed'),
  'error-dimmed': dimmed('error-dimmed'),
  'light-grey': dimmed('surface-variant'),
  'rich-grey': ['var(--zui-color-rich-grey, #334155)', '#fff'],
  currentColor: ['currentColor', undefined],
}

/** A colour name or any CSS colour as a CSS value. */
export const colorTokenValue = (color?: string) => (color && Object.hasOwn(colors, color) ? colors[color]![0] : color)
/**
 * Callers must be ready for `undefined`, which any colour outside the table gives. `Object.hasOwn`
 * keeps a name such as 'constructor' from matching an inherited member.
 */
export const onColorTokenValue = (color?: string) =>
  color && Object.hasOwn(colors, color) ? colors[color]![1] : undefined

/** Events of the element itself: their listeners stay on a field's root element. */
const elementEvents = new Set(
  (
    'auxclick change click contextmenu copy cut dblclick focusin focusout input keydown keypress keyup mousedown ' +
    'mousemove mouseout mouseover mouseup paste pointercancel pointerdown pointerenter pointerleave pointermove ' +
    'pointerout pointerover pointerup touchcancel touchend touchmove touchstart wheel'
  ).split(' '),
)

type Attrs = Record<string, unknown>

/** Parts a field's attributes between its root element and the input inside. */
export function splitInputAttrs(attrs: Attrs): [root: Attrs, input: Attrs] {
  const root: Attrs = {}
  const input: Attrs = {}
  for (const [name, value] of Object.entries(attrs)) {
    // `on` must be followed by something other than a small letter, so an attribute named `once`
    // is not taken for a listener.
    const isListener = /^on[^a-z]/.test(name)
    const isForRoot = ['class', 'style', 'id', 'inert'].includes(name) || name.startsWith('data-')
    if (isListener || isForRoot) root[name] = value
    // A listener always stays on the root and goes to the input as well unless its event is in
    // `elementEvents`. Those events bubble from the input to the root, so a listener on both would
    // run twice.
    if (isListener ? !elementEvents.has(name.slice(2).toLowerCase()) : !isForRoot) input[name] = value
  }
  return [root, input]
}

/**
 * An array is returned as it is, not copied, so callers must not change the result in place.
 */
export const asList = <Item>(value: Item | readonly Item[] | null | undefined): Item[] =>
  value == null ? [] : Array.isArray(value) ? (value as Item[]) : [value as Item]

export function deepEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true
  // Two dates with different times must be told apart here, as both have no keys and would match
  // below.
  if (a instanceof Date && b instanceof Date && a.getTime() !== b.getTime()) return false
  // `typeof null` is 'object', hence the extra check before the keys are read.
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false
  const keys = Object.keys(a)
  // The counts are compared because walking the keys of `a` alone would miss extra ones in `b`.
  // Arrays take the same path, with their indexes as keys.
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => deepEqual((a as Record<string, unknown>)[key], (b as Record<string, unknown>)[key]))
  )
}
