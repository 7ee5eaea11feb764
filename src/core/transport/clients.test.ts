import { createPinia, setActivePinia } from 'pinia'
import { firstValueFrom } from 'rxjs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { InfoServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import { defineService, get } from '@/service-definitions/defineService'
import { TicketServiceHttpClient } from '@/service-definitions/helpdesk.v1'
import { CustomerServiceHttpClient } from '@/service-definitions/main.legacy'
import { ManageServiceHttpClient } from '@/service-definitions/twofa.v1'
import { appConstants } from '../constants'
import { GlobalErrorHandler } from '../errors/errorHandler'
import { connect } from '../ports'
import { writeCookie } from '../storage/cookies'
import { clearApiCache, configureApiClient } from './apiConfig'
import { createServiceClient, HttpClientRegistry } from './clients'

const server = vi.fn<(request: Request) => Response>()
const refreshToken = vi.fn()
const signIn = (token: string) => writeCookie(appConstants.JWT_COOKIE_KEY, token)
const countCalls = () => Response.json({ call: server.mock.calls.length })

beforeEach(async () => {
  vi.resetAllMocks()
  vi.stubGlobal('fetch', async (request: Request) => server(request))
  setActivePinia(createPinia())
  configureApiClient()
  connect({ refreshToken })
  await signIn('token')
  await clearApiCache()
})
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['/v1/a', true],
  ['https://elsewhere.test/v1/a', false],
  ['//elsewhere.test/v1/a', false],
])('%s has a part in the session: %s', async (url, isOwn) => {
  server.mockReturnValueOnce(Response.json({}, { headers: { 'x-jwt-need-refresh': '1' } }))
  await createServiceClient(url, { method: 'POST' })
  expect(server.mock.lastCall![0].headers.get('authorization')).toBe(isOwn ? 'Bearer token' : null)
  expect(refreshToken).toHaveBeenCalledTimes(isOwn ? 1 : 0)
  for (const status of [401, 403]) {
    server.mockReturnValueOnce(Response.json({}, { status }))
    const error = await createServiceClient(url).catch((reason: unknown) => reason)
    expect(error).toMatchObject({ status })
    expect(GlobalErrorHandler.isThrowable(error)).toBe(isOwn)
  }
})

test('an error names the path without its values', async () => {
  const Service = defineService('test.Service', { find: get<{ token: string }, object>('/v1/thing/{token}') })
  server.mockImplementation(() => Response.json({}, { status: 400 }))
  const failure = { path: '/v1/thing/{token}' }
  await expect(createServiceClient(Service).find({ token: 'x' })).rejects.toMatchObject(failure)
  const stream = HttpClientRegistry.getClient(Service).find({ token: 'x' })
  await expect(firstValueFrom(stream)).rejects.toMatchObject(failure)
})

test('the older panel is sent no token, yet its kept replies answer their own session alone', async () => {
  server.mockImplementation(countCalls)
  const ask = () => createServiceClient(CustomerServiceHttpClient).getCustomer({}, { backgroundInvalidateCache: false })
  expect([await ask(), await ask()]).toEqual([{ call: 1 }, { call: 1 }])
  await signIn('another')
  expect(await ask()).toEqual({ call: 2 })
})

test.each([
  ['the secret of an authenticator', () => createServiceClient(ManageServiceHttpClient).generateTotpConfig()],
  ['recovery codes', () => createServiceClient(ManageServiceHttpClient).getBackupCodes()],
  ['passport data', () => createServiceClient(InfoServiceHttpClient).getInfo()],
  ['a ticket', () => createServiceClient(TicketServiceHttpClient).get({ id: 1 })],
  ['all tickets', () => createServiceClient(TicketServiceHttpClient).getList()],
  ['unread tickets', () => createServiceClient(TicketServiceHttpClient).getUnread()],
])('kept nowhere: %s', async (_, ask) => {
  server.mockImplementation(countCalls)
  expect([await ask(), await ask()]).toEqual([{ call: 1 }, { call: 2 }])
})
