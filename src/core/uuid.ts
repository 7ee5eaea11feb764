/** A random UUID (version 4). Browsers keep `randomUUID` to secure pages, so a plain http page makes its own. */
export function generateUuid() {
  const crypto: Partial<Crypto> = globalThis.crypto ?? {}
  if (crypto.randomUUID) return crypto.randomUUID()
  const bytes = crypto.getRandomValues
    ? crypto.getRandomValues(new Uint8Array(16))
    : Uint8Array.from({ length: 16 }, () => Math.random() * 256)
  bytes[6] = (bytes[6] % 16) + 64
  bytes[8] = (bytes[8] % 64) + 128
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}
