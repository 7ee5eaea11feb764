/** The pages of the terminal speak to the panel by window messages. */
import { onMounted, onUnmounted } from 'vue'
import { isNative } from '@/core/native/native'
import { useDeviceType } from '@/uikit/browser/devices'

/** What the window may ask of a tab. */
export interface TerminalFrame {
  focus(): void
  simulateInput(command: string, value: unknown): void
  /** Only a server's page has an overlay of its own. */
  setOverlay?(): void
}

/** Hears and tells one frame alone: neither another window nor another origin. */
export function useFrameMessages(
  frame: () => HTMLIFrameElement | null | undefined,
  origin: () => string,
  hear: (data: unknown) => void,
) {
  const listen = ({ source, origin: sender, data }: MessageEvent) => {
    if (source && source === frame()?.contentWindow && sender === origin()) hear(data)
  }
  onMounted(() => window.addEventListener('message', listen))
  onUnmounted(() => window.removeEventListener('message', listen))

  const tell = (message: Record<string, unknown>) => {
    if (origin()) frame()?.contentWindow?.postMessage(message, origin())
  }
  const messages = {
    tell,
    tellMobileInput: () => tell({ type: 'SET_MOBILE_INPUT', isMobile: isNative() || useDeviceType().isPortableDevice }),
    /** The page has only now begun to listen: what it was told before is lost. */
    greet() {
      messages.tellMobileInput()
      if (document.activeElement === frame()) tell({ type: 'FOCUS' })
    },
    focus() {
      // A shell begins after a while, and may begin anew by itself: who types into the page by then goes on there. A press
      // that leads into the terminal has taken the focus out of the field.
      if (document.activeElement?.matches(':read-write')) return
      frame()?.focus({ preventScroll: true })
      tell({ type: 'FOCUS' })
    },
    simulateInput: (command: string, value: unknown) => tell({ type: 'SIMULATE_INPUT', command, value }),
  }
  return messages
}
