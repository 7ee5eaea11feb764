import { onScopeDispose, watch } from 'vue'
import { createAbortError } from '@/core/errors/errors'
import { VerificationRequiredError } from '@/session/protection'
import { useDialog } from '@/uikit/dialogs/useDialog'
import SettingsSecurityAuthorizeModal from './SettingsSecurityAuthorizeModal.vue'

/**
 * For requests that the back end may refuse until the customer has proved who he is:
 *
 *     const identity = useIdentityConfirmation()
 *     const codes = await identity.send(store.getBackupCodes)
 *     <DialogHost :dialog="identity.dialog" />
 *
 * The question opens above the page or dialog that sends, which stays as it is, and each confirmation repeats the request
 * once. When the customer gives up, the code behind the `await` does not run and nothing is said.
 */
export function useIdentityConfirmation() {
  const dialog = useDialog()
  let answer: ((isConfirmed: boolean) => void) | undefined
  let isGone = false

  watch(
    () => dialog.isOpen,
    (isOpen) => isOpen || answer?.(false),
  )
  onScopeDispose(() => {
    isGone = true
    answer?.(false)
  })

  const ask = (methods: string[]) =>
    new Promise<boolean>((resolve) => {
      answer?.(false)
      answer = resolve
      function onSuccess() {
        resolve(true)
        dialog.close()
      }
      dialog.open(SettingsSecurityAuthorizeModal, { methods, onSuccess })
      if (isGone || !dialog.isOpen) resolve(false) // the customer is on another page by now
    })

  async function send<Reply>(request: () => Promise<Reply>): Promise<Reply> {
    try {
      return await request()
    } catch (error) {
      if (!(error instanceof VerificationRequiredError)) throw error
      if (!(await ask(error.methods))) throw createAbortError()
      return send(request)
    }
  }

  return { dialog, send }
}
