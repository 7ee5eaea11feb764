import { createAbortError } from '@/core/errors/errors'
import { VerificationRequiredError } from '@/session/protection'
import { useQuestion } from '@/uikit/dialogs/useQuestion'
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
  const { dialog, ask } = useQuestion()
  const confirm = (methods: string[]) =>
    ask<true>((answer) => dialog.open(SettingsSecurityAuthorizeModal, { methods, onSuccess: () => answer(true) }))

  async function send<Reply>(request: () => Promise<Reply>): Promise<Reply> {
    try {
      return await request()
    } catch (error) {
      if (!(error instanceof VerificationRequiredError)) throw error
      if (!(await confirm(error.methods))) throw createAbortError()
      return send(request)
    }
  }

  return { dialog, send }
}
