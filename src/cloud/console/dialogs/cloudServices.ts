/** What databases, storages, CDN resources and drives do alike. Each change is announced on the bus. */
import { useGlobalEvents } from '@/core/async/buses'
import { attempt } from '@/core/changes/outcome'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient, type ServiceType } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'

const client = () => createServiceClient(CloudServiceHttpClient)

export const listCloudServices = async (type: ServiceType, options?: RequestOptions) =>
  (await client().getList({ filter: equals('type', type) }, options)).service ?? []

/** The service as it is now: an earlier read that is still under way is not joined. */
export const readCloudService = async (id: string) =>
  (await client().get({ service_id: id }, { ...freshReadOptions(), share: false })).service

export const serviceNameRefusals = () => ({
  INVALID_DISPLAY_NAME: {
    text: t('Название сервиса должно состоять из букв или цифр, может содержать дефис и нижнее подчеркивание'),
    field: 'displayName',
  },
})

export async function renameCloudService(id: string, names: { display_name: string; description?: string }) {
  const service = await accept(client().update({ service_id: id, ...names }), 'service', {
    ...serviceNameRefusals(),
    INVALID_DESCRIPTION: { text: t('Некорректное значение'), field: 'description' },
  })
  useGlobalEvents().emit('cloud.service.update', { id })
  return service
}

export async function removeCloudService(id: string) {
  await accept(client().remove({ service_id: id }), 'success').catch(ifNotFound())
  useGlobalEvents().emit('cloud.service.remove', { id })
}

/** For the `send` of a `useOrder`. */
export async function changeCloudServiceConfiguration(id: string, configuration_id: string) {
  const send = () =>
    accept(
      client().changeConfiguration({ service_id: id, configuration_id }),
      'service',
      {},
      t('Операция недоступна в данный момент'),
    )
  await attempt(send, {
    async done() {
      const service = await readCloudService(id)
      return service?.status === 'RECONFIGURING' || service?.configuration_id === configuration_id
    },
  })
  useGlobalEvents().emit('cloud.service.update', { id })
}
