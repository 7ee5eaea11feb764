/** The account's files: a page of the older panel, and its lists for fields that name a directory. */
import { defineStore } from 'pinia'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyFmClient } from '@/service-definitions/fm.legacy'
import { openUrl } from '@/uikit/browser/openUrl'

export const useFmStore = defineStore('fm', () => ({
  /** What lies in a directory below the home directory, which is itself "/". */
  async getFileTree(path: string, signal?: AbortSignal) {
    const { data } = await createServiceClient(LegacyFmClient).listFiles({ path }, { signal })
    return data
  },
}))

/** Opens a directory of the home directory; the empty name stands for the home directory itself. */
export const openFileManager = (directory: string) =>
  openUrl(`/fm/${JSON.stringify({ type: 'home', path: `/${directory}` })}`)
