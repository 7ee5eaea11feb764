import { computed, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { outcomeOf } from '@/core/changes/outcome'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { ifNotFound } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { RequestOptions } from '@/service-definitions/request'
import { showNotification } from '@/uikit/feedback/notifications'
import { refreshAfterLoad, useCloudChanges, useCoalescedReload, type CloudEvents } from './useCloudChanges'

interface ServicePageOptions<Item> {
  /** Only asks; hand `options` to the request. Nothing, or a 404, is "not found". */
  find: (key: 'slug' | 'id', value: string, options: RequestOptions) => Promise<Item | undefined>
  events: CloudEvents
  /** A failed reload is not told even after the customer's own change. */
  reloadsSilently?: boolean
}

export interface ServicePage<Item> {
  readonly record: Item | undefined
  readonly isLoading: boolean
  readonly hasFailed: boolean
  retry(): unknown
  /** Without a loader, for a change that no event tells of. */
  reload(): void
  /** Shows the record that an action has answered with. A late answer about another service changes nothing. */
  show(changed: Item): void
  /** Removes the service and leads on to `path`, with no "not found" in between. False from `removal` keeps the page. */
  leaveAfter(removal: () => Promise<unknown>, path: string): Promise<boolean>
}

/** Has words of its own: the usual ones would read as if the customer's change had failed. */
function reportFailedReload(error: unknown) {
  if (outcomeOf(error) === 'left') return GlobalErrorHandler.handleError(error)
  showNotification({ type: 'warning', message: t('Не удалось загрузить свежие данные. Обновите страницу.') })
}

/**
 * The record that the route's parameter `slug` names, read past the cache and kept true; `CloudServiceFrame` shows it.
 *
 *     const page = useServicePage({
 *       find: async (key, value, options) => (await service.getList({ filter: equals(key, value) }, options)).vps?.[0],
 *       events: serverEvents,
 *     })
 *
 * Once found it is followed by its id: when its slug changes, here or elsewhere, the address is replaced and the page
 * stays. A record without a slug has its id in the address.
 */
export function useServicePage<Item extends { id: string; slug?: string }>({
  find,
  events,
  reloadsSilently,
}: ServicePageOptions<Item>): ServicePage<Item> {
  const route = useRoute()
  const router = useRouter()
  const slug = computed(() => String(route.params.slug ?? ''))
  let isLeaving = false

  const resource = useResource<Item | undefined>({
    waits: true,
    empty: () => undefined,
    async read(options): Promise<Item | undefined> {
      const known = resource.data
      // An empty reply doesn't say that the open record is gone.
      const finding = known
        ? find('id', known.id, { ...options, refusesEmpty: true })
        : find('slug', slug.value, options)
      const found = await finding.catch(ifNotFound<Item | undefined>())
      return found ?? (isLeaving ? known : undefined)
    },
  })

  function open() {
    resource.reset()
    return slug.value ? resource.load() : undefined
  }
  watch(slug, (wanted) => wanted === resource.data?.slug || open(), { immediate: true })
  watch(
    () => resource.data?.slug,
    (now) => {
      if (!now || now === slug.value || isLeaving) return
      return router.replace({ params: { ...route.params, slug: now }, query: route.query, hash: route.hash })
    },
  )

  /** The customer waits to see his own change. A reload that only a live event has asked for fails without a word. */
  let isAwaited = false
  const refresh = useCoalescedReload(() => {
    const onFailure = isAwaited ? reportFailedReload : undefined
    isAwaited = false
    return refreshAfterLoad(resource, onFailure)
  })
  function reload() {
    isAwaited = !reloadsSilently
    refresh()
  }
  useCloudChanges(events, ({ id, isOwn, isRemoved }) => {
    const shownId = resource.data?.id
    if (resource.isLoaded && (!shownId || (id && id !== shownId))) return
    if (!isRemoved || !shownId || !id) return isOwn ? reload() : refresh()
    if (!isLeaving) resource.update(() => undefined)
  })

  async function leaveAfter(removal: () => Promise<unknown>, path: string) {
    const leftId = resource.data?.id
    isLeaving = true
    try {
      if ((await removal()) === false) return false
      if (resource.data?.id === leftId) await router.replace(path)
      return true
    } finally {
      isLeaving = false
      refresh() // where the page is still there: only the reply may have been lost
    }
  }

  return {
    get record() {
      return resource.data
    },
    get isLoading() {
      return resource.isLoading
    },
    get hasFailed() {
      return resource.hasFailed
    },
    retry: open,
    reload,
    show: (changed) => resource.update((shown) => (shown?.id === changed.id ? changed : shown)),
    leaveAfter,
  }
}
