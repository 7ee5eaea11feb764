/** How the section's pages find what their address names. The frame makes a page anew for every address. */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createAbortError, isAbortError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { useSectionBack } from '@/shell/frame/sectionBack'
import { showErrorPage } from '@/shell/routing/errorPage'
import { isSameName, splitEmail } from '../addresses'
import { useMailDomainsStore } from '../mailDomainsStore'
import type { MailboxRecord, MailDomain } from '../mailModel'
import { useMailStore } from '../mailStore'

/**
 * Runs a page's load; a failure ends on the error page. The load calls `stopIfLeft` before each further step, or it would
 * take the stores away from the page that is open by then.
 */
export function usePageLoad(load: (stopIfLeft: () => void) => Promise<unknown>) {
  const isLoaded = ref(false)
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  load(() => {
    if (isLeft) throw createAbortError()
  }).then(
    () => (isLoaded.value = true),
    (error: unknown) => {
      if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
      else if (!isLeft && !isAbortError(error)) {
        console.error('[mail] The page did not load:', String(error))
        showErrorPage(500)
      }
    },
  )
  return isLoaded
}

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
