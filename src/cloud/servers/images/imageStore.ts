import { computed } from 'vue'
import type { Edit } from '@/core/changes/edits'
import { CLOUD_REGION } from '@/core/constants'
import { unlessDone, warnsThat } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { contains, equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, lookUpOptions } from '@/core/transport/requestPresets'
import type { Message } from '@/service-definitions/defineService'
import type { ListRequest, Region, VpsInfo } from '@/service-definitions/vps.v1'
import { ManageServiceHttpClient, type Image } from '@/service-definitions/vpsImageManager.v1'
import { defineTopicStore } from '@/session/topicStore'
import { findServer } from '../target/findServer'
import { imageRefusals } from './refusals'

type CreateImageRequest = Message<typeof ManageServiceHttpClient.endpoints.createImage>

/** The disk that a server needs to take the image, in megabytes as configurations count it. */
export const imageDiskSize = (image?: Image) => Math.ceil((Number(image?.disk_size_bytes) || 0) / 2 ** 20)

/** Whole gigabytes, rounded up. */
export const gigabytesOf = (bytes?: number | string) => Math.ceil((Number(bytes) || 0) / 2 ** 30)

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

  /** The service finds names only by a part of them. */
  async function findImages(key: 'id' | 'name', value: string, options = freshReadOptions()) {
    const filter = key === 'name' ? contains(key, value) : equals(key, value)
    const { images: found = [] } = await service.getList({ filter }, options)
    return found.filter((image) => image[key] === value)
  }

  const createImage = (request: CreateImageRequest) =>
    images.change(async () => {
      return accept(
        service.createImage(request),
        'image',
        imageRefusals.create(),
        t('Не удалось создать образ, попробуйте позже'),
      )
    })

  /** Another region moves it there, so one that was not edited must be the newest. */
  function updateImage(id: string, edit: Edit<{ name: string; region: string }>) {
    const editedOf = ({ name = '', region }: Image) => edit({ name, region: region || CLOUD_REGION })
    async function update() {
      const newest = (await findImages('id', id))[0]
      const request = newest ? service.updateImage({ id, ...editedOf(newest) }) : Promise.resolve(undefined)
      return accept(request, 'image', imageRefusals.migrating(), t('Не удалось изменить образ, попробуйте позже'))
    }
    const findUpdated = async () =>
      (await findImages('id', id)).find((image) => {
        const { name, region } = editedOf(image)
        return image.name === name && (image.region === region || image.status === 'MIGRATING')
      })
    return images.change(() => update().catch(unlessDone(findUpdated)), {
      show: (page, image) => ({ ...page, items: page.items.map((other) => (other.id === id ? image : other)) }),
    })
  }

  function deleteImage(id: string) {
    async function remove() {
      await accept(service.deleteImage({ id }), 'image', {}, t('Не удалось удалить образ, попробуйте позже'))
    }
    const isGone = async () => !(await findImages('id', id, lookUpOptions())).length
    return images.change(() => remove().catch(unlessDone(isGone)), {
      show: (page) => ({ ...page, items: page.items.filter((image) => image.id !== id) }),
    })
  }

  /** Wipes the server. */
  async function restoreImage(id: string, server: VpsInfo) {
    async function install() {
      await accept(service.restoreImage({ id, vps_id: server.id }), 'restore', ...imageRefusals.restore())
    }
    const isRewritten = (vps?: VpsInfo) => vps?.status === 'REINSTALLING' || !!vps?.restoring
    const hasBegun = async () => !isRewritten(server) && isRewritten(await findServer(server.id))
    // Nothing shows it once it is over.
    const mayBeOver = warnsThat(() =>
      t('Ответ сервера не получен: образ мог быть установлен. Проверьте сервер, прежде чем устанавливать снова'),
    )
    await topic.unlessLeft(install().catch(unlessDone(hasBegun)).catch(mayBeOver))
  }

  async function getDownloadLink(id: string) {
    const request = topic.unlessLeft(service.getDownloadLink({ id }))
    const fallback = t('Не удалось получить ссылку для скачивания, попробуйте позже')
    return (await accept(request, 'download_link_info', imageRefusals.migrating(), fallback)).link
  }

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
    findImages,
    createImage,
    updateImage,
    deleteImage,
    restoreImage,
    getDownloadLink,
  }
})
