import type { PropType } from 'vue'
import { dimensionProps } from './styles'
import type { ClassValue } from './theme'

/** A flag whose absence can be told from false. */
export const optionalFlag = { type: Boolean, default: undefined }

/** A number, also as an attribute's text. */
export const numeric = [Number, String]

export const classProp = { type: [String, Array, Object] as PropType<ClassValue>, default: undefined }

export const dialogProps = {
  modelValue: optionalFlag,
  /** Escape, a press outside and "back" do not close it; it bounces instead. */
  persistent: Boolean,
  /** false: none; a text: its colour. */
  scrim: { type: [Boolean, String], default: true },
  opacity: [Number, String],
  zIndex: { type: [Number, String], default: 2400 },
  fullscreen: Boolean,
  /** The text part of a card inside scrolls on its own. */
  scrollable: Boolean,
  /** A bottom sheet that doesn't take the full width. */
  inset: Boolean,
  closeOnBack: { type: Boolean, default: true },
  noClickAnimation: Boolean,
  disabled: Boolean,
  /** The content stays mounted while closed. */
  eager: Boolean,
  contentClass: classProp,
  contentProps: Object as PropType<Record<string, unknown>>,
  ...dimensionProps,
}
