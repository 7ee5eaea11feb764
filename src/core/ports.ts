/**
 * What this floor needs of the floors above it. They hand it down at start-up with `connect`, so that no import points
 * upwards. Until then every port does nothing.
 */
export interface Ports {
  /**
   * Asked before a request carries this token. All tabs share the session's cookie: if another one has signed in to another
   * account, this never ends, and the page loads anew.
   */
  confirmAccount(token: string): Promise<void>
  /** A reply asked for a fresh session token. `token` is the one that the request carried. */
  refreshToken(token?: string): Promise<unknown>
  /** Ends the session on this device without asking the back end. */
  signOut(): Promise<unknown>
  /** Tells of a sign-in, sign-out or account switch. The result ends the subscription. */
  onCustomerLeft(listener: () => void): () => void
  /** To another page of the panel; fails or answers with a failure when it does not get there. */
  navigate(path: string): Promise<unknown>
  /** To the sign-in page, inside the panel or as a new page. */
  goToSignIn(how: 'navigate' | 'reload'): void
  /** `isAboutMoney`: it stands until it is closed, since what it tells of may have been done. */
  showToast(toast: {
    type: 'error' | 'fatal-error'
    message: string
    trustedHtml?: boolean
    isAboutMoney?: boolean
  }): void
  /** Registers this device for push messages again. */
  renewPushToken(): Promise<unknown>
  /** How long something took, for the provider's own statistics. */
  reportDuration(goal: string, milliseconds: number): void
  /** Whose visit the statistics count from now on; empty for nobody's. */
  setStatisticsUser(id: string): void
}

const silent: Ports = {
  confirmAccount: () => Promise.resolve(),
  refreshToken: () => Promise.resolve(),
  signOut: () => Promise.resolve(),
  onCustomerLeft: () => () => {},
  navigate: () => Promise.resolve(),
  goToSignIn: () => {},
  showToast: () => {},
  renewPushToken: () => Promise.resolve(),
  reportDuration: () => {},
  setStatisticsUser: () => {},
}

export const ports: Ports = { ...silent }

export const connect = (connected: Partial<Ports>) => void Object.assign(ports, connected)
