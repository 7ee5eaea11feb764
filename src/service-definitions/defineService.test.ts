/*
 * Checks how declared endpoints become calls, and how a message is written out as text. A client
 * is built over a mock in place of the real request function, so nothing reaches a network and
 * each test reads the arguments that the mock received last. The table at the end calls the two
 * encoders directly, without a client.
 */
import { describe, expect, test, vi } from 'vitest'
import { defineService, del, get, panel, post } from './defineService'
import { buildQueryString, toFormBody } from './encoding'

const Service = defineService('zorun.test.v1.thing.ThingServiceHttpClient', {
  find: get<object, object>('/v1/thing/{id}'),
  secret: get<object, object>('/v1/thing/secret', { defaults: { clientCacheable: false } }),
  create: post<object, object>('/v1/thing'),
  remove: del<object, object>('/v1/thing/{id}'),
  older: panel<object, object>('main', 'get_thing'),
})

describe('a service client', () => {
  const request = vi.fn()
  const client = new Service(request)
  // A function, so that it reads the latest call afresh: URL, body, options, in that order.
  const sent = () => request.mock.lastCall

  test('sends the message whole, path fields included', () => {
    client.find({ id: 7, only: ['a', 'b'] })
    expect(sent()?.slice(0, 2)).toEqual(['/v1/thing/7?id=7&only=a&only=b', undefined])
    client.create({ name: 'x' })
    expect(sent()?.slice(0, 2)).toEqual(['/v1/thing', { name: 'x' }])
    client.older({ id: 7 })
    expect(sent()?.slice(0, 2)).toEqual(['/main?ajaxj&method=ajaxj_get_thing', 'id=7'])
  })

  test('lets the caller override the defaults of a method', () => {
    client.secret()
    expect(sent()?.[2]).toMatchObject({ method: 'GET', clientCacheable: false, extraCacheKey: Service.secretCacheKey })
    // The caller's options are spread after the declared defaults, so the later value wins.
    client.secret({}, { clientCacheable: true })
    expect(sent()?.[2]).toMatchObject({ clientCacheable: true })
  })

  test('never lets a value choose another endpoint', () => {
    client.remove({ id: '../user/1?x#y' })
    expect(sent()?.[0]).toMatch(/^\/v1\/thing\/\.\.%2Fuser%2F1%3Fx%23y\?/)
    // The percent sign is encoded first, so "%40" in a value becomes "%2540" and isn't turned into
    // "@" with the real ones.
    client.remove({ id: 'me@a.example:2001:db8::1%40' })
    expect(sent()?.[0]).toMatch(/^\/v1\/thing\/me@a\.example:2001:db8::1%2540\?/)
    // The throw comes while the path is filled, before any promise exists, hence toThrow and not a
    // rejection.
    for (const id of ['', '.', '..', undefined, null]) expect(() => client.remove({ id })).toThrow()
  })
})

// A null at the top level is dropped, a nested one stays as an empty value. Lists repeat the name
// in a query but are indexed in a form.
test.each([
  [{}, '', ''],
  [{ a: null, b: undefined, c: { d: null } }, '?c.d=', 'c%5Bd%5D='],
  [{ ids: [1, 2], on: false }, '?ids=1&ids=2&on=false', 'ids%5B0%5D=1&ids%5B1%5D=2&on=false'],
  [
    { range: { from: new Date(0) } },
    '?range.from=1970-01-01T00%3A00%3A00.000Z',
    'range%5Bfrom%5D=1970-01-01T00%3A00%3A00.000Z',
  ],
  [{ text: "a b&c=(*)'" }, "?text=a%20b%26c%3D(*)'", "text=a%20b%26c%3D(*)'"],
])('%o travels in a query and in a form', (record, query, form) => {
  expect(buildQueryString(record)).toBe(query)
  expect(toFormBody(record)).toBe(form)
})
