import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { findDriveConfiguration, mountDrive, resizeDrive } from './driveRequests'

test.each([
  [60, 'done'],
  ['60', 'done'],
  [50, expect.stringContaining('мог быть принят')],
])('of a resize to 60 whose reply is lost the size of the drive tells: %i', async (size, outcome) => {
  await fakeBackend({
    '/v1/cloud/network-drive/d/resize': new Response('{}', { status: 504 }),
    '/v1/cloud/d': { service: { id: 'd', network_drive: { size } } },
  })
  const ending = resizeDrive('d', 60).then(
    () => 'done',
    ({ message }: Error) => message,
  )
  expect(await ending).toEqual(outcome)
})

test.each([
  ['blog', /^done$/],
  ['shop', /уже подключен/],
])('a drive that is wanted at "blog" and is already attached to "%s"', async (service_id, outcome) => {
  await fakeBackend({
    '/v1/cloud/network-drive/d/mount': { error: { code: 'ALREADY_MOUNTED' } },
    '/v1/cloud/d': { service: { id: 'd', network_drive: { mounted_resource: { service_id } } } },
  })
  const ending = mountDrive('d', 'blog').then(
    () => 'done',
    ({ message }: Error) => message,
  )
  expect(await ending).toMatch(outcome)
})

test('sizes that come as text are reckoned with as numbers', async () => {
  const network_drive = { min_size: '5', max_size: '500', step_size: '5' }
  await fakeBackend({ '/v1/cloud/configuration': { configuration: [{ id: 'nvme', network_drive }] } })
  expect(await findDriveConfiguration('nvme')).toMatchObject({
    network_drive: { min_size: 5, max_size: 500, step_size: 5 },
  })
})
