import { colorTokenValue, onColorTokenValue, type StyleRecord } from './styles'

export interface FieldLook {
  color?: string
  baseColor?: string
  bgColor?: string
  size?: string
  density?: string
  rounded?: boolean | number | string
}

const mixed = (color: string, share: string) => `color-mix(in srgb, ${color} ${share}, transparent)`
const emphasis = 'calc(var(--zui-high-emphasis-opacity, 0.87) * 100%)'

function radiusOf(rounded: FieldLook['rounded']) {
  if (rounded === true) return '9999px'
  if (rounded === undefined || rounded === false) return undefined
  return /^\d+(\.\d+)?$/.test(String(rounded)) ? `${rounded}px` : String(rounded)
}

/** A field's colours and size as the CSS variables that its style sheet reads. */
export function fieldColorVariables(look: FieldLook): StyleRecord {
  const border = colorTokenValue(look.baseColor)
  const onBackground = onColorTokenValue(look.bgColor)
  const values = {
    'focus-border': colorTokenValue(look.color),
    border: border && mixed(border, '50%'),
    'hover-border': border && mixed(border, emphasis),
    background: colorTokenValue(look.bgColor),
    foreground: onBackground && `var(--zui-field-filled-foreground, ${mixed(onBackground, emphasis)})`,
    height: look.density === 'comfortable' && !look.size ? '48px' : undefined,
    radius: radiusOf(look.rounded),
  }
  return Object.fromEntries(
    Object.entries(values).flatMap(([name, value]) => (value ? [[`--zui-input-${name}`, value]] : [])),
  )
}
