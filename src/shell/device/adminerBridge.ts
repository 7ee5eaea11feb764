/**
 * Adminer is signed in to by a posted form, and the phone's in-app browser takes only addresses. So the app opens
 * /adminer there, with the fields in the fragment. That page needs no session, and starts in the panel's place: neither
 * router nor counters ever see the password.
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

export function handOverToAdminer(fragment: string) {
  const handed = new URLSearchParams(fragment.replace(/^#/, ''))
  const url = handed.get('url') ?? ''
  if (!isDatabaseToolAddress(url)) return location.replace('/')
  const field = (name: string) => handed.get(name) ?? ''
  submitHiddenForm(url, 'POST', {
    'auth[db]': field('db'),
    'auth[username]': field('username'),
    'auth[password]': field('password'),
  })
}
