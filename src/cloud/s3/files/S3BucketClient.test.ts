import { afterEach, expect, test, vi } from 'vitest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { toS3ServiceModel } from '../storageModel'
import { S3BucketClient } from './S3BucketClient'

vi.mock('@/core/native/native', async (original) => ({ ...(await original<object>()), native: () => ({}) }))
afterEach(() => vi.unstubAllGlobals())

test("on a phone a file goes to a signed address without the session, and the storage's 403 ends none", async () => {
  const fetch = vi.fn<typeof window.fetch>(async () => new Response('', { status: 403 }))
  vi.stubGlobal('fetch', fetch)
  const client = new S3BucketClient(toS3ServiceModel({ slug: 'shop', s3: { access_key: 'id', secret_key: 'secret' } }))
  const file = new File(['tea'], 'a b.txt')

  const failure = await client
    .createFile(file, 'docs/a b.txt', { signal: new AbortController().signal, mayReplace: false })
    .catch((error: unknown) => error)

  expect(String(failure)).toContain('403')
  expect(GlobalErrorHandler.isThrowable(failure)).toBe(false)
  const [url, request] = fetch.mock.calls[0]
  expect(url).toMatch(/\/shop\/docs\/a%20b\.txt\?.*X-Amz-Expires=900.*x-amz-acl=private/)
  expect(request).toEqual({ method: 'PUT', body: file, credentials: 'omit', signal: expect.anything() })
})
