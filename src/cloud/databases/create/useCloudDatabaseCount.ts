import { computed, reactive, ref } from 'vue'
import { CLOUD_DATABASE_TYPES } from '@/cloud/console'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { oneOf } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, spareOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient } from '@/service-definitions/cloud.v1'
import { CLOUD_DATABASE_LIMIT } from '../model/service'

export type DatabaseCount = ReturnType<typeof useCloudDatabaseCount>

/** A count that can't be had forbids nothing. */
export function useCloudDatabaseCount() {
  const existingDatabasesCount = ref<number>()
  let names: string[] = []

  async function loadDatabaseCount() {
    const request = { filter: oneOf('type', CLOUD_DATABASE_TYPES) }
    const options = { ...freshReadOptions(), ...spareOptions() }
    try {
      const { service = [], total_count } = await createServiceClient(CloudServiceHttpClient).getList(request, options)
      existingDatabasesCount.value = Number(total_count) || 0
      names = service.map(({ display_name }) => display_name)
    } catch (error) {
      if (GlobalErrorHandler.isThrowable(error)) throw error
    }
  }

  /** Numbered after the last database. A number that is in use already is skipped, or the wrong database might be removed. */
  function suggestName() {
    const nameOf = (number: number) => `Cloud database ${number}`
    let number = (existingDatabasesCount.value ?? 0) + 1
    while (names.includes(nameOf(number))) number++
    return nameOf(number)
  }

  const isDatabaseCreationAllowed = computed(() => (existingDatabasesCount.value ?? 0) < CLOUD_DATABASE_LIMIT)
  return reactive({ existingDatabasesCount, isDatabaseCreationAllowed, loadDatabaseCount, suggestName })
}
