import { expect, test } from 'vitest'
import { ListViewMode } from '@/core/constants'
import { fakeBackend } from '@/session/fakeBackend'
import { useComponentView } from './useComponentView'

test('a list shows its saved view, unless the customer has chosen while that was on its way', async () => {
  const component_view = [{ component_id: 'servers', view_type: 'cards' }]
  const { requests } = await fakeBackend({
    '/v1/cloud/ui/settings': { settings: { component_settings: { component_view } } },
  })
  const lists = [useComponentView('servers'), useComponentView('images'), useComponentView('servers')]
  await Promise.all([...lists.map((list) => list.loadView()), lists[2].setView(ListViewMode.Table)])
  expect(lists.map(({ view }) => view.value)).toEqual(['cards', 'table', 'table'])
  expect(requests.map(({ body }) => body)).toContainEqual({ component_id: 'servers', view_type: 'table' })
})
