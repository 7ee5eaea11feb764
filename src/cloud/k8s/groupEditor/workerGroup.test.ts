import { expect, test } from 'vitest'
import { judgeGroupName, nodeCountOf } from './workerGroup'

test("a group's name is fit for an address, and its own in the cluster", () => {
  const passes = (name: string) => judgeGroupName(name, []) === true
  expect(['ab', 'ab-', '1ab', 'Abc', 'a'.repeat(33), 'abc', 'a-1'].filter(passes)).toEqual(['abc', 'a-1'])
  expect(judgeGroupName('A', [{ id: '1', group_configuration: { display_name: 'A' } }])).toContain('уникальны')
})

test('a group counts with the nodes it has, or else with those it is to get', () => {
  const group_configuration = { node_count: 3 }
  const groups = [
    { id: '1', group_configuration, node_info: [{ id: 'a' }] },
    { id: '2', group_configuration, node_info: [] },
    { configuration: {} },
  ]
  expect(groups.map(nodeCountOf)).toEqual([1, 3, 0])
})
