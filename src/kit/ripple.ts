/*
 * Draws a wave inside an element when it is pressed. `mounted` stores the parsed options and the
 * listeners in `hosts`; a press appends a container with a wave, and a release, a leave or a blur
 * begins its removal. What is known of a running wave sits in its classes and data attributes, so
 * `hideRipple` finds it by querying the host. `showRipple` does nothing for an element that has no
 * entry in `hosts`.
 */
import type { DirectiveBinding, ObjectDirective } from 'vue'
import './ripple.css'

export type RippleValue = boolean | { center?: boolean; class?: string; keys?: string[] } | undefined
type Modifier = 'center' | 'circle' | 'stop'

interface RippleOptions {
  enabled: boolean
  centered: boolean
  circle: boolean
  class?: string
  keys: string[]
}

/**
 * The listeners are kept because `removeEventListener` needs the very same functions.
 */
const hosts = new WeakMap<HTMLElement, { options: RippleOptions; listeners: [string, (event: Event) => void][] }>()

/**
 * An absent value means enabled, so the bare directive works, while `false` turns the wave off.
 */
function readOptions({ value, modifiers }: DirectiveBinding<RippleValue, Modifier>): RippleOptions {
  const given = typeof value === 'object' ? value : {}
  return {
    enabled: value === undefined || !!value,
    centered: !!(modifiers.center || given.center),
    circle: !!modifiers.circle,
    class: given.class,
    keys: given.keys ?? ['Enter', ' '],
  }
}

/** Where a wave starts, where it ends and how large it is. */
export function rippleGeometry(event: Event | undefined, host: HTMLElement) {
  const { centered: alwaysCentered, circle } = hosts.get(host)?.options ?? { centered: false, circle: false }
  const { left, top, width, height } = host.getBoundingClientRect()
  // A key press, or no event at all, has no position, and the wave is then centred.
  const pointer = event instanceof MouseEvent ? { x: event.clientX - left, y: event.clientY - top } : undefined
  const centered = alwaysCentered || !pointer
  // Half the diagonal, so that a centred wave reaches the corners: a host of 30 by 40 px gives 25.
  let radius = Math.hypot(width, height) / 2
  if (circle) {
    radius = width / 2
    // A press off the centre enlarges the circle by a quarter of its distance: in a 40 px circle
    // pressed at its right edge, 20 + 20 / 4 = 25.
    if (!centered) radius += Math.hypot(pointer!.x - radius, pointer!.y - radius) / 4
  }
  // The top left corner of the full-sized wave, not its middle: width 30 and radius 25 give x =
  // -10.
  const center = { x: (width - 2 * radius) / 2, y: (height - 2 * radius) / 2 }
  const start = centered ? center : { x: pointer!.x - radius, y: pointer!.y - radius }
  return { radius, scale: circle ? 0.15 : 0.3, center, start }
}

const place = (wave: HTMLElement, { x, y }: { x: number; y: number }, scale: number) =>
  void (wave.style.transform = `translate(${x}px, ${y}px) scale3d(${scale}, ${scale}, ${scale})`)

export function showRipple(event: Event | undefined, host: HTMLElement) {
  const options = hosts.get(host)?.options
  if (!options?.enabled) return
  const container = document.createElement('span')
  const wave = document.createElement('span')
  container.className = ['zui-ripple__container', options.class].filter(Boolean).join(' ')
  wave.className = 'zui-ripple__animation zui-ripple__animation--enter'
  container.append(wave)
  host.append(container)
  // The mark tells `hideRipple` that the inline position was set here and may be cleared.
  if (getComputedStyle(host).position === 'static') {
    host.style.position = 'relative'
    host.dataset.previousPosition = 'static'
  }
  const { radius, scale, center, start } = rippleGeometry(event, host)
  wave.style.width = wave.style.height = `${radius * 2}px`
  place(wave, start, scale)
  wave.dataset.activated = String(performance.now())
  // Two frames let the browser render the starting state first; without them the change to the end
  // state could happen with no transition.
  requestAnimationFrame(() =>
    requestAnimationFrame(() => {
      wave.classList.replace('zui-ripple__animation--enter', 'zui-ripple__animation--in')
      place(wave, center, 1)
    }),
  )
}

export function hideRipple(host: HTMLElement) {
  const waves = host.querySelectorAll<HTMLElement>(':scope > .zui-ripple__container > .zui-ripple__animation')
  // The mark keeps a wave from being hidden twice when, say, `pointerup` and `pointerleave` follow
  // one press.
  const wave = [...waves].findLast((candidate) => !candidate.dataset.isHiding)
  if (!wave) return
  wave.dataset.isHiding = 'true'
  const shownFor = performance.now() - Number(wave.dataset.activated)
  // A wave stays for at least 250 ms: released after 100 ms it waits 150 more, after 400 ms it
  // fades at once.
  setTimeout(
    () => {
      wave.classList.replace('zui-ripple__animation--in', 'zui-ripple__animation--out')
      setTimeout(() => {
        wave.parentElement?.remove()
        // While another wave is running, the host must stay positioned.
        if (!host.dataset.previousPosition || host.querySelector(':scope > .zui-ripple__container')) return
        host.style.position = ''
        delete host.dataset.previousPosition
      }, 300)
    },
    Math.max(250 - shownFor, 0),
  )
}

/** A wave from where the element is pressed. `stop` keeps the press from the elements around it. */
export const vRipple: ObjectDirective<HTMLElement, RippleValue, Modifier> = {
  mounted(host, binding) {
    const hide = () => hideRipple(host)
    const listeners: [string, (event: Event) => void][] = [
      [
        'pointerdown',
        (event) => {
          if (binding.modifiers.stop) event.stopPropagation()
          if ((event as PointerEvent).pointerType !== 'mouse' || (event as PointerEvent).button === 0)
            showRipple(event, host)
        },
      ],
      [
        'keydown',
        (event) => {
          // A key held down repeats `keydown`, and just the first one makes a wave.
          const { key, repeat } = event as KeyboardEvent
          if (!repeat && hosts.get(host)?.options.keys.includes(key)) showRipple(event, host)
        },
      ],
      ...['pointerup', 'pointerleave', 'pointercancel', 'keyup', 'blur', 'dragstart'].map(
        (name): [string, () => void] => [name, hide],
      ),
    ]
    hosts.set(host, { options: readOptions(binding), listeners })
    for (const [name, listener] of listeners)
      host.addEventListener(name, listener, { passive: name.startsWith('pointer') && !binding.modifiers.stop })
  },
  updated(host, binding) {
    const state = hosts.get(host)
    // The listeners from `mounted` stay in place; they look the options up in `hosts` at each
    // press.
    if (state) state.options = readOptions(binding)
  },
  unmounted(host) {
    for (const [name, listener] of hosts.get(host)?.listeners ?? []) host.removeEventListener(name, listener)
    hosts.delete(host)
  },
}
