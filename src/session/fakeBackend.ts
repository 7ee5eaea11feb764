import { createPinia, setActivePinia } from 'pinia'
import { vi } from 'vitest'
import { clearApiCache, configureApiClient } from '@/core/transport/apiConfig'

type Answer = unknown | ((body: unknown) => unknown)

/**
 * For unit tests: fresh stores and a back end that answers by path ("/v1/auth") or, for the older panel, by method
 * ("main.get_customer"). A function gets the request's body; what it throws cuts the connection, a Response goes out as
 * it is.
 */
export async function fakeBackend(answers: Record<string, Answer>) {
  ;(window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL('https://cp.zorun.example/sites')
  const requests: { name: string; body: unknown; headers: Headers }[] = []
  vi.stubGlobal('fetch', async (request: Request) => {
    const { pathname, searchParams } = new URL(request.url)
    const method = searchParams.get('method')?.replace('ajaxj_', '')
    const name = method ? `${pathname.slice(1)}.${method}` : pathname
    const text = await request.clone().text()
    const body = method ? Object.fromEntries(new URLSearchParams(text)) : text && JSON.parse(text)
    requests.push({ name, body, headers: request.headers })
    const answer = answers[name]
    const reply = await (typeof answer === 'function' ? answer(body) : answer)
    return reply instanceof Response ? reply : Response.json(reply ?? {})
  })
  setActivePinia(createPinia())
  configureApiClient()
  await clearApiCache()
  return {
    answers,
    requests,
    count: (name: string) => requests.filter((request) => request.name === name).length,
  }
}
