import type { Aggregates, Check, FactorsGroup, FactorStatus } from '@/service-definitions/siteAnalyzer.v2'

/** An analysis of a page or of a site, as the screen and the PDF show it. */
export interface Report {
  reportType: 'page' | 'domain'
  domain: string
  /** Without its scheme: "shop.ru/blog". */
  address: string
  score?: number
  updatedAt?: string
  groups: FactorsGroup[]
  /** Of a site: how its pages have fared. */
  pageChecksData?: Aggregates
  /** Of a site: its spreadsheet. */
  link?: string
}

/** For advice. The one on a whole site goes into a template, where the front page's address would be wrong on all others. */
export const pageUrl = ({ address, reportType }: Report) => `https://${address}${reportType === 'domain' ? '/…' : ''}`
export const allChecks = ({ groups }: Report) => groups.flatMap(({ checks = [] }) => checks)
export const countChecks = (checks: Check[] = [], wanted: FactorStatus) =>
  checks.filter(({ status }) => status === wanted).length
export const isProblem = ({ status }: Check) => status === 'FAILED' || status === 'WARNING'
