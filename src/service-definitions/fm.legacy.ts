import { asRead, defineService, panel } from './defineService'

export interface FileEntry {
  name: string
  /** The directory that holds it, "/" being the home directory. */
  path?: string
  /** Absent: a directory. */
  is_dir?: boolean
}

export class LegacyFmClient extends defineService('legacy.LegacyFmClient', {
  /** `path`: below the home directory, which is itself "/" or empty. */
  listFiles: panel<{ path: string }, { data?: { items?: FileEntry[] } }>('fm', 'list_files', asRead.defaults),
}) {}
