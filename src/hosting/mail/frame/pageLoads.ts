/** How the section's pages find what their address names. The frame makes a page anew for every address. */
import { computed, watch } from 'vue'
import { useRouter } from 'vue-router'
import { t } from '@/core/text/i18n'
import { usePageLoad } from '@/shell/frame/pageLoad'
import { useSectionBack } from '@/shell/frame/sectionBack'
import { showErrorPage } from '@/shell/routing/errorPage'
import { isSameName, splitEmail } from '../addresses'
import { useMailDomainsStore } from '../mailDomainsStore'
import type { MailboxRecord, MailDomain } from '../mailModel'
import { useMailStore } from '../mailStore'

/** The domain, once its parameters, its mailboxes and whatever `loadMore` asks for are there. */
export function useDomainPage(isWanted: (domain: MailDomain) => boolean, loadMore?: () => unknown) {
  const domainsStore = useMailDomainsStore()
  const store = useMailStore()
  const domain = computed(() => domainsStore.domainsList.find(isWanted))

  const isLoaded = usePageLoad(async (stopIfLeft) => {
    // The list at hand may be that of an earlier visit.
    if (!domain.value || domainsStore.domains.isFetching) await domainsStore.loadDomainsList()
    stopIfLeft()
    if (!domain.value) return
    await Promise.all([store.loadMailboxList(domain.value.id), domainsStore.loadDomainParams(domain.value)])
    stopIfLeft()
    await loadMore?.()
  })
  watch(
    () => isLoaded.value && !domain.value,
    (isMissing) => isMissing && showErrorPage(404, t('Такой домен не зарегистрирован')),
  )
  return computed(() => (isLoaded.value ? domain.value : undefined))
}

/** The mailbox, once `load` has brought what its page shows. */
export function useMailboxPage(email: string, load: (mailbox: MailboxRecord) => Promise<unknown>) {
  const router = useRouter()
  const store = useMailStore()
  const [name, fqdn] = splitEmail(email)
  const mailbox = computed(() => store.mailboxList.find((known) => isSameName(known.mailbox, name)))

  const domain = useDomainPage(
    (known) => isSameName(known.fqdn, fqdn),
    () => mailbox.value && load(mailbox.value),
  )
  watch(
    () => domain.value && !mailbox.value,
    (isMissing) => isMissing && showErrorPage(404, t('Такой почтовый ящик не зарегистрирован')),
  )
  useSectionBack(() => router.push(domain.value ? `/mail/${domain.value.id}` : '/mail'))
  return computed(() => domain.value && mailbox.value)
}
