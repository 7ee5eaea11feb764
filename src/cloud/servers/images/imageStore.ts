import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import type { Edit } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { CLOUD_REGION } from '@/core/constants'
import { accept, ifNotFound, RefusalError } from '@/core/errors/refusals'
import { contains, equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { Message } from '@/service-definitions/defineService'
import type { ListRequest, Region, VpsInfo } from '@/service-definitions/vps.v1'
import { ManageServiceHttpClient, type Image } from '@/service-definitions/vpsImageManager.v1'
import { defineTopicStore } from '@/session/topicStore'
import { findServer } from '../choice/findServer'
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

  const findImages = async (filter: string) => (await service.getList({ filter }, freshReadOptions())).images ?? []

  const sendOnce = createOnce({
    order: () => 'image',
    create: (request: CreateImageRequest) =>
      accept(
        service.createImage(request),
        'image',
        imageRefusals.create(),
        t('Не удалось создать образ, попробуйте позже'),
      ),
    find: async ({ name, region }) =>
      (await findImages(contains('name', name))).filter((image) => image.name === name && image.region === region),
  })

  /** A changed region moves the image. One that was not edited is sent as it is now, or it would move the image back. */
  async function updateImage(id: string, edit: Edit<{ name: string; region: string }>) {
    const newest = (await topic.unlessLeft(findImages(equals('id', id))))[0]
    if (!newest) throw new RefusalError()
    const edited = edit({ name: newest.name, region: newest.region || CLOUD_REGION })
    const failure = t('Не удалось изменить образ, попробуйте позже')
    const send = () => accept(service.updateImage({ id, ...edited }), 'image', imageRefusals.migrating(), failure)
    const findSaved = async () =>
      (await findImages(equals('id', id))).find(({ name, region }) => name === edited.name && region === edited.region)
    return images.change(() => attempt(send, { done: findSaved }), {
      show: (page, image) => ({ ...page, items: page.items.map((other) => (other.id === id ? image : other)) }),
    })
  }

  function deleteImage(id: string) {
    const failure = t('Не удалось удалить образ, попробуйте позже')
    return images.change(() => accept(service.deleteImage({ id }), 'image', {}, failure).catch(ifNotFound()), {
      show: (page) => ({ ...page, items: page.items.filter((image) => image.id !== id) }),
    })
  }

  /** Wipes the server. */
  async function restoreImage(id: string, server: VpsInfo) {
    const isRewritten = (vps?: VpsInfo) => vps?.status === 'REINSTALLING' || !!vps?.restoring
    const install = () => accept(service.restoreImage({ id, vps_id: server.id }), 'restore', ...imageRefusals.restore())
    await topic.unlessLeft(
      attempt(install, {
        done: async () => !isRewritten(server) && isRewritten(await findServer(server.id)),
        // Once the installation is over, the server's record doesn't tell that it has happened.
        doubt: t(
          'Ответ сервера не получен: образ мог быть установлен. Проверьте сервер, прежде чем устанавливать снова',
        ),
      }),
    )
  }

  async function getDownloadLink(id: string) {
    const request = service.getDownloadLink({ id })
    const fallback = t('Не удалось получить ссылку для скачивания, попробуйте позже')
    return (await accept(request, 'download_link_info', imageRefusals.migrating(), fallback)).link
  }

  return {
    /** For their states and their changes; what they hold is named below. */
    resources: { images, regions },
    imagesCollection: computed(() => images.data.items),
    /** How many images the last filter has found, on all pages. */
    imagesTotalCount: computed(() => images.data.total),
    imagesRegionsCollection: computed(() => regions.data),
    loadImages: () => images.load(undefined),
    loadImagesWithFilters: (page: ListRequest) => images.load(page),
    loadImagesRegions: () => regions.load(),
    createImage: (request: CreateImageRequest) => images.change(() => sendOnce(request)),
    updateImage,
    deleteImage,
    restoreImage,
    getDownloadLink,
  }
})
