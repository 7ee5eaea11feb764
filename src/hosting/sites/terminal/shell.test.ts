/*
 * Checks which protocol a shell's address gets and when quick ends add up to too many. The second
 * part runs on fake timers, because the counter compares readings of `Date.now()`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { countQuickEnds } from './quickEnds'
import { shellAddress } from './shellAddress'

afterEach(() => vi.useRealTimers())

test.each([
  ['localhost:4000', 'http:', 'http:'],
  ['localhost:4000', 'https:', 'https:'],
  ['term.example', 'http:', 'https:'],
  ['localhost.example', 'http:', 'https:'],
])('the shell at %s is reached from an %s page by %s', (host, page, protocol) => {
  // The token's slash must arrive as %2F, or it would split the path into one more segment.
  expect(shellAddress(host, 'a/b', page)).toBe(`${protocol}//${host}/init/a%2Fb`)
})

test('three short lives in a row are too many, however slowly each began', () => {
  vi.useFakeTimers()
  const ends = countQuickEnds()
  function live(seconds: number) {
    vi.advanceTimersByTime(20_000)
    ends.noteStart()
    vi.advanceTimersByTime(seconds * 1000)
    return ends.noteEnd()
  }
  // The life of 60 seconds sets the count back to 0, so the two quick ends before it are forgotten
  // and the last three reach the limit.
  expect([1, 1, 60, 1, 1, 1].map(live)).toEqual([false, false, false, false, false, true])
})
