/** Files of a form: each is uploaded as soon as it is chosen, the form later sends only what the storage said of them. */
import { computed, onScopeDispose, reactive, shallowReactive, shallowRef } from 'vue'
import { settings } from '@/config'
import { RequestError } from '../errors/errors'
import { createServiceClient } from './clients'
import { t } from '../text/i18n'
import { isNative } from '../native/native'
import { ports } from '../ports'
import { noInvalidateOptions } from './requestPresets'

interface UploadReply {
  id: number
  hash: string
  file_name: string
  mime_type: string
  ok: boolean
  size: number
}

export interface UploadedFile {
  name: string
  hash: string
  id: number
  mime: string
  ok: boolean
  size: number
  /** The storage's whole reply. */
  source: Partial<UploadReply>
}

/** Phones call every photo "image.jpg": only the size tells two of them apart. */
const keyOf = (file: File) => [file.name, file.type, file.size].join()

/** Some phones give files without a type. */
export async function withType(file: File) {
  if (file.type || !isNative()) return file
  const { default: mime } = await import('mime/lite')
  return new File([file], file.name, { type: mime.getType(file.name) ?? 'application/octet-stream' })
}

async function store(file: File, signal: AbortSignal): Promise<UploadedFile> {
  const body = new FormData()
  body.append('a_file', await withType(file))
  const reply = await createServiceClient<UploadReply>(settings.fileUploadUrl, {
    method: 'POST',
    body,
    headers: { Authorization: '' }, // the storage is not to see the session token
    cacheable: false,
    retry: false,
    signal,
    ...noInvalidateOptions(),
  })
  if (!reply?.hash || reply.ok === false) throw new Error('The storage did not keep the file')
  const { file_name: name, mime_type: mime, hash, id, ok, size } = reply
  return { name, hash, id, mime, ok, size, source: JSON.parse(JSON.stringify(reply)) }
}

export function useFileUpload() {
  const files = shallowRef<File[]>([])
  /** What became of each chosen file; absent while it is on its way. */
  const results = shallowReactive(new Map<File, UploadedFile>())
  const isFilesUploading = computed(() => files.value.some((file) => !results.has(file)))
  /** `phone`, `code` and `codeId` are the form's own; `files` and `originalFiles` go in step. */
  const model = reactive({ phone: '', code: '', codeId: 0, files: [] as UploadedFile[], originalFiles: [] as File[] })
  let uploads = new AbortController()
  /** Their upload has failed, perhaps because the page is being left: chosen again, they may get there. */
  const lost = new WeakSet<File>()

  function updateModel() {
    if (isFilesUploading.value) return
    model.files = files.value.map((file) => results.get(file)!)
    model.originalFiles = [...files.value]
  }

  async function uploadOne(file: File, { signal }: AbortController) {
    try {
      const result = await store(file, signal)
      if (signal.aborted) return
      results.set(file, result)
    } catch (error) {
      if (signal.aborted) return
      const status = error instanceof RequestError ? (error.status ?? 0) : 0
      const isTooLarge = status === 413
      if (![400, 413, 415].includes(status)) lost.add(file) // only these speak of the file
      files.value = files.value.filter((chosen) => chosen !== file)
      const message = isTooLarge
        ? t('Файл {0} слишком большой', [file.name])
        : t('Не удалось загрузить файл {0}', [file.name])
      ports.showToast({ type: 'error', message })
    }
    updateModel()
  }

  /** null drops all; a file chosen before is not uploaded again. */
  function upload(chosen: File | readonly File[] | null) {
    if (!chosen) return removeAttachment()
    const known = new Set(files.value.map(keyOf))
    const added = [chosen].flat().filter((file) => !known.has(keyOf(file)) && known.add(keyOf(file)))
    files.value = [...files.value, ...added]
    for (const file of added) void uploadOne(file, uploads)
  }

  function removeAttachment() {
    uploads.abort()
    uploads = new AbortController()
    files.value = []
    results.clear()
    updateModel()
  }

  /** Gives up what is still on its way. */
  function cancelUploads() {
    uploads.abort()
    uploads = new AbortController()
    files.value = files.value.filter((file) => results.has(file))
    updateModel()
  }

  onScopeDispose(() => uploads.abort())

  return { files, lost, isFilesUploading, model, upload, cancelUploads, removeAttachment }
}
