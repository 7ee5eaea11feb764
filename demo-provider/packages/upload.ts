/** Uploads: avatars in three steps, and the storage for files attached to forms. */
import { randomUUID } from 'node:crypto'
import {
  AvatarServiceHttpClient,
  EntityAvatarServiceHttpClient,
  type Entity,
} from '@/service-definitions/uploadProtected.v1'
import { implement, implementOpenPath, type Call } from '../server/implement'
import { listOf } from '../cloud/listLanguage'
import { uploads } from '../account/tickets'
import { nextId, worldState } from '../server/world'

/**
 * 5 MiB, or 5,242,880 bytes; the power binds tighter than the product.
 */
const maxAvatar = 5 * 2 ** 20
const maxAttachment = 10 * 2 ** 20
/**
 * Compared with the type the client declares when it asks for an address. The bytes are judged
 * separately, on confirmation.
 */
const pictureTypes = ['image/jpeg', 'image/png', 'image/webp']

/**
 * The content is missing from the moment an address is given out until the file is posted; readers
 * have to expect such a reserved place.
 */
interface StoredFile {
  type: string
  content?: Buffer
}
/** Id → picture. Whoever has the address may see it. */
const pictures = new Map<string, StoredFile>()
/**
 * Holds just the id of the confirmed picture. The bytes lie in pictures, which all worlds share.
 */
const avatar = worldState(() => ({ id: '' }))
/** The pictures of cloud entities by "type:id", and for whom each pending upload is meant. */
const entityAvatars = worldState(() => new Map<string, { entity: Entity; avatar: { url: string } }>())
/**
 * The confirmation names only the file, so the entity has to be remembered from the first step.
 */
const entityUploads = worldState(() => new Map<string, Entity>())

/** The storage is somebody else's: here it is this very server under its other name. */
function storageOrigin({ headers }: Call) {
  const { hostname, port } = new URL(`http://${headers.host}`)
  const other = { localhost: 'storage.localhost', '127.0.0.1': 'localhost' }[hostname]
  return other ? `http://${other}:${port}` : ''
}

async function formOf(call: Call) {
  // The multipart boundary is written in the content-type header; without it formData could not
  // split the raw body.
  const headers = { 'content-type': String(call.headers['content-type']) }
  return new Response(new Uint8Array(call.raw), { headers }).formData()
}
async function fileOf(form: FormData, field: string) {
  // A plain text field comes back as a string and a missing one as null; both end as undefined.
  const file = form.get(field)
  return file instanceof File ? { file, content: Buffer.from(await file.arrayBuffer()) } : undefined
}

/** Judges a file by its first bytes: a name or a declared type proves nothing. */
const isPicture = (content: Buffer) =>
  ['89504e47', 'ffd8ff', '52494646'].some((start) => content.toString('hex', 0, 8).startsWith(start))

export default [
  ...implement(AvatarServiceHttpClient, {
    getAvatar: (_, world) => (avatar(world).id ? { avatar: { url: `/files/avatars/${avatar(world).id}` } } : {}),
    getUploadUrl({ mime_type }) {
      if (!pictureTypes.includes(mime_type)) return { error: { code: 'INVALID_MIME_TYPE' } }
      const file_id = randomUUID()
      // Reserves the id before any bytes arrive, since the POST handler refuses keys it can't find
      // here. The declared type is kept and later sent as the content-type.
      pictures.set(file_id, { type: mime_type })
      return { upload_params: { url: '/files/avatars', conditions: { key: file_id, acl: 'public-read' }, file_id } }
    },
    confirmUpload({ file_id }, world) {
      // Covers two cases at once: an id that was never given out and one whose file has not been
      // posted.
      const content = pictures.get(file_id)?.content
      if (!content || !isPicture(content)) return { error: { code: 'INVALID_IMAGE' } }
      // The new picture takes effect here and not on upload, so a failed or abandoned upload
      // leaves the former avatar in place.
      avatar(world).id = file_id
      return { avatar: { url: `/files/avatars/${file_id}` } }
    },
    deleteAvatar(_, world) {
      avatar(world).id = ''
      return {}
    },
  }),

  ...implement(EntityAvatarServiceHttpClient, {
    getAvatarList: (request, world, call) => ({
      avatars: listOf(
        [...entityAvatars(world).values()],
        request,
        { entity_type: ({ entity }) => entity.type, entity_id: ({ entity }) => entity.id },
        call,
      ).items,
    }),
    getUploadUrl({ mime_type, entity }, world, call) {
      if (!pictureTypes.includes(mime_type)) return { error: { code: 'INVALID_MIME_TYPE' } }
      if (!entity.id) return { error: { code: 'ENTITY_NOT_FOUND' } }
      const file_id = randomUUID()
      pictures.set(file_id, { type: mime_type })
      entityUploads(world).set(file_id, entity)
      const url = `${storageOrigin(call)}/files/avatars`
      return { upload_params: { url, conditions: { key: file_id, acl: 'public-read' }, file_id } }
    },
    confirmUpload({ file_id }, world) {
      const entity = entityUploads(world).get(file_id)
      const content = pictures.get(file_id)?.content
      // An unknown upload, a missing file and wrong bytes all get the same code.
      if (!entity || !content || !isPicture(content)) return { error: { code: 'INVALID_IMAGE' } }
      const avatar = { url: `/files/avatars/${file_id}` }
      // The key joins type and id, so entities of different types may share an id, and a second
      // picture for the same entity replaces the first. The local avatar hides the state of that
      // name above.
      entityAvatars(world).set(`${entity.type}:${entity.id}`, { entity, avatar })
      return { avatar }
    },
    deleteAvatar({ entity_type, entity_id }, world) {
      entityAvatars(world).delete(`${entity_type}:${entity_id}`)
      return {}
    },
  }),

  ...implementOpenPath('POST', '/files/avatars', async (_, __, call) => {
    // Pages of another origin may read the reply only with this header, and storageOrigin makes
    // entity uploads cross-origin.
    call.setHeader('access-control-allow-origin', '*')
    const form = await formOf(call)
    const upload = await fileOf(form, 'file')
    // The key is the one handed out in the conditions. A form without it gives the text "null",
    // which matches no UUID, and so ends in 400.
    const place = pictures.get(String(form.get('key')))
    // A file of exactly 5 MiB still passes. The picture signature is not looked at here but in
    // confirmUpload.
    if (!upload || !place || upload.content.length > maxAvatar) return call.fail(400)
    // This name is turned down whatever the content, which gives a way to see a failed upload.
    if (upload.file.name === 'refused.png') return call.fail(400)
    place.content = upload.content
    return ''
  }),
  ...implementOpenPath('GET', '/files/avatars/{id}', ({ id }, _, call) => {
    const picture = pictures.get(String(id))
    // A reserved place without bytes answers like an unknown id.
    if (!picture?.content) return call.fail(404)
    call.setHeader('content-type', picture.type)
    return picture.content
  }),

  ...implementOpenPath('POST', '/upload', async (_, __, call) => {
    const upload = await fileOf(await formOf(call), 'a_file')
    if (!upload) return call.fail(400)
    const { name, type, size } = upload.file
    if (name === 'refused.png') return call.fail(400)
    if (size > maxAttachment) return call.fail(413)
    // A UUID without its hyphens is 32 hexadecimal digits. The hash is the key under which the
    // file lies in uploads; the reply carries it without the bytes.
    const hash = randomUUID().replaceAll('-', '')
    uploads.set(hash, { name, type, content: upload.content })
    return { id: nextId(), hash, file_name: name, mime_type: type, ok: true, size }
  }),
]
