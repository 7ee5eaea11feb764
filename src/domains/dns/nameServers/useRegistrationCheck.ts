import { computed } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import type { Domain } from '../../domainModel'
import { useDomainStore } from '../../domainStore'

/** Asks the registry whether a domain is registered and with whom. `facts` are laid over its record. */
export function useRegistrationCheck(domain: Domain) {
  const store = useDomainStore()
  const check = useResource({
    waits: true,
    empty: () => ({ isWhoisFailed: false, newTransferStatus: domain.is_our ? { registered: true } : {} }),
    read: () => store.checkRegistration(domain),
  })

  async function load() {
    const { isWhoisFailed } = await check.load()
    if (isWhoisFailed)
      showNotification({ type: 'error', message: t('Не удалось проверить регистрационные данные домена') })
  }
  // Registries know neither technical names nor subdomains.
  const isMain = store.getMainDomainByFqdn(domain.fqdn)?.fqdn === domain.fqdn
  const isDue = isMain && !domain.is_our && !domain.is_zorun
  if (isDue) load().catch(GlobalErrorHandler.handleIfThrowable)

  return {
    facts: computed(() => check.data.newTransferStatus),
    whoisFailed: computed(() => check.data.isWhoisFailed),
    transferChecking: computed(() => isDue && check.isLoading),
  }
}
