import { expect, test } from 'vitest'
import { crumbsOf, parentOf } from './crumbs'

test('the way up', () => {
  expect(crumbsOf('/var/www/').map(({ path }) => path)).toEqual(['/', '/var', '/var/www'])
  expect(['/a/b/', '/a', '/'].map(parentOf)).toEqual(['/a', '/', '/'])
})
