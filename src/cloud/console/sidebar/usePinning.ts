import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import { keyOfPin, type PinId } from './pinKinds'
import { useCloudSidebarStore } from './sidebarStore'

/**
 * Pins a record of any product to the sidebar, behind the last pinned item; tells the customer, and announces
 * "<topic>.update" on the in-app bus.
 *
 *     const { isPinning, setPinned } = usePinning()
 *     const pin = { type: 'VPS', id: server.id } as const
 *     <CloudProjectsCommonPinToggleButton :loading="isPinning(pin)" @click="setPinned(pin, !server.ui_pinned)" … />
 */
export function usePinning() {
  const store = useCloudSidebarStore()
  const isPinning = (pin: PinId) => store.changing.has(keyOfPin(pin))

  /** False when nothing was sent, since a change of the same item is under way. `message` replaces the usual toast. */
  async function setPinned(pin: PinId, isPinned: boolean, message?: string) {
    if (isPinning(pin)) return false
    store.changing.add(keyOfPin(pin))
    const kind = await store.setPinned(pin, isPinned).finally(() => store.changing.delete(keyOfPin(pin)))
    const usual = isPinned
      ? (kind.pinnedText?.() ?? t('Сервис успешно закреплен'))
      : (kind.unpinnedText?.() ?? t('Сервис успешно откреплен'))
    showNotification({ type: 'success', message: message ?? usual })
    return true
  }

  return { isPinning, setPinned }
}
