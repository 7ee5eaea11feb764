import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import type { ListRequest, Region } from '@/service-definitions/vps.v1'
import { ManageServiceHttpClient, type Image } from '@/service-definitions/vpsImageManager.v1'
import { defineTopicStore } from '@/session/topicStore'

/** The disk that a server needs to take the image, in megabytes as configurations count it. */
export const imageDiskSize = (image?: Image) => Math.ceil((Number(image?.disk_size_bytes) || 0) / 2 ** 20)

/** The customer's machine images. There is one list: all of them or one page, whichever was asked for last. */
export const useVpsImageStore = defineTopicStore('vps-image', (topic) => {
  const service = createServiceClient(ManageServiceHttpClient)

  type Page = { items: Image[]; total: number }
  const images = topic.resource<Page, ListRequest | undefined>({
    empty: () => ({ items: [], total: 0 }),
    keepsDataBetweenKeys: true,
    async read(options, page): Promise<Page> {
      const reply = await service.getList(page ?? {}, options)
      return { items: reply.images ?? [], total: page ? (reply.total_count ?? 0) : images.data.total }
    },
  })
  const regions = topic.resource({
    empty: (): Region[] => [],
    read: async (options) =>
      [...((await service.getRegionList({}, options)).regions ?? [])].sort(
        (a, b) => (a.priority ?? 0) - (b.priority ?? 0),
      ),
  })

  return {
    /** For their states and their changes; what they hold is named below. */
    resources: { images, regions },
    imagesCollection: computed(() => images.data.items),
    /** Of all that the last filter has found. */
    imagesTotalCount: computed(() => images.data.total),
    imagesRegionsCollection: computed(() => regions.data),
    loadImages: () => images.load(undefined),
    loadImagesWithFilters: (page: ListRequest) => images.load(page),
    loadImagesRegions: () => regions.load(),
  }
})
