import { describe, expect, it } from 'vitest'
import type { BackupJob } from '@/service-definitions/backup.legacy'
import { fakeBackend } from '@/session/fakeBackend'
import { useBackupStore } from './backupStore'
import { toOrder, useBackupOrder } from './contents/backupJobs'
import { isEntry, toFileRows } from './contents/rows'
import { toHistoryOrder } from './history/historyOrders'
import { manualOptions, toManualCopyView } from './manual/manualCopies'
import { automaticOptions, Half, uniqueRestorePoints } from './restorePoints'
import { usePointChoice } from './usePointChoice'

const point = (backup_id: number, date = '01.03.2025 04:10', special_tag = '') => ({ backup_id, date, special_tag })

describe('restore points', () => {
  it.each([[[12, 9, 10]], [[9, 12, 10]]])('keeps the lowest of a tag and all without one: %j', (tagged) => {
    const points = [point(3), ...tagged.map((id) => point(id, undefined, 'a')), point(20)]
    expect(uniqueRestorePoints(points).map(({ backup_id }) => backup_id)).toEqual([20, 9, 3])
  })

  it('offers the automatic ones by time, then by number', () => {
    const points = [point(7), point(50, 'soon'), point(9), point(2, '02.03.2025 01:00'), point(30, '28.02.2025 23:59')]
    expect(automaticOptions([...points, point(60, undefined, 'a')]).map(({ id }) => id)).toEqual([2, 9, 7, 30, 50])
  })

  it('takes the other half along to the point of the same day and tag, where there is one', async () => {
    const file = [point(1), point(2, '02.03.2025 04:10')]
    const mysql = [point(11, '01.03.2025 05:30'), point(12, '02.03.2025 05:30', 'a')]
    await fakeBackend({ 'backup.get_dates': { dates: { file, mysql } } })
    await useBackupStore().getBackupCopies()
    const choice = usePointChoice(0)
    const after = (id: number) => (choice.choose(id), [choice.fileId, choice.databaseId])

    expect([after(1), after(2)]).toEqual([
      [1, 11],
      [2, 11],
    ])
    choice.half = Half.Databases
    expect([after(11), after(0)]).toEqual([
      [1, 11],
      [0, 0],
    ])
  })
})

describe('the store', () => {
  it('keeps a list that the reply lacks, and nothing of a customer who has left', async () => {
    const { answers } = await fakeBackend({
      'backup.get_dates': { dates: { file: [point(1)], mysql: [point(2)] } },
      'backup.get_backup_manual_list': [{ id: 1, status: 'created' }],
    })
    const store = useBackupStore()
    await Promise.all([store.getBackupCopies(), store.getBackupOnDemandList()])
    answers['backup.get_dates'] = { dates: { file: [{ ...point(3), backup_id: '3' }] } }
    await store.getBackupCopies()
    expect([store.backupFilesUnique, store.backupDatabasesUnique]).toEqual([[point(3)], [point(2)]])

    store.reset()
    expect([store.backupFilesUnique, store.backupOnDemandList]).toEqual([[], []])
  })

  it('orders no second copy after one that was made while the line was down', async () => {
    const copies = [{ id: 1, status: 'created' }]
    let isOffline = false
    const cut = () => {
      throw new TypeError('connection lost')
    }
    const { count } = await fakeBackend({
      'backup.get_backup_manual_list': () => (isOffline ? cut() : copies),
      'backup.get_backup_manual_create'() {
        copies.push({ id: 2, status: 'created' })
        isOffline = true
        cut()
      },
    })
    const store = useBackupStore()
    await store.getBackupOnDemandList()
    await expect(store.createManualCopy('')).rejects.toThrow()
    isOffline = false
    await store.manualCopies.refresh()
    await expect(store.createManualCopy('')).rejects.toThrow('Прошлый запрос принят')
    expect(count('backup.get_backup_manual_create')).toBe(1)
    expect(store.backupOnDemandList.map(({ id }) => id)).toEqual([1, 2])
  })
})

it('builds full paths, and sends the point of the listing that brought them', () => {
  const items = ['.', '..', 'a b'].map((name) => ({ name }))
  const [root, below] = ['/', '/site/public_html/'].map((path) => toFileRows({ path, backup_id: 0, items }))
  expect(root!.map(({ fullPath }) => fullPath)).toEqual(['', '/', '/a b'])
  expect(below!.map(({ fullPath }) => fullPath)).toEqual(['/site/public_html', '/site', '/site/public_html/a b'])
  expect(toOrder({ files: below!.filter(isEntry) })).toEqual({ backup_id: '', paths: ['/site/public_html/a b'] })
})

it('tells of a refused restore, however the panel writes its "no"', async () => {
  await fakeBackend({
    'backup.get_backup_history': [],
    'backup.restore_backup_base': { status: 0, code: 'already_in_restore' },
  })
  const { orderRestore } = useBackupOrder({ databases: [{ id: '1', name: 'shop', backup_id: 5 }] })
  await expect(orderRestore()).rejects.toThrow('уже находятся в задании по восстановлению')
})

it('restores nothing twice unasked when the history was out of reach after a lost reply', async () => {
  const jobs: object[] = []
  let isOffline = false
  const cut = () => {
    throw new TypeError('connection lost')
  }
  const { count } = await fakeBackend({
    'backup.get_backup_history': () => (isOffline ? cut() : jobs),
    'backup.restore_backup_base'() {
      jobs.push({ id: 1, operation: 'restore', target_list: ['shop'] })
      isOffline = true
      cut()
    },
  })
  const { orderRestore } = useBackupOrder({ databases: [{ id: '1', name: 'shop', backup_id: 5 }] })
  await expect(orderRestore()).rejects.toThrow('запрос мог быть принят')
  isOffline = false
  await expect(orderRestore()).rejects.toThrow('Прошлый запрос принят')
  expect(count('backup.restore_backup_base')).toBe(1)
})

it('offers a manual copy by its first point, and none that is not made yet', () => {
  const copies = [
    { id: 1, status: 'created', copies: [12, 9], cost: 2, date_backup: '2025-03-01 04:10:00' },
    { id: 2, status: 'pending', copies: [], date_backup: '0000-00-00 00:00:00' },
  ].map(toManualCopyView)
  expect(copies.map(({ name }) => name)).toEqual(['01.03.2025 04:10', ''])
  const points = [9, 12].map((id) => point(id, undefined, 'a'))
  expect(manualOptions(points, copies)).toMatchObject([{ id: 9, data: { price: 2 } }])
})

it.each([
  ['restore_file', 'restore', false, 'Файлы (восстановление)'],
  ['download_mysql', 'download', false, 'MySQL (сохранение)'],
  ['download_file', 'download', true, 'Файлы (загрузка)'],
])('names a job of the type %s', (type, operation, is_inline, name) => {
  expect(toHistoryOrder({ type, operation, is_inline } as BackupJob).typePretty).toBe(name)
})
