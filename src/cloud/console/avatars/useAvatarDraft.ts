import { computed, reactive, shallowRef } from 'vue'
import { ifRefused, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { avatarMimeType, largestAvatar, storeAvatar } from '@/core/transport/avatarUpload'
import { createServiceClient } from '@/core/transport/clients'
import { EntityAvatarServiceHttpClient, type Entity } from '@/service-definitions/uploadProtected.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { useEntityAvatar } from './useEntityAvatar'

export type AvatarDraft = ReturnType<typeof useAvatarDraft>

const refuse = (message: string) => void showNotification({ type: 'error', message })

/** Gives the picture's address; none when the file is refused. */
async function upload(entity: Entity, file: File) {
  const service = createServiceClient(EntityAvatarServiceHttpClient)
  const { upload_params: target } = await service.getUploadUrl({ mime_type: avatarMimeType(file), entity })
  if (!target || !(await storeAvatar(target, file))) return undefined
  const request = unlessRefused(service.confirmUpload({ file_id: target.file_id }))
  return (await request.catch(ifRefused('INVALID_IMAGE', undefined)))?.avatar?.url
}

/**
 * The picture in a form, shown by `CloudAvatarField`. Nothing is sent before `save`, so it also serves an entity that the
 * form is yet to create. `stored` gives the address that it has now.
 */
export function useAvatarDraft(stored: () => string = () => '') {
  const avatars = useEntityAvatar()
  /** A new file, or null for "no picture". */
  const chosen = shallowRef<File | null>()
  const isChanged = computed(() => (chosen.value === null ? !!stored() : !!chosen.value))

  function choose(file?: File) {
    if (!file) return
    if (file.size > largestAvatar)
      return refuse(t('Файл слишком большой. Максимальный размер — 5 МБ. Выберите другое изображение.'))
    chosen.value = file
  }

  async function remove({ type, id }: Entity) {
    await createServiceClient(EntityAvatarServiceHttpClient).deleteAvatar({ entity_type: type, entity_id: id })
    return ''
  }

  /** False when the picture was refused: the customer has been told, and the old one is back. */
  async function save(entity: Entity, refusal = t('Не удалось изменить аватар')) {
    if (!isChanged.value) return true
    const address = await (chosen.value ? upload(entity, chosen.value) : remove(entity))
    chosen.value = undefined
    if (address === undefined) refuse(refusal)
    else avatars.setAvatar(entity.type, entity.id, address)
    return address !== undefined
  }

  return reactive({
    file: computed(() => chosen.value ?? undefined),
    /** The stored picture, unless it is being replaced or removed. */
    kept: computed(() => (chosen.value === undefined ? stored() : '')),
    isChanged,
    choose,
    reset: () => void (chosen.value = null),
    save,
  })
}
