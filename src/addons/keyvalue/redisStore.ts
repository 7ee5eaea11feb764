import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { useSitesStore } from '@/hosting/sites'
import { RedisServiceHttpClient } from '@/service-definitions/microserviceProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { createInstance } from '../instance/createInstance'
import { cachePlans, keyValueCalls } from './keyValueStores'

/** The Redis service beside a hosting account, which may also keep the PHP sessions of its sites. */
export const useRedisStore = defineTopicStore('redis', (topic) => {
  const customerStore = useCustomerStore()
  const sitesStore = useSitesStore()
  const redis = createInstance(topic, {
    kind: 'redis',
    planList: cachePlans,
    ...keyValueCalls(createServiceClient(RedisServiceHttpClient)),
    switched: (isOn) => customerStore.ignoreNotice('phpSessBlock', isOn),
  })

  /** The sessions of all sites are kept there. */
  const globalSessionIsEnabled = computed(() => customerStore.customer.isUsePhpRedisSession())
  const toggleGlobalSessionLoading = topic.state(() => false)

  async function toggleGlobalSession(enabled = !globalSessionIsEnabled.value) {
    if (redis.isChanging.value || toggleGlobalSessionLoading.value) return
    toggleGlobalSessionLoading.value = true
    try {
      await sitesStore.setGlobalRedisSession(enabled)
    } finally {
      toggleGlobalSessionLoading.value = false
    }
  }

  return {
    ...redis,
    globalSessionIsEnabled,
    toggleGlobalSessionLoading,
    toggleGlobalSession,
    sessionDomains: computed(() =>
      sitesStore.sites.flatMap(({ domains }) =>
        domains.flatMap(({ fqdn, redis_session }) => (redis_session && fqdn ? [fqdn] : [])),
      ),
    ),
    loadSessionDomains: () => sitesStore.loadSites(),
  }
})
