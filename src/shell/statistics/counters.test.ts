import { expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { startCounters } from './counters'
import { GtagClient } from './metrics'

test.each([
  [`${location.origin}/support?prefilledTicket=secret`, `${location.origin}/support`],
  ['https://search.example/?q=hosting', 'https://search.example/?q=hosting'],
])("the counters' scripts read the referrer %s as %s", (value, told) => {
  Object.defineProperty(document, 'referrer', { value, configurable: true })
  startCounters(createRouter({ history: createMemoryHistory(), routes: [] }))
  expect(document.referrer).toBe(told)
})

test('a page is reported under its own title, also by who leaves it at once', async () => {
  vi.useFakeTimers()
  const page = { render: () => null }
  const routes = ['/a', '/b'].map((path) => ({ path, component: page }))
  const router = createRouter({ history: createMemoryHistory(), routes })
  const told = vi.spyOn(GtagClient, 'event')
  startCounters(router)
  for (const path of ['/a', '/b']) {
    await router.push(path)
    document.title = `Title of ${path}`
  }
  vi.advanceTimersByTime(1000)
  expect(told.mock.calls.filter(([name]) => name === 'page_view').map(([, data]) => data)).toEqual([
    { page_path: '/a', page_title: 'Title of /a' },
    { page_path: '/b', page_title: 'Title of /b' },
  ])
  vi.useRealTimers()
})
