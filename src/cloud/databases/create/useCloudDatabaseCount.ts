import { computed, reactive } from 'vue'
import { CLOUD_DATABASE_TYPES, countCloudServices } from '@/cloud/console'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { CLOUD_DATABASE_LIMIT } from '../model/service'

export type DatabaseCount = ReturnType<typeof useCloudDatabaseCount>

/** A count that can't be had forbids nothing. */
export function useCloudDatabaseCount() {
  const count = useResource({
    waits: true,
    empty: (): number | undefined => undefined,
    read: () => countCloudServices(CLOUD_DATABASE_TYPES),
  })
  const existingDatabasesCount = computed(() => count.data)
  const loadDatabaseCount = () => count.ensureFresh().catch(GlobalErrorHandler.ignoreUnlessThrowable)
  const isDatabaseCreationAllowed = computed(() => (count.data ?? 0) < CLOUD_DATABASE_LIMIT)
  return reactive({ existingDatabasesCount, isDatabaseCreationAllowed, loadDatabaseCount })
}
