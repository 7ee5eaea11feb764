import { onScopeDispose, watch } from 'vue'
import { GlobalErrorHandler } from '../errors/errorHandler'
import { createResource, type Resource, type ResourceOptions } from './resource'

/**
 * What one screen loads for itself. It loads at once, ends with its component, and fails and is tried again in its place:
 *
 *     const years = useResource({ empty: (): PayYear[] => [], read: (options) => readYears(options) })
 *     <ListStates :of="years">…
 *
 * With a `key` it is loaded anew whenever that changes, and stays empty while it is undefined:
 *
 *     const load = useResource({ empty: …, read: (options, days) => readLoad(days, options), key: () => period.value })
 */
export function useResource<Data, Key = void>(options: ResourceOptions<Data, Key> & { key?: () => Key | undefined }) {
  const resource: Resource<Data, Key> = createResource(options)
  const load = (key: Key) => void resource.load(key).catch(GlobalErrorHandler.handleError)
  onScopeDispose(resource.reset)

  const { key } = options
  if (!key) load(undefined as Key)
  else
    watch(
      () => JSON.stringify(key()),
      () => {
        const wanted = key()
        if (wanted === undefined) resource.reset()
        else load(wanted)
      },
      { immediate: true },
    )
  return resource
}
