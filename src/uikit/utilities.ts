/** Small functions that many screens share. */
import { t } from '@/core/text/i18n'
import { showNotification } from './feedback/notifications'

/** Cuts the middle out of a long name, so that its beginning and its extension stay readable. */
export function shortenFileName(name: string, long = false) {
  const limit = long ? 55 : 30
  const dot = name.lastIndexOf('.')
  const tail = name.slice(dot < 0 ? -2 : Math.max(dot - 1, 0))
  return name.length > limit && tail.length <= 7 ? `${name.slice(0, limit - tail.length - 3)}...${tail}` : name
}

type Easing = (progress: number) => number

const easings = {
  linear: (t) => t,
  easeIn: (t) => t ** 1.675,
  easeOut: (t) => 1 - (1 - t) ** 1.675,
  easeInOut: (t) => (Math.sin((t - 0.5) * Math.PI) + 1) / 2,
} satisfies Record<string, Easing>

/** Calls `step` with 0 to 1 on every animation frame, then `onDone`. The returned function stops it for good. */
export function animateProgress(
  step: (progress: number) => void,
  duration = 1000,
  onDone = () => {},
  easing: keyof typeof easings | Easing = 'linear',
) {
  const ease = typeof easing === 'function' ? easing : (easings[easing] ?? easings.linear)
  const start = performance.now()
  const advance = (now: number) => {
    // The first frame's time may lie before the call.
    const progress = duration > 0 ? Math.min(Math.max((now - start) / duration, 0), 1) : 1
    if (progress < 1) frame = requestAnimationFrame(advance)
    step(ease(progress))
    if (progress === 1) onDone()
  }
  let frame = requestAnimationFrame(advance)
  return () => cancelAnimationFrame(frame)
}

/** For ids that travel in the address, which servers cut at some 8 kB: `[1, 2, 3]` in parts of 2 is `[[1, 2], [3]]`. */
export const inParts = <Item>(items: Item[], most: number) =>
  Array.from({ length: Math.ceil(items.length / most) }, (_, part) => items.slice(part * most, (part + 1) * most))

export const normalizeArray = <Item>(value: Item | Item[]) => (Array.isArray(value) ? value : [value])

export const sleep = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

/** The copying function tells in a toast whether the text is in the clipboard now, and gives that to its caller. */
export const useCopyToClipboard = () => async (text: string, message?: string, failure?: string) => {
  if (!text) return false
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    const words = failure ?? t('При операции копирования произошла ошибка. Попробуйте еще раз')
    showNotification({ type: 'error', message: words })
    return false
  }
  showNotification({ type: 'success', message: message ?? t('Скопировано в буфер обмена') })
  return true
}

/** -1, 0 or 1; "8.10" is newer than "8.9". */
export function compareVersions(first: string, second: string) {
  const [one, other] = [first, second].map((version) => version.split('.').map((part) => parseInt(part, 10) || 0))
  for (let place = 0; place < Math.max(one!.length, other!.length); place++) {
    const difference = (one![place] ?? 0) - (other![place] ?? 0)
    if (difference) return Math.sign(difference)
  }
  return 0
}

export const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** Four characters that tell things on one page apart. No secret. */
export const generateRandomId = () =>
  Math.floor(Math.random() * 36 ** 4)
    .toString(36)
    .padStart(4, '0')
