/** Reading what the browser sends and writing what it gets. */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Call } from './implement'

export async function bodyOf(req: IncomingMessage) {
  const chunks: Buffer[] = []
  for await (const chunk of req) chunks.push(chunk as Buffer)
  return Buffer.concat(chunks)
}

export const cookiesOf = (req: IncomingMessage) =>
  Object.fromEntries(
    (req.headers.cookie ?? '').split('; ').map((pair) => {
      const [name = '', ...value] = pair.split('=')
      return [name, value.join('=')]
    }),
  ) as Record<string, string | undefined>

/** A name that comes more than once becomes a list. */
function record(pairs: URLSearchParams) {
  const result: Record<string, string | string[]> = {}
  for (const [name, value] of pairs) {
    const known = result[name]
    result[name] = known === undefined ? value : [known, value].flat()
  }
  return result
}

/** `a[b]=1&a[c][0]=2` is `{ a: { b: '1', c: ['2'] } }`. */
function formRecord(pairs: URLSearchParams) {
  const result: Record<string, unknown> = {}
  for (const [name, value] of pairs) {
    const path = name.replaceAll(']', '').split('[')
    let holder = result
    path.slice(0, -1).forEach((key, depth) => {
      holder = (holder[key] ??= path[depth + 1] === '0' ? [] : {}) as typeof result // a list begins with item 0
    })
    holder[path.at(-1)!] = value
  }
  return result
}

/** Query and body as one message. */
export function messageOf(req: IncomingMessage, url: URL, raw: Buffer): Record<string, unknown> {
  const type = req.headers['content-type'] ?? ''
  const query = record(url.searchParams)
  if (!raw.length || type.includes('multipart')) return query
  if (type.includes('json')) return { ...query, ...(JSON.parse(raw.toString()) as object) }
  return { ...query, ...formRecord(new URLSearchParams(raw.toString())) }
}

/** Raised by `call.fail`. */
export class Failure {
  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {}
}

export function callOf(req: IncomingMessage, res: ServerResponse, url: URL, token: string, raw: Buffer): Call {
  const cookies: string[] = []
  return {
    headers: req.headers,
    query: url.searchParams,
    token,
    raw,
    setCookie(name, value, attributes = 'Path=/; SameSite=Lax') {
      cookies.push(`${name}=${encodeURIComponent(value)}; ${attributes}`)
      res.setHeader('set-cookie', cookies)
    },
    setHeader: (name, value) => void res.setHeader(name, value),
    fail(status, body) {
      throw new Failure(status, body)
    },
  }
}

/** A handler's answer that goes out piece by piece. When the pieces fail, the connection breaks. */
export class EventStream {
  constructor(readonly pieces: AsyncIterable<Buffer>) {}
}

export interface Reply {
  status: number
  type: string
  content: string | Buffer | EventStream
}

/** Text and bytes go out as they are, anything else as JSON, written down now: later changes don't reach it. */
export function reply(status: number, body?: unknown): Reply {
  if (body instanceof EventStream) return { status, type: 'text/event-stream', content: body }
  return typeof body === 'string' || body instanceof Buffer
    ? { status, type: 'text/html; charset=utf-8', content: body }
    : { status, type: 'application/json; charset=utf-8', content: JSON.stringify(body ?? {}) }
}

async function pour(res: ServerResponse, { pieces }: EventStream) {
  for await (const piece of pieces) {
    if (res.destroyed) return
    res.write(piece)
  }
  res.end()
}

export function send(res: ServerResponse, { status, type, content }: Reply) {
  res.statusCode = status
  if (!res.hasHeader('content-type')) res.setHeader('content-type', type)
  if (content instanceof EventStream) pour(res, content).catch(() => res.destroy())
  else res.end(content)
}

/** With a few stray bytes: when a kept connection ends without any, the browser quietly sends the request again. */
export const cut = (req: IncomingMessage) => void req.socket.end('connection cut')
