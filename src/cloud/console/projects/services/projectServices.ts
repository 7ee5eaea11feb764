import { nextTask } from '@/uikit/browser/nextTask'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, spareOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { mergePagedSources } from '../../lists/mergePagedSources'
import { readWhole } from '../../lists/readWhole'
import type { ProjectQuery } from '../../products/cloudProduct'
import { loadCloudProducts } from '../../products/cloudProducts'
import { loadProjectSources, type Source } from './projectSources'

export const newestFirst: ProjectQuery['sort'] = { key: 'created_at', order: 'desc' }

const readAll = (source: Source, projectId: string, options?: RequestOptions) =>
  readWhole((page) => source.list({ ...page, projectId, sort: newestFirst }, options), 60)

/** How many services of each kind a project holds, and what they cost a day. Servers and drives don't count. */
export async function collectProjectServices(projectId: string, options?: RequestOptions) {
  const sources = await loadProjectSources()
  await nextTask() // a page counts twenty projects together
  const services = (await Promise.all(sources.map((source) => readAll(source, projectId, options)))).flat()
  return {
    groups: sources
      .flatMap(({ groups }) => groups)
      .map((group) => ({ group, count: services.filter((service) => service.group === group.key).length })),
    total: services.length,
    priceDay: services.reduce((sum, { price_day }) => sum + price_day, 0),
  }
}

/** Whether a project holds nothing at this moment, not even the servers and drives that its figures leave out. */
export async function isProjectEmpty(projectId: string) {
  const options = { ...freshReadOptions(), ...spareOptions() } // a silent product must not hold up the question
  const products = await loadCloudProducts()
  const request = { filter: equals('project_id', projectId), limit: 1 }
  const [{ service = [] }, ...others] = await Promise.all([
    createServiceClient(CloudServiceHttpClient).getList(request, options),
    ...products.map(async ({ inProjects, hasInProject }) => {
      const first = await inProjects?.list({ projectId, offset: 0, limit: 1, sort: newestFirst }, options)
      return first ? first.items.length > 0 : hasInProject?.(projectId, options)
    }),
  ])
  return !service.length && !others.some(Boolean)
}

/**
 * One page out of all sources; `hiddenGroups` are the keys of those that are left out. A product whose own list can't be read
 * is `missing`, by its title, and the others stand there without it.
 */
export async function readServicePage(query: ProjectQuery, hiddenGroups: string[], options: RequestOptions) {
  const missing = new Set<string>()
  const sources = (await loadProjectSources()).flatMap((source) => {
    const shown = source.groups.map(({ key }) => key).filter((key) => !hiddenGroups.includes(key))
    const groups = shown.length < source.groups.length ? shown : undefined
    const request = (part: { offset: number; limit: number }) =>
      source
        .list({ ...query, ...part, groups }, { ...options, ...(source.isSpare && spareOptions()) })
        .catch((error) => {
          if (!source.isSpare || options.signal?.aborted || GlobalErrorHandler.isThrowable(error)) throw error
          for (const { filterTitle } of source.groups) missing.add(filterTitle())
          return { items: [], totalCount: 0 }
        })
    return shown.length ? [{ key: source.key, request }] : []
  })
  const sort = [{ prop: query.sort.key, dir: query.sort.order }]
  const { offset, limit } = query
  const page = await mergePagedSources({
    sources,
    page: offset / limit + 1,
    pageSize: limit,
    chunkSize: 2 * limit,
    sort,
  })
  return { ...page, missing: [...missing] }
}
