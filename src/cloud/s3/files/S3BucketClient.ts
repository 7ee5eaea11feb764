/** Speaks the S3 protocol to one bucket, with its own keys. The library is large: only the file manager imports this. */
import {
  AbortMultipartUploadCommand,
  CompleteMultipartUploadCommand,
  CopyObjectCommand,
  CreateMultipartUploadCommand,
  DeleteObjectCommand,
  DeleteObjectsCommand,
  GetObjectAclCommand,
  GetObjectCommand,
  HeadObjectCommand,
  ListObjectsV2Command,
  PutObjectCommand,
  S3Client,
  UploadPartCommand,
  UploadPartCopyCommand,
  type CompletedPart,
  type CopyObjectRequest,
  type CreateMultipartUploadRequest,
  type HeadObjectCommandOutput,
} from '@aws-sdk/client-s3'
import { getSignedUrl } from '@aws-sdk/s3-request-presigner'
import { native } from '@/core/native/native'
import { storageEndpoint } from '../endpoint'
import type { S3ServiceModel } from '../storageModel'
import { headersOf } from './headers'
import { hasNoRights, toGrantHeaders } from './rights'
import { rememberUpload, removeLeftovers, type UnfinishedUpload } from './leftovers'
import { isGone, persistently, StorageReplyError, type Watch } from './persistently'
import { putFile, type OnSent } from './putFile'

const MAX_FILE_SIZE_BYTES = 100 * 1024 ** 2
const MIN_CHUNK_SIZE_BYTES = 5 * 1024 ** 2
/** The storage takes no more parts of one file. */
const mostParts = 10_000
/** What the storage copies in one request. */
const largestCopy = 5 * 1024 ** 3

export interface UploadWatch extends Watch {
  signal: AbortSignal
  /** The customer knows that the name is taken. */
  mayReplace: boolean
  /** Hears how much of the whole file has been sent. */
  onSent?: OnSent
}

/** A rest that is too small for a part of its own joins the part before it. */
export function cutIntoParts(file: Blob) {
  const partSize = Math.max(MAX_FILE_SIZE_BYTES, Math.ceil(file.size / mostParts))
  const count = Math.floor((file.size - MIN_CHUNK_SIZE_BYTES) / partSize) + 1
  return Array.from({ length: count }, (_, index) =>
    file.slice(index * partSize, index === count - 1 ? file.size : (index + 1) * partSize),
  )
}

