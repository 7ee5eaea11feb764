import { computed } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { createServiceClient } from '@/core/transport/clients'
import { isAbortError } from '@/core/errors/errors'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { unlessDone } from '@/core/errors/lostReply'
import { accept, ifRefused, isRefusal } from '@/core/errors/refusals'
import { useTabStore } from '@/core/storage/tabs'
import { lookUpOptions } from '@/core/transport/requestPresets'
import { useMailDomainsStore } from '@/hosting/mail'
import type { RequestOptions } from '@/service-definitions/request'
import { ProfilerServiceHttpClient, type ProfilerGuiStage } from '@/service-definitions/site.v1'
import {
  DomainServiceHttpClient,
  PhpSessionServiceHttpClient,
  SiteServiceHttpClient,
} from '@/service-definitions/siteProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { useEmitter } from '@/shell/emitter'
import { isGuiInstalling, isGuiNotInstalled, ProfilerGuiSettings } from './profilerGui'
import { refusals } from './refusals'
import { joinSites, type Site } from './siteModel'

/** How far back the summary of blocked PHP sessions looks. */
export const BLOCKED_SESSION_DAYS = 3

/** By this name the panel's tabs tell each other that the customer's record has changed with the sites. */
const customerEvent = 'sites.customer'

/** The sites of the hosting account. Whatever changes them goes through here and shows up in every open tab. */
export const useSitesStore = defineTopicStore('sites', (topic) => {
  const customerStore = useCustomerStore()
  const { customer } = customerStore
  const siteService = createServiceClient(SiteServiceHttpClient)
  const domainService = createServiceClient(DomainServiceHttpClient)
  const profilerService = createServiceClient(ProfilerServiceHttpClient)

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
      isFree ? [] : ifPossible(useMailDomainsStore().readDomainsList(options)),
      hasProfiler
        ? ifPossible(profilerService.getProfilerList({}, options).then(({ profiler }) => profiler ?? []))
        : [],
    ])
    return joinSites(list.site, mailDomains, profilers)
  }

  const siteList = topic.resource({ empty: (): Site[] => [], read: readSites, showsKnownFirst: true })
  useEmitter().on(({ name }) => name === 'customer.cp.cache.generate' && siteList.refresh(), false)

  /** Directories of the account that could become sites. */
  const suggestedDirectories = topic.resource({
    empty: (): string[] => [],
    async read(options) {
      const { directory = [] } = await siteService.getSuggestedDirectories({}, options)
      return directory.flatMap(({ name }) => name || []).sort((a, b) => a.localeCompare(b))
    },
  })

  const tabs = useTabStore()
  tabs.subscribe(customerEvent, () => void customerStore.reloadCustomer(true))
  /** The record counts the sites and says where their sessions are kept. */
  function reloadCustomer() {
    tabs.syncEvent({ name: customerEvent })
    return customerStore.reloadCustomer(true)
  }
  /** For a change that the record may know of although it failed: its reply was lost, or the record is out of date. */
  function reloadCustomerAndThrow(error: unknown): never {
    if (!isRefusal(error) || error.code === 'SITE_LIMIT_EXCEEDED') void reloadCustomer()
    throw error
  }

  // Sites and their domains

  const findSite = (sites: Site[], siteId: string) => sites.find(({ id }) => String(id) === siteId)
  const isLinked = (sites: Site[], siteId: string, domainId: string) =>
    findSite(sites, siteId)?.domains.some(({ id }) => String(id) === domainId)

  async function createSite({ name }: { name: string }) {
    const named = (sites: Site[]) => sites.find((site) => site.name?.toLowerCase() === name.toLowerCase())
    // A shorter list than the record counts was an empty reply.
    const isWhole = siteList.isLoaded && siteList.data.length >= customer.getSitesCount()
    const isNew = isWhole && !named(siteList.data)
    const created = await siteList
      .change(() => accept(siteService.createSite({ sitename: name }), 'site', refusals()), {
        found: (sites) => isNew && named(sites),
      })
      .catch(reloadCustomerAndThrow)
    await ifSoon(reloadCustomer())
    return created
  }

  async function removeSite(siteId: string, withFtp: boolean) {
    const send = () => accept(siteService.deleteSite({ site_id: siteId, delete_ftp: withFtp }), 'success', refusals())
    await siteList
      // Gone already. Whether its FTP accounts went too, nobody knows: who wants that is told.
      .change<unknown>(() => (withFtp ? send() : send().catch(ifRefused('SITE_NOT_FOUND'))), {
        found: (sites) => !findSite(sites, siteId),
        show: (sites) => sites.filter(({ id }) => String(id) !== siteId),
        reload: true,
      })
      .catch(reloadCustomerAndThrow)
    await ifSoon(reloadCustomer())
  }

  const linkDomain = (siteId: string, domainId: string) =>
    siteList.change<unknown>(
      () => accept(siteService.linkDomain({ site_id: siteId, domain_id: domainId }), 'site', refusals()),
      { found: (sites) => isLinked(sites, siteId, domainId) },
    )

  const unlinkDomain = (siteId: string, domainId: string) =>
    siteList.change<unknown>(
      () => accept(siteService.unlinkDomain({ site_id: siteId, domain_id: domainId }), 'site', refusals()),
      {
        found: (sites) => isLinked(sites, siteId, domainId) === false,
        show: (sites) =>
          sites.map((site) => ({ ...site, domains: site.domains.filter(({ id }) => String(id) !== domainId) })),
        reload: true,
      },
    )

  /** PHP sessions of all sites. */
  async function setGlobalRedisSession(enabled: boolean) {
    // The customer's record tells after a lost reply, not the list.
    async function isSet() {
      await customerStore.loadCustomer({ force: true })
      return customer.isUsePhpRedisSession() === enabled && (true as const)
    }
    const send = () =>
      accept(domainService.setGlobalRedisSessionStatus({ redis_status: enabled }), 'success', refusals())
    await siteList.change<unknown>(() => send().catch(unlessDone<unknown>(isSet))).catch(reloadCustomerAndThrow)
    // The option is paid for: its switch says so, whatever fails from here on.
    customerStore.noteChange({ isPhpRedisSession: enabled })
    await customerStore.ignoreNotice('phpSessBlock', enabled).catch(GlobalErrorHandler.handleError)
    await ifSoon(reloadCustomer())
  }

  async function getPhpSessionBlockShortInfoItems(days = BLOCKED_SESSION_DAYS) {
    const { summary = [] } = await createServiceClient(PhpSessionServiceHttpClient).getBlockedPhpSessionSummary({
      days,
    })
    return summary.map(({ domain = '', seconds = 0, times = 0 }) => ({ domain, seconds, times }))
  }

  // Site profiler

  const guiStage = topic.resource<ProfilerGuiStage | undefined>({
    empty: () => undefined,
    read: (options) => profilerService.getGuiStage({}, options),
  })
  /** Asks for the stage until the installation has ended, well or not. */
  const guiWatch = topic.polling({
    ask: () => guiStage.load(),
    until: (stage) => !isGuiInstalling(stage),
    interval: ProfilerGuiSettings.GuiUpdateTimeout,
  })

  /** The layout tells the customer when the interface is ready, wherever he is by then. */
  const announceGui = () =>
    customerStore.ignoreNotice(ProfilerGuiSettings.NoticeKey, false, { reload: true }).catch(() => {})

  /** The sites can't tell: they show no profiler, too, where its list has failed. */
  async function findProfiler(domainId: string) {
    const { profiler = [] } = await profilerService.getProfilerList({}, lookUpOptions())
    return profiler.find(({ domain_id }) => String(domain_id) === domainId)
  }

  async function enableProfiler(domainId: string) {
    const send = () => accept(profilerService.enableProfiler({ domain_id: domainId }), 'profiler', refusals())
    await siteList.change(() => send().catch(unlessDone(() => findProfiler(domainId))))
    if (!guiStage.data || isGuiNotInstalled(guiStage.data)) await announceGui()
    void guiWatch.start()
  }

  function disableProfiler(domainId: string) {
    const send = () => accept(profilerService.disableProfiler({ domain_id: domainId }), 'success', refusals())
    return siteList.change<unknown>(() =>
      send().catch(unlessDone<unknown>(async () => !(await findProfiler(domainId)))),
    )
  }

  async function reinstallProfilerGui() {
    const send = () => accept(profilerService.reinstallGui({}), 'success', refusals())
    await guiStage
      .change<unknown>(send, { found: (stage) => isGuiInstalling(stage), reload: false })
      .catch(async (error: unknown) => {
        if (isRefusal(error)) await announceGui()
        throw error
      })
    await announceGui()
    await guiWatch.start()
  }

  return {
    siteList,
    sites: computed(() => siteList.data),
    loadSites: () => siteList.load(),
    suggestedDirectories,
    createSite,
    removeSite,
    linkDomain,
    unlinkDomain,
    setGlobalRedisSession,
    getPhpSessionBlockShortInfoItems,
    profilerGuiStage: computed(() => guiStage.data),
    loadProfilerGuiStage: () => guiStage.load(),
    startProfilerGuiWatch: guiWatch.start,
    enableProfiler,
    disableProfiler,
    reinstallProfilerGui,
  }
})
