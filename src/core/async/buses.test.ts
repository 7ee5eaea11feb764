import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { SimpleEventEmitter, useGlobalEvents } from './buses'

it('takes the listener of a closed screen away', () => {
  const heard = vi.fn()
  const screen = effectScope()
  screen.run(() => useGlobalEvents().on(heard))
  useGlobalEvents().emit('vps.create', { id: '5' })
  screen.stop()
  useGlobalEvents().emit('vps.remove', { id: '5' })
  expect(heard.mock.calls).toEqual([['vps.create', { id: '5' }]])
})

it('delivers an event to those who listened when it was sent', () => {
  const emitter = new SimpleEventEmitter()
  const [first, second, late, kept] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  emitter.once('a', first).once('a', second)
  emitter.on(['a', 'b'], kept).on('a', () => emitter.on('a', late))
  emitter.off('a', first) // listed under a wrapper
  emitter.emit('a', 1, 2).emit('a')
  expect([first, second, kept, late].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 2, 1])
  expect(first).toHaveBeenCalledWith(1, 2)
  emitter.off('a', kept).emit('a').emit('b')
  expect(kept).toHaveBeenCalledTimes(3)
  emitter.off().emit('a').emit('b')
  expect(kept).toHaveBeenCalledTimes(3)
})
