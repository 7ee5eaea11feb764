import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { resizeDrive } from './driveRequests'

test.each([
  [60, 'resolves'],
  [50, 'rejects'],
] as const)('a refused resize to 60 counts by the size that the drive has: %i %s', async (size, outcome) => {
  await fakeBackend({
    '/v1/cloud/network-drive/d/resize': { error: { code: 'INVALID_SIZE' } },
    '/v1/cloud/d': { service: { id: 'd', network_drive: { size } } },
  })
  await expect(resizeDrive('d', 60).then(() => 'done'))[outcome].toBeTruthy()
})
