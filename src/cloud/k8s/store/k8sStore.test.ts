import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { K8S_DEFAULT_LIMITS } from '../model/constants'
import { useK8sStore } from './k8sStore'

test('limits are asked once, a refusal does not count, and only what is missing falls back', async () => {
  const path = '/v1/k8s/customer/limits'
  const replies = [{ error: { code: 'INTERNAL_ERROR' } }]
  const backend = await fakeBackend({ [path]: () => replies.shift() ?? { limit_info: { cluster_limit: 0 } } })
  const store = useK8sStore()

  await expect(store.getLimits()).rejects.toMatchObject({ code: 'INTERNAL_ERROR' })
  await store.getLimits()
  expect(await store.getLimits()).toEqual({ ...K8S_DEFAULT_LIMITS, cluster_limit: 0 })
  expect(backend.count(path)).toBe(2)
  await store.getLimits({ force: true })
  expect(backend.count(path)).toBe(3)
})

test('a limit is reached once it is known', async () => {
  const clusters = Array.from({ length: 3 }, (_, id) => ({ id, slug: `${id}` }))
  await fakeBackend({
    '/v1/k8s/cluster': { cluster_data: { cluster_info: clusters } },
    '/v1/k8s/customer/limits': { limit_info: {} },
  })
  const store = useK8sStore()
  await store.getClusterList()
  expect(store.isMaxClusters()).toBe(false)
  await store.getLimits()
  expect(store.isMaxClusters()).toBe(true)
})

test("a late reply does not replace the cluster opened after it, nor is its group taken for the other's namesake", async () => {
  const [a, b] = ['a', 'b'].map((id) => ({ id, slug: id }))
  const groupsOf = (id: string) => ({ group: [{ id: `${id}-main`, group_configuration: { display_name: 'main' } }] })
  const backend = await fakeBackend({
    '/v1/k8s/cluster': { cluster_data: { cluster_info: [a, b] } },
    '/v1/k8s/cluster/a': { cluster: a },
    '/v1/k8s/cluster/b': { cluster: b },
    '/v1/k8s/worker/a': groupsOf('a'),
    '/v1/k8s/worker/b': groupsOf('b'),
  })
  const store = useK8sStore()
  await store.getCluster('a')
  await store.getWorkerGroup('main')

  let answerLate = (_: object) => {}
  backend.answers['/v1/k8s/cluster/a'] = () => new Promise((resolve) => (answerLate = resolve))
  const late = store.getCluster('a').catch(() => 'dropped')
  await vi.waitFor(() => expect(backend.count('/v1/k8s/cluster/a')).toBe(2))
  await store.getCluster('b')
  answerLate({ cluster: a })

  expect([await late, store.cluster, store.group, store.groups]).toEqual(['dropped', b, undefined, []])
  await store.getWorkerGroup('main')
  expect(store.group?.id).toBe('b-main')
})

test('presets answer for themselves; only a custom node is calculated', async () => {
  const base = '/v1/k8s/configurator'
  const backend = await fakeBackend({
    [`${base}/preset/control-plane`]: {
      preset: [
        { name: 'big', configuration_name: 'one', cpu_count: 8, price_day: 80 },
        { name: 'small', configuration_name: 'one', cpu_count: 2 },
        { name: 'big', configuration_name: 'three', cpu_count: 8, price_day: 240 },
      ],
    },
    [`${base}/control-plane-configuration`]: { configurator_settings: { memory_settings: { range: { min: 2048 } } } },
    [`${base}/control-plane-calculation`]: { success: {} },
  })
  const store = useK8sStore()
  await Promise.all([
    store.getControlPlanePresets({ region: 'r' }),
    store.getControlPlaneConfiguratorSettings({ region: 'r' }),
  ])
  const own = { control_plane_node_config: { cpu: 3 } }

  expect(await store.getControlPlanePrice('three', { control_plane_configuration_preset_name: 'big' })).toEqual({
    price_day: 240,
    price_month: 0,
  })
  expect([await store.getControlPlanePrice('one', {}), await store.getWorkerGroupPrice({})]).toEqual([
    undefined,
    undefined,
  ])
  expect(backend.requests).toHaveLength(2)
  expect(await store.getControlPlanePrice('one', own, 'r')).toEqual({ price_day: 0, price_month: 0 })
  expect(store.getControlPlaneNodeConfig('one', own)).toEqual({ cpu: 3, memory_mb: 2048 })
  const outdated = {
    id: '',
    slug: '',
    configuration_info: { name: 'one' },
    control_plane_configuration_preset_name: 'gone',
  }
  expect(store.getControlPlaneConfigurationData(outdated)).toEqual({ control_plane_configuration_preset_name: 'small' })
})
