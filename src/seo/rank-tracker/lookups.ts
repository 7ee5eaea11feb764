/** What a screen reads for itself alone. Pages count from 1 here, and from 0 at the back end. */
import { createServiceClient } from '@/core/transport/clients'
import { asciiHost } from '@/seo'
import { TrackerServiceHttpClient, type SearchEngine } from '@/service-definitions/rankTracker.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { dataOf } from './refusals'

const service = () => createServiceClient(TrackerServiceHttpClient)
const pageOf = (page: number) => ({ pagination: { page: page - 1 } })

export interface Search {
  text: string
  page: number
}

export const readCountries = async (search_engine: SearchEngine) =>
  (await dataOf(service().getCountries({ search_engine }))).countries ?? []

export const readRegions = async (country_id: string) =>
  (await dataOf(service().getRegions({ country_id }))).regions ?? []

export const readReport = (domain_id: string, options: RequestOptions) =>
  dataOf(service().getDomainXlsxReport({ domain_id }, options))

export const readSnapshot = (keyword_id: string, selected_date: string, page: number, options: RequestOptions) =>
  dataOf(service().getKeywordSearchSnapshot({ keyword_id, selected_date, ...pageOf(page) }, options))

export function readCompetitors(domain_id: string, { text, page }: Search, options: RequestOptions) {
  const filters = [
    ...(text ? [{ by_host_substring: { substring: asciiHost(text) } }] : []), // hosts come as "xn--…"
    { by_domain_id: { domain_id } },
  ]
  return dataOf(service().listFullCompetitors({ filters, ...pageOf(page) }, options))
}

export function readIntersections(
  competitor_id: string,
  domain_id: string,
  { text, page }: Search,
  options: RequestOptions,
) {
  const filters = [{ by_domain_id: { domain_id } }, ...(text ? [{ by_query: { query: text } }] : [])]
  return dataOf(service().listCompetitorIntersections({ competitor_id, filters, ...pageOf(page) }, options))
}
