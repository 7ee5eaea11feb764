/** A browser sends and reads headers as single bytes. */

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
