import { defineComponent, h, type SlotsType } from 'vue'
import { useKitComponent } from './context'
import { dialogProps } from './dialogProps'
import ZrDialogBase from './ZrDialogBase.vue'

const surface = (name: string, block: 'dialog' | 'bottom-sheet') =>
  defineComponent({
    name,
    inheritAttrs: false,
    props: dialogProps,
    emits: {
      'update:modelValue': (_open: boolean) => true,
      'click:outside': (_event: PointerEvent) => true,
      afterEnter: () => true,
      afterLeave: () => true,
    },
    slots: Object as SlotsType<{
      activator: { props: Record<string, unknown>; isActive: boolean }
      default: { isActive: { value: boolean } }
    }>,
    setup(props, { attrs, emit, slots }) {
      const kit = useKitComponent(block, 'content', () => props)
      return () =>
        h(
          ZrDialogBase,
          {
            ...attrs,
            ...kit.props,
            block,
            contentClass: [kit.class, kit.props.contentClass],
            'onUpdate:modelValue': (open: boolean) => emit('update:modelValue', open),
            'onClick:outside': (event: PointerEvent) => emit('click:outside', event),
            onAfterEnter: () => emit('afterEnter'),
            onAfterLeave: () => emit('afterLeave'),
          },
          slots,
        )
    },
  })

/** A box over the middle of the page. */
export const ZrDialog = surface('ZrDialog', 'dialog')
/** A sheet along the lower edge. */
export const ZrBottomSheet = surface('ZrBottomSheet', 'bottom-sheet')
