import { storageEndpoint } from '../endpoint'
import type { S3ServiceModel } from '../storageModel'
import { encodeDisposition, headersOf, readHeader } from './headers'
import { nameOf, type S3ObjectListPage, type S3ObjectMetadata, type S3ObjectModel } from './objects'
import { S3BucketClient, type UploadWatch } from './S3BucketClient'

/** The most keys that the protocol lists or deletes in one request. */
const batchSize = 1000
/** The browser opens six connections to a server: the listing must get one, too. */
const atOnce = 4
/** Up to this many names are looked up one by one. For more, the whole folder is listed, which may hold a million files. */
const fewKeys = 100

export const chunkArray = <Item>(list: Item[], size = batchSize) =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, index) => list.slice(index * size, (index + 1) * size))

/**
 * Runs a task for each, a few at a time: what has not begun yet is not signed yet, and a signature lives for 15 minutes. It
 * fails with the first failure, but only when all have ended: until then the bucket goes on changing.
 */
export async function aFewAtATime<Item>(items: readonly Item[], task: (item: Item) => Promise<unknown>) {
  const waiting = items.values()
  const failures: unknown[] = []
  const runRest = async () => {
    for (const item of waiting) await task(item).catch((error: unknown) => failures.push(error))
  }
  await Promise.all(Array.from({ length: atOnce }, runRest))
  if (failures.length) throw failures[0]
}

/** The file manager's operations on buckets. Screens get it from `useFileManager`. It shows no message. */
export class S3FileManagerService {
  private readonly clients = new Map<string, S3BucketClient>()

  reset() {
    for (const client of this.clients.values()) client.close()
    this.clients.clear()
  }

  private getS3Client(bucket: S3ServiceModel) {
    const id = `${bucket.slug} ${bucket.accessKey}`
    if (!this.clients.has(id)) this.clients.set(id, new S3BucketClient(bucket))
    return this.clients.get(id)!
  }

  /** With an empty delimiter, everything below the prefix at any depth. */
  async listFiles(
    bucket: S3ServiceModel,
    prefix: string,
    maxKeys: number,
    continuationToken?: string,
    delimiter = '/',
  ): Promise<S3ObjectListPage> {
    const reply = await this.getS3Client(bucket).listFiles(prefix, delimiter, maxKeys, continuationToken)
    const { Contents = [], CommonPrefixes = [] } = reply
    const objects = Contents.map(({ Key = '', Size = 0, LastModified }) => ({
      key: Key,
      size: Size,
      date: LastModified,
    }))
    const folders = CommonPrefixes.map(({ Prefix = '' }) => ({ key: Prefix, size: 0 }))
    return {
      entries: [...objects.filter(({ key }) => key !== prefix), ...folders],
      marker: objects.find(({ key }) => key === prefix),
      nextContinuationToken: reply.NextContinuationToken || undefined,
    }
  }

  /** Includes the folder's marker object. */
  async listAllFiles(bucket: S3ServiceModel, prefix: string) {
    const all: S3ObjectModel[] = []
    let token: string | undefined
    do {
      const { entries, marker, nextContinuationToken } = await this.listFiles(bucket, prefix, batchSize, token, '')
      all.push(...(marker ? [marker] : []), ...entries)
      token = nextContinuationToken
    } while (token)
    return all
  }

  /** A folder exists as soon as anything lies in it. */
  async exists(bucket: S3ServiceModel, key: string) {
    const { entries, marker } = await this.listFiles(bucket, key, 1, undefined, '')
    return !!marker || (key.endsWith('/') && entries.length > 0)
  }

  /** Those of the files' keys, all in one folder, that the bucket holds already. */
  async findTaken(bucket: S3ServiceModel, prefix: string, keys: string[]) {
    const taken = new Set<string>()
    if (keys.length <= fewKeys)
      await aFewAtATime(keys, async (key) => (await this.exists(bucket, key)) && taken.add(key))
    else {
      const wanted = new Set(keys)
      let token: string | undefined
      do {
        const page = await this.listFiles(bucket, prefix, batchSize, token)
        for (const { key } of page.entries) if (wanted.has(key)) taken.add(key)
        token = page.nextContinuationToken
      } while (token)
    }
    return taken
  }

  createFile(bucket: S3ServiceModel, file: File, key: string, watch: UploadWatch) {
    return this.getS3Client(bucket).createFile(file, key, watch)
  }

  removeLeftovers(bucket: S3ServiceModel) {
    return this.getS3Client(bucket).removeLeftovers()
  }

  createFolder(bucket: S3ServiceModel, key: string) {
    return this.getS3Client(bucket).createFolder(key)
  }

  /** One batch (see `chunkArray`). The storage names what it has refused inside a reply that reads as a success. */
  async deleteFiles(bucket: S3ServiceModel, objects: S3ObjectModel[]) {
    const { Errors = [] } = await this.getS3Client(bucket).deleteFiles(objects.map(({ key }) => key))
    if (Errors.length) throw new Error(`The storage refused to delete ${Errors.length} objects: ${Errors[0].Code}`)
  }

  async renameFile(bucket: S3ServiceModel, object: S3ObjectModel, key: string): Promise<S3ObjectModel> {
    await this.getS3Client(bucket).moveFile(object.key, key)
    return { ...object, key, date: new Date() }
  }

  async getFileLink(bucket: S3ServiceModel, key: string, expiresIn: number) {
    if (bucket.isPublic) return `${storageEndpoint()}/${bucket.slug}/${encodeURIComponent(key)}`
    return this.getS3Client(bucket).getFileLink(key, expiresIn)
  }

  async getFileDetails(bucket: S3ServiceModel, { key }: S3ObjectModel): Promise<S3ObjectMetadata> {
    const stored = await this.getS3Client(bucket).getFileDetails(key)
    return {
      cacheControl: stored.CacheControl ?? '',
      contentDisposition: readHeader(stored.ContentDisposition),
      contentEncoding: stored.ContentEncoding ?? '',
      contentType: stored.ContentType ?? '',
    }
  }

  /** The copy replaces all headers, so those that are not edited here are read and sent along. */
  async setFileDetails(bucket: S3ServiceModel, { key }: S3ObjectModel, details: S3ObjectMetadata) {
    const client = this.getS3Client(bucket)
    await client.copyFile(key, key, {
      ...headersOf(await client.getFileDetails(key)),
      CacheControl: details.cacheControl.trim().replace(/^\d+$/, 'max-age=$&') || undefined, // asked for in seconds
      ContentDisposition: encodeDisposition(details.contentDisposition.trim()) || undefined,
      ContentEncoding: details.contentEncoding.trim() || undefined,
      ContentType: details.contentType.trim() || undefined,
    })
  }

  /** As Blobs, which the browser keeps on disk: a file read into bytes has to fit into memory. */
  downloadFiles(bucket: S3ServiceModel, objects: S3ObjectModel[], save: (name: string, content: Blob) => unknown) {
    const client = this.getS3Client(bucket)
    return aFewAtATime(objects, async (object) => {
      const { Body, ContentType = 'application/octet-stream' } = await client.getFile(object.key)
      if (!Body) return
      const content = new Response(Body as BodyInit, { headers: { 'content-type': ContentType } })
      await save(nameOf(object), await content.blob())
    })
  }
}
