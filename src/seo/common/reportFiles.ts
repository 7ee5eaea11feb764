import { isNative } from '@/core/native/native'
import { useMobileFileDownloader } from '@/uikit/browser/downloads'
import { fileAddress } from '@/uikit/browser/openUrl'

/** The whole address of a file that the back end names by a path or in full. What is no web address is a failure. */
export function reportAddress(link: string) {
  const { href, protocol } = new URL(link, fileAddress('/'))
  if (!/^https?:$/.test(protocol)) throw new Error(`A report cannot be read over ${protocol}`)
  return href
}

/** Saves it under the last segment of its address. */
export async function downloadReport(link: string, defaultName: string) {
  const href = reportAddress(link)
  const download = new URL(href).pathname.split('/').pop() || defaultName
  if (isNative()) await useMobileFileDownloader(href, download)
  else Object.assign(document.createElement('a'), { href, download }).click()
}
