import { computed } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import { isAbortError } from '@/core/errors/errors'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { accept, ifRefused, isRefusal } from '@/core/errors/refusals'
import { useTabStore } from '@/core/storage/tabs'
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

  /** For mail domains and profilers: if they fail, the sites show without them. */
  const ifPossible = <T>(read: Promise<T[]>) =>
    read.catch((error: unknown) => {
      if (isAbortError(error)) throw error
      return []
    })

  async function readSites(options: RequestOptions) {
    const isFree = customer.isFreeHosting()
    const hasProfiler = customer.isSNG() && customer.isHostingGroup() && !isFree
    const spare = { ...options, ...spareOptions() }
    const [list, mailDomains, profilers] = await Promise.all([
      siteService.getSiteList({}, options),
      isFree ? [] : ifPossible(useMailDomainsStore().readDomainsList(spare)),
      hasProfiler ? ifPossible(profilerService.getProfilerList({}, spare).then(({ profiler }) => profiler ?? [])) : [],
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

  // Sites and their domains

  const createNamed = createOnce({
    order: (sitename) => `site ${sitename}`,
    create: (sitename: string) => accept(siteService.createSite({ sitename }), 'site', refusals()),
    find: async (sitename) =>
      (await siteList.readNewest()).filter(({ name }) => name?.toLowerCase() === sitename.toLowerCase()),
    known: () => (siteList.isLoaded ? siteList.data : undefined),
  })
  async function createSite({ name }: { name: string }) {
    const created = await siteList
      .change(() => createNamed(name))
      .catch((error: unknown) => {
        if (isRefusal(error, 'SITE_LIMIT_EXCEEDED')) void reloadCustomer() // the record's count of sites is out of date
        throw error
      })
    await ifSoon(reloadCustomer())
    return created
  }

  async function removeSite(siteId: string, withFtp: boolean) {
    const send = () => accept(siteService.deleteSite({ site_id: siteId, delete_ftp: withFtp }), 'success', refusals())
    await siteList.change(() => send().catch(ifRefused('SITE_NOT_FOUND')), {
      show: (sites) => sites.filter(({ id }) => String(id) !== siteId),
      reload: true,
    })
    await ifSoon(reloadCustomer())
  }

  function linkDomain(siteId: string, domainId: string) {
    const send = () => accept(siteService.linkDomain({ site_id: siteId, domain_id: domainId }), 'site', refusals())
    // Sent again, it would be refused as linked.
    const isLinked = async () =>
      (await siteList.readNewest()).some(
        ({ id, domains }) => String(id) === siteId && domains.some((domain) => String(domain.id) === domainId),
      )
    return siteList.change(() => attempt(send, { done: isLinked }))
  }

  const unlinkDomain = (siteId: string, domainId: string) =>
    siteList.change(
      () =>
        accept(siteService.unlinkDomain({ site_id: siteId, domain_id: domainId }), 'site', refusals()).catch(
          ifRefused('DOMAIN_NOT_LINKED_TO_ANY_SITE'),
        ),
      {
        show: (sites) =>
          sites.map((site) => ({ ...site, domains: site.domains.filter(({ id }) => String(id) !== domainId) })),
        reload: true,
      },
    )

  /** PHP sessions of all sites. */
  async function setGlobalRedisSession(enabled: boolean) {
    await siteList.change(() =>
      accept(domainService.setGlobalRedisSessionStatus({ redis_status: enabled }), 'success', refusals()),
    )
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

  /** Sets the notice by which the layout tells the customer, on any page, that the profiler's interface is ready. */
  const announceGui = () =>
    customerStore.ignoreNotice(ProfilerGuiSettings.NoticeKey, false, { reload: true }).catch(() => {})

  async function enableProfiler(domainId: string) {
    await siteList.change(() => accept(profilerService.enableProfiler({ domain_id: domainId }), 'profiler', refusals()))
    if (!guiStage.data || isGuiNotInstalled(guiStage.data)) await announceGui()
    void guiWatch.start()
  }

  const disableProfiler = (domainId: string) =>
    siteList.change(() =>
      accept(profilerService.disableProfiler({ domain_id: domainId }), 'success', refusals()).catch(
        ifRefused('DOMAIN_NOT_LINKED'),
      ),
    )

  async function reinstallProfilerGui() {
    const send = () => accept(profilerService.reinstallGui({}), 'success', refusals())
    const hasBegun = async () => isGuiInstalling(await guiStage.readNewest())
    await guiStage
      .change(() => attempt(send, { done: hasBegun }), { reload: false })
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
