/** What the account's picture and those of cloud services share on their way to the storage. */
import type { UploadParams } from '@/service-definitions/uploadProtected.v1'
import { AppError, RequestError } from '../errors/errors'
import { createServiceClient } from './clients'

/** In bytes. */
export const largestAvatar = 5 * 2 ** 20

const mimeTypes = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['jfif', 'image/jpeg'],
  ['png', 'image/png'],
  ['webp', 'image/webp'],
])
export const avatarMimeType = ({ name }: File) =>
  mimeTypes.get(name.split('.').at(-1)!.toLowerCase()) ?? 'application/octet-stream'

/** False when the storage refuses this file. */
export async function storeAvatar({ url, conditions }: UploadParams, file: File) {
  const form = new FormData()
  for (const [name, value] of Object.entries(conditions)) form.append(name, value)
  form.append('file', file)
  try {
    // The file store is another site: it must not see the session.
    await createServiceClient(url, {
      method: 'POST',
      body: form,
      headers: { authorization: null },
      responseType: 'text', // it answers in XML, if at all
      invalidateCache: false,
    })
    return true
  } catch (failure) {
    if (failure instanceof RequestError && failure.status === 400) return false
    throw new AppError()
  }
}
