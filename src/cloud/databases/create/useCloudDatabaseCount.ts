import { computed, reactive } from 'vue'
import { CLOUD_DATABASE_TYPES } from '@/cloud/console'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { oneOf } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient } from '@/service-definitions/cloud.v1'
import { CLOUD_DATABASE_LIMIT } from '../model/service'

export type DatabaseCount = ReturnType<typeof useCloudDatabaseCount>

/** A count that can't be had forbids nothing. */
export function useCloudDatabaseCount() {
  const databases = useResource({
    waits: true,
    empty: () => ({ count: undefined as number | undefined, names: [] as string[] }),
    async read(options) {
      const request = { filter: oneOf('type', CLOUD_DATABASE_TYPES) }
      const client = createServiceClient(CloudServiceHttpClient)
      const { service = [], total_count } = await client.getList(request, { ...options, ...spareOptions() })
      return { count: Number(total_count) || 0, names: service.map(({ display_name }) => display_name) }
    },
  })
  const existingDatabasesCount = computed(() => databases.data.count)
  const loadDatabaseCount = () => databases.ensureFresh().catch(GlobalErrorHandler.ignoreUnlessThrowable)

  /** Numbered after the last database. A number that is in use already is skipped, or the wrong database might be removed. */
  function suggestName() {
    const nameOf = (number: number) => `Cloud database ${number}`
    let number = (existingDatabasesCount.value ?? 0) + 1
    while (databases.data.names.includes(nameOf(number))) number++
    return nameOf(number)
  }

  const isDatabaseCreationAllowed = computed(() => (existingDatabasesCount.value ?? 0) < CLOUD_DATABASE_LIMIT)
  return reactive({ existingDatabasesCount, isDatabaseCreationAllowed, loadDatabaseCount, suggestName })
}
