import { expect, test } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { startCounters } from './counters'

test.each([
  [`${location.origin}/support?prefilledTicket=secret`, `${location.origin}/support`],
  ['https://search.example/?q=hosting', 'https://search.example/?q=hosting'],
])("the counters' scripts read the referrer %s as %s", (value, told) => {
  Object.defineProperty(document, 'referrer', { value, configurable: true })
  startCounters(createRouter({ history: createMemoryHistory(), routes: [] }))
  expect(document.referrer).toBe(told)
})
