import { watch } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import type { RequestOptions } from '@/service-definitions/request'

/**
 * The rows that belong to `key`, asked for while the table is shown. Another key empties them at once and drops the reply
 * that is on its way: no row of one copy ever stands under the name of another.
 */
export function useListing<Row, Key>(
  key: () => Key,
  isShown: () => boolean,
  read: (options: RequestOptions, key: Key) => Promise<Row[]>,
) {
  const rows = useResource({ waits: true, empty: (): Row[] => [], read })
  const load = () => rows.ensure(key()).catch(GlobalErrorHandler.handleIfThrowable)
  watch([key, isShown], () => isShown() && load(), { immediate: true })
  return { rows, load }
}
