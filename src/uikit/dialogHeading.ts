import { inject, provide, useId, type InjectionKey } from 'vue'

const key: InjectionKey<string> = Symbol('dialog heading')

/** The id by which a dialog is named; its content gives it to the heading. */
export function provideDialogHeading() {
  const id = useId()
  provide(key, id)
  return id
}

/** For the content of an AdaptiveModal: `<h2 :id="heading">`. */
export const useDialogHeading = () => inject(key, undefined)
