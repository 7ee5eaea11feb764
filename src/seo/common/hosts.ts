import { toAsciiDomain } from '@/core/text/domainNames'

/** The host of a typed address in the one spelling by which two can be compared. */
export const asciiHost = (address = '') =>
  toAsciiDomain(
    address
      .trim()
      .toLowerCase()
      .replace(/^https?:\/\/|[/?#].*/g, ''),
  )