/** Another device has put a file there during the upload. The storage's own word for it: no repetition helps. */
const nameTaken = () => new StorageReplyError(412)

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

  /** One that was begun is given up by `signal` alone: it outlasts a line that is cut, and the storage's bad minutes. */
  async createFile(file: File, key: string, watch: UploadWatch) {
    const object = { ...this.at(key), ContentType: file.type || undefined }
    if (file.size >= MAX_FILE_SIZE_BYTES) return this.uploadInParts(file, object, watch)
    const whole = { ...object, ContentLength: file.size, ACL: native() ? ('private' as const) : undefined }
    let tries = 0
    await persistently(async () => {
      // A laptop may wake between two tries. Of the same size it is most likely this very file, and only the answer was lost.
      const stored = tries++ && !watch.mayReplace && (await this.find(object.Key))
      if (stored && stored.Size !== file.size) throw nameTaken()
      await this.put(new PutObjectCommand(whole), file, watch.signal, watch.onSent)
    }, watch)
  }

  private async uploadInParts(
    file: File,
    object: { Bucket: string; Key: string; ContentType?: string },
    watch: UploadWatch,
  ) {
    const begin = () => this.s3.send(new CreateMultipartUploadCommand(object), { abortSignal: watch.signal })
    const { UploadId } = await persistently(begin, watch)
    const upload = { ...this.at(object.Key), UploadId: UploadId! }
    const leftover = await rememberUpload(upload)
    try {
      const Parts: CompletedPart[] = []
      let sent = 0
      for (const part of cutIntoParts(file)) {
        const request = { ...upload, PartNumber: Parts.length + 1 }
        const before = sent
        const onSent = (bytes: number) => watch.onSent?.(before + bytes)
        const sendPart = () => this.put(new UploadPartCommand(request), part, watch.signal, onSent)
        const ETag = await persistently(sendPart, watch)
        Parts.push({ PartNumber: request.PartNumber, ETag })
        sent += part.size
      }
      if (!watch.mayReplace && (await persistently(() => this.find(object.Key), watch))) throw nameTaken()
      await persistently(() => this.complete(upload, Parts, file.size, watch.signal), watch)
      leftover.forget()
    } catch (error) {
      void this.removeUpload(upload).then(leftover.forget, leftover.release)
      throw error
    }
  }

  /** The library sends it again by itself. If the upload has gone by then, it is complete: only the first answer was lost. */
  private async complete(upload: UnfinishedUpload, Parts: CompletedPart[], size: number, abortSignal: AbortSignal) {
    const complete = new CompleteMultipartUploadCommand({ ...upload, MultipartUpload: { Parts } })
    await this.s3.send(complete, { abortSignal }).catch(async (error: unknown) => {
      if (!isGone(error) || (await this.getFileDetails(upload.Key)).ContentLength !== size) throw error
    })
  }

  /** Removes the parts that have arrived: they would be stored and billed where no listing shows them. */
  private async removeUpload(upload: UnfinishedUpload) {
    const remove = () => this.s3.send(new AbortMultipartUploadCommand(upload))
    await persistently(remove).catch((error: unknown) => {
      if (!isGone(error)) throw error
    })
  }

  /** What an earlier visit could not remove, because the line or the page was gone. */
  removeLeftovers() {
    return removeLeftovers(this.bucket, (upload) => this.removeUpload(upload))
  }

  /** An address that works without the keys, counted from the storage's time: the device's clock may be wrong. */
  private sign(command: GetObjectCommand | PutObjectCommand | UploadPartCommand, expiresIn: number) {
    const signingDate = new Date(Date.now() + this.s3.config.systemClockOffset)
    return getSignedUrl(this.s3, command as GetObjectCommand, { expiresIn, signingDate })
  }

  /** To be signed anew for each try: the storage takes no signature older than 15 minutes. */
  private async put(command: PutObjectCommand | UploadPartCommand, body: Blob, signal: AbortSignal, onSent?: OnSent) {
    return putFile(await this.sign(command, 900), body, signal, onSent)
  }

  listFiles(Prefix: string, Delimiter: string, MaxKeys: number, ContinuationToken?: string) {
    const request = { Bucket: this.bucket, Prefix, Delimiter, MaxKeys, ContinuationToken }
    return this.s3.send(new ListObjectsV2Command(request), this.options)
  }

  private async find(key: string) {
    const { Contents } = await this.listFiles(key, '', 1)
    return Contents?.find(({ Key }) => Key === key)
  }

  deleteFile(key: string) {
    return this.s3.send(new DeleteObjectCommand(this.at(key)), this.options)
  }

  deleteFiles(keys: string[]) {
    const Delete = { Objects: keys.map((Key) => ({ Key })) }
    return this.s3.send(new DeleteObjectsCommand({ Bucket: this.bucket, Delete }), this.options)
  }

  private sourceOf(key: string) {
    return `${this.bucket}/${encodeURIComponent(key)}`
  }

  /** Without `headers` the copy keeps those of its source. Who may read it is never copied by the storage itself. */
  async copyFile(source: string, target: string, headers?: Partial<CopyObjectRequest>) {
    const CopySource = this.sourceOf(source)
    const replaced = headers && { ...headers, MetadataDirective: 'REPLACE' as const }
    const rights = await this.getRights(source)
    const request = { ...replaced, ...rights, ...this.at(target), CopySource }
    try {
      await this.s3.send(new CopyObjectCommand(request), this.options)
    } catch (error) {
      const stored = await this.getFileDetails(source)
      if (!stored.ContentLength || stored.ContentLength <= largestCopy) throw error
      await this.copyInParts(source, stored, {
        ...(headers ?? headersOf(stored)),
        ...rights,
        ...this.at(target),
      })
    }
  }

  private async copyInParts(
    source: string,
    { ContentLength: size = 0, ETag: version }: HeadObjectCommandOutput,
    object: CreateMultipartUploadRequest,
  ) {
    const CopySource = this.sourceOf(source)
    const { UploadId } = await this.s3.send(new CreateMultipartUploadCommand(object), this.options)
    const upload = { ...this.at(object.Key!), UploadId: UploadId! }
    const leftover = await rememberUpload(upload)
    try {
      const Parts: CompletedPart[] = []
      for (let start = 0; start < size; start += largestCopy) {
        const CopySourceRange = `bytes=${start}-${Math.min(start + largestCopy, size) - 1}`
        const request = { ...upload, CopySource, CopySourceRange, PartNumber: Parts.length + 1 }
        const { CopyPartResult } = await this.s3.send(new UploadPartCopyCommand(request), this.options)
        Parts.push({ PartNumber: request.PartNumber, ETag: CopyPartResult?.ETag })
      }
      await this.checkVersion(source, version) // Parts of two files make neither.
      await this.complete(upload, Parts, size, this.closing.signal)
      leftover.forget()
    } catch (error) {
      void this.removeUpload(upload).then(leftover.forget, leftover.release)
      throw error
    }
  }

  /**
   * The storage can only copy and delete. What another device has put there during the copy must not go with the old name.
   */
  async moveFile(source: string, target: string) {
    const { ETag } = await this.getFileDetails(source)
    await this.copyFile(source, target)
    await this.checkVersion(source, ETag)
    await this.deleteFile(source)
  }

  private async checkVersion(key: string, version?: string) {
    if ((await this.getFileDetails(key)).ETag !== version) throw new Error('The file was replaced while it was copied')
  }

  private async getRights(key: string) {
    try {
      return toGrantHeaders(await this.s3.send(new GetObjectAclCommand(this.at(key)), this.options))
    } catch (error) {
      if (hasNoRights(error)) return {}
      throw error
    }
  }

  getFileLink(key: string, expiresIn: number) {
    return this.sign(new GetObjectCommand(this.at(key)), expiresIn)
  }

  getFileDetails(key: string) {
    return this.s3.send(new HeadObjectCommand({ ...this.at(key), ...uncached() }), this.options)
  }

  getFile(key: string) {
    return this.s3.send(new GetObjectCommand({ ...this.at(key), ...uncached() }), this.options)
  }
}
