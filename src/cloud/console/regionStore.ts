/*
 * Loads the cloud regions once for the whole console and derives from them the regions open for
 * choice and a default id.
 */
import { computed } from 'vue'
import { CLOUD_REGION } from '@/core/constants'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient, type Region } from '@/service-definitions/vps.v1'
import { defineTopicStore } from '@/session/topicStore'

/** Where the provider's data centres stand. Every product names them, so they are the console's. */
export const useRegionStore = defineTopicStore('cloud-regions', (topic) => {
  const regions = topic.resource<Region[]>({
    empty: () => [],
    showsKnownFirst: true,
    async read(options): Promise<Region[]> {
      const reply = await createServiceClient(ManageServiceHttpClient).getRegionList({}, options)
      // A reply without a list keeps the regions already held instead of emptying them.
      if (!reply.regions) return regions.data
      // Copied first, since `sort` works in place; a missing priority counts as 0 and so stands
      // before 1.
      return [...reply.regions].sort((a, b) => (a.priority ?? 0) - (b.priority ?? 0))
    },
  })
  const availableRegions = computed(() => regions.data.filter(({ available }) => available))

  return {
    regions,
    availableRegions,
    defaultRegionId: computed(() => (availableRegions.value[0] ?? regions.data[0])?.id ?? CLOUD_REGION),
    findRegionById: (id?: string) => regions.data.find((region) => region.id === id),
  }
})
