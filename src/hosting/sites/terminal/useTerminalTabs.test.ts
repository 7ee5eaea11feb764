import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { fakeBackend } from '@/session/fakeBackend'
import { useTerminalTabs } from './useTerminalTabs'

vi.mock('@/config', async (load) => {
  const { settings, ...others } = await load<typeof import('@/config')>()
  return { ...others, settings: { ...settings, vncUrl: 'https://vnc.example' } }
})

function openWindow() {
  const scope = effectScope()
  return { ...scope.run(useTerminalTabs)!, leave: () => scope.stop() }
}

test('consoles that run stay open when the list is built anew, whatever is remembered by then', async () => {
  const { answers } = await fakeBackend({ '/v1/vps/manage/list': { vps: [{ id: 1 }, { id: 2 }] } })
  useCustomerStore().customer.isHostingTerminalAvailable = () => true
  const { open, rebuild, select, opened, selectedId, leave } = openWindow()
  const openedIds = () => opened.value.map(({ id }) => id)
  await open('vps-1')
  select('vps-2')
  localStorage.clear()
  await rebuild()
  expect([openedIds(), selectedId.value]).toEqual([['vps-1', 'vps-2'], 'vps-2'])

  answers['/v1/vps/manage/list'] = () => new Response('', { status: 500 })
  await rebuild()
  expect(openedIds()).toEqual(['vps-1', 'vps-2'])

  select('vps-1')
  const late = rebuild()
  leave()
  await late
  answers['/v1/vps/manage/list'] = { vps: [{ id: 1 }, { id: 2 }] }
  const next = openWindow()
  await next.open()
  expect(next.opened.value).toHaveLength(2)
})

test('no other shell is in front while the console that was asked for cannot be opened', async () => {
  const { answers } = await fakeBackend({ '/v1/vps/manage/list': { vps: [{ id: 1 }] } })
  useCustomerStore().customer.isHostingTerminalAvailable = () => true
  const earlier = openWindow()
  await earlier.open()
  earlier.select('hosting') // is remembered
  earlier.leave()

  answers['/v1/vps/manage/list'] = () => new Response('', { status: 500 })
  const { open, selectedId } = openWindow()
  await open('vps-1')
  expect(selectedId.value).toBe('')
  answers['/v1/vps/manage/list'] = { vps: [{ id: 1 }] }
  await open('vps-1')
  expect(selectedId.value).toBe('vps-1')
})
