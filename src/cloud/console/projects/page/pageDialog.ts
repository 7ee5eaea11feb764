import { inject, provide, type InjectionKey } from 'vue'
import { useDialog, type Dialog } from '@/uikit/dialogs/useDialog'

const key: InjectionKey<Dialog> = Symbol('project page dialog')

export function provideProjectPageDialog() {
  const dialog = useDialog()
  provide(key, dialog)
  return dialog
}

/** For the card of a service on a project's page: a reload may take the card away while its dialog is open. */
export const useProjectPageDialog = () => inject(key)!
