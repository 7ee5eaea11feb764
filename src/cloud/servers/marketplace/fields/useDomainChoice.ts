import { useEventListener } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { isDomainExcludedFromSelection, toDomainKey, useDomainStore } from '@/domains'
import { ManageServiceHttpClient, type DomainError } from '@/service-definitions/vps.v1'
import { startsWithWildcard } from '@/uikit/fields/validators'
import type { SoftwareField } from '../software'
import { useVpsStore } from '../../vpsStore'
import { useServerForm, type DomainCheckStatus } from './serverForm'

export const RESERVED_DOMAIN_ITEM_ID = 'reserved'

export interface DomainEntry {
  /** Null while the domain's registration runs. */
  id: number | string | null
  /** In ASCII: the variable's value. */
  fqdn: string
  /** As it is shown. */
  name: string
  /** The free technical domain. */
  isZorunApp?: boolean
  isSubdomain?: boolean
}

const statusOf: Partial<Record<DomainError, DomainCheckStatus>> = {
  DOMAIN_NOT_REGISTERED: 'NotRegistered',
  WRONG_NS_RECORD: 'WrongNsRecord',
  DOMAIN_NOT_DELEGATED: 'NotDelegated',
  DOMAIN_IS_NEW: 'IsNew',
}

/** In ms. A form waits no longer for a verdict: its order has the last word. A late one still counts. */
const patience = 5_000

/** The domains that a field offers, the one that its value names, and what the back end says of that one. */
export function useDomainChoice(value: Ref<string>, field: SoftwareField, softwareId?: number) {
  const store = useDomainStore()
  const { vps, domainStatusCache, checkedVariables } = useServerForm()
  store.domainList.ensure().catch(GlobalErrorHandler.handleError)

  const reservedName = ref(field.allow_tech_domain ? vps?.().technical_domain : undefined)
  const isReserving = ref(!!field.allow_tech_domain && !reservedName.value)
  if (isReserving.value)
    useVpsStore()
      .reserveVpsSubdomain()
      .then((name) => (reservedName.value = name), GlobalErrorHandler.handleError)
      .finally(() => (isReserving.value = false))
  const reserved = computed((): DomainEntry | undefined => {
    const name = reservedName.value
    return name ? { id: RESERVED_DOMAIN_ITEM_ID, fqdn: name, name, isZorunApp: true } : undefined
  })

  const entries = computed((): DomainEntry[] => [
    ...(reserved.value ? [reserved.value] : []),
    ...store.domains
      .filter(({ id, fqdn }) => id && fqdn && !isDomainExcludedFromSelection(fqdn))
      .sort((a, b) => a.name.localeCompare(b.name))
      .flatMap(({ id, fqdn, name, subdomains }) => [
        { id, fqdn, name },
        ...subdomains
          .filter((subdomain) => !startsWithWildcard(subdomain.fqdn))
          .map(({ id, fullFqdn, name }) => ({ id, fqdn: fullFqdn, name, isSubdomain: true })),
      ]),
  ])

  /** A technical name from an earlier form or installation stands for the one that is reserved now. */
  const find = (name = ''): DomainEntry | undefined =>
    reserved.value && (name === reserved.value.fqdn || isDomainExcludedFromSelection(name))
      ? reserved.value
      : store.getDomainByFqdn(toDomainKey(name))
  const current = computed(() => (value.value ? find(value.value) : undefined))

  /** What the value should be: the chosen name as it is sent, or the first choice while there is none. */
  const wanted = computed(() => {
    if (isReserving.value) return undefined
    const first = vps?.().software_domain || vps?.().technical_domain || reservedName.value
    return find(value.value || first)?.fqdn
  })
  watch([wanted, value], ([fqdn]) => fqdn && fqdn !== value.value && (value.value = fqdn), { immediate: true })

  const status = ref<DomainCheckStatus>()
  const { variable } = field.common
  /** Counts the returns to this page: what stood in the domain's way is mended in another window. */
  const returns = ref(0)
  useEventListener(window, 'focus', () => {
    if (!status.value) return
    domainStatusCache?.clear()
    returns.value++
  })
  watch(
    [() => current.value?.id, returns],
    async ([id], _, onCleanup) => {
      status.value = domainStatusCache?.get(String(id))
      if (!id || id === RESERVED_DOMAIN_ITEM_ID || status.value) return
      let isOutdated = false
      const release = () => isOutdated || checkedVariables.delete(variable)
      onCleanup(() => {
        release()
        isOutdated = true
      })
      checkedVariables.add(variable)
      setTimeout(release, patience)
      const { error } = await createServiceClient(ManageServiceHttpClient)
        .checkSoftwareRequirements({
          info: { id: softwareId, variable: { [variable]: current.value!.fqdn } },
        })
        .finally(release)
      if (isOutdated || !error) return
      const verdict = error.domain_error && statusOf[error.domain_error]
      status.value = verdict ?? 'Invalid'
      if (!verdict) throw new RefusalError(error.domain_error)
      domainStatusCache?.set(String(id), verdict)
    },
    { immediate: true },
  )

  const isBusy = computed(() => isReserving.value || checkedVariables.has(variable) || store.domainList.isLoading)
  return { entries, current, status, isBusy }
}
