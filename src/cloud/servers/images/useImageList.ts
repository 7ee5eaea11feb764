import { computed, onBeforeMount } from 'vue'
import { useCloudList } from '@/cloud/console'
import { allOf, oneOf, search } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { useEmitter } from '@/shell/emitter'
import { useScreenData } from '@/shell/frame/screenData'
import { showNotification } from '@/uikit/feedback/notifications'
import { useVpsStore } from '../vpsStore'
import { useVpsImageStore } from './imageStore'

export function useImageList() {
  const store = useVpsImageStore()
  const vpsStore = useVpsStore()

  const list = useCloudList({
    viewId: 'cloud_images_list_view',
    sort: { key: '', order: 'asc' }, // the service's own order
    events: { livePrefix: 'vps.image.' },
    async read({ offset, limit, sort, search: text, regions }) {
      const filter = allOf(search(['name'], text), oneOf('region', regions))
      const request = { offset, limit, filter, sort: sort.key && `${sort.key} ${sort.order}` }
      const { items, total } = await store.loadImagesWithFilters(request)
      return { items, totalCount: total }
    },
  })
  const loadRegions = () => Promise.all([store.loadImagesRegions(), vpsStore.loadRegions()])
  onBeforeMount(loadRegions)
  useScreenData(() => Promise.all([list.retry(), loadRegions()]))

  useEmitter().on(({ name }) => {
    if (name === 'vps.image.created') showNotification({ type: 'success', message: t('Образ успешно создан') })
    if (name === 'vps.image.creation.error') {
      const message = t('Не удалось создать образ. Попробуйте снова или обратитесь в техническую поддержку')
      showNotification({ type: 'error', message })
    }
  })

  // The store's page shows a change at once, also one made in another tab.
  return computed(() => ({
    ...list,
    rows: store.imagesCollection,
    total: store.imagesCollection.length,
    isEmpty: list.isEmpty && !store.imagesCollection.length,
  }))
}
