import { onActivated, onDeactivated, shallowReactive, type Component, type MaybeRefOrGetter } from 'vue'
import { watchPresses } from './doubleClicks'

export type Breakpoint = `${'sm' | 'md' | 'lg' | 'xl'}AndUp`

interface DialogOptions {
  /** From which width on it is a dialog and no bottom sheet; "mdAndUp" unless told otherwise. */
  breakpoint?: Breakpoint
  /** Only its own buttons close it: neither Escape nor a click beside it. */
  persistent?: boolean
}

interface Opening extends DialogOptions {
  key: number
  content: Component
  props: MaybeRefOrGetter<object>
}

type PropsOf<Content> = Content extends new (...args: never[]) => { $props: infer Props } ? Props : object

export interface Dialog {
  /** Takes the place of what is open. Props given as a function follow their sources. */
  open<Content extends Component>(
    content: Content,
    props: MaybeRefOrGetter<NoInfer<PropsOf<Content>>>,
    options?: DialogOptions,
  ): void
  close(): void
  readonly isOpen: boolean
  /** For DialogHost: what was opened last. It stays while the dialog fades out. */
  readonly opening: Opening | undefined
}

/**
 * The dialogs of a page or a list, one at a time. They go when their owner goes, so a row never owns one: it asks its list.
 *
 *     const dialog = useDialog()
 *     dialog.open(ChangePasswordModal, { account, onChanged: showHint })
 *     <DialogHost :dialog="dialog" />
 *
 * The content is an ordinary component, made anew for each opening (`defineAsyncComponent` loads it late). Its root is a
 * DialogCard or a ConfirmCard, and it emits `close` (or `dismiss`) when it is done:
 *
 *     <DialogCard :title="t('Изменение пароля')" goal="ftp-change-account-password-modal">…</DialogCard>
 *
 * While a `useForm` or a `useRunning` anywhere in it sends, the customer can't close it; after ten seconds by its cross alone.
 */
export function useDialog(): Dialog {
  watchPresses()
  let openings = 0
  let isInBackground = false
  const dialog = shallowReactive({
    isOpen: false,
    opening: undefined as Opening | undefined,
    open(content: Component, props: MaybeRefOrGetter<object>, options?: DialogOptions) {
      if (isInBackground) return
      dialog.opening = { ...options, key: ++openings, content, props }
      dialog.isOpen = true
    },
    close: () => void (dialog.isOpen = false),
  })

  // A page that is kept alive must not leave its dialog over the next one.
  onDeactivated(() => {
    isInBackground = true
    dialog.close()
  })
  onActivated(() => (isInBackground = false))

  return dialog as Dialog
}
