/** How records travel: in a query string (dotted names, repeated arrays) and in a form body (bracketed names). */

const deepest = 20

const text = (value: unknown) => (value instanceof Date ? value.toISOString() : String(value))
const pair = (name: string, value: string) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !(value instanceof Date)

function dotted(name: string, value: unknown, depth: number): string[] {
  if (value === undefined || depth > deepest) return []
  if (value === null) return [pair(name, '')]
  if (Array.isArray(value)) return value.flatMap((item) => dotted(name, item, depth + 1))
  if (isRecord(value)) return Object.entries(value).flatMap(([key, item]) => dotted(`${name}.${key}`, item, depth + 1))
  return [pair(name, text(value))]
}

/** `?name=value&outer.inner=value`, or nothing when no pair remains. */
export function buildQueryString(query: object): string {
  const pairs = Object.entries(query).flatMap(([name, value]) => (value === null ? [] : dotted(name, value, 1)))
  return pairs.length ? `?${pairs.join('&')}` : ''
}

function bracketed(name: string, value: unknown, depth: number): string[] {
  if (value === undefined || depth > deepest) return []
  if (value === null) return [pair(name, '')]
  if (isRecord(value))
    return Object.entries(value).flatMap(([key, item]) => bracketed(`${name}[${key}]`, item, depth + 1))
  return [pair(name, text(value))]
}

/** The body that endpoints of the older panel read; empty for anything that is no record. */
export function toFormBody(record: unknown): string {
  if (!isRecord(record)) return ''
  return Object.entries(record)
    .flatMap(([name, value]) => (value === null ? [] : bracketed(name, value, 1)))
    .join('&')
}
