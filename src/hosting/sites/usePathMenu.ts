import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { AjaxJClientRequestError, isAbortError } from '@/core/errors/errors'
import type { FileEntry } from '@/service-definitions/fm.legacy'
import { useFmStore } from './fileManager'

interface PathMenuOptions {
  /** Stands before the directory in a request. */
  root?: string
  /** Files of these kinds are offered beside the directories. */
  extensions?: () => readonly string[]
}

/** From the home directory on; that of a directory ends in "/". */
const targetOf = ({ name, path = '', is_dir = true }: FileEntry) =>
  `${path}/${name}`.split('/').filter(Boolean).join('/') + (is_dir ? '/' : '')

/**
 * The menu of a `PathField`: what lies in the directory typed so far. `path` begins inside the account's home directory;
 * while there is none, nothing is listed.
 */
export function usePathMenu(path: () => string | undefined, { root = '', extensions }: PathMenuOptions = {}) {
  const directory = computed(() => path()?.replace(/[^/]*$/, ''))
  const typedName = computed(() => path()?.split('/').at(-1) ?? '')

  const entries = ref<FileEntry[]>()
  /** The directory that is being read. */
  const pending = ref<string>()
  let request: AbortController | undefined

  async function load() {
    if (pending.value === directory.value) return
    request?.abort()
    const own = (request = new AbortController())
    pending.value = directory.value
    if (directory.value === undefined) return
    try {
      const tree = await useFmStore().getFileTree(root + directory.value, own.signal)
      // A line break fits into no field.
      if (own === request) entries.value = (tree?.items ?? []).filter((entry) => !/[\r\n]/.test(targetOf(entry)))
    } catch (error) {
      if (own !== request || isAbortError(error)) return
      if (!(error instanceof AjaxJClientRequestError)) throw error
      entries.value = [] // there is no such directory, yet or any more
    } finally {
      if (own === request) pending.value = undefined
    }
  }
  watch(directory, load, { immediate: true })
  onScopeDispose(() => request?.abort())

  const isOffered = ({ name, is_dir = true }: FileEntry) =>
    name.startsWith(typedName.value) && (is_dir || extensions?.().includes(name.split('.').at(-1)!))
  const matching = computed(() => (entries.value ?? []).filter(isOffered))
  const isNothingFound = computed(() => {
    if (!entries.value || matching.value.length) return false
    return Boolean(entries.value.length ? typedName.value : !directory.value)
  })
  const options = computed(() => {
    const parent = directory.value?.replace(/[^/]*\/$/, '') ?? ''
    const up = directory.value && !isNothingFound.value ? [{ title: '..', target: parent }] : []
    const inside = matching.value.map((entry) => ({
      title: entry.name || (entry.path ?? ''),
      target: targetOf(entry),
      isFile: entry.is_dir === false,
    }))
    return [...up, ...inside].map((option) => ({ ...option, isLoading: option.target === pending.value }))
  })
  const isFirstLoad = computed(() => !entries.value && pending.value !== undefined)

  return reactive({ options, isNothingFound, isFirstLoad, load })
}
