/** Signature Version 4, in a request's header or in its address. */
import { createHash, createHmac } from 'node:crypto'
import type { IncomingMessage } from 'node:http'

const escape = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)

/** Absent for a request that nobody has signed. */
export function signatureOf(req: IncomingMessage, path: string, query: URLSearchParams) {
  const fact = (name: string) =>
    query.get(`X-Amz-${name}`) ?? new RegExp(`${name}=([^, ]+)`).exec(req.headers.authorization ?? '')?.[1] ?? ''
  if (!fact('Signature')) return undefined

  const [accessKey, ...scope] = fact('Credential').split('/')
  const date = query.get('X-Amz-Date') ?? String(req.headers['x-amz-date'])
  const signedAt = Date.parse(date.replace(/(....)(..)(..T..)(..)/, '$1-$2-$3:$4:'))
  const request = [
    req.method,
    path.split('/').map(escape).join('/'),
    [...query]
      .filter(([name]) => name !== 'X-Amz-Signature')
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map((pair) => pair.map(escape).join('='))
      .join('&'),
    ...fact('SignedHeaders')
      .split(';')
      .map((name) => `${name}:${String(req.headers[name] ?? '').replace(/\s+/g, ' ')}`),
    '',
    fact('SignedHeaders'),
    req.headers['x-amz-content-sha256'] ?? 'UNSIGNED-PAYLOAD',
  ].join('\n')
  const signed = ['AWS4-HMAC-SHA256', date, scope.join('/'), createHash('sha256').update(request).digest('hex')]

  return {
    accessKey,
    hasExpired: query.has('X-Amz-Expires') && Date.now() > signedAt + Number(fact('Expires')) * 1000,
    isMadeWith: (secret: string) =>
      [...scope, signed.join('\n')]
        .reduce((key, part) => createHmac('sha256', key).update(part).digest(), Buffer.from(`AWS4${secret}`))
        .toString('hex') === fact('Signature'),
  }
}
