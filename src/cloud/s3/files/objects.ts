/** The entries of a bucket. A folder is named by its prefix: the empty text for the root, else ending with "/". */

export interface S3ObjectModel {
  key: string
  size: number
  /** A folder has none. */
  date?: Date
}

export interface S3ObjectListPage {
  /** Without the folder's own marker object. */
  entries: S3ObjectModel[]
  /** Folders that other tools have filled usually lack one. */
  marker?: S3ObjectModel
  nextContinuationToken?: string
}

export interface S3ObjectMetadata {
  cacheControl: string
  contentDisposition: string
  contentEncoding: string
  contentType: string
}

export const isFolder = ({ key, size }: S3ObjectModel) => !size && key.endsWith('/')
export const nameOf = ({ key }: S3ObjectModel) => key.replace(/\/$/, '').split('/').at(-1)!
export const folderOf = ({ key }: S3ObjectModel) => key.replace(/[^/]*\/?$/, '')

/** Each key once, the later entry winning; folders first. */
export const withSortedFolders = (entries: S3ObjectModel[]) =>
  [...new Map(entries.map((entry) => [entry.key, entry])).values()].sort(
    (a, b) => Number(isFolder(b)) - Number(isFolder(a)) || (a.key < b.key ? -1 : 1),
  )

/** A browser folds these out of a path, and the request would name another key. */
export const isDotName = (name: string) => /^\.\.?$/.test(name.trim())

/** For the address. Names that a path cannot hold, such as the empty one in "a//b", get a "/" before them. */
export const toSegments = (prefix: string) =>
  prefix
    .split('/')
    .slice(0, -1)
    .map((name) => (!name || isDotName(name) ? `/${name}` : name))

export const toPrefix = (segments: string | string[] = []) =>
  [segments]
    .flat()
    .filter(Boolean)
    .map((segment) => `${segment.replace(/^\//, '')}/`)
    .join('')
