import { expect, test } from 'vitest'
import { findQueriedNode, nodeQuery } from '../statistics/nodeQuery'
import { getUptime } from './groupRules'

test.each([
  ['2026-03-10T11:59:01', '0 мин.'],
  ['2026-03-10T10:30:00', '1 ч.'],
  ['2026-03-09T11:00:00', '1 д.'],
  ['2026-03-10T12:00:01', ''],
  [undefined, ''],
])('a node made at %s has run for "%s" at noon', (created_at, text) =>
  expect(getUptime({ id: '', created_at }, Date.UTC(2026, 2, 10, 12))).toBe(text),
)

test('a node is found again although its group is named like a node of another', () => {
  const groups = ['web', 'web-1'].map((id) => ({
    id,
    group_configuration: { display_name: id },
    node_info: [{ id: `${id} a` }, { id: `${id} b` }],
  }))
  expect(groups.map((group) => findQueriedNode(groups, nodeQuery(group, 1)).node?.id)).toEqual(['web b', 'web-1 b'])
})
