/** Keeps the older panel's session in step with the panel's own. */
import { concatMap, map, type Observable } from 'rxjs'
import { isNative } from '../native/native'
import { readCookie } from '../storage/cookies'
import { AppError } from '../errors/errors'
import { AjaxJClient } from './panelClient'
import { clearStorage, forever, getStorageItem, setStorageItem } from '../storage/storage'

export class PromoTrackError extends AppError {
  override name = 'PromoTrackError.PromoTrackError'
}
export class InitTerminalSessionError extends AppError {
  override name = 'MainService.InitTerminalSessionError'
}

const address = (method: string) => `/main?ajaxj&method=ajaxj_${method}`

export class MainService {
  static readonly SESSION_KEY = 'KEY__'
  static readonly COOKIE_KEY = 'ZorunCp'
  readonly ajaxJClient = new AjaxJClient()

  /** After every sign-in: what an earlier customer left in the storage goes. */
  createNewSession(): Observable<{ sessionId: string }> {
    return this.ajaxJClient.request<{ sessionId: string }>(address('new_session')).pipe(
      concatMap(async (reply) => {
        await adoptSession(reply.sessionId)
        return reply
      }),
    )
  }

  /** At every start: the storage belongs to one session of the older panel. */
  async refreshSession() {
    try {
      const [current, known] = await Promise.all([
        readCookie(MainService.COOKIE_KEY),
        getStorageItem(MainService.SESSION_KEY),
      ])
      // An iPhone's app never shows its page the cookies that a reply has set. Nobody else signs in there.
      if (current ? current !== known : !isNative()) await adoptSession(current)
    } catch {
      // Unreadable: the storage stays as it is.
    }
  }

  promoTrack(promotion: string, channel = ''): Observable<unknown> {
    type Reply = { success: boolean; error?: { code?: string } }
    return this.ajaxJClient.request<Reply>(address('promo_track'), { promo_name: promotion, channel }).pipe(
      map((reply) => {
        if (reply.success === false) throw new PromoTrackError(undefined, reply.error?.code)
        return reply
      }),
    )
  }

  initTerminalSession(): Observable<{ host: string; token: string }> {
    type Reply = { host?: string; token?: string }
    return this.ajaxJClient.request<Reply>(address('init_term'), undefined, { reads: true }).pipe(
      map((reply) => {
        if (!reply.host || !reply.token) throw new InitTerminalSessionError()
        return reply as { host: string; token: string }
      }),
    )
  }
}

async function adoptSession(session: string) {
  await clearStorage()
  // Without an own lifetime the key would die within the hour and take the whole storage with it.
  setStorageItem(MainService.SESSION_KEY, session, undefined, { lifetime: forever })
}
