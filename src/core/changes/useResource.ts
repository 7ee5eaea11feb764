import { onScopeDispose, watch } from 'vue'
import { GlobalErrorHandler } from '../errors/errorHandler'
import { createResource, type Resource, type ResourceOptions } from './resource'

type ScreenOptions<Data, Key> = Omit<ResourceOptions<Data, Key>, 'empty'> & {
  /** The key of the wanted data. Another value loads anew; while it is undefined there is nothing to load. */
  key?: () => Key | undefined
  /** Nothing is loaded before `load` is called. */
  waits?: boolean
}

/**
 * What one screen loads for itself. It loads at once, ends with its component, and fails and is tried again in its place:
 *
 *     const years = useResource({ empty: (): PayYear[] => [], read: (options) => readYears(options) })
 *     <ListStates :of="years">…
 *
 *     const load = useResource({ key: () => day.value, read: (options, wanted) => readLoad(wanted, options) })
 */
export function useResource<Data, Key = void>(
  options: ScreenOptions<Data, Key> & Pick<ResourceOptions<Data, Key>, 'empty'>,
): Resource<Data, Key>
export function useResource<Data, Key = void>(options: ScreenOptions<Data, Key>): Resource<Data | undefined, Key>
export function useResource<Data, Key>({ key, waits, ...options }: ScreenOptions<Data | undefined, Key>) {
  const resource = createResource<Data | undefined, Key>({ empty: () => undefined, ...options })
  const load = (wanted: Key) => void resource.load(wanted).catch(GlobalErrorHandler.handleError)
  onScopeDispose(resource.reset)

  if (!key) {
    if (!waits) load(undefined as Key)
    return resource
  }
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
