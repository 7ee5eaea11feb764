import { createServiceClient } from '@/core/transport/clients'
import { AjaxJClientRequestError, createNamedError, isAbortError } from '@/core/errors/errors'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { knownThenFresh } from '@/core/transport/knownThenFresh'
import { useTabStore } from '@/core/storage/tabs'
import { useMailDomainsStore } from '@/hosting/mail'
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { ProfilerServiceHttpClient, type ProfilerGuiStage } from '@/service-definitions/site.v1'
import {
  DomainServiceHttpClient,
  PhpSessionServiceHttpClient,
  SiteServiceHttpClient,
  type PhpDirectiveValue,
} from '@/service-definitions/siteProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { useEmitter } from '@/shell/emitter'
import { isGuiInstalling, isGuiNotInstalled, ProfilerGuiSettings } from './profilerGui'
import { createSitesError, SitesErrorName } from './sitesErrors'
import { joinSites, type Site, type SiteDomain } from './siteModel'

/** How far back the summary of blocked PHP sessions looks. */
export const BLOCKED_SESSION_DAYS = 3

/** By this name the panel's tabs tell each other that the sites have changed. */
const tabEvent = 'sites'

/** The sites of the hosting account. Whatever changes them goes through here and shows up in every open tab. */
export const useSitesStore = defineTopicStore('sites', (topic) => {
  const customerStore = useCustomerStore()
  const { customer } = customerStore
  const siteService = createServiceClient(SiteServiceHttpClient)
  const domainService = createServiceClient(DomainServiceHttpClient)
  const profilerService = createServiceClient(ProfilerServiceHttpClient)

  const sites = topic.state<Site[]>(() => [])
  const isLoaded = topic.state(() => false)

  // Loading

  let current: { done: Promise<boolean>; abort(): void } | undefined

  /** What is not known does not keep the sites from showing. */
  const ifPossible = <T>(read: Promise<T[]>) =>
    read.catch((error: unknown) => {
      if (isAbortError(error)) throw error
      return []
    })

  async function readSites(options: RequestOptions) {
    const isFree = customer.isFreeHosting()
    const hasProfiler = customer.isSNG() && customer.isHostingGroup() && !isFree
    const [list, mailDomains, profilers] = await Promise.all([
      siteService.getSiteList({}, options),
      isFree ? [] : ifPossible(useMailDomainsStore().loadDomainsList(options)),
      hasProfiler
        ? ifPossible(profilerService.getProfilerList({}, options).then(({ profiler }) => profiler ?? []))
        : [],
    ])
    return joinSites(list.site, mailDomains, profilers)
  }

  function beginLoad() {
    const controller = new AbortController()
    const { signal } = controller
    const read = (options: RequestOptions) => readSites({ ...options, signal })
    const apply = (loaded: Site[]) => {
      if (signal.aborted) return
      sites.value = loaded
      isLoaded.value = true
    }
    async function run() {
      try {
        if (isLoaded.value) apply(await read({ disableCache: true }))
        else await knownThenFresh(read, apply)
      } catch (error) {
        if (!signal.aborted) throw error
      }
      return !signal.aborted
    }
    return { done: run(), abort: () => controller.abort() }
  }

  /** False when the load was aborted. Callers that come meanwhile share it. */
  function loadSites() {
    if (current) return current.done
    const load = (current = beginLoad())
    const forget = () => void (current === load && (current = undefined))
    load.done.then(forget, forget)
    return load.done
  }

  function abortSitesLoad() {
    current?.abort()
    current = undefined
  }
  topic.onReset(abortSitesLoad)

  /** A load that began before a change knows nothing of it. */
  function reload() {
    abortSitesLoad()
    return loadSites()
  }

  /** The change is made, even if the new list does not arrive: that is a failure of its own. */
  async function showChange({ ofCustomer = false } = {}) {
    useTabStore().syncEvent({ name: tabEvent })
    await Promise.all([reload(), ofCustomer && customerStore.reloadCustomer(true)]).catch(
      GlobalErrorHandler.handleError,
    )
  }

  /** Changed in another tab, by somebody else or by the provider. */
  const follow = () => void (isLoaded.value && reload().catch(() => {}))
  useTabStore().subscribe(tabEvent, () => {
    follow()
    void customerStore.reloadCustomer(true)
  })
  useEmitter().on(({ name }) => name === 'customer.cp.cache.generate' && follow(), false)

  // Sites and their domains

  async function createSite({ name }: { name: string }) {
    const { site, error } = await siteService.createSite({ sitename: name })
    if (!site) throw createSitesError(SitesErrorName.CreateSite, error)
    await showChange({ ofCustomer: true })
    return site
  }

  async function removeSite(siteId: string, withFtp: boolean) {
    const { success } = await siteService.deleteSite({ site_id: siteId, delete_ftp: withFtp })
    if (!success) throw createNamedError({})
    await showChange({ ofCustomer: true })
  }

  async function linkDomain(siteId: string, domainId: string) {
    const { site, error } = await siteService.linkDomain({ site_id: siteId, domain_id: domainId })
    if (!site) throw createSitesError(SitesErrorName.LinkDomain, error)
    await showChange()
  }

  async function unlinkDomain(siteId: string, domainId: string) {
    const { site, error } = await siteService.unlinkDomain({ site_id: siteId, domain_id: domainId })
    if (!site) throw createSitesError(SitesErrorName.UnlinkDomain, error)
    await showChange()
  }

  // Web settings of a domain

  async function updateDomainPhpSettings(settings: {
    domain_id: string
    php_version: string
    cgi_enabled: boolean
    user_php_directive: PhpDirectiveValue[]
  }) {
    const { domain_id, php_version, cgi_enabled, user_php_directive } = settings
    const reply = await domainService.updatePhpSettings({ domain_id, php_version, cgi_enabled, user_php_directive })
    await showChange()
    return reply
  }

  async function setDomainRedisSession({ id }: SiteDomain, enabled: boolean) {
    const reply = await domainService.setRedisSessionStatus({ domain_id: String(id), redis_status: enabled })
    if (!reply.success) throw createSitesError(SitesErrorName.SetDomainRedisSession, reply.error)
    await showChange()
  }

  async function setDomainHttpVersion({ id }: SiteDomain, version: 1 | 2): Promise<1 | 2> {
    const mode = version === 2 ? 'ALLOW' : 'DISALLOW'
    const { http_version } = await domainService.setHttp2Status({ domain_id: String(id), mode })
    await showChange()
    return http_version === '2' ? 2 : 1
  }

  /** Answers with the state now in force. */
  async function setDomainForceHttps({ fqdn = '' }: SiteDomain, enabled: boolean) {
    const refused = () => createSitesError(SitesErrorName.SetDomainForceHttps)
    const { mode } = await createServiceClient(LegacyDomainsClient)
      .forceHttps({ fqdn, mode: enabled })
      .catch((error: unknown) => {
        throw error instanceof AjaxJClientRequestError ? refused() : error
      })
    if (mode === undefined) throw refused()
    return mode
  }

  /** PHP sessions of all sites. */
  async function setGlobalRedisSession(enabled: boolean) {
    const reply = await domainService.setGlobalRedisSessionStatus({ redis_status: enabled })
    if (!reply.success) throw createSitesError(SitesErrorName.SetGlobalRedisSession, reply.error)
    await showChange()
    await customerStore.ignoreNotice('phpSessBlock', enabled, { reload: true }).catch(GlobalErrorHandler.handleError)
  }

  async function getPhpSessionBlockShortInfoItems(days = BLOCKED_SESSION_DAYS) {
    const { summary = [] } = await createServiceClient(PhpSessionServiceHttpClient).getBlockedPhpSessionSummary({
      days,
    })
    return summary.map(({ domain = '', seconds = 0, times = 0 }) => ({ domain, seconds, times }))
  }

  // Site profiler

  /** Absent before the first answer. */
  const profilerGuiStage = topic.state<ProfilerGuiStage | undefined>(() => undefined)

  async function loadProfilerGuiStage(signal?: AbortSignal) {
    const stage = await profilerService.getGuiStage({}, { signal })
    if (!signal?.aborted) profilerGuiStage.value = stage
    return stage
  }

  let watching: AbortController | undefined
  topic.onReset(() => watching?.abort())

  /** Asks for the stage until the installation has ended, well or not. */
  function startProfilerGuiWatch() {
    watching?.abort()
    const { signal } = (watching = new AbortController())
    const look = async () => {
      const isOver = await loadProfilerGuiStage(signal).then(
        (stage) => !isGuiInstalling(stage),
        (error: unknown) => GlobalErrorHandler.isThrowable(error),
      )
      if (isOver || signal.aborted) return
      const timer = setTimeout(look, ProfilerGuiSettings.GuiUpdateTimeout)
      signal.addEventListener('abort', () => clearTimeout(timer), { once: true })
    }
    void look()
  }

  /** The layout tells the customer when the interface is ready, wherever he is by then. */
  const announceGui = () =>
    customerStore.ignoreNotice(ProfilerGuiSettings.NoticeKey, false, { reload: true }).catch(() => {})

  async function enableProfiler(domainId: string) {
    const { profiler, error } = await profilerService.enableProfiler({ domain_id: domainId })
    if (!profiler) throw createSitesError(SitesErrorName.EnableProfiler, error)
    if (!profilerGuiStage.value || isGuiNotInstalled(profilerGuiStage.value)) await announceGui()
    startProfilerGuiWatch()
    await showChange()
  }

  async function disableProfiler(domainId: string) {
    const { success, error } = await profilerService.disableProfiler({ domain_id: domainId })
    if (!success) throw createSitesError(SitesErrorName.DisableProfiler, error)
    await showChange()
  }

  async function reinstallProfilerGui() {
    const { success, error } = await profilerService.reinstallGui({})
    await announceGui()
    if (!success) throw createSitesError(SitesErrorName.ReinstallProfilerGui, error)
    startProfilerGuiWatch()
  }

  return {
    sites,
    isLoaded,
    loadSites,
    abortSitesLoad,
    createSite,
    removeSite,
    linkDomain,
    unlinkDomain,
    updateDomainPhpSettings,
    setDomainRedisSession,
    setDomainHttpVersion,
    setDomainForceHttps,
    setGlobalRedisSession,
    getPhpSessionBlockShortInfoItems,
    profilerGuiStage,
    loadProfilerGuiStage,
    startProfilerGuiWatch,
    enableProfiler,
    disableProfiler,
    reinstallProfilerGui,
  }
})
