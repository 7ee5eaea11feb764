import { computed, reactive, ref, shallowRef } from 'vue'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { GoalTracker } from '@/shell/statistics/metrics'
import { usePresence } from '@/uikit/actions/usePresence'
import { useRunning } from '@/uikit/actions/useRunning'
import { showNotification } from '@/uikit/feedback/notifications'
import { showChangesFirst } from '@/uikit/fields/showChangesFirst'
import type { Domain } from '../../domainModel'
import { isValidWildcard } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { issueStandard, issueWildcard, SetLetsencryptStatusError, type FreeOffer, type WildcardLink } from '../requests'
import { findSelectionFault, hasWildcardCertificate, LeInstallType, namedSubdomains } from './rules'

export enum SslOrderAlert {
  MaxASCIIFqdnLength,
  NotRegistered,
  CantAddDomainForWle,
  Success,
  Process,
}

const showError = (message: string) => showNotification({ type: 'error', message })

/** What the customer chooses for a free certificate, and its way to the authority. */
export function useFreeOrder(
  page: { fqdn: string; domain: Domain; catalog: FreeOffer; reload: () => Promise<unknown> },
  onEnded: (alerts: SslOrderAlert[]) => void,
  /** Asks the customer whether an installed certificate may go. False: nothing has to be asked. */
  asksFirst: () => boolean,
) {
  const store = useDomainStore()
  const presence = usePresence()
  const { isRunning, run } = useRunning()
  const refusal = shallowRef<SetLetsencryptStatusError>()

  const startsWildcard = isValidWildcard(page.fqdn) || hasWildcardCertificate(page.domain)
  const kind = ref(startsWildcard ? LeInstallType.Wildcard : LeInstallType.Common)
  /** Ticked or unticked here. The order is always the domain's: on a subdomain's page it must hold that subdomain. */
  const choices = ref<Record<string, boolean>>({ [page.fqdn]: true })
  /** All others are as the certificate has them, but for deleted ones: it may hold them still, and no new one is issued. */
  const selected = computed({
    get: () =>
      namedSubdomains(page.domain).filter((name) => choices.value[name] ?? page.catalog.coveredNames.includes(name)),
    set(names) {
      for (const name of [...selected.value, ...names]) choices.value[name] = names.includes(name)
    },
  })
  const link = shallowRef<WildcardLink>()
  const ip = ref('')
  const hasWildcardSubdomain = computed(() => page.domain.subdomains.some(({ fqdn }) => isValidWildcard(fqdn)))

  async function issue(onlySubdomains?: true) {
    const request = { domain: page.domain.fqdn, ip: ip.value }
    const alerts = [SslOrderAlert.Success]
    try {
      if (kind.value === LeInstallType.Common) await issueStandard({ ...request, subdomains: selected.value })
      else {
        const newLink = hasWildcardSubdomain.value ? undefined : link.value
        const { lacksSubdomain } = await issueWildcard({ ...request, onlySubdomains }, newLink)
        if (lacksSubdomain) alerts.push(SslOrderAlert.CantAddDomainForWle)
      }
    } catch (error) {
      if (!(error instanceof SetLetsencryptStatusError)) throw error
      refusal.value = error
      if (!presence.isHere()) showError(t('Невозможно выпустить сертификат'))
      return
    }
    refusal.value = undefined
    showNotification({ type: 'success', message: t('Заявка на выпуск сертификата успешно отправлена') })
    GoalTracker.reachGoal('domains_register_flow', { subGoal: 'cp_domains_ssl_free_buy_success' })
    onEnded(alerts)
  }

  async function checkAndIssue() {
    const fault = findSelectionFault(kind.value, selected.value)
    if (fault) return showError(fault)
    const hasStayed = presence.begin()
    // A colleague may have installed a certificate since, or one for further names, which would lose theirs.
    const readAnew = () => Promise.all([ifSoon(store.domainList.load(), slowLine), ifSoon(page.reload(), slowLine)])
    const [{ isWhoisFailed, newTransferStatus }] = await Promise.all([
      store.setDomainTransferStatus(page.domain),
      showChangesFirst(() => kind.value === LeInstallType.Common && selected.value, readAnew),
    ])
    if (!hasStayed()) return // who has left must not get a certificate minutes later
    if (asksFirst()) return
    if (isWhoisFailed) showError(t('Не удалось проверить регистрационные данные домена'))
    else if (!newTransferStatus.registered) onEnded([SslOrderAlert.NotRegistered])
    else await issue()
  }

  return reactive({
    kind,
    selected,
    link,
    ip,
    hasWildcardSubdomain,
    refusal,
    isRunning,
    orderFreeSsl: () => run(() => attempt(checkAndIssue, { failure: new AppError().message })),
    /** Although the domain itself leads elsewhere. */
    orderWleSslAnyway: () => run(() => issue(true)),
  })
}
