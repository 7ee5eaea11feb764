/** The operations of the S3 protocol that the panel uses. */
import { randomUUID } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'
import { newObject, type Bucket, type StoredObject } from './buckets'

interface StoreRequest {
  bucket: Bucket
  key: string
  query: URLSearchParams
  headers: IncomingHttpHeaders
  body: Buffer
}
export interface StoreReply {
  status?: number
  headers?: Record<string, string>
  xml?: string
  object?: StoredObject
}

const escape = (value: unknown) => String(value).replace(/[<>&"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
const entities: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }
const valuesOf = (xml: Buffer, name: string) =>
  [...xml.toString().matchAll(new RegExp(`<${name}>([^<]*)<`, 'g'))].map(([, value]) =>
    value.replace(/&(#?\w+);/g, (_, entity: string) => entities[entity] ?? String.fromCharCode(+`0${entity.slice(1)}`)),
  )
const tag = (name: string, ...content: string[]) => `<${name}>${content.join('')}</${name}>`
const fields = (values: object) =>
  Object.entries(values)
    .map(([name, value]) => (value === undefined ? '' : tag(name, escape(value))))
    .join('')

export const storeError = (status: number, Code: string): StoreReply => ({
  status,
  xml: tag('Error', fields({ Code, Message: Code })),
})

const keptHeader = /^(x-amz-meta-.+|content-(type|disposition|encoding|language)|cache-control|expires)$/
const keptHeaders = (headers: IncomingHttpHeaders) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => keptHeader.test(name))) as Record<string, string>

function read({ bucket, key }: StoreRequest): StoreReply {
  const object = bucket.objects.get(key)
  if (!object) return storeError(404, 'NoSuchKey')
  const facts = {
    etag: object.etag,
    'content-length': `${object.size}`,
    'last-modified': object.modified.toUTCString(),
  }
  return { object, headers: { ...object.headers, ...facts } }
}

const everybody = 'http://acs.amazonaws.com/groups/global/AllUsers'
const opens = (headers: IncomingHttpHeaders) => `${headers['x-amz-grant-read']}`.includes(everybody)
const grant = (grantee: object, Permission: string) =>
  tag('Grant', tag('Grantee', fields(grantee)), fields({ Permission }))

const remove = ({ objects }: Bucket, key: string) => !objects.get(key)?.isLocked && (objects.delete(key), true)

export const operations = {
  GetObject: read,
  HeadObject: read,

  GetObjectAcl({ bucket, key }) {
    const object = bucket.objects.get(key)
    if (!object) return storeError(404, 'NoSuchKey')
    const grants = [grant({ ID: 'owner' }, 'FULL_CONTROL'), object.isOpen ? grant({ URI: everybody }, 'READ') : '']
    return {
      xml: tag('AccessControlPolicy', tag('Owner', fields({ ID: 'owner' })), tag('AccessControlList', ...grants)),
    }
  },

  ListObjectsV2({ bucket: { objects }, query }) {
    const [prefix, delimiter, token] = ['prefix', 'delimiter', 'continuation-token'].map(
      (name) => query.get(name) ?? '',
    )
    const groupOf = (key: string) =>
      delimiter && key.includes(delimiter, prefix.length) ? key.slice(0, key.indexOf(delimiter, prefix.length) + 1) : ''
    const after = Buffer.from(token, 'base64').toString()
    const inside = [...objects.keys()].filter((key) => key.startsWith(prefix))
    const names = [...new Set(inside.map((key) => groupOf(key) || key))].filter((name) => name > after).sort()
    const page = names.slice(0, Math.min(Number(query.get('max-keys') ?? 1000), 1000))
    const entries = page.map((Key) => {
      if (groupOf(Key)) return tag('CommonPrefixes', fields({ Prefix: Key }))
      const { size, etag, modified } = objects.get(Key)!
      return tag('Contents', fields({ Key, Size: size, ETag: etag, LastModified: modified.toISOString() }))
    })
    const IsTruncated = names.length > page.length
    const NextContinuationToken = IsTruncated ? Buffer.from(page.at(-1)!).toString('base64') : undefined
    const facts = { IsTruncated, KeyCount: page.length, ContinuationToken: token || undefined, NextContinuationToken }
    return { xml: tag('ListBucketResult', fields(facts), ...entries) }
  },

  PutObject({ bucket, key, headers, body }) {
    const object = newObject(body, keptHeaders(headers))
    bucket.objects.set(key, object)
    return { headers: { etag: object.etag } }
  },

  CopyObject({ bucket, key, headers }) {
    const source = bucket.objects.get(decodeURIComponent(`${headers['x-amz-copy-source']}`).replace(/^\/?[^/]+\//, ''))
    if (!source) return storeError(404, 'NoSuchKey')
    const replaces = headers['x-amz-metadata-directive'] === 'REPLACE'
    const copy = { ...source, modified: new Date(), headers: replaces ? keptHeaders(headers) : source.headers }
    bucket.objects.set(key, { ...copy, isLocked: bucket.objects.get(key)?.isLocked, isOpen: opens(headers) })
    return { xml: tag('CopyObjectResult', fields({ ETag: copy.etag, LastModified: copy.modified.toISOString() })) }
  },

  DeleteObject: ({ bucket, key }) => (remove(bucket, key) ? { status: 204 } : storeError(403, 'AccessDenied')),

  DeleteObjects({ bucket, body }) {
    const keys = valuesOf(body, 'Key')
    if (!keys.length || keys.length > 1000) return storeError(400, 'MalformedXML')
    const results = keys.map((Key) =>
      remove(bucket, Key) ? tag('Deleted', fields({ Key })) : tag('Error', fields({ Key, Code: 'AccessDenied' })),
    )
    return { xml: tag('DeleteResult', ...results) }
  },

  CreateMultipartUpload({ bucket, key, headers }) {
    const UploadId = randomUUID()
    bucket.uploads.set(UploadId, { headers: keptHeaders(headers), parts: new Map() })
    return { xml: tag('InitiateMultipartUploadResult', fields({ Key: key, UploadId })) }
  },

  UploadPart({ bucket, query, body }) {
    const upload = bucket.uploads.get(query.get('uploadId')!)
    if (!upload) return storeError(404, 'NoSuchUpload')
    const part = newObject(body)
    upload.parts.set(Number(query.get('partNumber')), part)
    return { headers: { etag: part.etag } }
  },

  CompleteMultipartUpload({ bucket, key, query, body }) {
    const upload = bucket.uploads.get(query.get('uploadId')!)
    if (!upload) return storeError(404, 'NoSuchUpload')
    const etags = valuesOf(body, 'ETag')
    const parts = valuesOf(body, 'PartNumber').map((number) => upload.parts.get(Number(number)))
    if (parts.some((part, index) => !part || part.etag !== etags[index])) return storeError(400, 'InvalidPart')
    if (parts.slice(0, -1).some((part) => part!.size < 5 * 1024 ** 2)) return storeError(400, 'EntityTooSmall')
    bucket.objects.set(key, newObject(Buffer.concat(parts.map((part) => part!.content!)), upload.headers))
    bucket.uploads.delete(query.get('uploadId')!)
    return { xml: tag('CompleteMultipartUploadResult', fields({ Key: key })) }
  },

  AbortMultipartUpload: ({ bucket, query }) =>
    bucket.uploads.delete(query.get('uploadId')!) ? { status: 204 } : storeError(404, 'NoSuchUpload'),
} satisfies Record<string, (request: StoreRequest) => StoreReply>

export function operationOf(
  method: string | undefined,
  { key, query, headers }: Omit<StoreRequest, 'bucket' | 'body'>,
): keyof typeof operations {
  const isUpload = query.has('uploadId')
  if (method === 'HEAD') return 'HeadObject'
  if (method === 'DELETE') return isUpload ? 'AbortMultipartUpload' : 'DeleteObject'
  if (method === 'PUT') return isUpload ? 'UploadPart' : headers['x-amz-copy-source'] ? 'CopyObject' : 'PutObject'
  if (query.has('acl')) return 'GetObjectAcl'
  if (method !== 'POST') return key ? 'GetObject' : 'ListObjectsV2'
  if (query.has('delete')) return 'DeleteObjects'
  return isUpload ? 'CompleteMultipartUpload' : 'CreateMultipartUpload'
}
