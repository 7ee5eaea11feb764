import { allOf, anyOf, equals, search } from '@/core/listLanguage'
import { toAsciiDomain } from '@/core/text/domainNames'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient, type ServiceType } from '@/service-definitions/cloud.v1'
import { useEmitter } from '@/shell/emitter'
import { cloudServiceEvents } from '../pages/useCloudChanges'
import { useCloudList } from './useCloudList'

/** The list of the cloud services of one type, newest first. `ownKey` is searched beside name and description. */
export function useServicesOfType(type: ServiceType, ownKey: string, viewId?: string) {
  const list = useCloudList({
    viewId,
    keepsBlanks: true,
    sort: { key: 'created_at', order: 'desc' },
    events: cloudServiceEvents,
    async read({ offset, limit, sort, search: text }, options) {
      // A domain is kept as "xn--…".
      const found = anyOf(search(['display_name', 'description'], text), search([ownKey], toAsciiDomain(text)))
      const filter = allOf(equals('type', type), found)
      const request = { offset, limit, filter, sort: `${sort.key} ${sort.order}` }
      const { service, total_count } = await createServiceClient(CloudServiceHttpClient).getList(request, options)
      return { items: service, totalCount: total_count }
    },
  })
  // A new service stands on page 1.
  useEmitter().on(({ name }) => name === 'cloud.service.created' && void (list.choices.page = 1))
  return list
}
