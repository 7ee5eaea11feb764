import type { InjectionKey, PropType } from 'vue'

interface TabsContext {
  color?: string
  sliderColor?: string
  variant?: string
  hideSlider?: boolean
  stacked?: boolean
  fixed?: boolean
  direction: 'horizontal' | 'vertical'
  isSelected(value: unknown): boolean
  select(value: unknown): void
  /** The headless tabs know texts and numbers only. */
  register(value: unknown, primitive: string | number, isSelected: () => boolean): void
  unregister(value: unknown): void
  /** Ids of a tab's elements; it has a pane only where the bar draws the panes too. */
  idsOf(value: unknown): { tab: string; pane: string | undefined }
}
export const tabsKey: InjectionKey<TabsContext> = Symbol('zorun-uikit-tabs')

interface TabsWindowContext {
  active: unknown
  /** The last change led to an earlier pane. */
  reverse: boolean
  keyOf(value: unknown): string
  register(value: unknown): void
}
export const tabsWindowKey: InjectionKey<TabsWindowContext> = Symbol('zorun-uikit-tabs-window')

export const keyOf = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))

/** False: no transition. */
export const transitionProp = { type: [String, Boolean] as PropType<string | false>, default: undefined }
