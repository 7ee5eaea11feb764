import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { deleteCookie, readCookie, writeCookie } from './cookies'
import { useTabStore } from './tabs'

const cookie = '_master_tab_uuid'
/** Two tabs of one browser: a page hears its own storage events here, as it would another tab's. */
const openTab = () => useTabStore(createPinia())
const announce = (key: string, newValue: string) => window.dispatchEvent(new StorageEvent('storage', { key, newValue }))

beforeEach(() => void setActivePinia(createPinia()))

it('makes the tab in use the master and releases the role', async () => {
  const first = openTab()
  expect(await first.currentTabIsMaster()).toBe(true)
  const second = openTab()
  expect([await first.currentTabIsMaster(), await second.currentTabIsMaster()]).toEqual([false, true])
  await writeCookie(cookie, 'of the window beside this one')
  window.dispatchEvent(new Event('focus'))
  expect(await second.currentTabIsMaster()).toBe(true)
  window.dispatchEvent(new Event('pagehide'))
  expect(await readCookie(cookie)).toBe('')
})

it('follows events of the master alone', async () => {
  const tab = openTab()
  const heard = vi.fn()
  const heardAsMaster = vi.fn()
  tab.subscribe('AuthService', heard)
  tab.subscribeAsMaster('AuthService', heardAsMaster)
  const [key, entry] = ['TabService_sync', JSON.stringify({ value: '{"name":"AuthService","data":1}' })]

  announce(key, entry)
  expect(heard).not.toHaveBeenCalled()
  await deleteCookie(cookie)
  announce(key, entry)
  expect([heard.mock.calls, heardAsMaster.mock.calls]).toEqual([[[1]], [[1]]])

  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  announce(key, '{"value":"{damaged"}')
  expect(heard).toHaveBeenCalledTimes(1)
  expect(logged).toHaveBeenCalled()

  announce('TabService_unload_master_tab', '{}')
  expect(await readCookie(cookie)).not.toBe('')
})
