/** A whole hosting provider in memory. Each file in `packages` answers one package of services; none is listed anywhere. */
import { existsSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { initialPassword } from './account/access'
import { answerObjectStore, objectStorePath } from './cloud/storage/objectStore'
import { controls, released, remember, ruleFor, wantsRefresh, type Rule } from './server/controls'
import { bodyOf, callOf, cookiesOf, cut, Failure, messageOf, reply, send } from './server/http'
import { targetOf, type Route } from './server/implement'
import { findRoute } from './server/routes'
import { sessionOf } from './server/sessions'
import { asWritten } from './server/wire'
import { accountKinds, worldOf } from './server/world'

export { sockets } from './server/live'

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const isLocal = (req: IncomingMessage) => /^(::1|(::ffff:)?127\.)/.test(req.socket.remoteAddress ?? '')

/** What is the provider's own to answer: an unknown one of these is not the panel's page. */
const isOwnPath = (target: string) => /\?|^\/(v\d+|website|files|fm|upload)(\/|$)/.test(target)

/**
 * Tries the special paths first, then the services and controls; what nobody claims goes to
 * `next`, the host's own handling.
 */
export async function handler(req: IncomingMessage, res: ServerResponse, next: () => void) {
  // `req.url` holds only path and query, which URL can't parse alone. The base is there for that
  // and says nothing about the real host.
  const url = new URL(req.url ?? '/', 'http://localhost')
  const target = targetOf(url)

  // Missing pictures must not be answered with the host page.
  if (/^\/(icons|audio)\//.test(target))
    return existsSync(`public${target}`) || existsSync(`dist${target}`) ? next() : send(res, reply(404))

  // Gets the request with its body still unread. It returns before the try block below, so it
  // needs a catch of its own.
  if (target.startsWith(objectStorePath))
    return answerObjectStore(req, res, url).catch((error) => send(res, reply(400, { message: String(error) })))

  if (target.startsWith('/dist/')) return next() // a page asks for a hundred of the panel's own files

  const route = findRoute(req.method, target)
  const isControl = target.startsWith('/__demo/')
  if (!route && !isControl) return isOwnPath(target) ? send(res, reply(404, { message: target })) : next()
  // Catches what goes wrong around a handler, such as a control's body that isn't JSON. Errors
  // thrown by a route's handler are turned into replies inside `answer` already.
  try {
    await (route ? answer(route, target, url, req, res) : control(target.slice('/__demo/'.length), req, res))
  } catch (error) {
    send(res, reply(400, { message: String(error) }))
  }
}

async function control(name: string, req: IncomingMessage, res: ServerResponse) {
  // A caller from elsewhere gets the same 404 as one who asks for an unknown control.
  if (!isLocal(req) || !(name in controls)) return send(res, reply(404))
  const order = JSON.parse((await bodyOf(req)).toString() || '{}') as never
  send(res, reply(200, await controls[name as keyof typeof controls](order)))
}

async function answer(route: Route, target: string, url: URL, req: IncomingMessage, res: ServerResponse) {
  const raw = await bodyOf(req)
  const message = messageOf(req, url, raw)
  // Named groups of the route's pattern are written over fields of the same name from the query or
  // body, so the path has the last word.
  for (const [name, value] of Object.entries(route.pattern.exec(target)?.groups ?? {}))
    message[name] = decodeURIComponent(value)

  // The older panel knows its customer by the cookie alone.
  const bearer = /^Bearer (.+)$/i.exec(req.headers.authorization ?? '')?.[1]
  const token = bearer ?? cookiesOf(req)['--zorun--auth-token'] ?? ''
  const world = worldOf(sessionOf(token)?.login ?? '')
  // Without a session the login typed into the message is used, so that rules and remembered
  // requests also work for signing in.
  const login = world?.login ?? (typeof message.login === 'string' ? message.login.trim().toLowerCase() : '')
  // Noted before any rule applies, so requests that are cut or get a prepared reply are listed as
  // well.
  remember({ login, method: route.name, url: req.url ?? '', headers: req.headers, body: message, at: Date.now() })

  const rule = ruleFor(login, route.name)
  // Leaves before the handler runs, so the cut request changes nothing in the world.
  if (rule?.status === 0) return cut(req)
  const isPicture = req.headers['sec-fetch-dest'] === 'image' // the panel doesn't see the headers of its reply
  // wantsRefresh uses up one of the refreshes asked for, so it must come last: a request without a
  // world or for a picture would otherwise waste it.
  if (world && !isPicture && wantsRefresh(login)) res.setHeader('x-jwt-need-refresh', '1')
  res.setHeader('global-request-id', crypto.randomUUID().slice(0, 8))

  // The wait is set up before the handler runs but awaited after it, so the handler's changes are
  // already in place while the reply is held back.
  const release = rule?.hold && released(login, route.name)
  // A rule with a reply of its own skips the handler; one that only delays, holds or loses the
  // reply still lets it do its work.
  const result = ruled(rule) ?? (await handled())
  if (rule?.delay) await pause(rule.delay)
  await release
  // The work is done by now and only the answer is lost: true cuts the connection, any other
  // truthy value sends a 200 without the result.
  if (rule?.lose === true) cut(req)
  else send(res, rule?.lose ? reply(200) : result)

  async function handled() {
    if (!world && !route.open) return reply(401, { message: 'Unauthorized' })
    try {
      const answered = await route.handle(message, world, callOf(req, res, url, token, raw))
      return reply(200, asWritten(route.name, answered))
    } catch (error) {
      if (error instanceof Failure) return reply(error.status, error.body)
      console.error(`[demo provider] ${route.name}:`, error)
      return reply(500, { message: String(error) })
    }
  }
}

/**
 * The status wins over the code, and the code over the body. Testing with `in` lets a body of null
 * or false count as a reply; undefined means the handler shall answer.
 */
function ruled(rule: Rule | undefined) {
  if (rule?.status) return reply(rule.status, rule.body)
  if (rule?.code) return reply(200, { error: { code: rule.code } })
  return rule && 'body' in rule ? reply(200, rule.body) : undefined
}

export const greeting = (port: number) => `
  Panel:    http://localhost:${port}
  Password: ${initialPassword}; codes that are asked for: 1234, 123456 or 12345678, by their length
  Logins, each also with a number behind it (demo7) for a fresh copy:
${Object.entries(accountKinds)
  .map(([login, meaning]) => `    ${login.padEnd(12)} ${meaning}`)
  .join('\n')}
`
