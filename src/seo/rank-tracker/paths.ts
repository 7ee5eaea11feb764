export const rootPath = '/cloudservices/rank-tracker'
export const domainsPath = '/cloudservices/rank-tracker/domains'
export const competitorsPath = '/cloudservices/rank-tracker/domains/competitors'
export const plansPath = '/cloudservices/rank-tracker/plans'

/** Stands for all domains where an id is asked for. */
export const allDomains = '0'

export const domainPath = (domainId: string) => `${domainsPath}/${encodeURIComponent(domainId)}`

export const competitorLink = (competitorId: string, domainId: string) => ({
  path: `${competitorsPath}/${encodeURIComponent(competitorId)}`,
  query: { domainId },
})
