import { afterEach, expect, test, vi } from 'vitest'
import { useAuthStore } from '@/session/auth'
import { fakeBackend } from '@/session/fakeBackend'
import { showNotification } from '@/uikit/feedback/notifications'
import { fillCompletionText, shortenAddress, toCmsCatalogItem } from './cmsModel'
import { useCmsStore } from './cmsStore'
import { adminPasswordRules } from './install/installRules'

vi.mock('@/uikit/feedback/notifications')
afterEach(() => void vi.useRealTimers())

test('the completion text shows its values as they are, and as text', () => {
  const settings = { dbname: { value: '<i>$3' }, dbpassword: { value: 'a$&b' } }
  expect(fillCompletionText('$1|$2|$3', settings)).toBe('|&lt;i&gt;$3|a$&amp;b')
})

test('settings stand in the order of their ids, unknown ones are dropped', () => {
  const catalog = { settings: { 2: { name: 'two' }, 10: { name: 'ten' } } }
  const { settings } = toCmsCatalogItem({ name: 'x', settings: ['10', '2', '7'] }, catalog)
  expect(settings).toEqual([{ name: 'two' }, { name: 'ten' }])
})

test('an address is shortened from 25 characters on', () => {
  expect(shortenAddress('a'.repeat(24))).toHaveLength(24)
  expect(shortenAddress('abcdefghijklmnopqrstuvwxy')).toBe('abcdefghijklmn...pqrstuvwxy')
})

test.each([
  ['wordpress', 'a\\b+[]{}', true],
  ['wordpress', 'abcdefg', false],
  ['wordpress', 'abcdefg\\', false],
  ['wordpress', 'abcd efg', false],
  ['wordpress', 'a'.repeat(33), false],
  ['opencart', 'a'.repeat(21), false],
  ['phpbb', 'abcdef', true],
  ['phpshop', 'abcdefg+', false],
])('%s takes the password %s: %s', (cms, password, isTaken) => {
  expect(adminPasswordRules(cms).validate(password) === true).toBe(isTaken)
})

async function startInstalling() {
  const list = (status: string) => ({ installed: [{ id: 1, site_id: 2, cms: { name_display: 'Shop' }, status }] })
  const backend = await fakeBackend({ 'cms.get_sites_cms': list('installing') })
  await useAuthStore().setToken('token')
  vi.mocked(showNotification).mockClear()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const store = useCmsStore()
  await store.getCmsSites()
  backend.answers['cms.get_sites_cms'] = list('error')
  return store
}

test('a running installation is watched, and its end is told once', async () => {
  await startInstalling()
  await vi.advanceTimersByTimeAsync(20_000)
  await vi.waitFor(() =>
    expect(showNotification).toHaveBeenCalledExactlyOnceWith({
      type: 'error',
      message: 'Во время установки Shop произошла ошибка',
    }),
  )
})

test('the watch ends when the customer leaves', async () => {
  const store = await startInstalling()
  store.reset()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(store.installedCmsSites).toEqual([])
})

test('an empty reply neither allows to overwrite a directory nor tells whether an installation runs', async () => {
  const reply = new Response('')
  const { answers } = await fakeBackend({
    'cms.check_site_files': () => reply.clone(),
    'cms.cms_install': () => reply.clone(),
    'cms.get_sites_cms': { installed: [{ id: 1, site_id: 2, status: 'installing' }] },
  })
  const store = useCmsStore()
  await expect(store.checkSiteFiles('2')).rejects.toThrow()
  const form = { siteId: '2' } as Parameters<typeof store.installCms>[0]
  await expect(store.installCms(form)).resolves.toBeTruthy()
  answers['cms.get_sites_cms'] = { installed: [] }
  await expect(store.installCms(form)).rejects.toThrow('мог быть принят')
})
