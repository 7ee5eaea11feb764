/** What databases, storages, CDN resources and drives do alike. Each change is announced on the bus. */
import { useGlobalEvents } from '@/core/async/buses'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient } from '@/service-definitions/cloud.v1'

const client = () => createServiceClient(CloudServiceHttpClient)

export async function renameCloudService(id: string, names: { display_name: string; description?: string }) {
  const { service, error } = await client().update({ service_id: id, ...names })
  if (!service)
    throw new RefusalError(error, {
      INVALID_DISPLAY_NAME: {
        text: t('Название сервиса должно состоять из букв или цифр, может содержать дефис и нижнее подчеркивание'),
        field: 'displayName',
      },
      INVALID_DESCRIPTION: { text: t('Некорректное значение'), field: 'description' },
    })
  useGlobalEvents().emit('cloud.service.update', { id })
  return service
}

export async function removeCloudService(id: string) {
  const { success } = await client().remove({ service_id: id })
  if (!success) throw new RefusalError()
  useGlobalEvents().emit('cloud.service.remove', { id })
}
