import type { RequestOptions } from '@/service-definitions/request'
import { mergePagedSources } from '../../lists/mergePagedSources'
import type { ProjectQuery } from '../../products/cloudProduct'
import { loadProjectSources, type ProjectService, type Source } from './projectSources'

export const newestFirst: ProjectQuery['sort'] = { key: 'created_at', order: 'desc' }

async function readAll(source: Source, projectId: string, options?: RequestOptions) {
  const limit = 60
  const all: ProjectService[] = []
  for (;;) {
    const { items, totalCount } = await source.list(
      { projectId, offset: all.length, limit, sort: newestFirst },
      options,
    )
    all.push(...items)
    if (items.length < limit || all.length >= totalCount) return all
  }
}

/** How many services of each kind a project holds, and what they cost a day. Servers and drives don't count. */
export async function collectProjectServices(projectId: string, options?: RequestOptions) {
  const sources = await loadProjectSources()
  const services = (await Promise.all(sources.map((source) => readAll(source, projectId, options)))).flat()
  return {
    groups: sources
      .flatMap(({ groups }) => groups)
      .map((group) => ({ group, count: services.filter((service) => service.group === group.key).length })),
    total: services.length,
    priceDay: services.reduce((sum, { price_day }) => sum + price_day, 0),
  }
}

/** One page out of all sources; `hiddenGroups` are the keys of those that are left out. */
export async function readServicePage(query: ProjectQuery, hiddenGroups: string[], options: RequestOptions) {
  const sources = (await loadProjectSources()).flatMap((source) => {
    const shown = source.groups.map(({ key }) => key).filter((key) => !hiddenGroups.includes(key))
    const groups = shown.length < source.groups.length ? shown : undefined
    const request = (part: { offset: number; limit: number }) => source.list({ ...query, ...part, groups }, options)
    return shown.length ? [{ key: source.key, request }] : []
  })
  const sort = [{ prop: query.sort.key, dir: query.sort.order }]
  const { offset, limit } = query
  return mergePagedSources({ sources, page: offset / limit + 1, pageSize: limit, chunkSize: 2 * limit, sort })
}
