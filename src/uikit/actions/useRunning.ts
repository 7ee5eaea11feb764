import { hasInjectionContext, ref } from 'vue'
import { noteFailedPress } from '@/core/errors/errorHandler'
import { useDialogFrame } from '../dialogs/dialogFrame'
import { pressedControl, rest, watchPresses } from '../dialogs/doubleClicks'
import { beginFlow } from '../feedback/notifications'
import { freeze } from './formSurroundings'

const headingAround = (element: Element) => element.closest('[role=dialog]')?.getAttribute('aria-labelledby')

interface RunningOptions {
  /** What can't be changed meanwhile: the form that was sent, or all that stands around what was pressed. */
  freezes?: 'form' | 'all'
}

/**
 * A flag for an action that must not run twice: `const { isRunning, run } = useRunning()`, then `run(() => save())`.
 * The dialog that it is used in can't be closed meanwhile. What an action has said in a toast goes when it is run again. After
 * one that throws or gives `false`, which brings something to read, its button takes no press for a moment. `useForm` and
 * `useOrder` are built on it; a form of another kind says `freezes`.
 */
export function useRunning({ freezes }: RunningOptions = {}) {
  watchPresses()
  const dialog = hasInjectionContext() ? useDialogFrame() : undefined
  const isRunning = ref(false)
  const flow = {}

  /** `pressed` is asked for only where it isn't what was pressed last. */
  async function run<T>(action: () => Promise<T>, pressed = pressedControl()): Promise<T | undefined> {
    if (isRunning.value) return undefined
    isRunning.value = true // before the first await: a second click comes earlier than any reply
    const release = dialog?.hold(true)
    const isOwn = pressed && (headingAround(pressed) ?? undefined) === dialog?.heading
    const endFlow = beginFlow(flow, !!freezes)
    const unfreeze = isOwn && freezes && freeze(pressed, freezes === 'form')
    try {
      const result = await action()
      if (result === false) rest(pressed)
      return result
    } catch (error) {
      rest(pressed)
      noteFailedPress(error)
      throw error
    } finally {
      isRunning.value = false
      release?.()
      endFlow()
      if (unfreeze) void unfreeze()
    }
  }
  return { isRunning, run }
}
