import { cookieValue, deleteCookie, sharedDomain, writeCookie } from '@/core/storage/cookies'
import { quietly } from '@/core/storage/storageAdapter'
import { useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'

/** What a visitor had begun on one of the provider's sites before signing in. */
export enum PendingActionType {
  SiteMove = 'SiteMove',
  CmsOrder = 'CmsOrder',
  DomainRegistration = 'DomainRegistration',
  DomainTransfer = 'DomainTransfer',
  LeInstall = 'LeInstall',
  SectigoInstall = 'SectigoInstall',
  CloudImage = 'CloudImage',
  CloudMysql = 'CloudMysql',
  CloudPostgresql = 'CloudPostgresql',
  CloudS3 = 'CloudS3',
  CloudCdn = 'CloudCdn',
  CloudVps = 'CloudVps',
  CloudK8s = 'CloudK8s',
}

/** The body comes from other sites by way of a cookie: whoever continues an action checks the fields that it reads. */
export interface PendingAction {
  type: PendingActionType
  body?: Record<string, unknown>
  /** The panel itself leads to its screen now. On a later visit the customer may have done it already. */
  isLed?: boolean
}

/** The provider's sites read and write the same cookie, one for each login. */
const cookieName = (login: string) => `${login}-pending-actions`
function savedActions(login: string) {
  const saved = cookieValue<unknown>(cookieName(login))
  return Array.isArray(saved) ? (saved as PendingAction[]).filter((action) => action?.type) : []
}

/** A screen that failed to load is loaded anew, and has taken nothing yet: its actions wait in the tab's own storage. */
const notTaken = 'pending-actions'
const place = () => `${useAuthStore().getPageAccount()} ${location.pathname}`
const keep = (items: PendingAction[]) =>
  quietly(() => sessionStorage.setItem(notTaken, JSON.stringify({ place: place(), items })))
function takeKept() {
  type Kept = { place: string; items: PendingAction[] } | null
  const kept = quietly(() => JSON.parse(sessionStorage.getItem(notTaken) ?? 'null') as Kept)
  quietly(() => sessionStorage.removeItem(notTaken))
  return kept?.place === place() ? kept.items : []
}

/** Oldest first. The one queue of the panel: `useService(PendingActionQueue)`. */
export class PendingActionQueue {
  private items: PendingAction[]

  constructor(items = takeKept()) {
    this.items = items
    window.addEventListener('pagehide', () => this.items.length && keep(this.items))
  }

  getItems = () => [...this.items]
  getLastItem = () => this.items.at(-1)

  add(action: PendingAction) {
    this.items.push(action)
    return this
  }

  clear(only?: { type: PendingActionType }) {
    this.items = only ? this.items.filter(({ type }) => type !== only.type) : []
    return this
  }

  /**
   * For the screen that continues it: the newest action, if it is one of these. It is handed out once. Who has come to the
   * screen by himself gets it too, or the main page would lead him there again after his order.
   */
  take(...types: PendingActionType[]) {
    const login = useCustomerStore().customer.getLogin()
    const action = this.getLastItem() ?? savedActions(login).at(-1)
    if (!action || !types.includes(action.type)) return undefined
    this.clear().forget(login)
    return action
  }

  clone = () => new PendingActionQueue(this.getItems())

  save(login: string) {
    void writeCookie(cookieName(login), this.items, 365, { domain: sharedDomain() })
    return this
  }

  async read(login: string, { clear = true } = {}) {
    this.items = savedActions(login)
    if (clear) this.forget(login)
    return this
  }

  isStored = () => savedActions(useCustomerStore().customer.getLogin()).length > 0

  /** Drops what is stored, so that the action is continued once. */
  forget(login: string) {
    void deleteCookie(cookieName(login), sharedDomain())
  }
}
