/** The provider lives in Moscow time. */
const moscow = (time: number) => new Date(time + 3 * 3_600_000).toISOString()

/** "2026-03-10 14:05:00", so many days from now. */
export const moscowTime = (time = Date.now()) => moscow(time).slice(0, 19).replace('T', ' ')
/** "2026-03-10", so many days from today. */
export const day = (offset = 0) => moscow(Date.now() + offset * dayMs).slice(0, 10)
/** "10.03.2026", as customers write it. */
export const russianDay = (offset = 0) => day(offset).split('-').reverse().join('.')

export const dayMs = 86_400_000
/** The moment, in UTC, as the newer services write it. */
export const daysAgo = (days: number) => new Date(Date.now() - days * dayMs).toISOString()
