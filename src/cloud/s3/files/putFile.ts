import { createAbortError } from '@/core/errors/errors'
import { StorageReplyError } from './persistently'

export type OnSent = (bytes: number) => void

/** In ms. After such a silence the connection counts as dead, although the browser hasn't noticed. */
const longestSilence = 5 * 60_000

/** `fetch` tells nothing of an upload's progress. */
const send = (url: string, body: Blob, signal: AbortSignal, onSent?: OnSent) =>
  new Promise<string | undefined>((resolve, reject) => {
    const request = new XMLHttpRequest()
    const abort = () => request.abort()
    let silence = setTimeout(abort, longestSilence)
    request.open('PUT', url)
    request.setRequestHeader('Content-Type', body.type || 'application/octet-stream')
    request.upload.onprogress = ({ loaded }) => {
      clearTimeout(silence)
      silence = setTimeout(abort, longestSilence)
      onSent?.(loaded)
    }
    request.onloadend = () => {
      clearTimeout(silence)
      signal.removeEventListener('abort', abort)
      if (signal.aborted) reject(createAbortError())
      else if (request.status >= 200 && request.status < 300) resolve(request.getResponseHeader('etag') ?? undefined)
      else reject(new StorageReplyError(request.status))
    }
    signal.addEventListener('abort', abort)
    request.send(body)
  })

/**
 * To a signed address, past the panel's transport: the storage must not get the session token, and its 403 ends no session.
 * Gives the entity tag.
 */
export async function putFile(url: string, body: Blob, signal: AbortSignal, onSent?: OnSent) {
  signal.throwIfAborted() // it may have been cancelled while the address was signed
  try {
    return await send(url, body, signal, onSent)
  } catch (error) {
    // A file that was changed or removed since it was chosen looks like a cut line, and no repetition helps.
    if (!signal.aborted) await body.slice(0, 1).arrayBuffer().catch(unreadable)
    throw error
  }
}

const unreadable = () => {
  throw new StorageReplyError(400)
}
