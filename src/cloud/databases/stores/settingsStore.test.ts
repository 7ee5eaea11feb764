/*
 * Checks what `saveParams` sends when the back end's parameters have changed since the form was
 * loaded, and when it sends nothing. Reads and writes share one path in the fake back end, and
 * only writes have a body, so counting requests with a body counts saves.
 */
import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { resetDatabaseConfigState } from '../model/params'
import { useDatabaseSettingsStore } from './settingsStore'

test('only a reset undoes what another tab has set meanwhile', async () => {
  const path = '/v1/cloud/mysql/s/config'
  const param_default = { size: '1', limit: '10' }
  let config = { param_default, param: { size: '5', limit: '10' } }
  const backend = await fakeBackend({
    [path]: (body: { param?: typeof param_default } | '') => {
      if (body && body.param) config = { param_default, param: body.param }
      return { config }
    },
  })
  const store = useDatabaseSettingsStore()
  const shown = await store.params.load({ engine: 'mysql', service_id: 's' })
  // Another tab raises the limit to 99, while `shown` still holds 10.
  config = { param_default, param: { size: '5', limit: '99' } }

  // Size goes from 5 to 1 and is sent as wanted. Limit is 10 in both states, so it counts as left
  // alone and keeps the newest 99.
  await store.saveParams(shown, { ...shown, param: { size: '1', limit: '10' } })
  expect(config.param).toEqual({ size: '1', limit: '99' })
  await store.saveParams(shown, resetDatabaseConfigState(shown))
  expect(config.param).toEqual(param_default)
  await store.saveParams(shown, resetDatabaseConfigState(shown)) // would restart the service for nothing
  // Three calls make two writes: the last reset finds the defaults already in place.
  expect(backend.requests.filter(({ body }) => body)).toHaveLength(2)
})

test('what an earlier press has saved unheard is not saved again: each save restarts the service', async () => {
  const path = '/v1/cloud/mysql/s/config'
  const backend = await fakeBackend({ [path]: { config: { param: { size: '1' } } } })
  const store = useDatabaseSettingsStore()
  const shown = await store.params.load({ engine: 'mysql', service_id: 's' })
  backend.answers[path] = () => new Response('{}', { status: 400 })
  const save = () => store.saveParams(shown, { ...shown, param: { size: '5' } })
  await expect(save()).rejects.toThrow()

  // The back end turns out to hold 5, although the save was answered with an error.
  backend.answers[path] = { config: { param: { size: '5' } } }
  const before = backend.requests.length
  await save()
  expect(backend.requests.slice(before).filter(({ body }) => body)).toEqual([])
})
