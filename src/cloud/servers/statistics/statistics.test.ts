/*
 * Mounts the process list and the summary charts against a fake back end and checks what the
 * customer sees. Each test starts with empty storage and a reply of three processes, and changes
 * `backend.answers` to alter later replies. Timeouts are faked, so the polling goes on only when
 * `settle` moves the time forward.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { createVuetify } from 'vuetify'
import { clearStorage } from '@/core/storage/storage'
import type { ProcessInfo, VpsInfo } from '@/service-definitions/vps.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { showNotification } from '@/uikit/feedback/notifications'
import { useVpsStore } from '../vpsStore'
import CloudServersSlugInfoCharts from './CloudServersSlugInfoCharts.vue'
import CloudServersSlugStatsProcessList from './processes/CloudServersSlugStatsProcessList.vue'
import { createProcessRow } from './processes/processRows'

// With `spy` the real function still runs while its calls are recorded, so the record has to be
// cleared before each test.
vi.mock('@/uikit/feedback/notifications', { spy: true })
enableAutoUnmount(afterEach)

const processes = '/v1/vps/statistic/processes/1'
const cpu = '/v1/vps/statistic/cpu/1'
const server = { id: '1', slug: 'web', status: 'RUNNING', manage_enabled: true } as VpsInfo
/**
 * One number serves as pid, name and processor share, so `running(9, 30, 10)` appears as 30, 10, 9
 * in the default order.
 */
const running = (...loads: number[]) => ({
  processes: { process: loads.map((load) => ({ pid: load, name: `job-${load}`, cpu_percent: load })) },
})
const silence = { error: { code: 'GUEST_AGENT_UNAVAILABLE' } }

let backend: Awaited<ReturnType<typeof fakeBackend>>
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.mocked(showNotification).mockClear()
  await clearStorage()
  backend = await fakeBackend({ [processes]: running(9, 30, 10) })
})
afterEach(() => vi.useRealTimers())

async function settle(ms = 0) {
  await vi.advanceTimersByTimeAsync(ms)
  // One flush may not do: an answer can set off further promises and another render.
  for (let turn = 0; turn < 20; turn++) await flushPromises()
}
async function open(component: Component, vps = server) {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:all(.*)', component: {} }] })
  const global = { plugins: [router, createVuetify()], directives: { metrics: {} }, stubs: { ZorunChart: true } }
  const view = mount(component, { props: { vps }, global })
  await settle()
  return Object.assign(view, { router, names: () => view.text().match(/job-\d+/g) ?? [] })
}

test('a process is written as the server’s own top writes it', () => {
  const info = {
    pid: 7,
    name: 'php-fpm: pool',
    cpu_percent: '12.5',
    rss: 1.5 * 1024 ** 3,
    virt: 1024 ** 2,
    time_running: 125.5,
  }
  const { uid, pretty } = createProcessRow(info as ProcessInfo)
  // The hash is a signed 32-bit number, so a second minus may follow the pid.
  expect(uid).toMatch(/^7--?\d+$/)
  // 125.5 seconds are two whole minutes and 5.50, padded to five characters as 05.50. The memory
  // share, which `info` lacks, is written as zero.
  expect(pretty).toMatchObject({
    cpu_percent: '12,5%',
    mem_percent: '0%',
    rss: '1,5 ГБ',
    virt: '1 МБ',
    time_running: '2:05.50',
  })
})

test('a pinned process stands first, outlives its end until it is unpinned, and is remembered with the order', async () => {
  const list = await open(CloudServersSlugStatsProcessList)
  const pins = () => list.findAll('[aria-label="Закрепить процесс"]')
  expect(list.names()).toEqual(['job-30', 'job-10', 'job-9'])
  await list.get('[aria-sort] button').trigger('click')
  await pins()[2].trigger('click')
  // The click has turned the order to 9, 10, 30, so the third pin was that of job-30. The second
  // mount gets both settings from storage: the pinned row first, then 9 and 10 ascending.
  expect((await open(CloudServersSlugStatsProcessList)).names()).toEqual(['job-30', 'job-9', 'job-10'])

  backend.answers[processes] = running(9)
  await settle(3_000)
  expect(list.names()).toEqual(['job-30', 'job-9'])
  // The time isn't moved here: the dead row must go at once, without another reply.
  await pins()[0].trigger('click')
  expect(list.names()).toEqual(['job-9'])
})

