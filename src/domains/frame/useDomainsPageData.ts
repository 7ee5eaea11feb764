import { ref } from 'vue'
import { useLiveVpsList } from '@/cloud/servers'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isFeatureEnabled } from '@/core/features'
import { useCustomerStore } from '@/session/customer'
import { useScreenData } from '@/shell/frame/screenData'
import { useDomainStore } from '../domainStore'
import { useBrowserClosed } from '../esia/useBrowserClosed'

/** Loads what every page of the section needs. A list that fails leaves the others usable; each tells its own state. */
export function useDomainsPageData() {
  const store = useDomainStore()
  const { customer } = useCustomerStore()
  const loadServers = useLiveVpsList() // a domain can be pointed at a server
  const lists = [
    store.registerZoneList,
    store.addZoneList,
    store.domainList,
    store.personControlList,
    store.changeOrderList,
    store.siteList,
    store.moveOrderList,
  ]
  /** An earlier visit has left everything: the tabs can show it while it loads anew. */
  const isKnown = lists.every((list) => list.isLoaded)
  const isLoading = ref(true)

  async function load() {
    const results = await Promise.allSettled([
      ...lists.map((list) => list.load()),
      customer.isVpsCreated() && loadServers(),
    ])
    isLoading.value = false
    const failure = results.find((result) => result.status === 'rejected')
    if (failure) GlobalErrorHandler.handleError(failure.reason)
  }
  void load()
  useScreenData(load)
  if (isFeatureEnabled('esia'))
    useBrowserClosed(() => {
      for (const list of [store.domainList, store.personControlList, store.changeOrderList]) void list.refresh()
    })

  return { isKnown, isLoading, load }
}
