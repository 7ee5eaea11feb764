/** Taking the customer to another site: a payment page, the database tool, webmail. Only http(s) addresses are followed. */
import { createNamedError } from '@/core/errors/errors'
import { webAddress } from '@/core/links/addresses'
import { isNative } from '@/core/native/native'
import { t } from '@/core/text/i18n'
import { isSafari } from './devices'
import { useMobileFileDownloader } from './downloads'
import { sleep } from '../utilities'
import { openUrl, toAbsoluteUrl } from './openUrl'
import { noteReturn } from './returnedWindow'

export interface Destination {
  address: string
  /** GET unless told otherwise. */
  method?: 'GET' | 'POST'
  fields?: Record<string, string | number | boolean>
  /** For a file that needs the session, which the in-app browser lacks: the phone app saves it under this name. */
  fileName?: string
}

function checked(address: string) {
  const full = webAddress(address.startsWith('/') ? toAbsoluteUrl(address) : address)
  if (!full) throw createNamedError({ name: 'AddressError' })
  return full
}

/** The address keeps its own query and its fragment. */
function withQuery({ address, fields = {} }: Destination) {
  const url = new URL(checked(address))
  for (const [name, value] of Object.entries(fields)) url.searchParams.set(name, String(value))
  return url.href
}

/** Sets the form's own properties before its fields: one named "target" or "submit" would hide them. */
function post({ address, fields = {} }: Destination, target: string) {
  const form = document.createElement('form')
  Object.assign(form, { hidden: true, action: checked(address), method: 'POST', target })
  for (const [name, value] of Object.entries(fields))
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value: String(value) }))
  document.body.append(form)
  HTMLFormElement.prototype.submit.call(form)
  form.remove()
}

function go(destination: Destination, target: string) {
  if (destination.method === 'POST') post(destination, target)
  else window.open(withQuery(destination), target)
}

/** In ms. How soon a closed window is noticed. */
const closingPause = 500
async function untilClosed(opened: Window, isOver: () => boolean) {
  while (!opened.closed && !isOver()) await sleep(closingPause)
  return undefined
}

/** What stands in a window until its address is known, in the panel's own look. */
function fillWaitingPage({ document: page }: Window) {
  page.title = t('Загрузка...')
  page.documentElement.className = document.documentElement.className
  const styles = document.querySelectorAll('link[rel="stylesheet"], style')
  page.head.append(...[...styles].map((style) => style.cloneNode(true)))
  page.body.className = 'grid h-dvh place-items-center p-4 text-center'
  page.body.textContent = t('Страница открывается. Это может занять несколько секунд')
}

const createWindowName = () => `window-${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`

/**
 * A window whose address a request has to bring. Call it in the click, before any `await`: seconds later the browser
 * would block it.
 *
 *     const openWebmail = () =>
 *       openWindowFor(async () => {
 *         const { url, token } = await store.createSession(mailbox)
 *         return { address: url, method: 'POST', fields: { token } }
 *       })
 *
 * The window closes again when `find` fails or returns nothing. When it is blocked, a toast says so and `find` is not
 * called. The result tells whether the customer has got there. In the phone app the in-app browser takes its place.
 * `mayGiveUp`: whoever closes the window waits no longer. Only for requests that do no harm when they are sent again.
 * `mayReturn`: the other site leads back to this page in the end. The window closes then.
 */
export async function openWindowFor(
  find: () => Promise<Destination | undefined>,
  { mayGiveUp = false, mayReturn = false } = {},
): Promise<boolean> {
  if (isNative()) {
    const destination = await find()
    if (destination?.fileName) await useMobileFileDownloader(withQuery(destination), destination.fileName)
    else if (destination) openUrl(withQuery(destination))
    return destination !== undefined
  }
  const name = createWindowName()
  const opened = openUrl('', name)
  if (!opened) return false
  noteReturn(opened, mayReturn)
  fillWaitingPage(opened)
  let isFollowed = false
  let isOver = false
  try {
    const search = find()
    const destination = await (mayGiveUp ? Promise.race([search, untilClosed(opened, () => isOver)]) : search)
    if (!destination || opened.closed) return false
    if (destination.method === 'POST') post(destination, name)
    else opened.location.replace(withQuery(destination))
    if (!mayReturn) opened.opener = null // or that page could lead this one elsewhere
    isFollowed = true
    return true
  } finally {
    isOver = true
    if (!isFollowed) opened.close()
  }
}

/**
 * Goes to an address that is known already, together with some fields. In the phone app `nativeMode` decides: the in-app
 * browser, this page itself, or a download.
 */
export function submitHiddenForm(
  address: string,
  method: Destination['method'],
  fields: Destination['fields'],
  target = '_self',
  nativeMode: 'open' | 'submit' | 'download' = 'open',
) {
  const destination = { address: checked(address), method, fields }
  if (isNative() && nativeMode === 'open') openUrl(withQuery(destination))
  else if (isNative() && nativeMode === 'download')
    void useMobileFileDownloader(withQuery(destination), address.split('/').at(-1)!)
  else if (isNative() || isSafari) go(destination, '_self')
  else if (target === '_blank') void openWindowFor(async () => destination)
  else go(destination, target)
}
