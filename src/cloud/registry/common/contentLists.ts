import { useCloudList } from '@/cloud/console'
import { useGlobalEvents } from '@/core/async/buses'
import { t } from '@/core/text/i18n'
import type { PageRequest } from '@/service-definitions/registry.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { useEmitter, type LiveEvent } from '@/shell/emitter'
import { searchFilter } from '../model/filters'

/** A list of what a registry holds reloads after every change in this tab, and on the live events that concern it. */
export function reloadOnChanges(list: { reload(): void }, concerns: (event: LiveEvent) => boolean) {
  useGlobalEvents().on((...[name]) => name === 'registry.update' && list.reload())
  useEmitter().on((event) => void (concerns(event) && list.reload()))
}

export const listFailureText = (what: string) =>
  `${what}\n${t('Попробуйте обновить страницу позже или напишите в поддержку.')}`

/** Repositories or tags, which the service searches, sorts and pages. Their names tell them apart. */
export function useContentList<Item extends { name: string }>(content: {
  pageSize: number
  searchFields: string[]
  read(page: PageRequest, options: RequestOptions): Promise<{ items: Item[]; totalCount: number }>
  concerns(event: LiveEvent): boolean
}) {
  const list = useCloudList({
    sort: { key: 'name', order: 'asc' },
    pageSize: content.pageSize,
    typingPause: 300,
    events: [],
    forgetsOnFailure: true,
    async read({ offset, limit, sort, search }, options) {
      const page = {
        offset: String(offset),
        limit: String(limit),
        sort: `${sort.key} ${sort.order}`,
        filter: searchFilter(content.searchFields, search),
      }
      const { items, totalCount } = await content.read(page, options)
      return { items: items.map((item) => ({ ...item, id: item.name })), totalCount }
    },
  })
  reloadOnChanges(list, content.concerns)
  return list
}
