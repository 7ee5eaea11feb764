import type { Resource } from '@/core/changes/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import { sleep } from '@/uikit/utilities'
import type { Topic } from './topicStore'

/** In ms: as long as a device may take from reading a list to writing it. */
const overlap = 10_000

/**
 * For a list of addresses that its service takes whole: another device that has read it just before a change writes it back
 * without that change, and nothing refuses it. So it is read again later, and what was undone is told.
 */
export function followOverlaps<Key>(topic: Topic, list: Resource<string[], Key>) {
  /** The newest edit of each address. */
  const edits = new Map<string, object>()
  topic.onReset(() => edits.clear())

  /** Before a change is sent: an earlier edit of the same address no longer counts. */
  function note(before: string[], after: string[], key: Key) {
    const own = {}
    const nameOf = (address: string) => JSON.stringify([key, address])
    const changed = [...before, ...after].filter((address) => before.includes(address) !== after.includes(address))
    for (const address of changed) edits.set(nameOf(address), own)
    return () => changed.filter((address) => edits.get(nameOf(address)) === own)
  }

  const read = (key: Key) => list.readNewest(key).catch(GlobalErrorHandler.handleIfThrowable)

  /** `saved`: as the service writes it, where its reply says so. */
  async function tellIfUndone(before: string[], key: Key, saved?: string[]) {
    const after = saved ?? (await read(key))
    if (!after) return
    const findOwn = note(before, after, key)
    await sleep(overlap)
    const newest = findOwn().length > 0 && (await read(key))
    if (!newest) return
    const undone = findOwn().filter((address) => newest.includes(address) !== after.includes(address))
    if (!undone.length) return
    void list.refresh()
    const message = t('Список адресов одновременно изменили на другом устройстве, и изменение не сохранилось: {0}', [
      undone.join(', '),
    ])
    showNotification({ type: 'error', message })
  }

  return { note, tellIfUndone }
}
