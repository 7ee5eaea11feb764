/*
 * Uploads one image file to a region's endpoint and exposes the progress as reactive state. `send`
 * gets a token, has the account confirmed, builds the form and hands it to one of two transports:
 * XMLHttpRequest in a browser, the service client on a phone. One controller's signal spans these
 * steps, so a call of `abort`, the end of the scope and the customer's leaving all act on the
 * upload in the same way.
 */
import { onScopeDispose, reactive, ref } from 'vue'
import { settings } from '@/config'
import { AppError, createAbortError } from '@/core/errors/errors'
import { isNative } from '@/core/native/native'
import { ports } from '@/core/ports'
import { t } from '@/core/text/i18n'
import { userAgent } from '@/core/transport/apiConfig'
import { createServiceClient } from '@/core/transport/clients'
import { withType } from '@/core/transport/upload'
import { useAuthStore } from '@/session/auth'
import { onCustomerLeft } from '@/session/topicStore'

interface Upload {
  url: string
  authorization: string
  body: FormData
  signal: AbortSignal
}

/** `fetch` tells nothing of an upload's progress. */
const sendFromBrowser = ({ url, authorization, body, signal }: Upload, onPercent: (percent: number) => void) =>
  new Promise<void>((resolve, reject) => {
    // An abort that came while the token or the form was being prepared fires no event any more,
    // so the listener below would miss it. The throw rejects the promise before a request exists.
    signal.throwIfAborted()
    const request = new XMLHttpRequest()
    request.open('POST', url)
    request.setRequestHeader('Authorization', authorization)
    // `total` is 0 while the size is unknown, and the guard then prevents a division by zero. 50
    // of 200 bytes are reported as 25.
    request.upload.onprogress = ({ loaded, total }) => total && onPercent(Math.round((loaded * 100) / total))
    // `loadend` follows success, network failure and abort alike, so the promise settles in each
    // case. After a failure or an abort the status is 0, which rejects.
    request.onloadend = () => (request.status === 200 ? resolve() : reject(new Error(`Status ${request.status}`)))
    signal.addEventListener('abort', () => request.abort())
    request.send(body)
  })

const sendFromPhone = ({ url, authorization, body, signal }: Upload) =>
  createServiceClient(url, {
    method: 'POST',
    headers: { 'User-Agent': userAgent, Authorization: authorization },
    responseType: 'text',
    body,
    signal,
  })

/** Sends a file whole; the endpoint makes the image of it. It ends with its dialog and with the session. */
export function useImageUpload() {
  const isUploading = ref(false)
  /** Unknown on phones. */
  const percent = ref<number>()
  let running: AbortController | undefined
  const abort = () => running?.abort()
  onScopeDispose(abort)
  onScopeDispose(onCustomerLeft(abort))

  async function send(file: File, regionId: string, name: string) {
    const { signal } = (running = new AbortController())
    isUploading.value = true
    percent.value = isNative() ? undefined : 0
    try {
      const token = await useAuthStore().getToken()
      await ports.confirmAccount(token)
      const body = new FormData()
      body.append('file', await withType(file))
      const url = `${settings.imageUploadUrl}/${encodeURIComponent(regionId)}?name=${encodeURIComponent(name)}`
      const upload = { url, authorization: `Bearer ${token}`, body, signal }
      await (isNative() ? sendFromPhone(upload) : sendFromBrowser(upload, (sent) => (percent.value = sent)))
    } catch {
      // The signal decides, not the caught error: whatever step failed, it counts as cancelled
      // once the signal is aborted. Other causes are replaced by one text with the file's name.
      throw signal.aborted ? createAbortError() : new AppError(t('Не удалось загрузить файл {0}', [file.name]))
    } finally {
      isUploading.value = false
    }
  }

  return reactive({ isUploading, percent, send, abort })
}
