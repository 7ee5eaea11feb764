/*
 * Wraps Vue's Transition and TransitionGroup into ready-made components of two kinds. Those from
 * `simple` leave the movement to CSS classes and only adjust inline styles around it; those from
 * `expand` write the sizes themselves, frame by frame from zero to full or back. Both kinds note
 * an element's inline styles in `saved` before changing them and put them back when the transition
 * ends. In `expand` the record also tells a delayed frame whether its transition is still running.
 */
import { defineComponent, h, Transition, TransitionGroup, type PropType } from 'vue'
import { wantsLessMotion } from '@/uikit/browser/devices'
import './transitions.css'

type Hooks = Record<string, (element: Element) => void>

const asHtml = (element: Element) => element as HTMLElement

/**
 * Marked important so that neither a style sheet's ordinary `display` nor an important one can
 * keep the element visible.
 */
const hide = (element: Element) => asHtml(element).style.setProperty('display', 'none', 'important')

/** Inline styles as they were before a transition put its own in their place. */
const saved = new WeakMap<Element, Record<string, string>>()
/**
 * Reads inline values only. A property without one is noted as '', and setting '' later removes
 * it, so the style sheet applies again.
 */
function save(element: Element, properties: readonly string[]) {
  const { style } = asHtml(element)
  saved.set(element, Object.fromEntries(properties.map((name) => [name, style.getPropertyValue(name)])))
}
/**
 * Does nothing for an element without a record, so it may run twice. Deleting the record also
 * stops a frame that `expand` has still pending.
 */
function restore(element: Element) {
  for (const [name, value] of Object.entries(saved.get(element) ?? {})) asHtml(element).style.setProperty(name, value)
  saved.delete(element)
}

/** Takes a leaving element out of the flow, so that the layout closes behind it at once. */
function takeOut(element: Element) {
  const html = asHtml(element)
  save(element, ['position', 'top', 'left', 'width', 'height'])
  // Read before the styles change: an absolutely positioned element shrinks to its content, and
  // its width would no longer be the one it had in the flow.
  const { offsetTop, offsetLeft, offsetWidth, offsetHeight } = html
  Object.assign(html.style, {
    position: 'absolute',
    top: `${offsetTop}px`,
    left: `${offsetLeft}px`,
    width: `${offsetWidth}px`,
    height: `${offsetHeight}px`,
  })
}

const simple = (name: string) =>
  defineComponent({
    name: `Zr${name}Transition`,
    inheritAttrs: false,
    props: {
      disabled: Boolean,
      group: Boolean,
      hideOnLeave: Boolean,
      leaveAbsolute: Boolean,
      mode: String as PropType<'in-out' | 'out-in'>,
      origin: String,
    },
    setup(props, { slots, attrs }) {
      const hooks: Hooks = {
        onBeforeEnter: (element) => void (props.origin && (asHtml(element).style.transformOrigin = props.origin)),
        onLeave(element) {
          // Measuring comes first; once `display` is none, all the offsets would be 0.
          if (props.leaveAbsolute) takeOut(element)
          if (props.hideOnLeave) hide(element)
        },
        onAfterLeave: (element) => void (props.leaveAbsolute && restore(element)),
      }
      // \B skips a capital at the start of the word: 'SlideY' becomes 'slide-y', 'Fade' just
      // 'fade'.
      const kebab = name.replace(/\B[A-Z]/g, '-$&').toLowerCase()
      return () => {
        // Hooks come after `attrs` and replace a listener of the same name. With `css` off Vue
        // waits for no CSS transition and finishes at once, provided the hooks take no second
        // parameter, the `done` callback.
        const own = { ...attrs, ...hooks, name: props.disabled ? '' : `zui-${kebab}-transition`, css: !props.disabled }
        return props.group ? h(TransitionGroup, own, slots) : h(Transition, { ...own, mode: props.mode }, slots)
      }
    },
  })

/**
 * Paddings and borders shrink along with the size, because a border box can't get smaller than
 * their sum: with 12px paddings and 1px borders a height of 0 would stop at 26px.
 */
