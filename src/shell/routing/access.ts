import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import { findRouteRefusal, isDevFeature, isFeatureEnabled } from '@/core/features'
import { useCustomerStore } from '@/session/customer'
import { useCustomerMenuStore } from '@/session/menu'
import { settings } from '@/config'
import { hasPage } from './hasPage'

export type Target = Pick<RouteLocationNormalized, 'path' | 'query'>

/** The cloud pages of this panel, each also with a "/" behind it. */
const cloudPages = new RegExp(
  `^/cloud(?:|/(?:${[
    'backup(/history|/snapshots(/[^/]+)?)?',
    'network',
    'network-drives/list', // whoever has none to see them on a server's page must still be able to delete them
    'servers(/(?!create(/|$))[^/]+)?',
    'servers/create(/.*)?',
    'servers/[^/]+/(settings|stats)',
    'create',
    'ai(/api-keys|/playground)?',
    '(s3|databases|cdn|projects)(/.*)?',
    'monitoring(/[^/]+)?',
    ...settings.cloudSections.map((section) => `${section}(/.*)?`),
  ].join('|')}))/?$`,
)
const isCloudPage = (path: string) =>
  cloudPages.test(path) && !settings.cloudSections.includes(`-${path.split('/')[2]}`)

/** Where the cloud begins: a provider may have closed the servers. */
const cloudEntry = ['/cloud/servers/list', '/cloud/projects/list', '/cloud/create'].find(isCloudPage) ?? '/main'

export const sectionOf = (path: string) => path.split('/')[1] ?? ''

/** Where to send a customer whose plan, menu or deployment lacks the page. */
function findAccountRedirect({ path, query }: Target): RouteLocationRaw | undefined {
  const { customer } = useCustomerStore()
  const section = sectionOf(path)

  if (customer.isRouteForbidden(section) || customer.isSectionRecoveryRestricted(section)) return '/main'
  if (
    !['', 'main', 'logout'].includes(section) &&
    !useCustomerMenuStore().canAccess({ path }) &&
    !(customer.isDev() && isDevFeature(section))
  )
    return '/main'

  if (section === 'cloudservices') {
    const service = path.split('/')[2]
    if (service && !isFeatureEnabled(`cloudservices/${service}`)) return '/main'
  }

  if (section === 'cloud') {
    if (/^\/cloud\/?$/.test(path)) return customer.isBlockedManually() ? '/main' : cloudEntry
    const stats = /^(\/cloud\/servers\/[^/]+\/stats)\/process-list\/?$/.exec(path)?.[1]
    if (stats) return { path: stats, query }
    if (!isCloudPage(path)) return '/main'
  }

  const refusal = findRouteRefusal(path, customer.isDev())
  if (refusal) return refusal.redirect ?? `/${section}`

  if (
    /^\/domains\/[^/]+\/ssl(\/|$)/.test(path) &&
    (!customer.isLetsEncryptOrderAvailable() || customer.isFreeHosting())
  )
    return { path: '/domains', query }
  return undefined
}

/** Whether a link gets this customer to its page. One that would be turned away is not offered. */
export const isPageOpen = (address: string) =>
  hasPage(address) && !findAccountRedirect({ path: address.split('?')[0]!, query: {} })

/** Whether a section lets this customer in, if perhaps to another of its pages. */
export const isSectionOpen = (path: string) => findAccountRedirect({ path, query: {} }) !== '/main'

/** Where a signed-in customer is sent who may not see the page; nothing when the page is open. Needs the loaded record. */
export async function findRedirect(target: Target): Promise<RouteLocationRaw | undefined> {
  const redirect = findAccountRedirect(target)
  if (redirect) return redirect

  const { customer } = useCustomerStore()
  const section = sectionOf(target.path)
  const [eula, offer] = await Promise.all([customer.isEulaAccepted(), customer.isOfferAccepted()])
  const alwaysOpen = ['cloud', 'logout', 'main', 'vps']
  if (!eula && !alwaysOpen.includes(section)) return '/main'
  if (!offer && !alwaysOpen.includes(section) && section !== 'settings') return '/main'
  return undefined
}
