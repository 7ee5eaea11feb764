import { firstValueFrom } from 'rxjs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AjaxJClientRequestError } from '../errors/errors'
import { setNativeBridge, type NativeBridge } from '../native/native'
import { MainService } from './mainService'
import { forever, getStorageItem, setStorageItem } from '../storage/storage'

const server = vi.fn<(request: Request) => Promise<Response>>()
const service = new MainService()

beforeEach(() => vi.stubGlobal('fetch', server))
afterEach(() => {
  vi.unstubAllGlobals()
  setNativeBridge(undefined)
})

const remember = () => setStorageItem('order', 'by name', undefined, { lifetime: forever })

test('what is stored belongs to one session of the older panel', async () => {
  await remember()
  server.mockResolvedValueOnce(Response.json({ sessionId: 's1' }))
  await firstValueFrom(service.createNewSession())
  expect(await getStorageItem('order')).toBeNull()

  await remember()
  document.cookie = `${MainService.COOKIE_KEY}=s1`
  await service.refreshSession()
  expect(await getStorageItem('order')).toBe('by name')
  document.cookie = `${MainService.COOKIE_KEY}=s2`
  await service.refreshSession()
  expect(await getStorageItem('order')).toBeNull()

  await remember()
  document.cookie = `${MainService.COOKIE_KEY}=; max-age=0`
  setNativeBridge({ platform: 'ios' } as NativeBridge)
  await service.refreshSession()
  expect(await getStorageItem('order')).toBe('by name')
  setNativeBridge(undefined)
  await service.refreshSession()
  expect(await getStorageItem('order')).toBeNull()
})

test('refusals of the older panel', async () => {
  for (const error_code of [0, null]) {
    server.mockImplementation(async () => Response.json({ error_code }))
    await expect(firstValueFrom(service.createNewSession())).rejects.toBeInstanceOf(AjaxJClientRequestError)
  }
  server.mockImplementation(async () => Response.json({ success: false, error: { code: 'X' }, host: 'h' }))
  await expect(firstValueFrom(service.promoTrack('sale'))).rejects.toMatchObject({ code: 'X' })
  await expect(firstValueFrom(service.initTerminalSession())).rejects.toThrow()
})
