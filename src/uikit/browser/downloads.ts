import { apiOrigin, isProviderAddress } from '@/core/transport/apiSettings'
import { appConstants } from '@/core/constants'
import { readCookie } from '@/core/storage/cookies'
import { t } from '@/core/text/i18n'
import { native, platform } from '@/core/native/native'
import { showNotification } from '../feedback/notifications'
import { sleep } from '../utilities'
import { fileAddress } from './openUrl'

async function fetchFile(address: string, getsToken: (url: URL) => boolean) {
  const url = new URL(address, apiOrigin())
  const headers = new Headers({ 'X-Platform': platform() })
  if (getsToken(url)) headers.set('Authorization', `Bearer ${await readCookie(appConstants.JWT_COOKIE_KEY)}`)
  const reply = await fetch(url, { headers })
  if (!reply.ok) throw new Error(`The file was refused with status ${reply.status}`)
  return reply.blob()
}

/** Safari drops a download that another one follows at once: of several files only the last would arrive. */
const pauseMs = 300
let earlier = Promise.resolve()

/** On phones into the documents that the customer can open, in a browser into its downloads. */
async function saveFile(name: string, content: Blob) {
  const phone = native()
  if (phone) return phone.saveFile(name, content)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  const turn = earlier
  earlier = turn.then(() => sleep(pauseMs))
  await turn
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000) // the browser reads it after the click
}

/**
 * Saves a file that only the signed-in customer may read. Toasts tell how it goes; it never fails its caller. The session
 * token goes to the provider's own servers alone, unless `getsToken` is stricter.
 */
export const useMobileFileDownloader = (
  address: string,
  fileName: string,
  getsToken: (url: URL) => boolean = isProviderAddress,
) => saveWithToasts(fileName, () => fetchFile(address, getsToken))

/** Attributes of what opens such a file: a link in a browser, a button in the phone app, whose web view saves nothing. */
export function fileOpening(path: string, fileName = path.split('/').at(-1)!) {
  if (!native()) return { href: path, target: '_blank', rel: 'noopener' }
  const address = path.startsWith('/') ? fileAddress(path) : path
  return { type: 'button', onClick: () => useMobileFileDownloader(address, fileName) }
}

/** Saves what the page holds. A browser shows that by itself; on phones toasts do. */
export const saveBlob = (fileName: string, content: Blob) =>
  native() ? saveWithToasts(fileName, async () => content) : saveFile(fileName, content)

export const saveTextFile = (fileName: string, text: string) =>
  saveBlob(fileName, new Blob([text], { type: 'text/plain' }))

async function saveWithToasts(fileName: string, getContent: () => Promise<Blob>) {
  showNotification({ type: 'success', message: t('Скачивание запущено') })
  try {
    await saveFile(fileName, await getContent())
  } catch {
    showNotification({ type: 'error', message: t('Загрузка файлов прервалась. Попробуйте снова.') })
    return
  }
  const message =
    platform() === 'android'
      ? t('Скачивание завершено. Проверьте папку Documents')
      : t('Скачивание завершено. Проверьте папку приложения')
  showNotification({ type: 'success', message })
}
