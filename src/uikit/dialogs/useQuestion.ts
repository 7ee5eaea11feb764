import { onScopeDispose, watch } from 'vue'
import { useDialog } from './useDialog'

/**
 * A dialog whose answer an action waits for:
 *
 *     const question = useQuestion()
 *     const answer = await question.ask<Answer>((onAnswer) => question.dialog.open(SomeCard, { onAnswer }))
 *     <DialogHost :dialog="question.dialog" />
 *
 * The answer closes it. It is undefined when the customer closes the dialog without one, or has left the page.
 */
export function useQuestion() {
  const dialog = useDialog()
  let give: ((answer: undefined) => void) | undefined
  let isGone = false

  watch(
    () => dialog.isOpen,
    (isOpen) => isOpen || give?.(undefined),
  )
  onScopeDispose(() => {
    isGone = true
    give?.(undefined)
  })

  const ask = <Answer>(open: (answer: (answer: Answer) => void) => void) =>
    new Promise<Answer | undefined>((resolve) => {
      give?.(undefined)
      give = resolve
      open((answer) => {
        resolve(answer)
        dialog.close()
      })
      if (isGone || !dialog.isOpen) resolve(undefined)
    })

  return { dialog, ask }
}
