import { deleteCookie, readCookie, sharedDomain, writeCookie } from '@/core/storage/cookies'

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
}

/** The provider's sites read and write the same cookie, one for each login. */
const cookieName = (login: string) => `${login}-pending-actions`

/** Oldest first. The one queue of the panel: `useService(PendingActionQueue)`. */
export class PendingActionQueue {
  private items: PendingAction[]

  constructor(items: PendingAction[] = []) {
    this.items = items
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

  clone = () => new PendingActionQueue(this.getItems())

  save(login: string) {
    void writeCookie(cookieName(login), this.items, 365, { domain: sharedDomain() })
    return this
  }

  async read(login: string, { clear = true } = {}) {
    const saved: unknown = await readCookie(cookieName(login))
    if (clear) this.forget(login)
    this.items = Array.isArray(saved) ? (saved as PendingAction[]).filter((action) => action?.type) : []
    return this
  }

  /** Drops what `save` has written, so that the action is continued once. */
  forget(login: string) {
    void deleteCookie(cookieName(login), sharedDomain())
  }
}
