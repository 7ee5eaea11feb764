/**
 * Absolute paths; `listenForEndedOrders` recognises the section by the prefix `rootPath`.
 */
export const rootPath = '/cloudservices/sitemap'
export const historyPath = '/cloudservices/sitemap/history'
export const plansPath = '/cloudservices/sitemap/plans'
