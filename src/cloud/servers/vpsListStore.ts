import { watch } from 'vue'
import { readAllServers, serverChanges } from '@/cloud/console'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { defineTopicStore } from '@/session/topicStore'
import { missedEvents, useEmitter } from '@/shell/emitter'
import type { ResumeSoftwareInstallation } from './order/handOvers'

/** What other sections ask of the servers. */
export const useVpsListStore = defineTopicStore('vpsList', (topic) => ({
  /** All servers, once a screen has loaded them that needs them at once. */
  vpsList: topic.state((): VpsInfo[] => []),
  /** An installation that waits until the customer has added a domain. */
  resumeVpsSoftwareInstallation: topic.state((): ResumeSoftwareInstallation | undefined => undefined),
}))

/** Keeps the store's `vpsList` true while a page that names servers is open. Gives the first load. */
export function useLiveVpsList() {
  const store = useVpsListStore()
  const servers = useResource({
    waits: true,
    empty: (): VpsInfo[] => [],
    read: (options) => readAllServers({ ...options, timeout: false }),
  })
  watch(
    () => servers.data,
    (all) => servers.isLoaded && (store.vpsList = all),
  )

  useEmitter().on(({ name }) => {
    if (name !== missedEvents && !serverChanges.includes(name)) return
    // The customer's first server finds nothing loaded yet.
    if (servers.isLoaded || servers.isFetching) void servers.refresh()
    else servers.load().catch(GlobalErrorHandler.handleIfThrowable)
  })

  return () => servers.load()
}
