import type { InjectionKey, Ref } from 'vue'

/** What a list hands to its items. */
interface ListContext {
  /** "none": the list stands in a menu, whose items its rows are. */
  role: 'list' | 'none' | 'listbox'
  density?: string
  lines?: string
  color?: string
  baseColor?: string
  nav?: boolean
  slim?: boolean
  disabled?: boolean
  selectable?: boolean
  isSelected(id: unknown): boolean
  select(id: unknown, selected: boolean): void
}
export const listKey: InjectionKey<ListContext> = Symbol('zorun-uikit-list')

/** What a select hands to the content of each option. */
export interface OptionContext {
  value: unknown
  disabled: boolean
  index: number
  setSize: number
  optionClass?: string
  titleClass?: string
  density?: string
  isSelected(): boolean
  select(event: Event): void
}
export const optionKey: InjectionKey<Readonly<Ref<OptionContext>>> = Symbol('zorun-uikit-option')

/** The role of the floating surface around a component: "menu" for a menu of commands. */
export const surfaceRoleKey: InjectionKey<Readonly<Ref<string>>> = Symbol('zorun-uikit-surface')
