import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, reactive, withDirectives } from 'vue'
import { createRouter, createWebHistory } from 'vue-router'
import { GoalTracker, publicAddress, startMetrics, vMetrics } from './metrics'

vi.hoisted(() => void (window.ZORUN_CONFIG = { metricaId: '7' }))
vi.mock('./counters', () => ({ startCounters() {} }))

const ym = vi.fn()
const goals = () =>
  ym.mock.calls.map(([, , goal, values]) => {
    const { isMobile: _, isPwa: __, ...own } = values
    return [goal, own]
  })

const router = createRouter({ history: createWebHistory(), routes: [{ path: '/:path(.*)', component: {} }] })
startMetrics(router)
beforeEach(() => {
  setActivePinia(createPinia())
  ym.mockClear()
  window.ym = ym
})

test.each([
  ['/support?prefilledTicket=secret&utm_source=mail#note', '/support?utm_source=mail'],
  ['/domains/callback/esia?code=1&state=2', '/domains/callback/esia'],
  ['/domains/esia/transfer/secret/7', '/domains/esia/transfer'],
  ['/login?next=%2Fpay&yclid=5', '/login?yclid=5'],
])('outside counters are told of %s as %s', (address, told) => expect(publicAddress(address)).toBe(told))

test('a click counts for the nearest marked element, with its values and further goals', async () => {
  const state = reactive({ page: '/a' })
  const button = () =>
    withDirectives(h('button', h('b', 'text')), [
      [vMetrics, ['buy', { page: state.page }, [{ globalGoal: 'flow', subGoal: 'bought' }]]],
    ])
  const root = document.body.appendChild(document.createElement('div'))
  createApp({ render: () => h('p', { st: 'outer' }, [button(), h('i', { st: '' }, h('u'))]) }).mount(root)
  const click = (selector: string, button = 0) =>
    root.querySelector(selector)!.dispatchEvent(new MouseEvent('click', { bubbles: true, button }))

  state.page = '/b'
  await nextTick()
  click('b')
  click('b', 1)
  click('u')
  await vi.waitFor(() => expect(goals()).toHaveLength(2))
  expect(goals()).toEqual([
    ['buy', { page: '/b' }],
    ['flow', { page: '/', subGoal: 'bought' }],
  ])
})

test('words of a label count once, with their field; a list counts though its cover gets the click', async () => {
  document.body.innerHTML = `
    <div st="card"><label><b>words</b><input type="checkbox"></label></div>
    <div class="v-select"><i></i><input st="list"></div>`
  document.querySelector('b')!.click()
  document.querySelector('i')!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  document.body.click()
  GoalTracker.reachGoal('last')
  await vi.waitFor(() => expect(goals().map(([goal]) => goal)).toEqual(['card', 'list', 'last']))
})

test('a unique goal is sent once; a broken counter disturbs nobody', async () => {
  GoalTracker.reachGoal('first-order', { isUnique: true, sum: 5 })
  await vi.waitFor(() => expect(goals()).toEqual([['first-order', { page: '/', sum: 5 }]]))
  GoalTracker.reachGoal('first-order', { isUnique: true, sum: 5 })
  GoalTracker.reachGoal('other')
  await vi.waitFor(() => expect(goals()).toHaveLength(2))
  expect(goals()[1]![0]).toBe('other')
  window.ym = () => {
    throw new Error('blocked')
  }
  expect(() => GoalTracker.reachGoal('other')).not.toThrow()
})

test.each([
  '/support?prefilledTicket=secret',
  '/esia?code=1&state=2',
  '/domains/esia/bind/secret',
  '/login?next=%2Fesia%3Fcode%3D1',
])('no counter is called while the address is %s', async (address) => {
  await router.push(address)
  GoalTracker.reachGoal('waited')
  expect(goals()).toEqual([])
  await router.push('/')
  expect(goals().map(([goal]) => goal)).toEqual(['waited'])
})
