import { expect, test } from 'vitest'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient } from '@/service-definitions/vpsImageManager.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { useVpsImageStore } from './imageStore'

test('the whole list replaces a page and leaves its count; regions stand by priority', async () => {
  const { answers } = await fakeBackend({
    '/v1/image': { images: [{ id: 'a' }], total_count: 31 },
    '/v1/image/region': { regions: [{ id: 'c', priority: 2 }, { id: 'a' }, { id: 'b', priority: 1 }] },
  })
  const store = useVpsImageStore()
  await Promise.all([store.loadImagesWithFilters({ limit: 1 }), store.loadImagesRegions()])
  answers['/v1/image'] = { images: [{ id: 'a' }, { id: 'b' }], total_count: 2 }
  await store.loadImages()
  expect([store.imagesCollection.length, store.imagesTotalCount]).toEqual([2, 31])
  expect(store.imagesRegionsCollection.map(({ id }) => id)).toEqual(['a', 'b', 'c'])
})

test('a download link is asked for every time', async () => {
  let issued = 0
  await fakeBackend({ '/v1/image/a/link': () => ({ download_link_info: { link: String(++issued) } }) })
  const ask = () => createServiceClient(ManageServiceHttpClient).getDownloadLink({ id: 'a' })
  await ask()
  expect((await ask()).download_link_info?.link).toBe('2')
})

test('who gets no reply to an installation is told that the server may have been rewritten', async () => {
  await fakeBackend({ '/v1/image/a/restore': new Response('{}', { status: 504 }) })
  const server = { id: 'b', slug: 'b', display_name: 'b' }
  await expect(useVpsImageStore().restoreImage('a', server)).rejects.toThrow('мог быть установлен')
})
