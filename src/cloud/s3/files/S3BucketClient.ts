/** Speaks the S3 protocol to one bucket, with its own keys. The library is large: only the file manager imports this. */
import {
  AbortMultipartUploadCommand,
  CompleteMultipartUploadCommand,
  CopyObjectCommand,
  CreateMultipartUploadCommand,
  DeleteObjectCommand,
  DeleteObjectsCommand,
  GetObjectCommand,
  HeadObjectCommand,
  ListObjectsV2Command,
  PutObjectCommand,
  S3Client,
  UploadPartCommand,
  type CompletedPart,
  type CopyObjectRequest,
  type UploadPartRequest,
} from '@aws-sdk/client-s3'
import { getSignedUrl } from '@aws-sdk/s3-request-presigner'
import { native } from '@/core/native/native'
import { storageEndpoint } from '../endpoint'
import type { S3ServiceModel } from '../storageModel'

const MAX_FILE_SIZE_BYTES = 100 * 1024 ** 2
const MIN_CHUNK_SIZE_BYTES = 5 * 1024 ** 2
const forUpload = { expiresIn: 900 }

/** A rest that is too small for a part of its own joins the part before it. */
export function cutIntoParts(file: Blob) {
  const count = Math.floor((file.size - MIN_CHUNK_SIZE_BYTES) / MAX_FILE_SIZE_BYTES) + 1
  return Array.from({ length: count }, (_, index) =>
    file.slice(index * MAX_FILE_SIZE_BYTES, index === count - 1 ? file.size : (index + 1) * MAX_FILE_SIZE_BYTES),
  )
}

/** No cache on the way answers such a read. */
const uncached = () => ({ IfNoneMatch: String(Date.now()) })

export class S3BucketClient {
  private readonly bucket: string
  private readonly s3: S3Client
  private readonly closing = new AbortController()
  private readonly options = { abortSignal: this.closing.signal }

  constructor({ slug, accessKey, secretKey }: S3ServiceModel) {
    this.bucket = slug
    this.s3 = new S3Client({
      endpoint: storageEndpoint(),
      forcePathStyle: true,
      region: 'us-west-2',
      credentials: { accessKeyId: accessKey, secretAccessKey: secretKey },
      requestChecksumCalculation: 'WHEN_REQUIRED',
      responseChecksumValidation: 'WHEN_REQUIRED',
    })
  }

  /** Cancels all that is under way. */
  close() {
    this.closing.abort()
  }

  private at(key: string) {
    return { Bucket: this.bucket, Key: key }
  }

  async createFolder(key: string) {
    const marker = { ...this.at(key), ContentType: 'application/x-directory', ContentLength: 0 }
    await this.s3.send(new PutObjectCommand(marker), this.options)
  }

  async createFile(file: File, key: string) {
    const object = { ...this.at(key), ContentType: file.type || undefined }
    if (file.size >= MAX_FILE_SIZE_BYTES) return this.uploadInParts(file, object)
    const whole = { ...object, ContentLength: file.size }
    if (!native()) await this.s3.send(new PutObjectCommand({ ...whole, Body: file }), this.options)
    else
      await this.put(await getSignedUrl(this.s3, new PutObjectCommand({ ...whole, ACL: 'private' }), forUpload), file)
  }

  private async uploadInParts(file: File, object: { Bucket: string; Key: string; ContentType?: string }) {
    const { UploadId } = await this.s3.send(new CreateMultipartUploadCommand(object), this.options)
    const upload = { ...this.at(object.Key), UploadId }
    try {
      const Parts: CompletedPart[] = []
      for (const part of cutIntoParts(file)) {
        const PartNumber = Parts.length + 1
        Parts.push({ PartNumber, ETag: await this.uploadPart({ ...upload, PartNumber }, part) })
      }
      await this.s3.send(new CompleteMultipartUploadCommand({ ...upload, MultipartUpload: { Parts } }), this.options)
    } catch (error) {
      // Or its parts would be stored and billed where no listing shows them.
      await this.s3.send(new AbortMultipartUploadCommand(upload)).catch(() => {})
      throw error
    }
  }

  private async uploadPart(request: UploadPartRequest, part: Blob) {
    if (native()) return this.put(await getSignedUrl(this.s3, new UploadPartCommand(request), forUpload), part)
    return (await this.s3.send(new UploadPartCommand({ ...request, Body: part }), this.options)).ETag
  }

  /** Past the panel's transport: the storage must not get the session token, and its 403 ends no session. */
  private async put(url: string, body: Blob) {
    const reply = await fetch(url, { method: 'PUT', body, credentials: 'omit', signal: this.closing.signal })
    if (!reply.ok) throw new Error(`The storage refused an upload with status ${reply.status}`)
    return reply.headers.get('etag') ?? undefined
  }

  listFiles(Prefix: string, Delimiter: string, MaxKeys: number, ContinuationToken?: string) {
    const request = { Bucket: this.bucket, Prefix, Delimiter, MaxKeys, ContinuationToken }
    return this.s3.send(new ListObjectsV2Command(request), this.options)
  }

  deleteFile(key: string) {
    return this.s3.send(new DeleteObjectCommand(this.at(key)), this.options)
  }

  deleteFiles(keys: string[]) {
    const Delete = { Objects: keys.map((Key) => ({ Key })) }
    return this.s3.send(new DeleteObjectsCommand({ Bucket: this.bucket, Delete }), this.options)
  }

  /** Without `headers` the copy keeps those of its source. */
  copyFile(source: string, target: string, headers?: Partial<CopyObjectRequest>) {
    const CopySource = `${this.bucket}/${encodeURIComponent(source)}`
    const replaced = headers && { ...headers, MetadataDirective: 'REPLACE' as const }
    return this.s3.send(new CopyObjectCommand({ ...replaced, ...this.at(target), CopySource }), this.options)
  }

  getFileLink(key: string, expiresIn: number) {
    return getSignedUrl(this.s3, new GetObjectCommand(this.at(key)), { expiresIn })
  }

  getFileDetails(key: string) {
    return this.s3.send(new HeadObjectCommand({ ...this.at(key), ...uncached() }), this.options)
  }

  getFile(key: string) {
    return this.s3.send(new GetObjectCommand({ ...this.at(key), ...uncached() }), this.options)
  }
}
