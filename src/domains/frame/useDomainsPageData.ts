import { ref } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { useScreenData } from '@/shell/frame/screenData'
import { useDomainStore } from '../domainStore'
import { useServerList } from './useServerList'

/** Loads what every page of the section needs. A list that fails leaves the others usable; each tells its own state. */
export function useDomainsPageData() {
  const store = useDomainStore()
  const loadServers = useServerList()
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
    const results = await Promise.allSettled([...lists.map((list) => list.load()), loadServers()])
    isLoading.value = false
    const failure = results.find((result) => result.status === 'rejected')
    if (failure) GlobalErrorHandler.handleError(failure.reason)
  }
  void load()
  useScreenData(load)

  return { isKnown, isLoading, load }
}
