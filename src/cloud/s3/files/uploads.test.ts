import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { S3ObjectModel } from './objects'
import { persistently, StorageReplyError } from './persistently'
import type { S3FileManagerService } from './S3FileManagerService'
import { createUploads, numbered } from './uploads'
import type { TakenAnswer } from './useTransfers'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each([
  ['docs/photo.jpg', 'docs/photo (1).jpg'],
  ['a.b/photo', 'a.b/photo (1)'],
  ['docs/.env', 'docs/.env (1)'],
])('beside %s stands %s', (key, free) => expect(numbered(key, 1)).toBe(free))

function begin(stored: string[] = []) {
  const bucket = new Map(stored.map((key) => [key, 'old']))
  let atOnce = 0
  let most = 0
  const refused = new Set<string>()
  const manager = {
    exists: async (_: unknown, key: string) => bucket.has(key),
    async createFile(_: unknown, file: File, key: string) {
      most = Math.max(most, ++atOnce)
      await new Promise((resolve) => setTimeout(resolve, 10))
      atOnce--
      if (refused.has(key)) throw new StorageReplyError(403)
      bucket.set(key, await file.text())
    },
  } as unknown as S3FileManagerService
  const shown: S3ObjectModel[] = []
  const onEnded = vi.fn()
  const uploads = createUploads(manager, {
    onArrived: (objects) => void shown.push(...objects),
    onEnded,
    onFailure: () => {},
  })
  const add = (...files: [key: string, content: string, answer?: TakenAnswer][]) =>
    uploads.add(
      files.map(([key, content, answer]) => ({
        key,
        needsName: answer === 'keep both',
        mayReplace: answer === 'replace',
        file: new File([content], key.split('/').at(-1)!, { lastModified: 1 }),
      })),
    )
  return { uploads, add, bucket, refused, shown, onEnded, most: () => most }
}

test('of many files a few go at a time, and namesakes one after the other, each under a free name or the last winning', async () => {
  const { add, bucket, shown, onEnded, most } = begin(['a.txt', 'a (1).txt'])
  add(
    ['a.txt', 'kept', 'keep both'],
    ['a.txt', 'kept too', 'keep both'],
    ['b.txt', 'first'],
    ['b.txt', 'second', 'replace'],
  )
  add(...Array.from({ length: 30 }, (_, index): [string, string] => [`${index}.txt`, '']))
  bucket.set('29.txt', 'from another device, since the choice')
  await vi.runAllTimersAsync()
  expect(most()).toBe(4)
  expect(onEnded.mock.calls).toEqual([[{ arrived: 34, wasCancelled: false, hasFailed: false }]])
  expect(shown).toHaveLength(34)
  expect(bucket.get('a.txt')).toBe('old')
  expect([bucket.get('a (2).txt'), bucket.get('a (3).txt')].sort()).toEqual(['kept', 'kept too'])
  expect(bucket.get('b.txt')).toBe('second')
  expect([bucket.get('29.txt'), bucket.get('29 (1).txt')]).toEqual(['from another device, since the choice', ''])
})

test('what was refused is named and can be sent again, and what is cancelled is not sent', async () => {
  const { uploads, add, bucket, refused, onEnded } = begin()
  refused.add('a.txt')
  add(['a.txt', 'a'], ['b.txt', 'b'])
  await vi.runAllTimersAsync()
  expect(uploads.state.failed.map(({ key }) => key)).toEqual(['a.txt'])
  refused.clear()
  bucket.set('a.txt', 'from another device')
  uploads.retry()
  await vi.runAllTimersAsync()
  expect([...bucket]).toEqual([
    ['b.txt', 'b'],
    ['a.txt', 'from another device'],
    ['a (1).txt', 'a'],
  ])
  expect(uploads.state.failed).toEqual([])

  add(...Array.from({ length: 9 }, (_, index): [string, string] => [`${index}.txt`, '']))
  uploads.cancelAll()
  await vi.runAllTimersAsync()
  expect(bucket.has('8.txt')).toBe(false)
  expect(onEnded).toHaveBeenCalledTimes(3)
  expect(uploads.isBusy).toBe(false)
})

test('a failed file stays named until it is chosen again, and fails no later upload', async () => {
  const { uploads, add, refused, onEnded } = begin(['docs/a.txt'])
  refused.add('docs/a (1).txt')
  add(['docs/a.txt', 'a', 'keep both'])
  await vi.runAllTimersAsync()
  refused.clear()
  add(['a.txt', 'a'], ['docs/a.txt', 'another photo of that name', 'keep both'])
  await vi.runAllTimersAsync()
  expect(uploads.state.failed).toHaveLength(1)
  add(['docs/a.txt', 'a', 'keep both'])
  await vi.runAllTimersAsync()
  expect(uploads.state.failed).toEqual([])
  expect(onEnded.mock.calls.map(([{ hasFailed }]) => hasFailed)).toEqual([true, false, false])
})

test('a cut line is waited for however long it takes; a refusal is not repeated', async () => {
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const attempt = vi.fn().mockRejectedValue(new StorageReplyError(0))
  const result = persistently(attempt)
  await vi.advanceTimersByTimeAsync(3_600_000)
  attempt.mockResolvedValue('done')
  isOnline.mockReturnValue(true)
  window.dispatchEvent(new Event('online'))
  expect(await result).toBe('done')

  isOnline.mockReturnValue(false) // as some devices say of a line that works
  const afterOneFailure = vi.fn().mockRejectedValueOnce(new StorageReplyError(0)).mockResolvedValue('done')
  const repeated = persistently(afterOneFailure)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await repeated).toBe('done')
  isOnline.mockReturnValue(true)

  const refused = vi.fn().mockRejectedValue(new StorageReplyError(403))
  await expect(persistently(refused)).rejects.toThrow('403')
  expect(refused).toHaveBeenCalledTimes(1)
})
