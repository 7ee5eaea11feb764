import { digest as sha256 } from 'ohash'

/** Fields in one order, so that equal records give equal texts. */
const canonical = (value: unknown) =>
  JSON.stringify(value, (_, part: unknown) =>
    part && typeof part === 'object' && !Array.isArray(part)
      ? Object.fromEntries(Object.entries(part).sort(([a], [b]) => (a < b ? -1 : 1)))
      : part,
  ) ?? ''

/** 128 bits that stand for a value, e.g. for a session token that itself must not be kept. */
export const digest = (value: unknown) => sha256(canonical(value)).slice(0, 22)
