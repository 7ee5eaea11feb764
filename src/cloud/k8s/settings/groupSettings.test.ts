import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useK8sStore } from '../store/k8sStore'
import { saveConfiguration } from './groupSettings'

const target = { cluster_id: 'a', id: 'main' }
const path = '/v1/k8s/worker/a/main/configuration'

test('a group keeps its keys when it is scaled, but for those that were deleted from the account', async () => {
  const configuration = { display_name: 'main', node_count: 5, ssh_keys: [1, 2] }
  const refusal = { error: { code: 'INVALID_SSH_KEY' } }
  const backend = await fakeBackend({
    '/v1/vps/sshKey': { keys: [{ id: 2, name: 'deploy' }] },
    [path]: (body: unknown) => (JSON.stringify(body).includes('[1,2]') ? refusal : {}),
  })
  await saveConfiguration(target, configuration, { maxNodes: 9 })
  const bodies = backend.requests.filter(({ name }) => name === path).map(({ body }) => body)
  expect(bodies).toMatchObject([
    { configuration: { node_count: 5, ssh_keys: [1, 2] } },
    { configuration: { node_count: 5, ssh_keys: [2] } },
  ])
})

test('a change that the group has already is not sent again: each one restarts nodes', async () => {
  const configuration = { display_name: 'main', node_count: 5 }
  const cluster = { id: 'a', slug: 'a' }
  const backend = await fakeBackend({
    '/v1/k8s/cluster': { cluster_data: { cluster_info: [cluster] } },
    '/v1/k8s/cluster/a': { cluster },
    '/v1/k8s/worker/a': { group: [{ id: 'main', group_configuration: configuration }] },
  })
  const store = useK8sStore()
  await store.getCluster('a')
  await store.getClusterWorkerGroups()
  await saveConfiguration(target, configuration, { maxNodes: 9 })
  expect(backend.requests.filter(({ body }) => body)).toEqual([])
})
