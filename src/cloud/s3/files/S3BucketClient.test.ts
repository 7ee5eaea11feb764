import { S3Client } from '@aws-sdk/client-s3'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { toS3ServiceModel } from '../storageModel'
import { StorageReplyError } from './persistently'
import { S3BucketClient } from './S3BucketClient'

vi.mock('@/core/native/native', async (original) => ({ ...(await original<object>()), native: () => ({}) }))
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})
const shop = toS3ServiceModel({ slug: 'shop', s3: { access_key: 'id', secret_key: 'secret' } })

/** Stands in for the storage where files are sent past its client. It takes all after these answers; 0 cuts the line. */
function answerUploads(...statuses: number[]) {
  const sent: { url: string; headers: [string, string][]; body: Blob }[] = []
  class Upload {
    upload = {}
    status = 0
    url = ''
    headers: [string, string][] = []
    onloadend?: () => void
    open = (_method: string, url: string) => void (this.url = url)
    setRequestHeader = (...header: [string, string]) => void this.headers.push(header)
    getResponseHeader = () => 'one'
    send(body: Blob) {
      sent.push({ url: this.url, headers: this.headers, body })
      this.status = statuses.shift() ?? 200
      queueMicrotask(() => this.onloadend?.())
    }
  }
  vi.stubGlobal('XMLHttpRequest', Upload)
  return sent
}

test("on a phone a file goes to a signed address without the session, and the storage's 403 ends none", async () => {
  const sent = answerUploads(403)
  const client = new S3BucketClient(shop)
  const file = new File(['tea'], 'a b.txt')

  const failure = await client
    .createFile(file, 'docs/a b.txt', { signal: new AbortController().signal, mayReplace: false })
    .catch((error: unknown) => error)

  expect(String(failure)).toContain('403')
  expect(GlobalErrorHandler.isThrowable(failure)).toBe(false)
  const url = expect.stringMatching(/\/shop\/docs\/a%20b\.txt\?.*X-Amz-Expires=900.*x-amz-acl=private/)
  expect(sent).toEqual([{ url, headers: [['Content-Type', 'application/octet-stream']], body: file }])
})

test('a link lives as long as it says, also when it is made on a device whose clock is behind', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T10:00:00Z'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(S3Client.prototype, 'send').mockImplementation(async function (this: S3Client) {
    this.config.systemClockOffset = 2 * 3_600_000 // as any reply of the storage shows it
  })
  const client = new S3BucketClient(shop)
  await client.listFiles('', '/', 1)
  expect(await client.getFileLink('a.txt', 3600)).toContain('X-Amz-Date=20260301T120000Z')
})

test.each([
  ['replaces no other that has taken its name since', 9, false, 1],
  ['is sent again where only its answer was lost', 3, false, 2],
  ['replaces another if the customer has said so', 9, true, 2],
])('a file that was held up by a cut line %s', async (_, Size, mayReplace, tries) => {
  vi.spyOn(S3Client.prototype, 'send').mockImplementation(async () => ({ Contents: [{ Key: 'a.txt', Size }] }))
  const sent = answerUploads(0)
  const watch = { signal: new AbortController().signal, mayReplace }
  const upload = new S3BucketClient(shop).createFile(new File(['tea'], 'a.txt'), 'a.txt', watch)
  const failure = upload.catch((error: unknown) => error)
  await vi.waitUntil(() => sent.length)
  setTimeout(() => window.dispatchEvent(new Event('online')), 10)
  expect(await failure).toEqual(tries > 1 ? undefined : new StorageReplyError(412))
  expect(sent).toHaveLength(tries)
})

