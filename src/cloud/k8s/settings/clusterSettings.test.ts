import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { applySettings, settingsOf } from './clusterSettings'

test.each([
  ['1.30', 'rejects'],
  ['1.31', 'resolves'],
] as const)('an update with an empty reply counts by what the cluster shows then: %s %s', async (then, outcome) => {
  const cluster = { id: 'a', slug: 'a', version: '1.30' }
  const path = '/v1/k8s/cluster/a'
  const backend = await fakeBackend({ [path]: { cluster } })
  const wanted = { ...settingsOf(cluster), version: '1.31' }
  backend.answers[path] = (body: unknown) =>
    body ? {} : { cluster: { ...cluster, version: backend.requests.some((sent) => sent.body) ? then : '1.30' } }
  const applying = applySettings(cluster, settingsOf(cluster), wanted, () => true)
  await expect(applying.then(() => 'done'))[outcome].toBeTruthy()
})
