import { onScopeDispose, ref, shallowRef } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import type { Domain } from '../../domainModel'
import { useDomainStore } from '../../domainStore'

/** Asks the registry whether a domain is registered and with whom. `facts` are laid over its record. */
export function useRegistrationCheck(domain: Domain) {
  const store = useDomainStore()
  const facts = shallowRef<Pick<Domain, 'registered' | 'registrar'>>(domain.is_our ? { registered: true } : {})
  const whoisFailed = ref(false)
  // Registries know neither technical names nor subdomains.
  const isMain = store.getMainDomainByFqdn(domain.fqdn)?.fqdn === domain.fqdn
  const transferChecking = ref(isMain && !domain.is_our && !domain.is_zorun)

  let isShown = true
  onScopeDispose(() => (isShown = false))

  async function check() {
    const { isWhoisFailed, newTransferStatus } = await store.setDomainTransferStatus(domain)
    facts.value = newTransferStatus
    whoisFailed.value = isWhoisFailed
    if (!isWhoisFailed)
      store.domainList.update((all) =>
        all.map((known) => (known.fqdn === domain.fqdn ? { ...known, ...newTransferStatus } : known)),
      )
    else if (isShown)
      showNotification({ type: 'error', message: t('Не удалось проверить регистрационные данные домена') })
  }
  if (transferChecking.value)
    void check()
      .catch(GlobalErrorHandler.handleIfThrowable)
      .finally(() => (transferChecking.value = false))

  return { facts, whoisFailed, transferChecking }
}
