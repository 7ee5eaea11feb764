import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { useService } from '@/core/services'
import { useAppStore } from '@/session/appStore'
import { useCustomerStore } from '@/session/customer'
import { useCustomerMenuStore } from '@/session/menu'
import { findRedirect, type Target } from './access'
import { hasPage } from './hasPage'
import { router } from './router'
import { PendingActionQueue, PendingActionType, type PendingAction } from './pendingActions'

const continuedAt: Partial<Record<PendingActionType, string>> = {
  [PendingActionType.SiteMove]: '/support/moves',
  [PendingActionType.CmsOrder]: '/support',
  [PendingActionType.DomainRegistration]: '/domains/register',
  [PendingActionType.DomainTransfer]: '/domains/transfer-zorun',
  [PendingActionType.LeInstall]: '/domains',
  [PendingActionType.SectigoInstall]: '/domains',
  [PendingActionType.CloudImage]: '/cloud/images',
  [PendingActionType.CloudMysql]: '/cloud/databases/create',
  [PendingActionType.CloudPostgresql]: '/cloud/databases/create',
  [PendingActionType.CloudS3]: '/cloud/s3/create',
  [PendingActionType.CloudCdn]: '/cloud/cdn/create',
  [PendingActionType.CloudVps]: '/cloud/servers/create',
  [PendingActionType.CloudK8s]: '/cloud/k8s/create',
}

/** Whether the account gets to a page by this address. A stored entry page may name one that the panel lacks. */
async function isOpen(target: Target) {
  const redirect = await findRedirect(target)
  return redirect !== '/main' && hasPage(typeof redirect === 'string' ? redirect : target.path)
}

/** The screen that continues an action. */
function screenOf({ type, body }: PendingAction, query: Target['query']): Target | undefined {
  const path = continuedAt[type]
  if (!path) return undefined
  if (type === PendingActionType.DomainRegistration && body?.fqdn)
    return { path: `${path}/${encodeURIComponent(String(body.fqdn))}`, query }
  if (type === PendingActionType.CmsOrder) {
    const link = new URLSearchParams(String(body?.ticketLink ?? '').split('?')[1])
    return { path, query: { ...query, prefilledTicket: link.get('prefilledTicket') ?? '' } }
  }
  return { path, query }
}

/** The screens for these actions take them out of the queue by themselves. */
const readByScreen = [
  'DomainRegistration',
  'CloudMysql',
  'CloudPostgresql',
  'CloudS3',
  'CloudCdn',
  'CloudVps',
  'CloudK8s',
]

async function continuePendingAction(query: Target['query']) {
  const login = useCustomerStore().customer.getLogin()
  const queue = await useService(PendingActionQueue).read(login, { clear: false })
  const action = queue.getLastItem()
  const screen = action && screenOf(action, query)
  // An action whose screen is closed to the account waits until it opens.
  if (!screen || (await findRedirect(screen))) return undefined
  queue.forget(login)
  action.isLed = true
  if (!readByScreen.includes(action.type)) queue.clear()
  return screen
}

export async function redirectPendingActionOrEntryPage({ query }: Target): Promise<NavigationGuardReturn> {
  const screen = await continuePendingAction(query)
  if (screen) return screen
  const entryPage = useAppStore().computedEntryPageUrl
  return (await isOpen({ path: entryPage, query })) ? entryPage : '/main'
}

export async function redirectPendingActionOrCloud({ query }: Target): Promise<Target | undefined> {
  const screen = await continuePendingAction(query)
  if (screen) return screen
  const isCloudCustomer =
    useCustomerStore().customer.isCloudPlan() && useCustomerMenuStore().availableRoutes.has('cloud')
  // Where the guard would send the customer back to the main page, the two would take turns for ever.
  if (isCloudCustomer && (await isOpen({ path: '/cloud', query }))) return { path: '/cloud', query }
}

/** Nothing stands in the way of a new account any more: what its customer had begun goes on by itself. */
export async function continueBegun({ path }: Target) {
  // What was continued already may wait for its screen to load: reading anew would drop it.
  if (path !== '/main' && !useService(PendingActionQueue).isStored()) return
  const target =
    path === '/main' ? await redirectPendingActionOrCloud({ path, query: {} }) : await continuePendingAction({})
  if (target) await router.push(target)
}

/** Addresses of servers as older links have them: /vps/42/settings. */
export function redirectOlderServerPath({ params, query }: Pick<RouteLocationNormalized, 'params' | 'query'>): Target {
  const segments = [params.slug ?? []].flat()
  const [first = '', second, third] = segments
  const rest = segments.map(encodeURIComponent).join('/')
  let path = '/cloud'
  if (first === 'create') path = `/cloud/servers/${rest}`
  else if (['backup', 'monitoring', 'network'].includes(first)) path = `/cloud/${rest}`
  else if (segments.length === 3 && second === 'backup' && /^\d+$/.test(third!))
    path = `/cloud/backup/${first}/${third}`
  else if (segments.length === 1 || ['configuration', 'installed-software', 'settings', 'stats'].includes(second ?? ''))
    path = `/cloud/servers/${rest}`
  return { path, query }
}
