/** How the section's pages find what their address names. The frame makes a page anew for every address. */
import { computed, watch } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { t } from '@/core/text/i18n'
import { usePageLoad } from '@/shell/frame/pageLoad'
import { useSectionBack } from '@/shell/frame/sectionBack'
import { showErrorPage } from '@/shell/routing/errorPage'
import { useGoUp } from '@/shell/routing/visitedPaths'
import { isSameName, splitEmail } from '../addresses'
import { useMailDomainsStore } from '../mailDomainsStore'
import type { MailboxRecord, MailDomain } from '../mailModel'
import { useMailStore } from '../mailStore'

/** The domain, once `loadMore` has brought what its page needs. Mailboxes and parameters that come late say so in their places. */
export function useDomainPage(isWanted: (domain: MailDomain) => boolean, loadMore?: () => unknown) {
  const domainsStore = useMailDomainsStore()
  const store = useMailStore()
  const domain = computed(() => domainsStore.domainsList.find(isWanted))

  const isLoaded = usePageLoad(async (stopIfLeft) => {
    // The list at hand may be that of an earlier visit.
    if (!domain.value || domainsStore.domains.isFetching) await domainsStore.loadDomainsList()
    stopIfLeft()
    if (!domain.value) return
    const boxes = store.loadMailboxList(domain.value.id)
    await Promise.all([ifSoon(boxes), ifSoon(domainsStore.loadDomainParams(domain.value))])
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
  const goUp = useGoUp()
  const store = useMailStore()
  const [name, fqdn] = splitEmail(email)
  const mailbox = computed(() => store.mailboxList.find((known) => isSameName(known.mailbox, name)))

  const domain = useDomainPage(
    (known) => isSameName(known.fqdn, fqdn),
    async () => {
      await store.mailboxes.ensureFresh(store.mailboxes.key!) // joins the load if that still runs
      return mailbox.value && load(mailbox.value)
    },
  )
  watch(
    () => domain.value && !mailbox.value,
    (isMissing) => isMissing && showErrorPage(404, t('Такой почтовый ящик не зарегистрирован')),
  )
  useSectionBack(() => goUp(domain.value ? `/mail/${domain.value.id}` : '/mail'))
  return computed(() => domain.value && mailbox.value)
}
