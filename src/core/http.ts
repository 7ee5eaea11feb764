/** The one place that talks to the network: both request clients send through it and fail with the same errors. */
import ky, { HTTPError } from 'ky'
import type { RequestOptions } from '@/service-definitions/request'
import {
  CommonRequestError,
  ForbiddenRequestError,
  NetworkRequestError,
  RequestError,
  UnauthorizedRequestError,
} from './errors'

export interface HttpCall extends Pick<RequestOptions, 'signal' | 'timeout' | 'credentials' | 'responseType'> {
  method: string
  url: string
  headers: Headers
  body?: unknown
  /** Attempts after the first one. */
  retries?: number
  retryDelay?: number
  /** Digest of the session token, for the errors. */
  session?: string
}

export interface HttpReply {
  response: Response
  data: unknown
}

export const headersOf = (response: Response) => Object.fromEntries(response.headers)

/** The later headers win, whatever the case of their names; an absent or null one removes the earlier. */
export function mergeHeaders(...sets: (RequestOptions['headers'] | undefined)[]) {
  const merged = new Headers()
  for (const set of sets)
    for (const [name, value] of Object.entries(set ?? {}))
      if (value == null) merged.delete(name)
      else merged.set(name, value)
  return merged
}

export async function send(call: HttpCall): Promise<HttpReply> {
  const { method, url, signal, credentials, responseType, retries = 0, retryDelay = 1000, timeout = false } = call
  const headers = new Headers(call.headers)
  const body = encodeBody(call.body, headers)
  try {
    const response = await ky(url, {
      method,
      headers,
      body,
      signal,
      credentials,
      timeout,
      retry: {
        limit: retries,
        methods: [method.toLowerCase()],
        statusCodes: [502, 503, 504],
        afterStatusCodes: [], // a server that names an hour must not hold the customer for one
        delay: () => retryDelay,
      },
    })
    return { response, data: await readBody(response, responseType) }
  } catch (error) {
    throw toRequestError(error, call)
  }
}

function encodeBody(body: unknown, headers: Headers): BodyInit | undefined {
  if (body == null) return undefined
  const isPlain =
    typeof body === 'object' && [Object.prototype, Array.prototype, null].includes(Object.getPrototypeOf(body))
  if (!isPlain) return body as BodyInit
  if (!headers.has('content-type')) headers.set('content-type', 'application/json')
  return JSON.stringify(body)
}

async function readBody(response: Response, type?: RequestOptions['responseType']) {
  if (type === 'blob' || type === 'arrayBuffer') return response[type]()
  const format = response.headers.get('content-type') ?? ''
  if (!type && format && !/text|json|xml|javascript/.test(format)) return response.blob()
  const text = await response.text()
  if (type === 'text') return text
  if (!text) return undefined
  if (format.includes('json')) return JSON.parse(text) as unknown
  try {
    // Some endpoints of the older panel call their JSON a page.
    return /^\s*[[{]/.test(text) ? (JSON.parse(text) as unknown) : text
  } catch {
    return text
  }
}

/** The older panel's method is part of what was asked; all other queries may hold what the customer typed. */
function pathOf(url: string) {
  const { pathname, searchParams } = new URL(url, globalThis.location?.href)
  return [pathname, searchParams.has('ajaxj') && searchParams.get('method')].filter(Boolean).join(' ')
}

export function toRequestError(error: unknown, { url, session }: Pick<HttpCall, 'url' | 'session'>): RequestError {
  const parts = { path: pathOf(url), session }
  if (error instanceof HTTPError) {
    // Without `cause`: the client's own error holds the request with its token and body.
    const { status, statusText } = error.response
    const reply = { status, statusText, headers: headersOf(error.response), data: error.data as unknown }
    if (status === 401) return new UnauthorizedRequestError({ ...parts, reply })
    if (status === 403) return new ForbiddenRequestError({ ...parts, reply })
    return new CommonRequestError({ ...parts, reply })
  }
  const { name, message, cause } = error as Error
  if (name === 'AbortError') return new RequestError({ ...parts, message, cause: error })
  if (name === 'TimeoutError') return new CommonRequestError({ ...parts, message, statusCode: 504 })
  if (name === 'SyntaxError') return new CommonRequestError(parts) // its message quotes the reply
  return new NetworkRequestError({ ...parts, cause: name === 'NetworkError' ? cause : error })
}
