/** A whole hosting provider in memory. Each file in `packages` answers one package of services; none is listed anywhere. */
import { existsSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { controls, remember, ruleFor, wantsRefresh } from './controls'
import type { Call, Route } from './implement'
import { loginOfToken } from './sessions'
import { accountKinds, worldOf } from './world'

export { sockets } from './live'

export const password = process.env.DEMO_PASSWORD ?? 'demo-panel'

const packages = import.meta.glob<{ default: Route[] }>('./packages/*.ts', { eager: true })
// Longer patterns first: "/v1/2fa/current" must win over "/v1/2fa/{name}".
const fixedLength = ({ pattern }: Route) => pattern.source.replace(/\(\?<.*?\)/g, '').length
const routes = Object.values(packages)
  .flatMap((module) => module.default)
  .sort((a, b) => fixedLength(b) - fixedLength(a))

/** Raised by `call.fail`. */
class Failure {
  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {}
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

async function bodyOf(req: IncomingMessage) {
  const chunks: Buffer[] = []
  for await (const chunk of req) chunks.push(chunk as Buffer)
  return Buffer.concat(chunks)
}

const cookiesOf = (req: IncomingMessage) =>
  Object.fromEntries(
    (req.headers.cookie ?? '').split('; ').map((pair) => {
      const [name = '', ...value] = pair.split('=')
      return [name, decodeURIComponent(value.join('='))]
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

function parse(req: IncomingMessage, raw: Buffer): Record<string, unknown> {
  const type = req.headers['content-type'] ?? ''
  if (!raw.length || type.includes('multipart')) return {}
  if (type.includes('json')) return JSON.parse(raw.toString()) as Record<string, unknown>
  return record(new URLSearchParams(raw.toString()))
}

const isLocal = (req: IncomingMessage) => /^(::1|(::ffff:)?127\.)/.test(req.socket.remoteAddress ?? '')

function send(res: ServerResponse, status: number, body: unknown) {
  res.statusCode = status
  if (body instanceof Buffer || typeof body === 'string') {
    if (!res.hasHeader('content-type')) res.setHeader('content-type', 'text/html; charset=utf-8')
    return void res.end(body)
  }
  res.setHeader('content-type', 'application/json; charset=utf-8')
  res.end(JSON.stringify(body ?? {}))
}

export async function handler(req: IncomingMessage, res: ServerResponse, next: () => void) {
  const url = new URL(req.url ?? '/', 'http://localhost')
  const method = req.method ?? 'GET'
  const panelMethod = url.searchParams.has('ajaxj') && url.searchParams.get('method')?.replace(/^ajaxj_/, '')
  const target = panelMethod ? `${url.pathname}?${panelMethod}` : url.pathname

  // Missing pictures must not be answered with the host page.
  if (/^\/(icons|audio)\//.test(url.pathname))
    return existsSync(`public${url.pathname}`) || existsSync(`dist${url.pathname}`) ? next() : send(res, 404, '')

  if (url.pathname.startsWith('/__demo/')) {
    const control = controls[url.pathname.slice('/__demo/'.length)]
    if (!control || !isLocal(req)) return send(res, 404, '')
    return send(res, 200, await control(JSON.parse((await bodyOf(req)).toString() || '{}')))
  }

  const own = routes.find((route) => route.method === method && route.pattern.test(target))
  if (!own) return panelMethod || /^\/(v\d|website)\//.test(url.pathname) ? send(res, 404, { message: target }) : next()

  const raw = await bodyOf(req)
  const message = { ...record(url.searchParams), ...parse(req, raw) }
  for (const [name, value] of Object.entries(own.pattern.exec(target)?.groups ?? {}))
    message[name] = decodeURIComponent(value)

  const cookies = cookiesOf(req)
  // The older panel knows its customer by the cookie alone.
  const token = /^Bearer (.+)$/i.exec(req.headers.authorization ?? '')?.[1] ?? cookies['--zorun--auth-token'] ?? ''
  const world = worldOf(loginOfToken(token) ?? '')
  const login = world?.login ?? (typeof message.login === 'string' ? message.login.trim().toLowerCase() : '')
  remember({ login, method: own.name, url: req.url ?? '', headers: req.headers, body: message, at: Date.now() })

  const rule = ruleFor(login, own.name)
  if (rule?.delay) await pause(rule.delay)
  if (rule?.status === 0) return void req.socket.destroy()
  if (world && wantsRefresh(login)) res.setHeader('x-jwt-need-refresh', '1')
  res.setHeader('global-request-id', crypto.randomUUID().slice(0, 8))
  if (rule?.status) return send(res, rule.status, rule.body)
  if (rule?.code) return send(res, 200, { error: { code: rule.code } })
  if (rule?.body) return send(res, 200, rule.body)
  if (!world && !own.open) return send(res, 401, { message: 'Unauthorized' })

  const set: string[] = []
  const call: Call = {
    headers: req.headers,
    query: url.searchParams,
    token,
    raw,
    setCookie: (name, value, attributes = 'Path=/; SameSite=Lax') => {
      set.push(`${name}=${encodeURIComponent(value)}; ${attributes}`)
      res.setHeader('set-cookie', set)
    },
    setHeader: (name, value) => void res.setHeader(name, value),
    fail: (status, body) => {
      throw new Failure(status, body)
    },
  }
  try {
    send(res, 200, await own.handle(message, world, call))
  } catch (error) {
    if (error instanceof Failure) return send(res, error.status, error.body)
    console.error(`[demo provider] ${own.name}:`, error)
    send(res, 500, { message: String(error) })
  }
}

export const greeting = (port: number) => `
  Panel:   http://localhost:${port}
  Logins:  ${accountKinds.join(', ')}, each also with a number behind it (demo7) for a fresh copy
  Password: ${password}; codes that are asked for: 123456
`
