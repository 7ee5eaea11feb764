/** How far the provider's clock is ahead of this device's, which may be hours off, in ms. His answers tell it. */
let ahead = 0

export function readServerClock(headers: Headers) {
  const time = Date.parse(headers.get('date') ?? '')
  if (!Number.isNaN(time)) ahead = time - Date.now()
}

/** For what a screen reckons from the provider's times. */
export const providerNow = () => Date.now() + ahead
