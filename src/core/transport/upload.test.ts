import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { connect } from '../ports'
import { setApiClientConfig } from './apiSettings'
import { storeAvatar } from './avatarUpload'
import { useFileUpload } from './upload'

const showToast = vi.fn()
const authorizations: (string | null)[] = []
const uploads = new Map<string, (reply: Response) => void>()

beforeEach(() => {
  vi.clearAllMocks()
  uploads.clear()
  authorizations.length = 0
  connect({ showToast })
  setApiClientConfig({ defaultRequestConfig: { headers: { Authorization: 'Bearer token' } } })
  vi.stubGlobal('fetch', async (request: Request) => {
    authorizations.push(request.headers.get('authorization'))
    const file = (await request.formData()).get('a_file') as File
    return new Promise((resolve) => uploads.set(file.name, resolve))
  })
})
afterEach(() => vi.unstubAllGlobals())

const file = (name: string) => new File(['x'], name, { type: 'image/png' })
const answer = async (name: string, status = 200) => {
  await vi.waitFor(() => expect(uploads.has(name)).toBe(true))
  uploads.get(name)!(
    Response.json({ id: 1, hash: name, file_name: name, mime_type: '', ok: true, size: 1 }, { status }),
  )
  await new Promise((resolve) => setTimeout(resolve, 10))
}

test('several batches: the lists fill once all have arrived, without the file that failed', async () => {
  const scope = effectScope()
  const { files, isFilesUploading, model, upload } = scope.run(useFileUpload)!
  upload([file('a'), file('b')])
  upload([file('a'), file('c')])
  expect(files.value.map(({ name }) => name)).toEqual(['a', 'b', 'c'])
  await answer('c')
  await answer('b', 413)
  expect(showToast.mock.calls).toEqual([[{ type: 'error', message: 'Файл b слишком большой' }]]) // ru only
  expect([isFilesUploading.value, model.files.length]).toEqual([true, 0])
  await answer('a')
  expect(isFilesUploading.value).toBe(false)
  expect(model.files.map(({ hash }) => hash)).toEqual(['a', 'c'])
  expect(model.originalFiles.map(({ name }) => name)).toEqual(['a', 'c'])
  expect(authorizations).toEqual(['', '', '']) // also where the storage stands behind the API's origin
  scope.stop()
})

test('a picture too travels without the session', async () => {
  const fetch = vi.fn(async (_: Request) => new Response())
  vi.stubGlobal('fetch', fetch)
  await storeAvatar({ url: '/storage', conditions: {}, file_id: '1' }, file('a'))
  expect(fetch.mock.calls[0]![0].headers.get('authorization')).toBeNull()
})

test('what was removed does not come back', async () => {
  const scope = effectScope()
  const { files, isFilesUploading, model, upload } = scope.run(useFileUpload)!
  upload(file('a'))
  await vi.waitFor(() => expect(uploads.size).toBe(1))
  upload(null)
  await answer('a')
  expect([files.value, model.files, isFilesUploading.value]).toEqual([[], [], false])
  expect(showToast).not.toHaveBeenCalled()
  scope.stop()
})