const axes = {
  y: ['height', 'padding-top', 'padding-bottom', 'border-top-width', 'border-bottom-width'],
  x: ['width', 'padding-left', 'padding-right', 'border-left-width', 'border-right-width'],
}

const expand = (name: string, animated: readonly string[]) => {
  // Includes what `clip` and `onEnter` overwrite, so that `restore` brings everything back.
  const properties = ['transition', 'overflow', 'box-sizing', ...animated]
  const setAll = (element: Element, values: (name: string) => string) =>
    animated.forEach((property) => asHtml(element).style.setProperty(property, values(property)))

  /** The element's full size. Only true while nothing animates. */
  function measure(element: Element) {
    // Offsets cover padding and border, which matches the `border-box` that `clip` sets
    // beforehand. Paddings and borders come from the computed style.
    const { offsetWidth, offsetHeight } = asHtml(element)
    const computed = getComputedStyle(element)
    const values = Object.fromEntries(animated.map((property) => [property, computed.getPropertyValue(property)]))
    const sizes: Record<string, string> = { width: `${offsetWidth}px`, height: `${offsetHeight}px` }
    return (property: string) => sizes[property] ?? values[property]!
  }
  const clip = (element: Element) =>
    Object.assign(asHtml(element).style, { overflow: 'hidden', boxSizing: 'border-box' })
  // Reading the height forces a layout, so the browser takes the styles set so far as the starting
  // point of the next change.
  const layOut = (element: Element) => void asHtml(element).offsetHeight

  const hooks: Hooks = {
    onBeforeEnter: (element) => save(element, properties),
    onEnter(element) {
      const { style } = asHtml(element)
      // With transitions off, the full size can be measured and the jump to zero isn't animated
      // itself.
      style.setProperty('transition', 'none', 'important')
      clip(element)
      const full = measure(element)
      setAll(element, () => '0px')
      layOut(element)
      style.setProperty('transition', saved.get(element)?.transition ?? '')
      // Cancelled before this frame, the element has no record any more; sizes written now would
      // stay on it for good.
      requestAnimationFrame(() => saved.has(element) && setAll(element, full))
    },
    onAfterEnter: restore,
    onEnterCancelled: restore,
    onLeave(element) {
      save(element, properties)
      clip(element)
      // An automatic height can't be animated by a plain transition, so leaving starts from the
      // measured pixels, say 120px, and goes to 0px in the next frame.
      setAll(element, measure(element))
      layOut(element)
      requestAnimationFrame(() => saved.has(element) && setAll(element, () => '0px'))
    },
    onAfterLeave: restore,
    onLeaveCancelled: restore,
  }

  return defineComponent({
    name: `Zr${name}Transition`,
    inheritAttrs: false,
    props: {
      mode: { type: String as PropType<'in-out' | 'out-in'>, default: 'in-out' },
      disabled: { type: Boolean, default: wantsLessMotion },
      group: Boolean,
      hideOnLeave: Boolean,
    },
    setup(props, { slots, attrs }) {
      const kebab = name.replace(/\B[A-Z]/g, '-$&').toLowerCase()
      return () => {
        // Order matters: `hideOnLeave` replaces the shrinking `onLeave`, and when disabled none of
        // the sizing hooks are attached.
        const own = {
          ...attrs,
          ...(props.disabled ? {} : hooks),
          ...(props.hideOnLeave && { onLeave: hide }),
          name: props.disabled ? '' : `zui-${kebab}-transition`,
          css: !props.disabled,
        }
        return props.group ? h(TransitionGroup, own, slots) : h(Transition, { ...own, mode: props.mode }, slots)
      }
    },
  })
}

export const ZrFadeTransition = simple('Fade')
export const ZrScaleTransition = simple('Scale')
export const ZrSlideYTransition = simple('SlideY')
export const ZrExpandTransition = expand('Expand', axes.y)
export const ZrExpandXTransition = expand('ExpandX', axes.x)
export const ZrExpandBothTransition = expand('ExpandBoth', [...axes.y, ...axes.x])
