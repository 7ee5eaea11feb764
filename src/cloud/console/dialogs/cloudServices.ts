/** What databases, storages, CDN resources and drives do alike. Each change is announced on the bus. */
import { useGlobalEvents } from '@/core/async/buses'
import { isNotFound } from '@/core/errors/errors'
import { unlessDone } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient, type ServiceType } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'

const client = () => createServiceClient(CloudServiceHttpClient)

export const listCloudServices = async (type: ServiceType, options?: RequestOptions) =>
  (await client().getList({ filter: equals('type', type) }, options)).service ?? []

/** As it is now: it joins no read that is under way. */
export const readCloudService = async (id: string) =>
  (await client().get({ service_id: id }, { ...freshReadOptions(), share: false })).service

export const serviceNameRefusals = () => ({
  INVALID_DISPLAY_NAME: {
    text: t('Название сервиса должно состоять из букв или цифр, может содержать дефис и нижнее подчеркивание'),
    field: 'displayName',
  },
})

export async function renameCloudService(id: string, names: { display_name: string; description?: string }) {
  async function findRenamed() {
    const service = await readCloudService(id)
    const isDone = (['display_name', 'description'] as const).every(
      (key) => names[key] === undefined || names[key] === (service?.[key] ?? ''),
    )
    return isDone && service
  }
  const service = await accept(client().update({ service_id: id, ...names }), 'service', {
    ...serviceNameRefusals(),
    INVALID_DESCRIPTION: { text: t('Некорректное значение'), field: 'description' },
  }).catch(unlessDone(findRenamed))
  useGlobalEvents().emit('cloud.service.update', { id })
  return service
}

export async function removeCloudService(id: string) {
  const isGone = () => readCloudService(id).then(() => false, isNotFound)
  await accept(client().remove({ service_id: id }), 'success').catch(unlessDone(isGone))
  useGlobalEvents().emit('cloud.service.remove', { id })
}

/** The `send` of an order. */
export async function changeCloudServiceConfiguration(id: string, configuration_id: string) {
  async function findChanged() {
    const { service } = await client().get({ service_id: id }, freshReadOptions())
    const isDone = service?.status === 'RECONFIGURING' || service?.configuration_id === configuration_id
    return isDone && service
  }
  const request = client().changeConfiguration({ service_id: id, configuration_id })
  await accept(request, 'service', {}, t('Операция недоступна в данный момент')).catch(unlessDone(findChanged))
  useGlobalEvents().emit('cloud.service.update', { id })
}
