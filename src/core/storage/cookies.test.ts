import { expect, it, vi } from 'vitest'
import { deleteCookie, readAllCookies, readCookie, sharedDomain, writeCookie } from './cookies'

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
  await writeCookie('a', 'b', 365, { domain: '.zorun.example', secure: true, sameSite: 'Lax' })
  expect(written).toHaveBeenCalledWith('a=b; path=/; max-age=31536000; domain=.zorun.example; secure; samesite=Lax')
})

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
