import type { PropType } from 'vue'
import { classProp, optionalFlag } from './dialogProps'
import { dimensionProps } from './styles'

/** What menus and tooltips have in common. */
export const popoverProps = {
  modelValue: optionalFlag,
  /** An element outside of the slot "activator". */
  activator: Object as PropType<HTMLElement>,
  activatorProps: Object as PropType<Record<string, unknown>>,
  /** Side and alignment: "bottom right", "top end". */
  location: String,
  /** Distance from the activator in px. */
  offset: [Number, String],
  openOnClick: optionalFlag,
  openOnHover: optionalFlag,
  openOnFocus: optionalFlag,
  openDelay: [Number, String],
  closeDelay: [Number, String],
  disabled: Boolean,
  zIndex: [Number, String],
  eager: Boolean,
  contentClass: classProp,
  contentProps: Object as PropType<Record<string, unknown>>,
  id: String,
  ...dimensionProps,
}
