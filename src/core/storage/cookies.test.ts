import { afterEach, expect, it, vi } from 'vitest'
import {
  deleteCookie,
  isLocalHttp,
  keepsCookie,
  readAllCookies,
  readCookie,
  sharedDomain,
  writeCookie,
} from './cookies'

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

it('gives texts and records back as they were written', async () => {
  for (const value of ['a=b; c', '12', 'тест', ['b-1'], { until: 5 }, '[damaged']) {
    await writeCookie('--zorun-x', value)
    expect(await readCookie('--zorun-x')).toEqual(value)
  }
  document.cookie = 'foreign=100%; path=/'
  expect(readAllCookies().get('foreign')).toBe('100%')
  await deleteCookie('--zorun-x')
  expect(await readCookie('--zorun-x')).toBe('')
})

it('writes the attributes that a browser expects', async () => {
  const written = vi.spyOn(document, 'cookie', 'set')
  vi.stubGlobal('location', new URL('https://cp.zorun.example'))
  await writeCookie('a', 'b', 365, { domain: '.zorun.example', secure: true, sameSite: 'Lax' })
  expect(written).toHaveBeenCalledWith('a=b; path=/; max-age=31536000; domain=.zorun.example; secure; samesite=Lax')

  vi.stubGlobal('location', new URL('capacitor://cp.zorun.example')) // an iPhone's app
  await writeCookie('a', 'b', undefined, { secure: true })
  expect(written).toHaveBeenLastCalledWith('a=b; path=/')
})

it('tells whether the browser keeps a cookie', async () => {
  const refusal = vi.spyOn(document, 'cookie', 'set').mockImplementation(() => {})
  expect(await keepsCookie({ secure: true })).toBe(false)
  refusal.mockRestore()
  expect(await keepsCookie({ secure: true })).toBe(true)
})

it.each([
  ['http://localhost:3000', true],
  ['http://127.0.0.1', true],
  ['http://[::1]:3000', true],
  ['https://localhost', false],
  ['http://localhost.example', false],
  ['http://192.168.0.2', false],
])('%s never crosses a network: %s', (address, isLocal) => expect(isLocalHttp(new URL(address) as never)).toBe(isLocal))

it('keeps a cookie for the host alone where the browser refuses its domain', async () => {
  await writeCookie('session', 'x', 1, { domain: '.com.ua' })
  expect(await readCookie('session')).toBe('x')
  await deleteCookie('session', '.com.ua')
  expect(await readCookie('session')).toBe('')
})

it.each([
  ['cp.zorun.example', '.zorun.example'],
  ['localhost', undefined],
  ['127.0.0.1', undefined],
])('shares cookies of %s with %s', (host, domain) => expect(sharedDomain(host)).toBe(domain))
