/**
 * Adminer, webmail and phpMyAdmin are signed in to by a posted form, and the phone's in-app browser takes only addresses.
 * So the app opens /adminer there, with the fields in the fragment. That page needs no session, and starts in the panel's
 * place: neither router nor counters ever see the password.
 */
import { parseAddress } from '@/core/links/addresses'
import { toFormBody } from '@/service-definitions/encoding'
import { submitHiddenForm } from '@/uikit/browser/windows'
import { settings } from '@/config'

export const adminerBridgeAddress = (url: string, signIn?: { db: string; username: string; password: string }) =>
  `/adminer#${toFormBody({ url, uid: Date.now(), ...signIn })}`

export function isDatabaseToolAddress(address: string) {
  const url = parseAddress(address)
  const [, domain] = /^[a-z\d-]+\.(.+)$/.exec(url?.hostname ?? '') ?? []
  return url?.protocol === 'https:' && domain === settings.databaseToolDomain.toLowerCase()
}

/** For webmail and the hosting's phpMyAdmin, which take their fields as they are. */
export const toolBridgeAddress = (url: string, fields: object) => `/adminer#${toFormBody({ url, ...fields })}`

/**
 * Whether these fields sign in to one of them. With others a foreign link could have the tool act for whoever is signed in
 * there: to the browser the form comes from the provider.
 */
export function isToolSignIn(address: string, fields: Record<string, string>) {
  if (address === `${settings.webmailUrl}/index.php`) return fields._task === 'login'
  const [start = '', end = ''] = `${settings.phpMyAdminUrl}/index.php`.split('{server}')
  const server = address.slice(start.length, address.length - end.length)
  // A dot or slash in the server's name could lead to another host.
  return address === start + server + end && /^[\w-]*$/.test(server) && Boolean(fields.pma_username)
}

export function handOverToAdminer(fragment: string) {
  const { url = '', ...fields } = Object.fromEntries(new URLSearchParams(fragment.replace(/^#/, '')))
  if (isToolSignIn(url, fields)) return submitHiddenForm(url, 'POST', fields)
  if (!isDatabaseToolAddress(url)) return location.replace('/')
  const { db = '', username = '', password = '' } = fields
  submitHiddenForm(url, 'POST', { 'auth[db]': db, 'auth[username]': username, 'auth[password]': password })
}
