import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useCloudBackupStore } from './backupStore'

test('snapshots stand newest first; a new one joins them, a refused one does not', async () => {
  const snapshot = ['2026-01-02', '2026-03-01', '2026-01-02'].map((date_create, id) => ({ id: `${id}`, date_create }))
  const { answers } = await fakeBackend({ '/v1/vps/snapshot': { snapshot } })
  const store = useCloudBackupStore()
  await store.loadSnapshots()
  answers['/v1/vps/snapshot'] = (order: unknown) => (order ? { error: { code: 'SERVICE_UNAVAILABLE' } } : { snapshot })
  await expect(store.createSnapshot('7', 'x', true)).rejects.toThrow('Создание снапшотов временно недоступно')
  answers['/v1/vps/snapshot'] = { snapshot: { id: '9', vps_id: '7' } }
  await store.createSnapshot('7', 'x', true)
  expect(store.snapshots.map(({ id }) => id)).toEqual(['1', '0', '2', '9'])
  expect(store.getSnapshotsForVps({ id: '7' }).snapshots).toHaveLength(1)
  store.reset()
  expect(store.snapshots).toEqual([])
})

test.each([
  [{ code: 'INVALID_PATH_LIST' }, 'Некорректный список файлов для скачивания'],
  [{ code: 'NEW_CODE' }, 'Не удалось создать заявку на скачивание'],
  [{}, 'Не удалось создать заявку на скачивание'],
])('a download refused with %o says so', async (error, text) => {
  await fakeBackend({ '/v1/vps-protected/backup/download-orders': { error } })
  await expect(useCloudBackupStore().createVpsBackupDownloadOrder('1')).rejects.toThrow(text)
})

test('a copy that has been dropped since is told as that', async () => {
  await fakeBackend({ '/v1/vps/a/backup/1/file': new Response('{}', { status: 404 }) })
  const order = { id: 'a', copy_id: '1', path: ['/etc'], affect_live: false }
  await expect(useCloudBackupStore().restoreFiles(order)).rejects.toThrow('больше нет')
})
