import { onMounted, onScopeDispose } from 'vue'
import { avatarMimeType, largestAvatar, storeAvatar } from '@/core/transport/avatarUpload'
import { createServiceClient } from '@/core/transport/clients'
import { AppError } from '@/core/errors/errors'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { latest } from '@/core/async/latest'
import { forever, getStorageItem, removeStorageItem, setStorageItem } from '@/core/storage/storage'
import { AvatarServiceHttpClient } from '@/service-definitions/uploadProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { onCustomerLeft } from '@/session/topicStore'
import { useRunning } from '@/uikit/actions/useRunning'
import { showNotification } from '@/uikit/feedback/notifications'

const key = 'avatar'
const storage = 'header'

const tooLarge = () => new AppError(t('Файл слишком большой. Максимальный размер — 5 МБ. Выберите другое изображение.'))
const wrongFormat = () => t('Для загрузки достуны только форматы jpg, png, webp')

/** The account's picture. The header doesn't wait for it: initials stand in its place. */
export function useAvatar() {
  const service = createServiceClient(AvatarServiceHttpClient)
  const customerStore = useCustomerStore()
  const { isRunning: isBusy, run } = useRunning()
  const changes = latest()

  function apply(url: string) {
    customerStore.avatarUrl = url
    customerStore.isAvatarUploaded = true
    if (url) setStorageItem(key, { owner: customerStore.customer.getId(), url }, storage, { lifetime: forever })
    else removeStorageItem(key, storage)
  }

  /** A change made by the customer in the meantime wins over the answer. */
  async function reload() {
    const isNewest = changes.begin()
    try {
      const { avatar } = await service.getAvatar()
      if (isNewest()) apply(avatar?.url ?? '')
    } catch {
      // The stored picture, or the initials, stay until the next round.
    }
  }
  onMounted(async () => {
    const known = await getStorageItem<{ owner: number; url: string }>(key, storage)
    if (known?.owner === customerStore.customer.getId() && !customerStore.isAvatarUploaded)
      customerStore.avatarUrl = known.url
  })
  onScopeDispose(onCustomerLeft(changes.drop))

  async function send(file: File) {
    if (file.size > largestAvatar) throw tooLarge()
    const address = service.getUploadUrl({ mime_type: avatarMimeType(file) })
    const target = await accept(address, 'upload_params', { INVALID_MIME_TYPE: wrongFormat() })
    if (!(await storeAvatar(target, file))) throw tooLarge()

    const confirmation = service
      .confirmUpload({ file_id: target.file_id })
      .then(({ avatar, error }) => ({ url: avatar?.url, error }))
    const url = await accept(confirmation, 'url', { INVALID_IMAGE: wrongFormat() })
    changes.drop()
    apply(url)
  }

  async function remove() {
    await service.deleteAvatar().catch(ifNotFound())
    changes.drop()
    apply('')
    showNotification({ type: 'success', message: t('Аватар удален') })
  }

  return {
    isBusy,
    reload,
    upload: (file: File) => run(() => send(file)),
    remove: () => run(remove),
  }
}
