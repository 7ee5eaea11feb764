import { computed, onScopeDispose, reactive, ref, watch, type Ref } from 'vue'
import { isAbortError } from '@/core/errors/errors'
import { useFmStore } from '@/hosting/sites'

/** The listed directories by path: from the home directory of the hosting account, without a "/" at either end. */
type Directories = { name: string; path: string }[]

const trim = (path: string) => path.split('/').filter(Boolean).join('/')

/** What the menu offers below a field that holds `prefix` and a path: the directories inside the one typed so far. */
export function useDirectoryMenu(text: Ref<string>, prefix: () => string) {
  const typed = computed(() => {
    const path = text.value.slice(prefix().length)
    const end = path.lastIndexOf('/') + 1
    return { directory: path.slice(0, end), name: path.slice(end) }
  })

  const directories = ref<Directories>()
  const isEmpty = ref(false)
  /** The directory that is being read. */
  const pending = ref<string>()
  let request: AbortController | undefined

  async function load() {
    const { directory } = typed.value
    if (!prefix() || pending.value === directory) return
    request?.abort()
    const own = (request = new AbortController())
    pending.value = directory
    try {
      const tree = await useFmStore().getFileTree(`/${directory}`, own.signal)
      if (own !== request) return
      const items = tree?.items ?? []
      isEmpty.value = !items.length
      directories.value = items
        .filter(({ is_dir = true }) => is_dir)
        .map(({ name, path = '' }) => ({ name, path: trim(`${path}/${name}`) }))
    } catch (error) {
      if (!isAbortError(error)) throw error
    } finally {
      if (own === request) pending.value = undefined
    }
  }
  watch(() => prefix() && typed.value.directory, load, { immediate: true })
  onScopeDispose(() => request?.abort())

  const matching = computed(() => (directories.value ?? []).filter(({ name }) => name.startsWith(typed.value.name)))
  const isNothingFound = computed(() => {
    const { directory, name } = typed.value
    return Boolean(directories.value) && !matching.value.length && Boolean(isEmpty.value ? !directory : name)
  })
  const options = computed(() => {
    const { directory } = typed.value
    const parent = directory.replace(/[^/]*\/$/, '')
    const up = directory && !isNothingFound.value ? [{ title: '..', target: parent }] : []
    const inside = matching.value.map(({ name, path }) => ({ title: name || path, target: `${path}/` }))
    return [...up, ...inside].map((option) => ({ ...option, isLoading: option.target === pending.value }))
  })
  const isFirstLoad = computed(() => !directories.value && pending.value !== undefined)

  return reactive({ options, isNothingFound, isFirstLoad, load })
}
