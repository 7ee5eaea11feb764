import { afterEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { GlobalErrorHandler } from '../errors/errorHandler'
import { AppError, isAbortError } from '../errors/errors'
import { RefusalError } from '../errors/refusals'
import { readPatience } from '../transport/http'
import { createResource } from './resource'

afterEach(() => void vi.restoreAllMocks().useRealTimers())

const settle = () => new Promise((resolve) => setTimeout(resolve))
const wasDropped = (promise: Promise<unknown>) => promise.then(() => false, isAbortError)

/** A list whose reads the test answers by hand. */
function setUp() {
  const reads: { key: string; resolve(rows: string[]): void; reject(error: unknown): void }[] = []
  const tellOtherTabs = vi.fn()
  const list = createResource<string[], string>(
    { empty: () => [], read: (_, key) => new Promise((resolve, reject) => reads.push({ key, resolve, reject })) },
    tellOtherTabs,
  )
  async function answer(index: number, rows: string[] | Error) {
    await settle()
    if (rows instanceof Error) reads[index]!.reject(rows)
    else reads[index]!.resolve(rows)
    await settle()
  }
  const loadFirst = (rows: string[]) => Promise.all([list.load('a'), answer(0, rows)])
  return { list, reads, answer, loadFirst, tellOtherTabs }
}

test('another key empties it at once, and the late answer for the former is dropped', async () => {
  const { list, answer, loadFirst } = setUp()
  await loadFirst(['a1'])
  const former = wasDropped(list.load('a'))
  const loads = [list.load('b'), list.load('b')]
  expect(list).toMatchObject({ data: [], key: 'b', isLoading: true })
  await answer(2, ['b1'])
  await answer(1, ['a2'])
  expect(await Promise.all([former, ...loads])).toEqual([true, ['b1'], ['b1']])
  expect(list.data).toEqual(['b1'])
})

test('a failed first load can be retried; a failed reload leaves the data', async () => {
  const { list, answer } = setUp()
  await Promise.all([expect(list.load('a')).rejects.toThrow('down'), answer(0, new Error('down'))])
  expect(list).toMatchObject({ hasFailed: true, isLoading: false })
  await Promise.all([list.ensure('a'), answer(1, ['1'])])
  await Promise.all([list.refresh(), answer(2, new Error('down'))])
  expect(list).toMatchObject({ data: ['1'], isLoaded: true, isOutdated: true, isFetching: false })
})

test('what is polled keeps its failure until something has come', async () => {
  const replies = [Promise.reject(new Error('down')), Promise.resolve('up')]
  const state = createResource({ read: () => replies.shift()!, empty: () => '', keepsFailure: true })
  await expect(state.load()).rejects.toThrow('down')
  const next = state.load()
  expect(state).toMatchObject({ hasFailed: true, isLoading: false, isFetching: true })
  await next
  expect(state).toMatchObject({ data: 'up', isLoaded: true })
})

test('a load that a change has overtaken asks again, and ends only then', async () => {
  const { list, answer, loadFirst, tellOtherTabs } = setUp()
  await loadFirst(['1'])
  const load = list.load('a')
  await list.change(async () => '2', { show: (rows, row) => [...rows, row] })
  await answer(1, ['1'])
  expect(list.data).toEqual(['1', '2'])
  await answer(2, ['1', '2', '3'])
  expect(await load).toEqual(['1', '2', '3'])
  expect(tellOtherTabs).toHaveBeenCalledOnce()
})

test('a change succeeds although its reload fails; a refusal reloads like a lost reply', async () => {
  const handleError = vi.spyOn(GlobalErrorHandler, 'handleError').mockImplementation(() => {})
  const { list, answer, loadFirst } = setUp()
  await loadFirst(['1'])
  const [reply] = await Promise.all([list.change(async () => 'done'), answer(1, new Error('down'))])
  expect(reply).toBe('done')
  expect(handleError.mock.calls).toEqual([
    [new AppError('Запрос выполнен, но обновить данные не удалось. Перезагрузите страницу')],
  ])
  await expect(list.change(() => Promise.reject(new RefusalError()))).rejects.toThrow()
  await answer(2, [])
  expect(list.data).toEqual([])
  await expect(list.change(() => Promise.reject(new Error('lost')))).rejects.toThrow('lost')
  await answer(3, ['1', '2'])
  expect(list.data).toEqual(['1', '2'])
})

test('an edit is not sent where nothing is left of what the screen shows, until that has been seen', async () => {
  let kept = ['10.0.0.1', '10.0.0.2']
  const allowed = createResource({ empty: (): string[] => [], read: async () => kept })
  await allowed.load()
  kept = []
  const add = () => allowed.edit(async (newest) => (kept = [...newest, '10.0.0.3']))
  await expect(add()).rejects.toThrow('Данные изменились')
  expect([kept, allowed.data]).toEqual([[], []])
  await add()
  expect(kept).toEqual(['10.0.0.3'])
})

test('what was read within two minutes is fresh enough for an order', async () => {
  vi.useFakeTimers()
  const read = vi.fn(async () => 90)
  const price = createResource({ empty: () => 0, read })
  for (const [pause, reads] of [
    [0, 1],
    [100_000, 1],
    [100_000, 2],
  ]) {
    vi.advanceTimersByTime(pause!)
    await price.ensureFresh()
    expect(read).toHaveBeenCalledTimes(reads!)
  }
  vi.useRealTimers()
})

test('edits run in turn, behind what is on its way, each on the newest record of its key, also after a refused one', async () => {
  let kept = ['from another tab']
  const zone = createResource({ empty: (): string[] => [], read: async (_, key: string) => (key === 'a' ? kept : []) })
  await zone.load('a')
  const add = (row: string) =>
    zone.edit(async (newest) => {
      await settle()
      if (row === 'bad') throw new RefusalError()
      kept = [...newest, row]
    })
  const addAlone = () => settle().then(() => void (kept = [...kept, 'alone']))
  await Promise.allSettled([zone.change(addAlone), add('1'), add('bad'), add('2'), zone.load('b')])
  expect([kept, zone.data]).toEqual([['from another tab', 'alone', '1', '2'], []])
})

test('a change that is never answered holds up an edit no longer than a read', async () => {
  vi.useFakeTimers()
  const list = createResource({ empty: () => [''], read: async () => ['newest'] })
  const save = vi.fn(async () => {})
  void list.change(() => new Promise(() => {}))
  void list.edit(save)
  await vi.advanceTimersByTimeAsync(readPatience - 1)
  expect(save).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(save).toHaveBeenCalledWith(['newest'], undefined)
})

test('after a reset nothing writes, and an edit that waited is not sent', async () => {
  const { list, answer, loadFirst } = setUp()
  await loadFirst(['1'])
  const save = vi.fn(async () => {})
  const pending = [list.load('a'), list.edit(save), list.edit(save)].map(wasDropped)
  await settle()
  pending.push(wasDropped(list.change(settle, { show: () => ['old'] })))
  list.reset()
  await answer(1, ['old'])
  await answer(2, ['old'])
  expect(await Promise.all(pending)).toEqual([true, true, true, true])
  expect([list.data, save.mock.calls]).toEqual([[], []])
})

test('who comes back to a page after a while sees the list as it is now; a page that has gone asks for nothing', async () => {
  const { list, reads, answer } = setUp()
  const page = createApp({ setup: () => (void list.load('a'), () => undefined) })
  page.mount(document.createElement('div'))
  await answer(0, ['old'])
  const comeBackAfter = (minutes: number) => {
    vi.spyOn(Date, 'now').mockReturnValue(new Date().getTime() + minutes * 60_000)
    window.dispatchEvent(new Event('focus'))
  }
  comeBackAfter(5)
  expect(reads).toHaveLength(1)
  comeBackAfter(60)
  expect(list.data).toEqual(['old'])
  await answer(1, ['new'])
  expect(list.data).toEqual(['new'])
  page.unmount()
  comeBackAfter(600)
  expect(reads).toHaveLength(2)
})
