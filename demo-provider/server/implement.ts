/**
 * Typed answers of the demo provider for one service; the service's definition is its routing table. A file in `packages`
 * exports them as its default, a list of whatever the functions below give:
 *
 *     export default implement(FtpServiceHttpClient, { findAll: (_, world) => ({ ftp_account: hosting(world).ftp }), … })
 */
import type { Endpoint, Endpoints, ServiceClass } from '@/service-definitions/defineService'
import type { World } from './world'

/** What a handler may need beside the message: the request as it came, and what the reply shall carry. */
export interface Call {
  headers: Record<string, string | string[] | undefined>
  query: URLSearchParams
  /** The session token of the request, empty without one. */
  token: string
  /** The body as it came, for uploads. */
  raw: Buffer
  setCookie(name: string, value: string, attributes?: string): void
  setHeader(name: string, value: string): void
  /** Ends the call with an HTTP status, as a server that refuses before its service is asked. */
  fail(status: number, body?: unknown): never
}

/** `W`: the signed-in customer's world; services open to everybody may have none. */
export type Handlers<E extends Endpoints, W = World> = {
  [M in keyof E]: E[M] extends Endpoint<infer _, infer Reply, infer Received>
    ? (request: Received, world: W, call: Call) => Reply | Promise<Reply>
    : never
}
type PanelHandler<W = World> = (form: Record<string, string>, world: W, call: Call) => unknown
type PathHandler<W = World> = (request: Record<string, unknown>, world: W, call: Call) => unknown

export interface Route {
  method: string
  /** Matches the targets that the route answers (see `targetOf`). */
  pattern: RegExp
  /** The name that test controls use: the method's cache key, or the older panel's section and method. */
  name: string
  /** Answers without a session too; the handler then gets no world. */
  open: boolean
  handle(request: Record<string, unknown>, world: World | undefined, call: Call): unknown
}

/** A path, or "/main?get_customer" for a method of the older panel. */
export function targetOf({ pathname, searchParams }: URL) {
  const panelMethod = searchParams.has('ajaxj') && searchParams.get('method')?.replace(/^ajaxj_/, '')
  return panelMethod ? `${pathname}?${panelMethod}` : pathname
}

const patternOf = (path: string) => {
  const target = decodeURI(targetOf(new URL(path, 'http://localhost')))
  return new RegExp(`^${target.replace(/[.+?*]/g, '\\$&').replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`)
}

const routes = (service: ServiceClass<Endpoints>, handlers: Record<string, unknown>, open: boolean): Route[] =>
  Object.entries(service.endpoints).map(([name, { method, path }]) => ({
    open,
    method,
    name: `${service.serviceName}.${name}`,
    pattern: patternOf(path),
    handle: handlers[name] as Route['handle'],
  }))

/** A service for signed-in customers. */
export const implement = <E extends Endpoints>(service: ServiceClass<E>, handlers: Handlers<NoInfer<E>>) =>
  routes(service as never, handlers, false)

/** A service that answers without a session too. */
export const implementOpen = <E extends Endpoints>(
  service: ServiceClass<E>,
  handlers: Handlers<NoInfer<E>, World | undefined>,
) => routes(service as never, handlers, true)

const panelRoutes = (section: string, methods: Record<string, unknown>, open: boolean): Route[] =>
  Object.entries(methods).map(([name, handle]) => ({
    open,
    method: 'POST',
    name: `${section}.${name}`,
    pattern: new RegExp(`^/${section}\\?${name}$`),
    handle: handle as Route['handle'],
  }))

/** Methods of the older panel that the panel calls by address, without a service class. */
export const implementPanel = (section: string, methods: Record<string, PanelHandler>) =>
  panelRoutes(section, methods, false)
export const implementOpenPanel = (section: string, methods: Record<string, PanelHandler<World | undefined>>) =>
  panelRoutes(section, methods, true)

/** Any other address that the provider answers itself: an upload target, a gateway's page. */
export const implementPath = (method: string, path: string, handle: PathHandler): Route[] => [
  { open: false, method, name: `${method} ${path}`, pattern: patternOf(path), handle: handle as Route['handle'] },
]
export const implementOpenPath = (method: string, path: string, handle: PathHandler<World | undefined>): Route[] => [
  { open: true, method, name: `${method} ${path}`, pattern: patternOf(path), handle: handle as Route['handle'] },
]

/** The reply by which most services say no. */
export const refuse = <const Code extends string>(code: Code) => ({ error: { code } })
