import { computed, ref, shallowReactive } from 'vue'
import { useLiveVpsList } from '@/cloud/servers'
import { ifSoon } from '@/core/async/ifSoon'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isFeatureEnabled } from '@/core/features'
import { useCustomerStore } from '@/session/customer'
import { missedEvents, useEmitter } from '@/shell/emitter'
import { useScreenData } from '@/shell/frame/screenData'
import { useDomainStore } from '../domainStore'
import { useBrowserClosed } from '../esia/useBrowserClosed'

/** Loads what every page of the section needs. A list that fails leaves the others usable; each tells its own state. */
export function useDomainsPageData() {
  const store = useDomainStore()
  const { customer } = useCustomerStore()
  const loadServers = useLiveVpsList() // a domain can be pointed at a server
  const needed = [
    store.registerZoneList,
    store.addZoneList,
    store.domainList,
    store.personControlList,
    store.changeOrderList,
  ]
  /**
   * The pages don't wait for these. `siteList`: sites to link a domain to. `moveOrderList`: domains that other accounts offer.
   */
  const spare = [store.siteList, store.moveOrderList]
  const lists = [...needed, ...spare]
  /** An earlier visit has left everything: the tabs can show it while it loads anew. */
  const isKnown = lists.every((list) => list.isLoaded)
  const isPatienceOver = ref(false)
  const answered = shallowReactive(new Set<unknown>())
  /** The lists without which a page shows nothing, by route. For all others each part of the page shows that it is loading. */
  const needsOf: Record<string, readonly unknown[]> = {
    'domains-index': [],
    'domains-administrator': [store.domainList, store.personControlList, store.changeOrderList],
    'domains-register': [store.registerZoneList],
    'domains-ssl-index': [store.domainList],
    'domains-ssl-install': [store.domainList],
    'domains-esia-bind-callback': [],
    'domains-esia-flow': [],
  }
  const isOpenEarly = (page: string) =>
    isPatienceOver.value && Boolean(needsOf[page]?.every((list) => answered.has(list)))

  async function read() {
    const needs = Promise.allSettled(needed.map((list) => list.load().finally(() => answered.add(list))))
    const rest = Promise.allSettled([...spare.map((list) => list.load()), customer.isVpsCreated() && loadServers()])
    const all = Promise.all([needs, rest]).then((results) => {
      const failure = results.flat().find((result) => result.status === 'rejected')
      if (failure) GlobalErrorHandler.handleError(failure.reason)
    })
    const patience = ifSoon(all).then(() => (isPatienceOver.value = true))
    await Promise.all([needs, patience])
  }
  const opening = useResource({ read })
  useScreenData(opening.refresh)
  /** While the customer was elsewhere, a registry, the state's portal or another account may have answered. */
  function catchUp() {
    for (const list of [store.domainList, store.moveOrderList, store.personControlList, store.changeOrderList])
      void list.refresh()
  }
  useEmitter().on(({ name }) => void (name === missedEvents && catchUp()))
  if (isFeatureEnabled('esia')) useBrowserClosed(catchUp)

  return { isKnown, isLoading: computed(() => opening.isLoading), isOpenEarly, load: opening.refresh }
}
