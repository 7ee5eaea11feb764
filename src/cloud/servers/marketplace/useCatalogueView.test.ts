import { expect, test } from 'vitest'
import { allItems, pathOfView, viewOfPath } from './useCatalogueView'

test('a search text comes back from the address as it was typed', () => {
  const view = { kind: 'search', value: '100% ci/cd?' } as const
  expect(viewOfPath(pathOfView(view))).toEqual(view)
})

test.each([
  ['', undefined],
  ['/marketplace-plan', undefined],
  ['/marketplace/', allItems],
  ['/marketplace/search/%', allItems],
  ['/marketplace/other/x', allItems],
  ['/marketplace/category/_pinned', { kind: 'category', value: '_pinned' }],
])('below the configurator "%s" shows %o', (path, view) =>
  expect(viewOfPath(`/cloud/servers/create${path}`)).toEqual(view),
)
