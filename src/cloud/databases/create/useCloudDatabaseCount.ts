import { computed, reactive, ref } from 'vue'
import { CLOUD_DATABASE_TYPES, countCloudServices } from '@/cloud/console'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { CLOUD_DATABASE_LIMIT } from '../model/service'

export type DatabaseCount = ReturnType<typeof useCloudDatabaseCount>

/** A count that can't be had forbids nothing. */
export function useCloudDatabaseCount() {
  const existingDatabasesCount = ref<number>()

  async function loadDatabaseCount() {
    try {
      existingDatabasesCount.value = await countCloudServices(CLOUD_DATABASE_TYPES)
    } catch (error) {
      if (GlobalErrorHandler.isThrowable(error)) throw error
    }
  }

  const isDatabaseCreationAllowed = computed(() => (existingDatabasesCount.value ?? 0) < CLOUD_DATABASE_LIMIT)
  return reactive({ existingDatabasesCount, isDatabaseCreationAllowed, loadDatabaseCount })
}
