/*
 * Defines a menu and a tooltip as thin wrappers around one popover base. Each passes its props
 * through `useKitComponent`, and its render function hands them to the base together with the
 * attributes, some fixed values and the slots. The wrappers keep no open state: the base reports a
 * change and they emit it again. Props declared after the shared ones replace them, so an absent
 * `openOnHover` is false for a menu and true for a tooltip.
 */
import { defineComponent, h, type SlotsType } from 'vue'
import { useKitComponent } from './context'
import { popoverProps } from './popoverProps'
import ZrPopoverBase from './ZrPopoverBase.vue'

type PopoverSlots = SlotsType<{
  activator: { props: Record<string, unknown>; isActive: boolean }
  default: { isActive: boolean }
}>

/** A menu or any panel opened from a button. */
export const ZrMenu = defineComponent({
  name: 'ZrMenu',
  inheritAttrs: false,
  props: {
    ...popoverProps,
    openOnHover: Boolean,
    closeOnContentClick: { type: Boolean, default: true },
    openDelay: { type: [Number, String], default: 300 },
    closeDelay: { type: [Number, String], default: 250 },
    closeOnScroll: Boolean,
    scrim: [Boolean, String],
    /** For the theme's class function. */
    elevation: [Number, String],
  },
  emits: { 'update:modelValue': (_open: boolean) => true },
  slots: Object as PopoverSlots,
  setup(props, { attrs, emit, slots }) {
    const kit = useKitComponent('menu', 'content', () => props)
    return () => {
      // `elevation` is held back from the base.
      const { elevation: _, ...own } = kit.props
      // Later keys win here, so attributes cannot replace `block`, and the kit's class joins the
      // caller's `contentClass` instead of being overwritten by it.
      return h(
        ZrPopoverBase,
        {
          ...own,
          ...attrs,
          block: 'menu',
          contentClass: [kit.class, own.contentClass],
          captureFocus: true,
          matchActivatorWidth: true,
          'onUpdate:modelValue': (open: boolean) => emit('update:modelValue', open),
        },
        slots,
      )
    }
  },
})

/** A short hint beside what it explains. */
export const ZrTooltip = defineComponent({
  name: 'ZrTooltip',
  inheritAttrs: false,
  props: {
    ...popoverProps,
    text: String,
    location: { type: String, default: 'end' },
    offset: { type: [Number, String], default: 10 },
    openOnHover: { type: Boolean, default: true },
    openOnClick: Boolean,
    /** Takes the pointer, so that a link inside can be clicked. */
    interactive: Boolean,
  },
  emits: { 'update:modelValue': (_open: boolean) => true },
  slots: Object as PopoverSlots,
  setup(props, { attrs, emit, slots }) {
    const kit = useKitComponent('tooltip', 'content', () => props)
    return () => {
      const { text, ...own } = kit.props
      // The slots are listed anew because `text` fills in when the caller gives no default slot.
      return h(
        ZrPopoverBase,
        {
          ...own,
          ...attrs,
          block: 'tooltip',
          contentClass: [kit.class, own.contentClass],
          'onUpdate:modelValue': (open: boolean) => emit('update:modelValue', open),
        },
        { activator: slots.activator, default: slots.default ?? (() => text) },
      )
    }
  },
})
