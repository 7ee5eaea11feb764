import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { parseAddress } from '@/core/links/addresses'
import { digest } from '@/core/transport/digest'
import { payloadOf, useAuthStore } from '@/session/auth'
import { settings } from '@/config'

/** The sign-in page, which leads on to where the customer was or wanted to be. `of` stands for whose page that was. */
export function signInFor(fullPath: string) {
  const isEntry = /^\/(main\/?|log(in|out)\b.*)?$/.test(fullPath)
  const account = useAuthStore().getLastAccount()
  return { name: 'login', query: isEntry ? {} : { next: fullPath, ...(account && { of: digest(account) }) } }
}

/** Every page but the sign-in asks for a session, the account's data and the right to see it. */
export async function routeGuard(to: RouteLocationNormalized): Promise<NavigationGuardReturn> {
  if (to.name === 'login') return
  const isWayOut = /^\/logout\/?$/.test(to.path)
  if (!(await useAuthStore().isAuthorized())) return signInFor(to.fullPath)
  // Signing out works also while the account's data don't load.
  if (isWayOut) return
  const { admit } = await import('./account')
  return admit(to)
}

/** The address to which a sign-in leads on: on this panel or on one of the provider's own sites, never elsewhere. */
export function resolveNext(next: string, origin: string, providerDomains: readonly string[]) {
  const outside = parseAddress(next)
  const isProviders =
    outside?.protocol === 'https:' && providerDomains.some((domain) => `.${outside.host}`.endsWith(`.${domain}`))
  // The browser drops tabs and line breaks inside an address: only the parsed one tells where it leads.
  const target = isProviders ? outside : parseAddress(`/${next.replace(/^[/\\]+/, '')}`, origin)
  const isHere = target?.origin === origin
  // After a sign-in neither the sign-in page nor the sign-out makes sense.
  if (isHere ? /^\/log(in|out)\/?$/.test(target.pathname) : !isProviders) return `${origin}/`
  return target!.href
}

export async function followNextAfterSignIn(
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
): Promise<NavigationGuardReturn> {
  if (from.name !== 'login' || to.name === 'login' || to.redirectedFrom) return
  const token = await useAuthStore().getToken()
  if (!token) return
  const query = new URLSearchParams(location.search)
  const next = query.get('next')
  if (!next) return
  // Another account's payment or order would stand there as this one's.
  const isHis = [null, digest(payloadOf(token).customerLogin)].includes(query.get('of'))
  history.replaceState(history.state, '', location.pathname) // the counters of the next page read where it came from
  location.replace(resolveNext(isHis ? next : '/', location.origin, settings.providerDomains))
  // The sign-in goes on until the other page is there: a button that woke up before would be pressed again.
  await new Promise((resolve) => setTimeout(resolve, 10_000))
  return false
}
