/** The route word of each service, in the order of the cards. */
export const CloudserviceType = {
  Imunify: 'imunify',
  Sphinx: 'sphinx',
  Memcached: 'memcached',
  Redis: 'redis',
  Tarantool: 'tarantool',
  Sitemap: 'sitemap',
  SiteAnalyzer: 'site-analyzer',
  RankTracker: 'rank-tracker',
} as const
export type CloudserviceType = (typeof CloudserviceType)[keyof typeof CloudserviceType]

export const cloudserviceTypes = Object.values(CloudserviceType)

/** These work on any site: they need no hosting, or no paid one. */
export const isSeoTool = (type: CloudserviceType) => ['sitemap', 'site-analyzer', 'rank-tracker'].includes(type)
