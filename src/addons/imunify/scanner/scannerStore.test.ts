import { expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useScannerStore } from './scannerStore'

test('the scans of 600 sites are asked for in addresses that no server cuts', async () => {
  await fakeBackend({})
  const addresses: string[] = []
  vi.stubGlobal('fetch', async ({ url }: Request) => {
    addresses.push(url)
    return Response.json({ scan: new URL(url).searchParams.getAll('scan_id').map((id) => ({ id: Number(id) })) })
  })
  const ids = Array.from({ length: 600 }, (_, index) => 1_000_000 + index)
  expect((await useScannerStore().readScans(ids, {})).map(({ id }) => id)).toEqual(ids)
  expect(Math.max(...addresses.map(({ length }) => length))).toBeLessThan(8000)
})
