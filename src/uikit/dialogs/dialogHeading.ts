import { inject, onUnmounted, provide, shallowRef, useId, watch, type InjectionKey, type ShallowRef } from 'vue'

const headingKey: InjectionKey<string> = Symbol('dialog heading')
const busyKey: InjectionKey<ShallowRef<boolean>> = Symbol('busy dialog')

/** The id by which a dialog is named; its content gives it to the heading. */
export function provideDialogHeading() {
  const id = useId()
  provide(headingKey, id)
  return id
}

/** For the content of an AdaptiveModal: `<h2 :id="heading">`. */
export const useDialogHeading = () => inject(headingKey, undefined)

/** The keyboard begins at what is marked with `autofocus`, once the dialog stands and its content is there. */
export function focusContent(heading: string | undefined) {
  const dialog = heading && document.getElementById(heading)?.closest('.v-overlay__content')
  if (dialog) dialog.querySelector<HTMLElement>('[autofocus]:not(:disabled)')?.focus({ preventScroll: true })
}

/** True while the dialog's content must not be interrupted: then Escape and a click beside it don't close it either. */
export function provideDialogBusy() {
  const isBusy = shallowRef(false)
  provide(busyKey, isBusy)
  return isBusy
}

export function useDialogBusy(busy: () => boolean | undefined) {
  const isBusy = inject(busyKey, undefined)
  if (!isBusy) return
  watch(busy, (now) => (isBusy.value = now ?? false), { immediate: true })
  onUnmounted(() => (isBusy.value = false))
}
