import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { saveConfiguration } from './groupSettings'

test('a group can be scaled after one of its keys was deleted from the account', async () => {
  const shown = { display_name: 'main', node_count: 3, ssh_keys: [1, 2] }
  const group = { id: 'main', group_configuration: shown }
  const path = '/v1/k8s/worker/a/main/configuration'
  const backend = await fakeBackend({
    '/v1/k8s/worker/a': { group: [group] },
    '/v1/vps/sshKey': { keys: [{ id: 2, name: 'deploy' }] },
    [path]: { group },
  })
  await saveConfiguration(
    { cluster_id: 'a', id: 'main' },
    { from: shown, to: { ...shown, node_count: 5 } },
    9,
    () => true,
  )
  const bodies = backend.requests.filter(({ name }) => name === path).map(({ body }) => body)
  expect(bodies).toMatchObject([{ configuration: { node_count: 5, ssh_keys: [2] } }])
})

test('a change that the group has already is not sent again: each one restarts nodes', async () => {
  const from = { display_name: 'main', node_count: 3 }
  const to = { ...from, node_count: 5 }
  const backend = await fakeBackend({ '/v1/k8s/worker/a': { group: [{ id: 'main', group_configuration: to }] } })
  await saveConfiguration({ cluster_id: 'a', id: 'main' }, { from, to }, 9, () => true)
  expect(backend.requests.filter(({ body }) => body)).toEqual([])
})
