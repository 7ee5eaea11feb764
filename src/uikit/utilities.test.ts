import { afterEach, expect, it, vi } from 'vitest'
import { findByCode } from './fields/countries'
import { generatePassword } from './fields/passwords'
import { useNotifications } from './feedback/notifications'
import { animateProgress, compareVersions, generateRandomId, shortenFileName, useCopyToClipboard } from './utilities'

afterEach(() => void vi.useRealTimers())

it.each([
  [`${'a'.repeat(36)}.pdf`, false, `${'a'.repeat(22)}...a.pdf`],
  [`${'a'.repeat(36)}.pdf`, true, `${'a'.repeat(36)}.pdf`],
  [`${'a'.repeat(60)}`, true, `${'a'.repeat(50)}...aa`],
  [`${'a'.repeat(36)}.torrent`, false, `${'a'.repeat(36)}.torrent`],
])('shortens %s', (name, long, short) => expect(shortenFileName(name, long)).toBe(short))

it.each([
  ['8.10', '8.9', 1],
  ['7', '7.0', 0],
  ['', '5.6', -1],
])('%s against %s: %i', (first, second, result) => expect(compareVersions(first, second)).toBe(result))

it('animates from the first frame on and ends once', () => {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance'] })
  const [step, done] = [vi.fn(), vi.fn()]
  animateProgress(step, 160, done, 'easeInOut')
  expect(step).not.toHaveBeenCalled()
  vi.advanceTimersByTime(80)
  expect(step.mock.lastCall![0]).toBeCloseTo(0.5)
  vi.advanceTimersByTime(200)
  expect(step).toHaveBeenLastCalledWith(1)
  expect(done).toHaveBeenCalledTimes(1)

  const stop = animateProgress(step, 160, done)
  stop()
  animateProgress(step, 0, done)
  vi.advanceTimersByTime(200)
  expect(done).toHaveBeenCalledTimes(2)
})

it('makes passwords of the chosen characters', () => {
  for (let tries = 0; tries < 200; tries++) {
    expect(generatePassword(4, 'hard')).toMatch(/^(?=.*[a-z])(?=.*[A-Z])(?=.*\d)(?=.*[!%&*]).{4}$/)
    expect(generatePassword(12, { upperCase: false, numbers: true })).toMatch(/^[a-z\d]{12}$/)
  }
})

it('pads a small random id', () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.00001)
  expect(generateRandomId()).toBe('000g')
})

it('finds a country by its code', () => expect(findByCode('kz')).toEqual({ code: 'KZ', name: 'Казахстан' }))

it('says that a text has not reached the clipboard', async () => {
  vi.stubGlobal('navigator', { clipboard: { writeText: () => Promise.reject(new Error('refused')) } })
  expect(await useCopyToClipboard()('secret', 'Copied')).toBe(false)
  expect(useNotifications().notificationQueue.value).toMatchObject([
    { type: 'error', message: expect.stringContaining('копирования') },
  ])
  vi.unstubAllGlobals()
})
