import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useEntityAvatar } from './useEntityAvatar'

test('30 pictures cost one request, whose reply leaves alone a picture that was changed meanwhile', async () => {
  const servers = Array.from({ length: 30 }, (_, index) => ({ type: 'VPS' as const, id: `s${index}` }))
  const avatars = servers.slice(0, 2).map((entity) => ({ entity, avatar: { url: 'old.png' } }))
  const { requests } = await fakeBackend({ '/v1/upload/entity-avatar/list': { avatars } })
  const store = useEntityAvatar()
  const before = requests.length

  await store.loadAvatars([{ type: 'VPS', id: '' }])
  const loading = store.loadAvatars(servers)
  store.setAvatar('VPS', 's1', 'new.png')
  await Promise.all([loading, ...servers.map(store.requestAvatar)])

  expect(['s0', 's1', 's2', 'other'].map((id) => store.getAvatarOverride('VPS', id))).toEqual([
    'old.png',
    'new.png',
    '',
    undefined,
  ])
  expect(requests.length - before).toBe(1)
})