test.each([
  ['has arrived when the storage holds it', 0, undefined],
  ['has not when the storage holds another of its name', 1, { $metadata: { httpStatusCode: 404 } }],
])('a large file whose completion finds the upload gone %s', async (_, difference, failure) => {
  const file = new File([], 'film.bin')
  Object.defineProperty(file, 'size', { value: 100 * 1024 ** 2 })
  answerUploads()
  vi.spyOn(S3Client.prototype, 'send').mockImplementation(async (command: object) => {
    if (command.constructor.name === 'CompleteMultipartUploadCommand') throw { $metadata: { httpStatusCode: 404 } }
    return { UploadId: 'one', ContentLength: file.size + difference }
  })
  const upload = new S3BucketClient(shop).createFile(file, 'film.bin', {
    signal: new AbortController().signal,
    mayReplace: true,
  })
  expect(await upload.catch((error: unknown) => error)).toEqual(failure)
})

const size = 12 * 1024 ** 3
const Grants = [{ URI: 'all' }, {}].map((Grantee) => ({ Grantee, Permission: 'READ' }))

/** A storage with one file, of 12 GB and for everybody, that is replaced after `replacedAfter` copied parts. */
function storeLargeFile(replacedAfter = Infinity) {
  const sent: [name: string, input: Record<string, unknown>][] = []
  const inputsOf = (name: string) => sent.filter(([other]) => other === name).map(([, input]) => input)
  vi.spyOn(S3Client.prototype, 'send').mockImplementation(async (command: object) => {
    const { input } = command as { input: Record<string, unknown> }
    const name = command.constructor.name.replace('Command', '')
    sent.push([name, input])
    if (name === 'CopyObject') throw new Error('EntityTooLarge')
    const ETag = inputsOf('UploadPartCopy').length < replacedAfter ? 'old' : 'new'
    if (name === 'HeadObject')
      return { ETag, ContentLength: size, ContentType: 'application/zip', Metadata: { by: 'anna' } }
    return { UploadId: 'one', Grants, CopyPartResult: { ETag: `of ${String(input.CopySourceRange)}` } }
  })
  return inputsOf
}

test('a file that is too large for one copy is copied in parts, with its headers and readers', async () => {
  const inputsOf = storeLargeFile()
  await new S3BucketClient(shop).copyFile('a b.zip', 'c.zip')

  expect(inputsOf('CreateMultipartUpload')).toMatchObject([
    { Key: 'c.zip', ContentType: 'application/zip', Metadata: { by: 'anna' }, GrantRead: 'uri="all"' },
  ])
  const ranges = ['bytes=0-5368709119', 'bytes=5368709120-10737418239', `bytes=10737418240-${size - 1}`]
  expect(inputsOf('UploadPartCopy').map((input) => [input.CopySource, input.CopySourceRange])).toEqual(
    ranges.map((range) => ['shop/a%20b.zip', range]),
  )
  expect(inputsOf('CompleteMultipartUpload')).toMatchObject([
    { MultipartUpload: { Parts: ranges.map((range, index) => ({ PartNumber: index + 1, ETag: `of ${range}` })) } },
  ])
})

test('a file that is replaced while its parts are copied gives no copy', async () => {
  const inputsOf = storeLargeFile(2)
  await expect(new S3BucketClient(shop).copyFile('a b.zip', 'c.zip')).rejects.toThrow('replaced')
  expect(inputsOf('CompleteMultipartUpload')).toEqual([])
  expect(inputsOf('AbortMultipartUpload')).toHaveLength(1)
})

test.each([
  ['takes its old name away', 'old', 1],
  ['leaves there what another device has put there meanwhile', 'new', 0],
])('a file that gets another name %s', async (_, later, removals) => {
  const sent: string[] = []
  vi.spyOn(S3Client.prototype, 'send').mockImplementation(async (command: object) => {
    sent.push(command.constructor.name)
    return { ETag: sent.includes('CopyObjectCommand') ? later : 'old' }
  })
  const renaming = new S3BucketClient(shop).moveFile('a.txt', 'b.txt')
  await (removals ? renaming : expect(renaming).rejects.toThrow('replaced'))
  expect(sent.filter((name) => name === 'DeleteObjectCommand')).toHaveLength(removals)
})
