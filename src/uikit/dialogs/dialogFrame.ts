/** What a dialog's frame (AdaptiveModal) and its content know of each other. */
import { inject, provide, shallowReactive, useId, type InjectionKey } from 'vue'
import { allBuilt } from '../browser/turns'

interface DialogFrame {
  /** The id of the heading by which the dialog is named. */
  readonly heading: string
  /** The id of the words that are read aloud as it opens: those that its button answers. */
  question?: string
  /** The content's own wish, in px. */
  width?: number
  /** When the content came up, by the clock of events; -Infinity once the customer has typed in it. */
  shownAt: number
  /** It may be closed while it sends. */
  isInterruptible: boolean
  /** Neither Escape, nor a click beside it, nor "back" closes it now. */
  readonly isHeld: boolean
  /** Nor does its cross. */
  readonly isShut: boolean
  /** Until the release that it returns, only its own buttons and its cross close it. `shuts`: for a while not even the cross. */
  hold(shuts?: boolean): () => void
  close(): void
}

/** In ms. After that nobody may answer any more: what comes of it is told as on a page that was left. */
const longestShut = 10_000

const frameKey: InjectionKey<DialogFrame> = Symbol('dialog frame')

export function provideDialogFrame(close: () => void) {
  /** Each with whether it shuts the cross, too. */
  const holds = shallowReactive(new Map<symbol, boolean>())
  const frame: DialogFrame = shallowReactive({
    heading: useId(),
    isInterruptible: false,
    shownAt: 0,
    get isHeld() {
      return holds.size > 0 && !frame.isInterruptible
    },
    get isShut() {
      return frame.isHeld && [...holds.values()].includes(true)
    },
    hold(shuts = false) {
      const own = Symbol()
      holds.set(own, shuts)
      setTimeout(() => holds.has(own) && holds.set(own, false), longestShut)
      return () => void holds.delete(own)
    },
    close,
  })
  provide(frameKey, frame)
  return frame
}

/** The dialog that a component stands in, if any. */
export const useDialogFrame = () => inject(frameKey, undefined)

/** For content that does without DialogCard: `<h2 :id="heading">`. */
export const useDialogHeading = () => useDialogFrame()?.heading

/** The keyboard begins at what is marked with `autofocus`, once the dialog stands and its content is there. */
export async function focusContent(heading: string | undefined) {
  await allBuilt()
  const dialog = heading && document.getElementById(heading)?.closest('.v-overlay__content')
  if (!dialog) return
  const { activeElement } = document
  const isFree = activeElement === dialog || activeElement?.matches('[tabindex="-1"]')
  if (!isFree && dialog.contains(activeElement)) return // the customer was quicker
  dialog.querySelector<HTMLElement>('[autofocus]:not(:disabled)')?.focus({ preventScroll: true })
}
