/** The ways into a confirmation through the state's portal. All that the rest of the section needs to know of it. */
import type { Router } from 'vue-router'
import { settings } from '@/config'
import { isFeatureEnabled } from '@/core/features'
import { isNative } from '@/core/native/native'
import { currentLocale } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { openUrl } from '@/uikit/browser/openUrl'
import type { Domain } from '../domainModel'

/** Each by its segment in the address. */
export const EsiaFlow = {
  Bind: 'bind',
  Register: 'register',
  Update: 'update',
  Renew: 'renew',
  Change: 'change-administrator',
} as const
export type EsiaFlow = (typeof EsiaFlow)[keyof typeof EsiaFlow]
export const toFlow = (name: unknown) => Object.values(EsiaFlow).find((flow) => flow === name)

/** The portal is no longer an offer: national domains are registered, renewed and transferred through it. */
export const isEsiaEnabled = () => isFeatureEnabled('esia') && isFeatureEnabled('esia-required')
/** Developers renew and transfer through the portal before everybody does. */
export const confirmsThroughEsia = () =>
  isEsiaEnabled() || (isFeatureEnabled('esia') && useCustomerStore().customer.isDev())

export const flowRoute = (flow: EsiaFlow, token: string) => ({ name: 'domains-esia-flow', params: { flow, token } })
export const orderRoute = (orderId: number) => ({
  name: 'domains-esia-change-administrator-order',
  params: { orderId },
})
export const transferRoute = (token: string, orderId: number) => ({
  name: 'domains-esia-change-administrator-transfer',
  params: { token, orderId },
})
export const ordersTab = { path: '/domains/administrator', query: { orders: 'true' } }

/** On the public site "handover" is the present administrator's side of a change, "change" the new one's. */
export type PublicOperation = 'bind' | 'register' | 'update' | 'renew' | 'handover' | 'change'
/** Opens the operation for one who has no access to the panel. */
export const publicLink = (operation: PublicOperation, token: string) =>
  `${settings.siteUrl}/${currentLocale()}/domains/esia/${operation}/${encodeURIComponent(token)}`

export const helpLink = `${settings.siteUrl}/ru/kb/faq/domains/podtverzhdenie-domena-s-pomoshhyu-gos-uslug`

export const openFlow = (router: Router, flow: EsiaFlow, token: string) =>
  router.push({ ...flowRoute(flow, token), query: router.currentRoute.value.query })

/** The confirmation that a domain's registration or renewal waits for, if the customer can give it. */
export function awaitedConfirmation({ access_token, renew_esia_token }: Domain) {
  if (access_token && isFeatureEnabled('esia')) return { flow: EsiaFlow.Register, token: access_token }
  return renew_esia_token && confirmsThroughEsia() ? { flow: EsiaFlow.Renew, token: renew_esia_token } : undefined
}

/** The portal can't lead back into the phone app, which uses the public site. */
export async function openConfirmation(router: Router, domain: Domain) {
  const awaited = awaitedConfirmation(domain)
  if (!awaited) return
  if (isNative()) openUrl(publicLink(awaited.flow, awaited.token))
  else await openFlow(router, awaited.flow, awaited.token)
}
