import type { FactorId } from '@/service-definitions/siteAnalyzer.v2'
import { contentHints } from './contentHints'
import type { FactorHint, HintContext } from './hintItems'
import { indexingHints } from './indexingHints'
import { markupHints } from './markupHints'
import { securityHints } from './securityHints'
import { speedHints } from './speedHints'

/** The advice for every factor, worded for one page of one site. */
export function useFactorHints(url: string, domain: string) {
  const context: HintContext = {
    url,
    domain,
    sitemapUrl: '/cloudservices/sitemap',
    rankTrackerUrl: '/cloudservices/rank-tracker',
  }
  const hints: Record<FactorId, FactorHint> = {
    ...indexingHints(context),
    ...contentHints(context),
    ...markupHints(context),
    ...speedHints(),
    ...securityHints(context),
  }
  /** The back end may know factors that the table does not. */
  const hintOf = (id: FactorId | undefined) => (id && Object.hasOwn(hints, id) ? hints[id] : undefined)
  return { hints, hintOf }
}
