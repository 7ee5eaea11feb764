/*
 * Tells whether a phone is confirmed, and asks the customer for a code in a dialog when the
 * service does not report it as verified yet. `confirmPhone` starts with `sendCode`, whose reply
 * either settles the matter at once or gives the code length for `askForCode`. From then on the
 * promise depends on a single `end` function, reached after a success, by closing the dialog or by
 * leaving the scope. The shared `giveUp` variable leads the watcher and the disposal hook to the
 * question opened last.
 */
import { onScopeDispose, reactive, watch } from 'vue'
import { AppError } from '@/core/errors/errors'
import { isRefusal, panelCode, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyDomainsClient, type VerificationCheck } from '@/service-definitions/domains.legacy'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import { confirmOnce } from '../../confirmCode'
import { verificationRefusals } from '../../refusals'
import DomainsRegisterSmsCodeModal from '../DomainsRegisterSmsCodeModal.vue'

/**
 * Also taken for a length of 0 or one that is no number: `Number(undefined)` is NaN, so `||` moves
 * on to 4.
 */
const defaultCodeLength = 4
const successScreenTime = 1_000

const explain = panelCode((code) => new RefusalError(code, verificationRefusals()))

/** Gives a function that tells whether a phone is the customer's, asking for a code where that is not known yet. */
export function usePhoneConfirmation(dialog: Dialog) {
  const client = createServiceClient(LegacyDomainsClient)

  const sendCode = async (phone: string): Promise<VerificationCheck> =>
    (await client.domainPersonVerifyCheck({ phone }).catch(explain)) ?? {}

  /** Answers the question that is open with "no". */
  let giveUp = () => {}
  watch(
    () => dialog.isOpen,
    (isOpen) => isOpen || giveUp(),
  )
  onScopeDispose(() => giveUp())

  function askForCode(phone: string, smsCodeLength: number, answer: (isConfirmed: boolean) => void) {
    const state = reactive({ modelValue: '', error: '', disabledPhoneInput: false, isSuccess: false })
    let isOver = false
    // Closing the dialog can bring the watcher back here, and the timer may come later still;
    // `isOver` lets only the first call answer. Closing the success screen early still answers
    // true, because `isSuccess` is set before the timer starts.
    function end() {
      if (isOver) return
      isOver = true
      dialog.close()
      answer(state.isSuccess)
    }
    function succeed() {
      state.isSuccess = true
      setTimeout(end, successScreenTime)
    }

    const confirmCode = confirmOnce(
      (code) => client.domainPersonVerifyConfirm({ phone, code }),
      () => sendCode(phone),
    )
    async function confirm() {
      // The last digit and the button both report the code.
      if (state.disabledPhoneInput || state.modelValue.length !== smsCodeLength) return
      // Set before the request goes out, so the second report of the same code stops at the check
      // above.
      state.disabledPhoneInput = true
      try {
        await confirmCode(state.modelValue).catch(explain)
        succeed()
      } catch (error) {
        // The input is released for any error, but only a refusal is shown in the dialog; the rest
        // is thrown on.
        Object.assign(state, { modelValue: '', disabledPhoneInput: false })
        if (!isRefusal(error)) throw error
        state.error = error.message
      }
    }

    giveUp = end
    dialog.open(DomainsRegisterSmsCodeModal, () => ({
      ...state,
      phoneNumber: phone,
      smsCodeLength,
      'onUpdate:modelValue': (code: string) => (state.modelValue = code),
      onClearError: () => (state.error = ''),
      onInputCode: confirm,
      resendSmsCode: async () => (await sendCode(phone)).verified && succeed(),
    }))
    if (!dialog.isOpen) end() // the customer has gone to another tab
  }

  return async function confirmPhone(typed: string) {
    const phone = typed.replace('_', '')
    if (!phone) throw new AppError(t('Произошла ошибка в ходе проверки телефона. Попробуйте снова.'))
    const { verified, codeLength } = await sendCode(phone)
    return (
      verified || new Promise<boolean>((answer) => askForCode(phone, Number(codeLength) || defaultCodeLength, answer))
    )
  }
}
