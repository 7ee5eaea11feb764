import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useTerminalTabs } from './useTerminalTabs'

vi.mock('@/config', async (load) => {
  const { settings, ...others } = await load<typeof import('@/config')>()
  return { ...others, settings: { ...settings, vncUrl: 'https://vnc.example' } }
})

test('consoles that run stay open when the list is built anew, whatever is remembered by then', async () => {
  const { answers } = await fakeBackend({ '/v1/vps/manage/list': { vps: [{ id: 1 }, { id: 2 }] } })
  const { build, select, opened, selectedId } = useTerminalTabs()
  const openedIds = () => opened.value.map(({ id }) => id)
  await build('vps-1')
  select('vps-2')
  localStorage.clear()
  await build()
  expect([openedIds(), selectedId.value]).toEqual([['vps-1', 'vps-2'], 'vps-2'])

  answers['/v1/vps/manage/list'] = () => new Response('', { status: 500 })
  await build()
  expect(openedIds()).toEqual(['vps-1', 'vps-2'])
})
