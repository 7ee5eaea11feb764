import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { applySettings, settingsOf } from './clusterSettings'

test('an update needs no more than a reply without an error: the cluster may show it later', async () => {
  const cluster = { id: 'a', slug: 'a', version: '1.30' }
  const path = '/v1/k8s/cluster/a'
  const backend = await fakeBackend({ [path]: (body: unknown) => (body ? {} : { cluster }) })
  const baseline = settingsOf(cluster)
  await applySettings(cluster, baseline, { ...baseline, version: '1.31' })
  expect(baseline.version).toBe('1.31')
  expect(backend.requests).toMatchObject([{ name: path, body: { version: '1.31' } }])
})
