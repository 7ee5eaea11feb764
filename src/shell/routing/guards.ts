import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { parseAddress } from '@/core/links/addresses'
import { useAuthStore } from '@/session/auth'
import { usePushNotificationsStore } from '@/session/push'
import { settings } from '@/config'

/** The sign-in page, which leads on to where the customer was or wanted to be. */
export const signInFor = (fullPath: string) => ({
  name: 'login',
  query: /^\/(main\/?|log(in|out)\b.*)?$/.test(fullPath) ? {} : { next: fullPath },
})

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
  if (from.name !== 'login' || to.name === 'login' || to.redirectedFrom || !(await useAuthStore().isAuthorized()))
    return
  usePushNotificationsStore()
    .setToken()
    .catch(() => {})
  const next = new URLSearchParams(location.search).get('next')
  if (!next) return
  history.replaceState(history.state, '', location.pathname) // the counters of the next page read where it came from
  location.replace(resolveNext(next, location.origin, settings.providerDomains))
  // The sign-in goes on until the other page is there: a button that woke up before would be pressed again.
  await new Promise((resolve) => setTimeout(resolve, 10_000))
  return false
}
