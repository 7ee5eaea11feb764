/** The object storage's own endpoint. The test controls know its calls by their operations' names: "PutObject". */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { released, remember, ruleFor } from '../../server/controls'
import { bodyOf, cut } from '../../server/http'
import type { World } from '../../server/world'
import { services } from '../services'
import { bucketOf, keyOwners } from './buckets'
import { operationOf, operations, storeError, type StoreReply } from './operations'
import { signatureOf } from './signature'

/** The panel's `S3_URI` by default. */
export const objectStorePath = '/object-storage/'

const storageOf = (world: World | undefined, slug: string) =>
  world && services(world).find((service) => service.s3 && service.slug === slug)?.s3

function* filler(size: number) {
  const block = Buffer.alloc(1024 ** 2, 'zorun ')
  for (let left = size; left > 0; left -= block.length) yield block.subarray(0, left)
}

async function send(req: IncomingMessage, res: ServerResponse, { status = 200, headers, xml, object }: StoreReply) {
  // A customer's page must not run on the panel's origin.
  res.writeHead(status, {
    'content-security-policy': 'sandbox',
    ...(xml && { 'content-type': 'text/xml' }),
    ...headers,
  })
  if (!object || object.content || req.method === 'HEAD') res.end(xml ?? object?.content)
  else await pipeline(Readable.from(filler(object.size)), res).catch(() => {}) // the reader has given up
}

export async function answerObjectStore(req: IncomingMessage, res: ServerResponse, url: URL) {
  const path = decodeURIComponent(url.pathname)
  const [slug, ...segments] = path.slice(objectStorePath.length).split('/')
  const request = { key: segments.join('/'), query: url.searchParams, headers: req.headers, body: await bodyOf(req) }
  const operation = operationOf(req.method, request)
  const signature = signatureOf(req, path, url.searchParams)
  const isPublicIn = (owner: World) => operation === 'GetObject' && storageOf(owner, slug)?.public
  const world = signature ? keyOwners.get(signature.accessKey) : [...keyOwners.values()].findLast(isPublicIn)
  if (!world) return send(req, res, storeError(403, 'AccessDenied'))

  const { login } = world
  const method = `objectStore.${operation}`
  remember({ login, method, url: req.url ?? '', headers: req.headers, body: { key: request.key }, at: Date.now() })
  const rule = ruleFor(login, method)
  if (rule?.status === 0) return cut(req)

  function handled(owner: World) {
    const storage = storageOf(owner, slug)
    if (!storage) return storeError(404, 'NoSuchBucket')
    if (signature) {
      if (signature.accessKey !== storage.access_key) return storeError(403, 'InvalidAccessKeyId')
      if (!signature.isMadeWith(storage.secret_key!)) return storeError(403, 'SignatureDoesNotMatch')
      if (signature.hasExpired) return storeError(403, 'AccessDenied')
    }
    return operations[operation]({ ...request, bucket: bucketOf(owner, slug) })
  }
  const release = rule?.hold && released(login, method)
  const reply = rule?.status ? storeError(rule.status, rule.code ?? 'AccessDenied') : handled(world)
  await release
  return rule?.lose ? cut(req) : send(req, res, reply)
}
