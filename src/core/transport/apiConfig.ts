/** How the panel talks to its back end: the settings of both request clients and the clearing of kept replies. */
import { settings } from '@/config'
import { mergeApiClientConfig, type RequestDefaults } from './apiSettings'
import { createNativeBackend } from './cacheBackends'
import { appConstants } from '../constants'
import { readCookie } from '../storage/cookies'
import { digest } from './digest'
import { AjaxJClientRequestError } from '../errors/errors'
import { headersOf } from './http'
import { currentLocale } from '../text/i18n'
import { isNative, platform } from '../native/native'
import { ports } from '../ports'
import { clearApiMemoryCache } from './responseCache'
import { useTabStore } from '../storage/tabs'

export { mergeApiClientConfig } from './apiSettings'
export { clearApiCache } from './responseCache'

export const userAgent = 'Zorun App version 1.0'

const legacyHeaders = () => ({
  'Content-Type': 'application/x-www-form-urlencoded; charset=UTF-8',
  'X-Requested-With': 'XMLHttpRequest',
  'User-Agent': isNative() ? userAgent : undefined,
})

let known: { token?: string; session?: string } = {}
/** Worked out once: a token is long, and a page sends dozens of requests. */
function sessionOf(token: string | undefined) {
  if (!known.session || known.token !== token) known = { token, session: digest(token) }
  return known.session!
}

/** Asked for each request, so that a refreshed token counts at once. */
export async function requestDefaults(isLegacy: boolean, { refuseErrorCodes = true } = {}): Promise<RequestDefaults> {
  const token = await readCookie(appConstants.JWT_COOKIE_KEY)
  await ports.confirmAccount(token)
  const headers = isLegacy ? legacyHeaders() : { 'Accept-Language': currentLocale(), Authorization: `Bearer ${token}` }
  return {
    headers: { ...headers, 'X-Platform': isNative() ? platform() : undefined },
    // The older panel knows its customer by cookies, also where it has an origin of its own.
    credentials: isLegacy ? 'include' : undefined,
    session: sessionOf(token),
    onResponse({ response, data }) {
      if (response.headers.has('x-jwt-need-refresh')) void ports.refreshToken(token)
      // Any `error_code` is a failure, 0 too.
      if (refuseErrorCodes && data && typeof data === 'object' && 'error_code' in data)
        throw new AjaxJClientRequestError({ body: data, headers: headersOf(response) })
    },
  }
}

/** A step of the start-up, before the first request. */
export function configureApiClient() {
  const tabs = useTabStore()
  mergeApiClientConfig({
    apiOrigin: settings.apiOrigin,
    legacyApiOrigin: settings.legacyApiOrigin,
    cacheCompatibilityDate: settings.cacheCompatibilityDate,
    disableGlobalCache: settings.disableGlobalCache,
    defaultRequestConfig: requestDefaults,
    customCache: isNative() ? createNativeBackend() : undefined,
    onCacheCleared: () => tabs.syncEvent({ name: 'clearMemoryCache' }),
  })
  tabs.subscribe('clearMemoryCache', clearApiMemoryCache)
}
