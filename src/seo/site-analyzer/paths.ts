export const rootPath = '/cloudservices/site-analyzer'
export const plansPath = `${rootPath}/plans`

/** The list of sites; with their ids a site, one of its pages, one analysis of that page. */
export const historyPath = (...ids: string[]) => [rootPath, 'history', ...ids.map(encodeURIComponent)].join('/')
