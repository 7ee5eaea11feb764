/** A browser sends and reads headers as single bytes. */
import type { HeadObjectOutput } from '@aws-sdk/client-s3'

export const isAscii = (text: string) => /^[ -~]*$/.test(text)

/** Other tools store UTF-8 there, which arrives as one character for each byte. */
export function readHeader(value = '') {
  try {
    return decodeURIComponent(value.replace(/[%\x80-\xff]/g, (byte) => `%${byte.charCodeAt(0).toString(16)}`))
  } catch {
    return value
  }
}

/** A file name in other letters than Latin ones takes the form `filename*=UTF-8''…`. */
export const encodeDisposition = (value: string) =>
  value.replace(/filename\s*=\s*(?:"((?:[^"\\]|\\.)*)"|([^;]*))/i, (whole, quoted?: string, bare?: string) => {
    const name = quoted?.replace(/\\(.)/g, '$1') ?? bare!.trim()
    if (isAscii(name)) return whole
    const encoded = encodeURIComponent(name).replace(/['()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`)
    return `filename*=UTF-8''${encoded}`
  })

/** What a copy has to be given where the storage doesn't take it over by itself. */
export const headersOf = (stored: HeadObjectOutput) => ({
  Metadata: stored.Metadata,
  CacheControl: stored.CacheControl,
  ContentDisposition: encodeDisposition(readHeader(stored.ContentDisposition)) || undefined,
  ContentEncoding: stored.ContentEncoding,
  ContentLanguage: stored.ContentLanguage,
  ContentType: stored.ContentType,
  Expires: stored.Expires,
  StorageClass: stored.StorageClass,
  WebsiteRedirectLocation: stored.WebsiteRedirectLocation,
  ServerSideEncryption: stored.ServerSideEncryption,
})
