/** A whole hosting provider in memory. Each file in `packages` answers one package of services; none is listed anywhere. */
import { existsSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { initialPassword } from './access'
import { controls, remember, ruleFor, wantsRefresh, type Rule } from './controls'
import { bodyOf, callOf, cookiesOf, Failure, messageOf, reply, send } from './http'
import type { Route } from './implement'
import { sessionOf } from './sessions'
import { accountKinds, worldOf } from './world'

export { sockets } from './live'

const packages = import.meta.glob<{ default: Route[] }>('./packages/*.ts', { eager: true })
// Longer patterns first: "/v1/2fa/current" must win over "/v1/2fa/{name}".
const fixedLength = ({ pattern }: Route) => pattern.source.replace(/\(\?<.*?\)/g, '').length
const routes = Object.values(packages)
  .flatMap((module) => module.default)
  .sort((a, b) => fixedLength(b) - fixedLength(a))

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const isLocal = (req: IncomingMessage) => /^(::1|(::ffff:)?127\.)/.test(req.socket.remoteAddress ?? '')

/** Paths that are the provider's own: an unknown one is not the panel's page. */
const isOwnPath = (path: string) => /^\/(v\d+|website|files|fm|upload)(\/|$)/.test(path)

export async function handler(req: IncomingMessage, res: ServerResponse, next: () => void) {
  const url = new URL(req.url ?? '/', 'http://localhost')
  const panelMethod = url.searchParams.has('ajaxj') && url.searchParams.get('method')?.replace(/^ajaxj_/, '')
  const target = panelMethod ? `${url.pathname}?${panelMethod}` : url.pathname

  // Missing pictures must not be answered with the host page.
  if (/^\/(icons|audio)\//.test(target))
    return existsSync(`public${target}`) || existsSync(`dist${target}`) ? next() : send(res, reply(404))

  const route = routes.find(({ method, pattern }) => method === req.method && pattern.test(target))
  const isControl = target.startsWith('/__demo/')
  if (!route && !isControl)
    return panelMethod || isOwnPath(target) ? send(res, reply(404, { message: target })) : next()
  try {
    await (route ? answer(route, target, url, req, res) : control(target.slice('/__demo/'.length), req, res))
  } catch (error) {
    send(res, reply(400, { message: String(error) }))
  }
}

async function control(name: string, req: IncomingMessage, res: ServerResponse) {
  if (!isLocal(req) || !(name in controls)) return send(res, reply(404))
  const order = JSON.parse((await bodyOf(req)).toString() || '{}') as never
  send(res, reply(200, await controls[name as keyof typeof controls](order)))
}

async function answer(route: Route, target: string, url: URL, req: IncomingMessage, res: ServerResponse) {
  const raw = await bodyOf(req)
  const message = messageOf(req, url, raw)
  for (const [name, value] of Object.entries(route.pattern.exec(target)?.groups ?? {}))
    message[name] = decodeURIComponent(value)

  // The older panel knows its customer by the cookie alone.
  const bearer = /^Bearer (.+)$/i.exec(req.headers.authorization ?? '')?.[1]
  const token = bearer ?? cookiesOf(req)['--zorun--auth-token'] ?? ''
  const world = worldOf(sessionOf(token)?.login ?? '')
  const login = world?.login ?? (typeof message.login === 'string' ? message.login.trim().toLowerCase() : '')
  remember({ login, method: route.name, url: req.url ?? '', headers: req.headers, body: message, at: Date.now() })

  const rule = ruleFor(login, route.name)
  if (rule?.status === 0) return void req.socket.destroy()
  if (world && wantsRefresh(login)) res.setHeader('x-jwt-need-refresh', '1')
  res.setHeader('global-request-id', crypto.randomUUID().slice(0, 8))

  const result = ruled(rule) ?? (await handled())
  if (rule?.delay) await pause(rule.delay)
  send(res, result)

  async function handled() {
    if (!world && !route.open) return reply(401, { message: 'Unauthorized' })
    try {
      return reply(200, await route.handle(message, world, callOf(req, res, url, token, raw)))
    } catch (error) {
      if (error instanceof Failure) return reply(error.status, error.body)
      console.error(`[demo provider] ${route.name}:`, error)
      return reply(500, { message: String(error) })
    }
  }
}

function ruled(rule: Rule | undefined) {
  if (rule?.status) return reply(rule.status, rule.body)
  if (rule?.code) return reply(200, { error: { code: rule.code } })
  return rule && 'body' in rule ? reply(200, rule.body) : undefined
}

export const greeting = (port: number) => `
  Panel:    http://localhost:${port}
  Password: ${initialPassword}; codes that are asked for: 123456, or 12345678 where there are eight digits
  Logins, each also with a number behind it (demo7) for a fresh copy:
${Object.entries(accountKinds)
  .map(([login, meaning]) => `    ${login.padEnd(12)} ${meaning}`)
  .join('\n')}
`
