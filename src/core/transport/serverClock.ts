/** The provider's clock, as its answers tell it: a device's own may be hours off. */
let ahead: number | undefined

export function readServerClock(headers: Headers) {
  const time = Date.parse(headers.get('date') ?? '')
  if (!Number.isNaN(time)) ahead = time - Date.now()
}

/** In ms; unknown until an answer has told it. */
export const serverNow = () => (ahead === undefined ? undefined : Date.now() + ahead)

/** For what a screen reckons from the provider's times: until the clock is known, the device's. */
export const providerNow = () => serverNow() ?? Date.now()

const [minute, hour] = [60_000, 3_600_000]

/**
 * Whether a record was made since that moment; undefined where its time doesn't tell. One that names no zone is Moscow's or
 * UTC, each service after its own fashion.
 */
export function isMadeSince(moment: number | undefined, time = '') {
  const now = serverNow()
  const hasZone = /Z$|[+-]\d\d:?\d\d$/.test(time)
  const made = /\d:\d\d/.test(time) ? Date.parse(hasZone ? time : `${time.replace(' ', 'T')}Z`) : NaN
  if (now === undefined || moment === undefined || Number.isNaN(made)) return undefined
  const readings = hasZone ? [made] : [made, made - 3 * hour]
  return readings.some((reading) => reading > moment - minute && reading < now + minute)
}
