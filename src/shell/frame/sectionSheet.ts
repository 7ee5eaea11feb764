import { inject, provide, type InjectionKey } from 'vue'

const key: InjectionKey<() => void> = Symbol('section sheet')

/** On narrow screens information and actions of a section lie in a sheet over its page. */
export const provideSheetClosing = (close: () => void) => provide(key, close)

/** Closes the sheet: for what stands in it and opens something beside it. */
export const useSheetClosing = () => inject(key, () => {})
