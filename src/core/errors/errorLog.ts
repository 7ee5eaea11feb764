/** Tells the provider about errors that nobody expected. */
import { lastValueFrom } from 'rxjs'
import { buildId } from '@/config'
import { publicPath } from '../links/addresses'
import { RequestError } from './errors'
import { AjaxJClient } from '../transport/panelClient'

let client: AjaxJClient | undefined

/** Where the error was raised, if in a script of the panel itself: no other address is ever fetched. */
function locate(stack: string) {
  const [, fileName, lineNumber, columnNumber] = /([\w+.-]+:\/\/[^\s()]+?):(\d+):(\d+)/.exec(stack) ?? []
  if (!fileName?.startsWith(`${location.origin}/`)) return undefined
  return { fileName, lineNumber: Number(lineNumber), columnNumber: Number(columnNumber) }
}

/** A built script has few lines, each as long as a book: what surrounds the place is enough. */
const surroundings = (line: string, column: number) => line.slice(Math.max(0, column - 500), column + 500)

/** With path and request id: nobody finds the back end's log entry by "Bad Gateway" alone. */
const describeRequest = ({ message, path, headers }: RequestError) =>
  [message, path, headers['global-request-id']].filter(Boolean).join(' ')

export async function sendLog(error: unknown) {
  if (!(error instanceof Error)) return
  const place = locate(error.stack ?? '')
  if (!place) return
  const script = await (await fetch(place.fileName)).text()
  const line = surroundings(script.split('\n')[place.lineNumber - 1] ?? '', place.columnNumber)
  const params = {
    build: buildId,
    // Without the query: tickets and sign-in codes travel there.
    url: location.origin + publicPath(),
    date: new Date().toISOString(),
    message: error instanceof RequestError ? describeRequest(error) : error.message,
    trace: error.stack,
    ...place,
    line,
    browser: navigator.userAgent,
  }
  client ??= new AjaxJClient()
  await lastValueFrom(client.request('/login?ajaxj&method=ajaxj_log', { params }), { defaultValue: undefined })
}

/** Never fails; the caller has already written to the console. */
export async function writeLog(error: unknown) {
  if (document.hidden || !navigator.onLine) return
  await sendLog(error).catch(() => {})
}
