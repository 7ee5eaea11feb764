/*
 * Extends the shared selection control props with an indeterminate state and a default icon for
 * each of three states.
 */
import { optionalFlag } from './dialogProps'
import { selectionControlProps } from './selectionControl'

export const checkboxBtnProps = {
  ...selectionControlProps,
  indeterminate: optionalFlag,
  indeterminateIcon: { type: String, default: '$checkboxIndeterminate' },
  falseIcon: { type: String, default: '$checkboxOff' },
  trueIcon: { type: String, default: '$checkboxOn' },
}
