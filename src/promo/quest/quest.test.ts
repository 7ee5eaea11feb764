/*
 * Checks the prices of whole projects and the search for the next quest task.
 */
import { expect, it } from 'vitest'
import { componentKinds, projectCost, startingParameters, type Parameters } from './components'
import { findNextTask, taskList } from './tasks'

// Columns are kinds, changed parameters and expected credits. The last row adds 20 + 200 + 6 + 200
// + 0 + 0 + 10 + 30 + 40 = 506.
it.each([
  [['SERVER'], {}, 20],
  [['SERVER'], { CPU: 64, RAM: 256 }, 1_600],
  [['S3'], { DISK: 2_000_000 }, 240_000],
  [['BANDWIDTH', 'CDN'], { BANDWIDTH: 100 }, 24],
  [componentKinds, { DISK: 50, PRESET: 'LARGE' }, 506],
] as const)('prices %j with %j', (kinds, chosen: Partial<Parameters>, credits) => {
  expect(projectCost(kinds.map((kind) => ({ kind, parameters: { ...startingParameters(), ...chosen } })))).toBe(credits)
})

it('goes round to the next unsolved task', () => {
  const [first, second, third, fourth, fifth] = taskList.map(({ type }) => type)
  expect(findNextTask(fourth, new Set([first, fifth]))?.type).toBe(second)
  // Only the current task is open, and that one is never offered as its own successor.
  expect(findNextTask(fourth, new Set([first, second, third, fifth]))).toBeUndefined()
})