test('twenty rows at a time; the search looks in all', async () => {
  backend.answers[processes] = running(...Array.from({ length: 25 }, (_, index) => index + 100))
  const list = await open(CloudServersSlugStatsProcessList)
  expect(list.names()).toHaveLength(20)
  await list.get('.v-btn').trigger('click')
  expect(list.names()).toHaveLength(25)
  // Upper case shows that the search ignores case. With the lowest load of the 25, job-100 stands
  // last, beyond the first twenty.
  await list.get('input').setValue('JOB-100')
  expect(list.names()).toEqual(['job-100'])
})

test('a silent agent is told of once an outage, and given up after the third silence', async () => {
  const list = await open(CloudServersSlugStatsProcessList)
  for (const outage of [1, 2]) {
    backend.answers[processes] = silence
    // Two silences leave the three rows standing; the third reaches the usual limit and hides
    // them. The good reply after the loop clears what was told, so the second outage is announced
    // again.
    for (const shown of [3, 3, 0, 0]) {
      await settle(3_000)
      expect(list.names()).toHaveLength(shown)
    }
    expect(showNotification).toHaveBeenCalledTimes(outage)
    backend.answers[processes] = running(1, 2, 3)
    await settle(3_000)
  }
})

test('a stopped server is asked nothing; once started, its agent gets time to come up', async () => {
  const started = { ...server, status: 'STARTING' }
  Object.assign(backend.answers, { [processes]: silence, '/v1/vps/manage/server/1/start': { vps: started } })
  const list = await open(CloudServersSlugStatsProcessList, { ...server, status: 'STOPPED' })
  // Two clicks at once must lead to a single `update-vps`, and until the status changes no
  // processes are asked for.
  await Promise.all([list.get('.v-btn').trigger('click'), list.get('.v-btn').trigger('click')])
  await settle()
  expect([backend.count(processes), list.emitted('update-vps')]).toEqual([0, [[started]]])

  await list.setProps({ vps: started })
  // The first pass moves no time, each later one a polling interval. The bound of 25 ends the loop
  // even if the message never appears, while the expected 20 is the patience after a status
  // change.
  for (let tick = 0; tick < 25 && !list.text().includes('не отвечает'); tick++) await settle(tick && 3_000)
  expect(backend.count(processes)).toBe(20)
})

test('the summary leads to the chart that was clicked, unless there are no figures', async () => {
  const empty = await open(CloudServersSlugInfoCharts, { ...server, id: '2' })
  await empty.trigger('click')
  await settle()
  expect([empty.text(), empty.router.currentRoute.value.path]).toEqual([expect.stringContaining('недоступна'), '/'])

  backend.answers[cpu] = { cpu: { date: ['2026-01-01T00:00:00Z'], value: [5] } }
  const card = await open(CloudServersSlugInfoCharts)
  await card.get('[data-fragment=memory] h3').trigger('click')
  await settle()
  expect(card.router.currentRoute.value.fullPath).toBe('/cloud/servers/web/stats#memory')
})

test('the summary asks nothing about a placeholder, and keeps quiet about a server that is gone', async () => {
  await open(CloudServersSlugInfoCharts, useVpsStore().createFakeVps())
  await settle(60_000)
  expect(backend.requests).toEqual([])

  // Unlike the process list, which leaves for `/cloud` when the server isn't found, the summary
  // stays where it is.
  backend.answers[cpu] = () => new Response('', { status: 404 })
  const card = await open(CloudServersSlugInfoCharts)
  expect([backend.count(cpu), card.router.currentRoute.value.path]).toEqual([1, '/'])
  expect(showNotification).not.toHaveBeenCalled()
})
