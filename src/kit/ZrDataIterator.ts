/*
 * Wraps Vuetify's `VDataIterator`: the caller's attributes pass through, while loading, page size,
 * transition and class are set here, and the slots are handed on. Page sizes are translated in
 * both directions, from the prop on the way in and from `setItemsPerPage` when a slot calls it.
 * The closing cast lets callers use the typings of the wrapped component.
 */
import { defineComponent, h, provide, toRef, type Component } from 'vue'
import { useLocale } from 'vuetify'
import { VDataIterator } from 'vuetify/components/VDataIterator'
import { useKitComponent } from './context'
import { ZrFadeTransition } from './transitions'
import ZrProgressLinear from './ZrProgressLinear.vue'

type Size = number | string | null | undefined
type Scope = { setItemsPerPage: (size: number) => void }
type Slots = Record<string, ((scope?: unknown) => unknown) | undefined>

/** The widget set knows -1 alone as "all on one page". */
const pageSize = (size: Size) => (size != null && Number(size) <= 0 ? -1 : size)

/**
 * Searches, sorts, groups and pages a list that its caller draws. The widget set's iterator does the work; the kit adds
 * its looks.
 */
export const ZrDataIterator = defineComponent({
  name: 'ZrDataIterator',
  inheritAttrs: false,
  props: {
    itemsPerPage: { type: [Number, String], default: 5 },
    loading: Boolean,
    transition: { type: [Boolean, Object], default: true },
    /** Whose alphabet sorts the texts; absent: the panel's language. */
    locale: String,
  },
  setup(props, { attrs, slots }) {
    const kit = useKitComponent('data-iterator', 'root', () => props)
    const panel = useLocale()
    // Decided once, during setup: a locale that first arrives later is not provided. One that was
    // there from the start is followed as it changes, and falls back to the panel's language when
    // it is taken away.
    if (props.locale)
      provide(Symbol.for('vuetify:locale'), { ...panel, current: toRef(() => props.locale ?? panel.current.value) })

    const given = slots as Slots
    // Gives undefined for a slot the caller left out, so that no wrapper tries to call a missing
    // function.
    const withSizes = (name: string) =>
      given[name] &&
      ((scope: Scope) =>
        given[name]!({
          ...scope,
          // A slot that asks for 0 thus sends -1, just as the prop would, while 10 stays 10.
          setItemsPerPage: (size: number) => scope.setItemsPerPage(Number(pageSize(size))),
        }))
    const loader = () => {
      // The progress bar appears only if there is no loader slot; a slot that returns an empty
      // list still replaces it.
      const own = given.loader?.({ color: undefined, isActive: true })
      return h('div', { class: 'zui-data-iterator__loader' }, [
        (own as undefined) ?? h(ZrProgressLinear, { indeterminate: true, height: 2 }),
      ])
    }
    const fade = { component: ZrFadeTransition, hideOnLeave: true }
    // The attributes are spread first so that the keys after them win; the caller's class is
    // therefore added again by hand.
    return () =>
      h(
        VDataIterator as Component,
        {
          ...attrs,
          loading: props.loading,
          itemsPerPage: pageSize(props.itemsPerPage),
          transition: props.transition === true ? fade : props.transition,
          class: [kit.class, props.loading && 'zui-data-iterator--loading', attrs.class],
        },
        {
          header: withSizes('header'),
          default: withSizes('default'),
          footer: withSizes('footer'),
          'no-data': given['no-data'],
          loader,
        },
      )
  },
}) as unknown as typeof VDataIterator
