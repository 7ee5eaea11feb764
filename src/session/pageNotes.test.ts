import { beforeEach, expect, test, vi } from 'vitest'
import './pageNotes' // the first load can take a busy machine longer than a test may last

vi.mock('./auth', () => ({ useAuthStore: () => ({ getPageAccount: () => 'demo' }) }))
vi.mock('./customer', () => ({}))

const held = new Set<string>()
const locks = {
  async request(name: string, act: () => unknown) {
    if (held.has(name)) return new Promise(() => {})
    held.add(name)
    await act()
    held.delete(name)
    return true
  },
}
/** A page begins with its modules. */
async function loadPage() {
  vi.resetModules()
  return import('./pageNotes')
}
const stays = () => true

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { locks })
  held.clear()
  localStorage.clear()
})

async function takeInNewPage() {
  const taking = (await loadPage()).takeNote('order')
  await vi.advanceTimersByTimeAsync(10_000)
  return taking
}

test('a note is told once, when its page is gone; another tab that still waits tells for itself', async () => {
  ;(await loadPage()).leaveNote('order', 'sent', stays, 100)
  expect(await takeInNewPage()).toBeUndefined()
  held.clear()
  expect(await takeInNewPage()).toBe('sent')
  expect(await takeInNewPage()).toBeUndefined()
})

test('on the page itself it is told once the form that has left it is gone', async () => {
  const { leaveNote, takeNote } = await loadPage()
  let isHere = true
  const forget = leaveNote('order', 'sent', () => isHere, 100)
  expect(await takeNote('order')).toBeUndefined()
  isHere = false
  expect(await takeNote('order')).toBe('sent')
  leaveNote('order', 'newer', stays, 100)
  forget()
  held.clear()
  expect(await takeInNewPage(), 'an older order takes back no newer note').toBe('newer')
})

test.each([
  ['a press of "reload": nobody has read how it ended', () => {}, 'sent'],
  [
    'a link to a mail program, after which the page is used again',
    () => window.dispatchEvent(new Event('keydown')),
    undefined,
  ],
])('an answer after %s', async (_, goOn, told) => {
  const forget = (await loadPage()).leaveNote('order', 'sent', stays, 100)
  window.dispatchEvent(new Event('beforeunload'))
  goOn()
  forget()
  held.clear()
  expect(await takeInNewPage()).toBe(told)
})
