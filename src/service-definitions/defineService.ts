/**
 * A back-end service is declared once: its client class and the demo provider's contract are both inferred from the
 * declaration.
 */
import { buildQueryString, toFormBody } from './encoding'
import type { Method, RequestFunction, RequestOptions } from './request'

export interface Endpoint<Request, Reply, Received = Request> {
  method: Method
  /** `{name}` is filled from the message's field of that name. */
  path: string
  /** Where the whole message travels, path fields included; `path`: nowhere else than in the path. */
  payload: 'query' | 'body' | 'form' | 'path'
  /** Laid under every call's own options. */
  defaults?: RequestOptions
  /** Never set: keeps the three types for inference. */
  types?: [Request, Reply, Received]
}
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- the only place where endpoints of all types meet
export type Endpoints = Record<string, Endpoint<any, any, any>>
type Extras = Partial<Pick<Endpoint<unknown, unknown>, 'payload' | 'defaults'>>

/** For a read whose reply is kept nowhere: secrets, personal data, what the customer has written. */
export const confidential: Extras = { defaults: { clientCacheable: false } }

/** For a read or a check that travels as POST. */
export const asRead: Extras = { defaults: { reads: true } }

/**
 * For prices: a reply with nothing in it is no answer, and would pass for "free" or for 0 roubles. Not for what may rightly be
 * nothing, such as the balance of a new account: services leave zeros out.
 */
export const aboutMoney: Extras = { defaults: { refusesEmpty: true } }

/**
 * For a POST that does no harm when it arrives twice, such as a switch or a new name: when the reply is lost, it is sent again.
 * A method of the older panel takes `repeatable.defaults`. What is PUT or DELETE is sent again without saying so.
 */
export const repeatable = { defaults: { retry: 2 } } satisfies Extras

/**
 * For a PUT or DELETE that must not arrive twice: the second is charged again, or refused although the first was done, since a
 * code is used up or work has begun.
 */
export const unrepeatable = { defaults: { retry: 0 } } satisfies Extras

/** What is left of a message's types after a trip through path, query or form. */
export type Texts<T> = { [K in keyof T]: NonNullable<T[K]> extends infer V ? AsText<V> : never }
type AsText<V> = V extends readonly unknown[] ? string | string[] : V extends object ? Texts<V> : string

// Written out one by one: bundlers honour the annotation on a function, not on a call's result.
/* @__NO_SIDE_EFFECTS__ */
export const get = <Q, A>(path: string, extras?: Extras): Endpoint<Q, A, Texts<Q>> => ({
  method: 'GET',
  path,
  payload: 'query',
  ...extras,
})
/* @__NO_SIDE_EFFECTS__ */
export const del = <Q, A>(path: string, extras?: Extras): Endpoint<Q, A, Texts<Q>> => ({
  method: 'DELETE',
  path,
  payload: 'query',
  ...extras,
})
/* @__NO_SIDE_EFFECTS__ */
export const post = <Q, A>(path: string, extras?: Extras): Endpoint<Q, A> => ({
  method: 'POST',
  path,
  payload: 'body',
  ...extras,
})
/* @__NO_SIDE_EFFECTS__ */
export const put = <Q, A>(path: string, extras?: Extras): Endpoint<Q, A> => ({
  method: 'PUT',
  path,
  payload: 'body',
  ...extras,
})
/* @__NO_SIDE_EFFECTS__ */
export const patch = <Q, A>(path: string, extras?: Extras): Endpoint<Q, A> => ({
  method: 'PATCH',
  path,
  payload: 'body',
  ...extras,
})
/** A method of the older panel: `panel('main', 'get_customer')` posts a form to `/main?ajaxj&method=ajaxj_get_customer`. */
/* @__NO_SIDE_EFFECTS__ */
export const panel = <Q, A>(section: string, name: string, defaults?: RequestOptions): Endpoint<Q, A, Texts<Q>> => ({
  method: 'POST',
  path: `/${section}?ajaxj&method=ajaxj_${name}`,
  payload: 'form',
  defaults,
})

export type Message<E> = E extends Endpoint<infer Request, unknown, unknown> ? Request : never
export type Reply<E> = E extends Endpoint<never, infer Answer, never> ? Answer : never

export type ServiceClass<E extends Endpoints> = {
  new (request: RequestFunction): {
    [M in keyof E]: E[M] extends Endpoint<infer Request, infer Answer, infer _>
      ? (message?: Request, options?: RequestOptions) => Promise<Answer>
      : never
  }
  readonly serviceName: string
  readonly isLegacy: boolean
  readonly endpoints: E
} & { readonly [M in keyof E & string as `${M}CacheKey`]: string }

/* @__NO_SIDE_EFFECTS__ */
export function defineService<E extends Endpoints>(serviceName: string, endpoints: E) {
  class Service {
    static serviceName = serviceName
    /** Services of the older panel are named `legacy.<Name>ServiceHttpClient` and answer on its origin. */
    static isLegacy = serviceName.startsWith('legacy.')
    static endpoints = endpoints
    request: RequestFunction
    constructor(request: RequestFunction) {
      this.request = request
    }
  }
  for (const [name, { method, path, payload, defaults }] of Object.entries(endpoints)) {
    const extraCacheKey = `${serviceName}.${name}`
    Object.assign(Service, { [`${name}CacheKey`]: extraCacheKey })
    Object.assign(Service.prototype, {
      [name](this: Service, message: Record<string, unknown> = {}, options?: RequestOptions) {
        const url = fillPath(path, message) + (payload === 'query' ? buildQueryString(message) : '')
        const body = payload === 'body' ? message : payload === 'form' ? toForm(message) : undefined
        return this.request(url, body, { method, extraCacheKey, pathTemplate: path, ...defaults, ...options })
      },
    })
  }
  return Service as unknown as ServiceClass<E>
}

/** Some callers of the older panel bring the form ready made. */
const toForm = (message: unknown) => (typeof message === 'string' ? message : toFormBody(message))

/** A value can never change which endpoint is called. */
function fillPath(path: string, message: Record<string, unknown>) {
  return path.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = String(message[name] ?? '')
    if (value === '' || value === '.' || value === '..') throw new Error(`${path}: "${value}" cannot stand for ${name}`)
    return encodeURIComponent(value).replaceAll('%40', '@').replaceAll('%3A', ':') // mailboxes, IPv6 addresses
  })
}

/** An enumeration whose values are their own names. */
/* @__NO_SIDE_EFFECTS__ */
export const names = <const N extends readonly string[]>(...all: N) =>
  Object.fromEntries(all.map((name) => [name, name])) as { readonly [K in N[number]]: K }

/** The message of a method that asks for nothing. */
export type Empty = Record<string, never>

/** The usual shape of an expected refusal inside a reply. */
export interface Refusal<Code extends string> {
  code: Code
  message?: string
}
