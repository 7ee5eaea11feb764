import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import type { Domain } from '../../domainModel'
import { useDnsStore } from '../dnsStore'

/** Returns a domain to the provider's name servers. */
export async function delegate(domain: Domain) {
  await useDnsStore().delegateToZorun(domain)
  showNotification({ type: 'success', message: t('DNS-серверы успешно изменены на сервера Zorun.') })
}
