import { onScopeDispose, reactive, ref } from 'vue'
import { settings } from '@/config'
import { attempt } from '@/core/changes/outcome'
import { AppError, createAbortError, NetworkRequestError } from '@/core/errors/errors'
import { isNative } from '@/core/native/native'
import { ports } from '@/core/ports'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { withType } from '@/core/transport/upload'
import { useAuthStore } from '@/session/auth'
import { onCustomerLeft } from '@/session/topicStore'
import { askToStay } from '@/uikit/browser/askToStay'

interface Upload {
  url: string
  authorization: string
  body: FormData
  signal: AbortSignal
}

/** `fetch` tells nothing of an upload's progress. */
const sendFromBrowser = ({ url, authorization, body, signal }: Upload, onPercent: (percent: number) => void) =>
  new Promise<void>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', url)
    request.setRequestHeader('Authorization', authorization)
    let isSentWhole = false
    request.upload.onprogress = ({ loaded, total }) => {
      isSentWhole = loaded === total // Firefox tells of a `load` only once a reply begins
      if (total) onPercent(Math.round((loaded * 100) / total))
    }
    request.onloadend = () => {
      if (request.status === 200) return resolve()
      // Behind a cut connection or a gateway that gave up waiting, the whole file may have become an image.
      const isInDoubt = isSentWhole && (request.status === 0 || request.status >= 500)
      reject(isInDoubt ? new NetworkRequestError() : new AppError())
    }
    signal.addEventListener('abort', () => {
      reject(createAbortError()) // first: `abort` ends the load, which reads as a failure
      request.abort()
    })
    request.send(body)
  })

const sendFromPhone = ({ url, authorization, body, signal }: Upload) =>
  createServiceClient(url, {
    method: 'POST',
    headers: { Authorization: authorization },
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

  async function upload(file: File, regionId: string, name: string, signal: AbortSignal) {
    const token = await useAuthStore().getToken()
    await ports.confirmAccount(token)
    const body = new FormData()
    body.append('file', await withType(file))
    const url = `${settings.imageUploadUrl}/${encodeURIComponent(regionId)}?name=${encodeURIComponent(name)}`
    const request = { url, authorization: `Bearer ${token}`, body, signal }
    await (isNative() ? sendFromPhone(request) : sendFromBrowser(request, (sent) => (percent.value = sent)))
  }

  async function send(file: File, regionId: string, name: string) {
    const { signal } = (running = new AbortController())
    isUploading.value = true
    percent.value = isNative() ? undefined : 0
    const release = askToStay()
    await attempt(() => upload(file, regionId, name, signal), {
      doubt: t('Подтверждения нет, но образ мог быть создан. Проверьте список, прежде чем загружать файл снова'),
      failure: t('Не удалось загрузить файл {0}', [file.name]),
      hidesReason: true,
    }).finally(() => {
      isUploading.value = false
      release()
    })
  }

  return reactive({ isUploading, percent, send, abort })
}
