import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { isRefusal, RefusalError } from '@/core/errors/refusals'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { isDomainExcludedFromSelection } from '@/domains'
import { DomainServiceHttpClient, type Site, type UnlinkedDomain } from '@/service-definitions/siteProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { refusals } from '../../refusals'
import { siteNameFor } from '../../siteName'
import { useSitesStore } from '../../sitesStore'
import { useCmsStore } from '../cmsStore'

/** Stands for a site that is yet to be made. */
export const NEW_SITE = 'new'

/** A new site has no more files than these. */
export const stubFileCount = 2

/** Where a CMS goes: a domain and a site. A site made here and a domain linked here are kept for the next attempt. */
export function useInstallTarget() {
  const { customer } = useCustomerStore()
  const sitesStore = useSitesStore()
  const cmsStore = useCmsStore()

  const domainId = ref('')
  const siteId = ref(NEW_SITE)
  const unlinked = shallowRef<UnlinkedDomain[]>([])
  const isLimitReached = !customer.planSitesIsInfinite() && customer.getSitesCount() >= customer.getPlanSites()

  // Sites made here. The list of sites has them too, unless its reload has failed.
  const created = shallowRef<Site[]>([])
  const linked = reactive(new Map<string, string>())
  const sites = computed(() => [
    ...sitesStore.sites,
    ...created.value.filter(({ id }) => !sitesStore.sites.some((site) => site.id === id)),
  ])

  const hasCms = (id: string) => cmsStore.installedCmsSites.some((site) => site.id === id)
  const freeSites = computed(() =>
    sites.value.filter(({ id, doc_root }) => !hasCms(String(id)) && doc_root !== customer.getTilvoGuiDocumentRoot()),
  )
  /** The site that the chosen domain leads to already. */
  const boundSiteId = computed(() => {
    const site = sites.value.find(({ domains }) => domains?.some(({ id }) => String(id) === domainId.value))
    return site ? String(site.id) : linked.get(domainId.value)
  })

  const isEligible = (fqdn: string) =>
    !fqdn.includes('*') && !isDomainExcludedFromSelection(fqdn) && fqdn !== customer.getTilvoGuiFqdn()
  const liveDomainChoices = computed(() => {
    const choices = [...freeSites.value.flatMap(({ domains }) => domains ?? []), ...unlinked.value]
      .filter(({ fqdn = '' }) => isEligible(fqdn))
      .map(({ id, fqdn = '' }) => ({ title: toShownName(fqdn), value: String(id) }))
    // A CMS keeps the address that it was installed at: the technical one is for those who have no name of their own.
    const own = choices.filter(({ title }) => title !== customer.getAccountHost())
    return own.length ? own : choices
  })
  /** The choices as they stood at the press: linking the domain would take it out of the list. */
  const frozenChoices = shallowRef<typeof liveDomainChoices.value>()
  const domainChoices = computed(() => frozenChoices.value ?? liveDomainChoices.value)
  const siteChoices = computed(() => [
    { title: t('Создать новый сайт'), value: NEW_SITE },
    ...sites.value
      .filter((site) => freeSites.value.includes(site) || String(site.id) === siteId.value)
      .map(({ id, doc_root = '' }) => ({ title: doc_root, value: String(id) })),
  ])
  const isPossible = computed(() => (siteId.value === NEW_SITE ? !isLimitReached : siteId.value !== ''))

  watch(domainId, () => {
    siteId.value = boundSiteId.value ?? (isLimitReached ? String(freeSites.value[0]?.id ?? '') : NEW_SITE)
  })
  watch(boundSiteId, (id) => id && (siteId.value = id))

  /** What is typed counts, never the choice from before: a whole name is chosen, a part of one is no choice yet. */
  function chooseTyped({ target }: Event) {
    const name = toShownName((target as HTMLInputElement).value.trim().toLowerCase())
    if (name) domainId.value = domainChoices.value.find(({ title }) => title === name)?.value ?? ''
  }

  async function load() {
    const [{ unlinked_domain = [] }] = await Promise.all([
      createServiceClient(DomainServiceHttpClient).getUnlinkedList(undefined, freshReadOptions()),
      sitesStore.loadSites(),
      cmsStore.installedList.ensure(),
    ])
    unlinked.value = unlinked_domain
    domainId.value = domainChoices.value[0]?.value ?? ''
  }

  /** Makes a site for the chosen domain and chooses it, so that a second attempt goes on with the same. */
  async function createSite() {
    const name = siteNameFor(domainChoices.value.find(({ value }) => value === domainId.value)?.title ?? domainId.value)
    const create = () =>
      sitesStore.createSite({ name }).catch((error: unknown) => {
        if (!isRefusal(error, 'SITE_ALREADY_EXIST')) throw error
        return sitesStore.createSite({ name: `${name}-${String(Date.now()).slice(-2)}` })
      })
    // An earlier press may have made it, whose answer was lost. An old site of that name holds files.
    const known = freeSites.value.find((own) => own.name === name && !own.domains?.length)
    const isEmpty = known && ((await cmsStore.checkSiteFiles(String(known.id))).count ?? 0) <= stubFileCount
    const site = isEmpty ? known : await create()
    created.value = [...created.value, site]
    siteId.value = String(site.id)
  }

  /** `site` is the one whose files were checked. Another tab may have linked the domain to a different one since. */
  async function linkDomain(site: string) {
    if (boundSiteId.value && boundSiteId.value !== site) throw new RefusalError('DOMAIN_LINK_NOT_AVAILABLE', refusals())
    if (boundSiteId.value) return
    await sitesStore.linkDomain(site, domainId.value)
    linked.set(domainId.value, site)
  }

  return reactive({
    domainId,
    siteId,
    domainChoices,
    siteChoices,
    isBound: computed(() => Boolean(boundSiteId.value)),
    isPossible,
    isTaken: computed(() => hasCms(siteId.value)),
    path: computed(() => sites.value.find(({ id }) => String(id) === siteId.value)?.doc_root ?? ''),
    chooseTyped,
    load,
    freeze: () => void (frozenChoices.value = domainChoices.value),
    createSite,
    linkDomain,
  })
}
