import {
  computed,
  getCurrentInstance,
  inject,
  onBeforeUnmount,
  provide,
  toRef,
  useId,
  watch,
  type ComponentInternalInstance,
  type InjectionKey,
  type Ref,
} from 'vue'
import type { ClassValue } from './theme'

export interface GroupItem {
  id: string
  value: Readonly<Ref<unknown>>
  disabled: Readonly<Ref<boolean>>
}

/** What a group offers the items inside it. */
export interface Group {
  register(item: GroupItem, owner: ComponentInternalInstance): void
  unregister(id: string): void
  isSelected(id: string): boolean
  select(id: string, selected: boolean): void
  items: Readonly<Ref<GroupItem[]>>
  disabled: Readonly<Ref<boolean>>
  selectedClass: Readonly<Ref<ClassValue>>
}

interface ItemProps {
  value?: unknown
  disabled?: boolean
  selectedClass?: ClassValue
}

/** Makes a component an item of the group around it; `undefined` outside of one where it need not be in any. */
export function useGroupItem(props: ItemProps, key: InjectionKey<Group>, required?: true): GroupItemState
export function useGroupItem(props: ItemProps, key: InjectionKey<Group>, required: boolean): GroupItemState | undefined
export function useGroupItem(props: ItemProps, key: InjectionKey<Group>, required = true) {
  const owner = getCurrentInstance()!
  const id = useId()
  const name = (key as symbol).description
  provide(Symbol.for(`${name}:id`), id)
  const group = inject(key, undefined)
  if (!group) {
    if (required) throw new Error(`[@zorun/uikit] нет группы ${name}`) // ru only
    return undefined
  }
  return register(group, id, props, owner)
}

function register(group: Group, id: string, props: ItemProps, owner: ComponentInternalInstance) {
  const value = toRef(() => props.value)
  const disabled = computed(() => group.disabled.value || !!props.disabled)
  group.register({ id, value, disabled }, owner)
  onBeforeUnmount(() => group.unregister(id))

  const isSelected = computed(() => group.isSelected(id))
  watch(isSelected, (selected) => owner.emit('group:selected', { value: selected }), { flush: 'sync' })
  return {
    id,
    value,
    disabled,
    group,
    isSelected,
    isFirst: computed(() => group.items.value[0]?.id === id),
    isLast: computed(() => group.items.value.at(-1)?.id === id),
    selectedClass: computed<ClassValue>(() => isSelected.value && [group.selectedClass.value, props.selectedClass]),
    select: (selected: boolean) => group.select(id, selected),
    toggle: () => group.select(id, !isSelected.value),
  }
}
type GroupItemState = ReturnType<typeof register>
