/** The entries of a bucket. A folder is named by its prefix: the empty text for the root, else ending with "/". */
import { t } from '@/core/text/i18n'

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

const shownNames = 5
export const firstNames = (names: string[]) =>
  names.length > shownNames + 1
    ? t('{0} и ещё {1}', [names.slice(0, shownNames).join(', '), names.length - shownNames])
    : names.join(', ')

export const deletedText = (done: number, total: number) =>
  t('Удалено {0} файл из {1}|Удалено {0} файла из {1}|Удалено {0} файлов из {1}', [done, total], done)

export const isFolder = ({ key, size }: S3ObjectModel) => !size && key.endsWith('/')
export const nameOf = ({ key }: Pick<S3ObjectModel, 'key'>) => key.replace(/\/$/, '').split('/').at(-1)!
export const folderOf = ({ key }: Pick<S3ObjectModel, 'key'>) => key.replace(/[^/]*\/?$/, '')

/** Each key once, the later entry winning; folders first. */
const withSortedFolders = (entries: S3ObjectModel[]) =>
  [...new Map(entries.map((entry) => [entry.key, entry])).values()].sort(
    (a, b) => Number(isFolder(b)) - Number(isFolder(a)) || (a.key < b.key ? -1 : 1),
  )

export const withEntries = (page: S3ObjectListPage, added: S3ObjectModel[] = []) => ({
  ...page,
  entries: withSortedFolders([...page.entries, ...added]),
})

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
