// @vitest-environment node
import { firstValueFrom } from 'rxjs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isAbortError } from '../errors/errors'
import { connect } from '../ports'
import { setApiClientConfig } from './apiSettings'
import { ObservableHttpClient } from './streams'

const server = vi.fn<(request: Request) => Promise<Response>>()
const client = new ObservableHttpClient()

beforeEach(() => {
  server.mockReset()
  vi.stubGlobal('fetch', server)
  vi.stubGlobal('location', new URL('https://panel.test'))
  setApiClientConfig({ apiOrigin: 'https://api.test' })
})
afterEach(() => vi.unstubAllGlobals())

test('nothing is sent before somebody subscribes; leaving cancels', async () => {
  // Never settles, so only leaving can end the stream.
  server.mockReturnValue(new Promise(() => {}))
  const stream = client.get('/v1/a', { share: true })
  expect(server).not.toHaveBeenCalled()
  const seen = vi.fn()
  const subscriptions = [stream, client.get('/v1/a', { share: true })].map((one) =>
    one.subscribe({ next: seen, error: seen, complete: seen }),
  )
  // `#send` is async, so the request may leave later than the subscription; two subscribers still
  // make one request.
  await vi.waitFor(() => expect(server).toHaveBeenCalledTimes(1))
  // `share` lets go of the source when the second one leaves: that aborts the signal and takes the
  // entry out of `requests`.
  subscriptions.forEach((one) => one.unsubscribe())
  expect(server.mock.calls[0]![0].signal.aborted).toBe(true)
  expect(client.requests.size).toBe(0)
  expect(seen).not.toHaveBeenCalled()
})

test('only a reading request is sent again, and only after a failure of the network', async () => {
  const retryStrategyParams = { retryTimeout: 1 }
  server.mockRejectedValue(new TypeError('Failed to fetch'))
  const failure = { name: 'NetworkRequestError', statusCode: 1101 }
  await expect(firstValueFrom(client.get('/v1/a', { retryStrategyParams }))).rejects.toMatchObject(failure)
  // The default of 3 attempts counts the first one.
  expect(server).toHaveBeenCalledTimes(3)
  // `post` sets no `retry`, so the parameters alone repeat nothing: 3 + 1 = 4.
  await expect(firstValueFrom(client.post('/v1/a', {}, { retryStrategyParams }))).rejects.toMatchObject(failure)
  expect(server).toHaveBeenCalledTimes(4)
  // The server did answer here, so the `get` isn't repeated: 4 + 1 = 5.
  server.mockResolvedValue(new Response('', { status: 500 }))
  await expect(firstValueFrom(client.get('/v1/a', { retryStrategyParams }))).rejects.toMatchObject({
    statusCode: 500,
    message: 'Что-то пошло не так... Попробуйте повторить позже',
  })
  expect(server).toHaveBeenCalledTimes(5)
})

test('no answer reaches the page once the customer has left: it would be told to the next one', async () => {
  const listeners = new Set<() => void>()
  const onCustomerLeft = (listener: () => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  connect({ onCustomerLeft })
  // The customer leaves while the request is on its way: the listeners run inside `fetch`, before
  // it gives its answer.
  const leaveAndAnswer = (answer: Response) => async () => {
    listeners.forEach((listener) => listener())
    return answer
  }
  // Neither a success nor a 401 may get through; both end as a cancellation.
  for (const answer of [Response.json({ done: true }), new Response('', { status: 401 })]) {
    server.mockImplementationOnce(leaveAndAnswer(answer))
    const reply = firstValueFrom(client.post('/v1/a', {}))
    expect(isAbortError(await reply.catch((error: unknown) => error))).toBe(true)
  }
  // Both requests took their listeners away again when they ended.
  expect(listeners.size).toBe(0)
  // Later requests get a port that registers nothing, not this test's set.
  connect({ onCustomerLeft: () => () => {} })
})
