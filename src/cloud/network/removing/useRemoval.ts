import { computed, ref } from 'vue'
import { t } from '@/core/text/i18n'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { isIpv6 } from '../addresses'
import { useAddressStore } from '../addressStore'
import { removeCommand } from '../commands'

/** What the dialogs that take a public address away do alike. `action` is their confirmation's. */
export function useRemoval(kind: 'unlink' | 'remove', { ip, vps }: { ip: string; vps?: VpsInfo }, close: () => void) {
  const store = useAddressStore()
  const isManual = ref(false)
  const isSubnet = isIpv6(ip)

  const title = computed(() => {
    if (kind === 'unlink') return t('Отвязать IP-адрес или подсеть')
    return isSubnet ? t('Удалить IPv6-подсеть') : t('Удалить IP-адрес')
  })
  function successText() {
    if (kind === 'remove')
      return isSubnet ? t('IPv6-подсеть {0} успешно удалена', [ip]) : t('IP-адрес {0} успешно удален', [ip])
    return isSubnet
      ? t('Подсеть {0} успешно отвязана от сервера', [ip])
      : t('IP-адрес {0} успешно отвязан от сервера', [ip])
  }

  async function action() {
    const { needsManualStep } = await (kind === 'unlink' ? store.unlink(ip, vps!) : store.remove(ip, vps))
    isManual.value = needsManualStep && !!vps
    if (isManual.value) return false
    showNotification({ type: 'success', message: successText() })
    close()
  }

  /** The properties of `ManualCompletion`, once that has to take the dialog's place. */
  const manualStep = computed(() => isManual.value && vps && { title: title.value, vps, commands: removeCommand(ip) })

  return { title, isSubnet, action, manualStep }
}
