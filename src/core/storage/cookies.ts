/** Cookies of the page. In the phone app Capacitor's cookie layer stands behind `document.cookie`. */
interface CookieAttributes {
  domain?: string
  /** Left out on http://localhost, where Safari refuses such a cookie, and in the iPhone app, which couldn't read it back. */
  secure?: boolean
  sameSite?: 'Strict' | 'Lax' | 'None'
}

/** Every cookie of the page by its name. */
export function readAllCookies() {
  const cookies = new Map<string, string>()
  // While an iPhone's page is being unloaded there are none to be had.
  for (const cookie of (document.cookie ?? '').split('; ')) {
    const [, name, value] = /^([^=]+)=(.*)$/.exec(cookie) ?? []
    if (name) cookies.set(decode(name), decode(value))
  }
  return cookies
}

/**
 * A text comes back as it is, a list or record as the record that was written; '' where there is no such cookie. With `days` it
 * lives for so many from now on: Safari forgets what a script has written after seven, whatever its lifetime.
 */
export async function readCookie<Value = string>(name: string, days?: number) {
  const value = cookieValue<Value>(name)
  if (value && days) void writeCookie(name, value, days)
  return value
}

export function cookieValue<Value = string>(name: string): Value | '' {
  const text = readAllCookies().get(name) ?? ''
  if (!/^[[{]/.test(text)) return text as Value
  try {
    return JSON.parse(text)
  } catch {
    return text as Value
  }
}

/** Without a lifetime in days the cookie ends with the browser session, without a domain it belongs to this host alone. */
export async function writeCookie(name: string, value: unknown, days?: number, attributes: CookieAttributes = {}) {
  const text = typeof value === 'string' ? value : JSON.stringify(value)
  const parts = [`${encodeURIComponent(name)}=${encodeURIComponent(text)}`, 'path=/'] // else only this page's folder reads it
  if (days !== undefined) parts.push(`max-age=${Math.round(days * 86_400)}`)
  if (attributes.domain) parts.push(`domain=${attributes.domain}`)
  if (attributes.secure && location.protocol.startsWith('http') && !isLocalHttp()) parts.push('secure')
  if (attributes.sameSite) parts.push(`samesite=${attributes.sameSite}`)
  document.cookie = parts.join('; ')
  // A browser refuses a domain such as ".com.ua" without a word. Then the cookie belongs to this host, and is deleted there.
  if (attributes.domain && (readAllCookies().get(name) ?? '') !== text)
    await writeCookie(name, value, days, { ...attributes, domain: undefined })
}

/** A cookie written for a domain is only found under that domain. */
export const deleteCookie = (name: string, domain?: string) => writeCookie(name, '', 0, { domain })

/** Whether the browser keeps a cookie with these attributes. Some keep none at all, and never say so. */
export async function keepsCookie(attributes: CookieAttributes) {
  const name = '--zorun--cookie-check'
  await writeCookie(name, 'kept', undefined, attributes)
  const isKept = readAllCookies().has(name)
  await deleteCookie(name, attributes.domain)
  return isKept
}

/** Whether this machine serves the page to itself over plain http, as in development. */
export const isLocalHttp = ({ protocol, hostname } = location) =>
  protocol === 'http:' && /^(?:(?:.+\.)?localhost|127(?:\.\d+){3}|\[::1\])$/.test(hostname)

/**
 * "." and the last two labels of the host: the provider's other sites read such a cookie too. Absent for "localhost" and
 * IP addresses, where browsers refuse a domain.
 */
export function sharedDomain(host = location.hostname) {
  const labels = host.split('.')
  return labels.length > 1 && !/^\d+$/.test(labels.at(-1)!) ? `.${labels.slice(-2).join('.')}` : undefined
}

/** Other sites' cookies need not be encoded as ours are. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
