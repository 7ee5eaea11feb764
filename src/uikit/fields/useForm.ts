import { nextTick, shallowRef } from 'vue'
import { allBuilt } from '../browser/turns'
import { isRefusal } from '@/core/errors/refusals'
import { useRunning } from '../actions/useRunning'
import { FormField, type Moment, type Rule } from './formField'

export type Form = ReturnType<typeof useForm>

/**
 * A form: it judges its fields, sends once, and shows what the back end refuses.
 *
 *     const login = ref('')
 *     const form = useForm(async () => {
 *       await store.createAccount(login.value) // a refusal for the field "login" lands under it
 *       emit('close')
 *     })
 *
 *     <form v-bind="form.attrs">
 *       <v-text-field v-model="login" v-bind="form.field('login', [validateRequired])" />
 *       <v-btn type="submit" :loading="form.isSending">…</v-btn>
 *     </form>
 *
 * - A field is any component with `v-model` and `error-messages`. It counts while it is on the page, so `v-if` and `v-for`
 *   need no more; name a row's field after its record, never its position. A group of fields takes `form` as a prop.
 * - A field is judged when it is changed and left, and on sending; `moment` says otherwise, for the form or one field. Its
 *   message goes when its value changes. The first field that is wrong gets the focus.
 * - A RefusalError from `send` goes under the field that it names; all else goes on to the global error handler. With
 *   `keepsRefusal` nothing is sent again until that field has been changed.
 * - While it is sent nothing in it can be changed, and afterwards the focus is where it was.
 */
export function useForm(send: () => unknown, options: { moment?: Moment; keepsRefusal?: boolean } = {}) {
  const { isRunning, run } = useRunning({ freezes: 'form' })
  const fields = new Map<string, FormField>()
  const shownFields = () => [...fields.values()].filter(({ element }) => element)

  const lastRefused = shallowRef<{ field: FormField; message: string }>()
  /** The back end's word, for as long as it stands under its field. */
  function shownRefusal() {
    const { field, message } = lastRefused.value ?? {}
    return field?.message.value === message ? message : undefined
  }

  function stateOf(name: string) {
    if (!fields.has(name)) fields.set(name, new FormField())
    return fields.get(name)!
  }

  function field(name: string, rules: readonly Rule[] = [], { moment = options.moment ?? 'leave' } = {}) {
    const state = Object.assign(stateOf(name), { rules, moment })
    const message = state.message.value
    const marks = message === undefined ? {} : { 'aria-invalid': true, ...(message ? {} : { error: true }) }
    return { ...state.listeners, ...marks, errorMessages: message }
  }

  async function focusFirstError() {
    await nextTick() // fields that were disabled for the sending
    const follows = (a: FormField, b: FormField) =>
      a.element!.compareDocumentPosition(b.element!) & Node.DOCUMENT_POSITION_PRECEDING
    const wrong = shownFields().filter(({ message }) => message.value !== undefined)
    wrong.sort((a, b) => (follows(a, b) ? 1 : -1))[0]?.focus()
  }

  /** Judges all fields without sending, e.g. before the next step. */
  async function check() {
    await allBuilt() // Enter in the first field comes before the others stand there
    await nextTick() // a value that was set just now
    const verdicts = shownFields().map((shown) => shown.judge())
    if (verdicts.includes(false)) void focusFirstError()
    return !verdicts.includes(false)
  }

  /** Judges one field, for an action that needs no other. */
  async function checkField(name: string) {
    await nextTick()
    return stateOf(name).judge()
  }

  /** Puts a message under a field. False when no such field is on the page: then it has to be said in another way. */
  function refuse(name: string, message: string) {
    const refused = fields.get(name)
    if (!refused?.element) return false
    refused.message.value = message
    lastRefused.value = { field: refused, message }
    if (!isRunning.value) void focusFirstError()
    return true
  }

  /** Takes all messages back; the values are the owner's. */
  const reset = () => fields.forEach((known) => known.reset())

  async function submit(event?: unknown) {
    const isOwn = event instanceof Event && event.type === 'submit'
    const pressed = isOwn ? ((event as SubmitEvent).submitter ?? (event.target as Element)) : undefined
    if (options.keepsRefusal && shownRefusal()) return focusFirstError()
    if (isRunning.value || !(await check())) return
    try {
      await run(async () => {
        reset()
        await send()
      }, pressed)
    } catch (error) {
      const isShown = isRefusal(error) && error.field && refuse(error.field, error.message)
      if (!isShown) throw error
    }
    await focusFirstError()
  }

  return {
    /** For the `<form>` element. */
    attrs: {
      novalidate: true,
      onSubmit(event: Event) {
        event.preventDefault()
        return submit(event)
      },
    },
    get isSending() {
      return isRunning.value
    },
    get refusal() {
      return shownRefusal()
    },
    field,
    /** For what folds fields away: it has to open when one of them has a message. */
    isWrong: (name: string) => stateOf(name).message.value !== undefined,
    submit,
    check,
    checkField,
    refuse,
    reset,
  }
}
