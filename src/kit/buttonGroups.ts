/*
 * Draws rows of buttons with shared classes and passes their common look down by injection. The
 * toggle also keeps a list of the buttons that have registered and translates between two
 * notations: the caller's model holds values, while the toggle group and the buttons speak of ids.
 * The model is read through `selected` into `selectedIds`, and a choice goes back through
 * `choose`, whether it comes from the toggle group or from a button's `select`.
 */
import { ToggleGroupRoot } from 'reka-ui'
import {
  computed,
  defineComponent,
  h,
  provide,
  shallowRef,
  toRef,
  type InjectionKey,
  type PropType,
  type SlotsType,
} from 'vue'
import { classProp } from './dialogProps'
import type { Group, GroupItem } from './groupItem'
import { useModelProxy } from './modelProxy'
import { asList, deepEqual } from './styles'

interface ButtonLook {
  variant?: string
  color?: string
  baseColor?: string
}
/** Look of every button in a group that has none of its own. */
export const buttonGroupKey = Symbol.for('zui:btn-group') as InjectionKey<ButtonLook>
export const buttonToggleKey = Symbol.for('zui:btn-toggle') as InjectionKey<Group>

const groupProps = {
  variant: String,
  color: String,
  baseColor: String,
  density: { type: String as PropType<'default' | 'comfortable' | 'compact'>, default: 'default' },
  vertical: Boolean,
  divided: Boolean,
  border: Boolean,
  tile: Boolean,
}
const groupClasses = (props: {
  density: string
  vertical: boolean
  divided: boolean
  border: boolean
  tile: boolean
}) => [
  'zui-btn-group',
  `zui-btn-group--${props.vertical ? 'vertical' : 'horizontal'}`,
  `zui-btn-group--density-${props.density}`,
  { 'zui-btn-group--divided': props.divided, 'zui-btn-group--border': props.border, 'zui-btn-group--tile': props.tile },
]

/** Buttons side by side that share a look. */
export const ZrBtnGroup = defineComponent({
  name: 'ZrBtnGroup',
  props: groupProps,
  slots: Object as SlotsType<{ default: void }>,
  setup(props, { slots }) {
    // The reactive props object itself is provided, not a copy, so buttons that read from it
    // follow later changes.
    provide(buttonGroupKey, props)
    return () => h('div', { class: groupClasses(props), role: 'group' }, slots.default?.())
  },
})

/** Buttons of which one, or with `multiple` any number, is chosen. */
export const ZrBtnToggle = defineComponent({
  name: 'ZrBtnToggle',
  props: { ...groupProps, modelValue: null, multiple: Boolean, disabled: Boolean, selectedClass: classProp },
  emits: { 'update:modelValue': (_value: unknown) => true },
  slots: Object as SlotsType<{ default: void }>,
  setup(props, { slots }) {
    provide(buttonGroupKey, props)
    const model = useModelProxy(props as { modelValue?: unknown }, 'modelValue')
    const items = shallowRef<GroupItem[]>([])
    // A button without a value stands for its place.
    const valueOf = (item: GroupItem) => item.value.value ?? items.value.indexOf(item)
    // Starts from the buttons, not the model: a model value that no button has selects nothing,
    // and two buttons with equal values are both selected.
    const selected = computed(() =>
      items.value.filter((item) => asList(model.value).some((value) => deepEqual(value, valueOf(item)))),
    )
    // Values come out in the order in which the buttons registered, not in the order of the
    // clicks, and model values without a button are dropped. Without `multiple`, an empty list of
    // ids makes the model undefined.
    function choose(ids: string[]) {
      const values = items.value.filter(({ id }) => ids.includes(id)).map(valueOf)
      model.value = props.multiple ? values : values[0]
    }
    const selectedIds = computed(() => selected.value.map(({ id }) => id))
    provide(buttonToggleKey, {
      // A new array is assigned each time because a `shallowRef` does not notice a push into the
      // old one.
      register: (item) => void (items.value = [...items.value, item]),
      unregister: (id) => void (items.value = items.value.filter((item) => item.id !== id)),
      isSelected: (id) => selectedIds.value.includes(id),
      // With `multiple` and a and b chosen, deselecting a leaves b, and selecting a again doesn't
      // double it. Without `multiple`, `others` is empty, so selecting replaces the choice and
      // deselecting clears it, whichever id is passed.
      select(id, isSelected) {
        const others = props.multiple ? selectedIds.value.filter((other) => other !== id) : []
        choose(isSelected ? [...others, id] : others)
      },
      items,
      disabled: toRef(() => props.disabled),
      selectedClass: toRef(() => props.selectedClass),
    })
    // The model's shape follows `type`: a list of ids for multiple, one id or undefined for
    // single.
    return () =>
      h(
        ToggleGroupRoot,
        {
          class: [groupClasses(props), 'zui-btn-toggle'],
          type: props.multiple ? 'multiple' : 'single',
          disabled: props.disabled,
          orientation: props.vertical ? 'vertical' : 'horizontal',
          modelValue: props.multiple ? selectedIds.value : selectedIds.value[0],
          'onUpdate:modelValue': (ids) => choose(asList(ids) as string[]),
        },
        slots,
      )
  },
})
