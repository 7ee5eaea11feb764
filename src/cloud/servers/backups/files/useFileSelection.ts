import { computed, reactive, shallowRef } from 'vue'
import type { BackupFile } from '@/service-definitions/vps.v1'

export const mostSelected = 50

/** The files to restore, also across directories. An entry without a path can't be restored, so it can't be selected. */
export function useFileSelection(page: () => BackupFile[]) {
  const entries = shallowRef<BackupFile[]>([])
  const selectable = computed(() => page().filter(({ path }) => path))
  const has = (entry: BackupFile) => entries.value.some(({ path }) => path === entry.path)
  const isFull = computed(() => entries.value.length >= mostSelected)
  const hasPage = computed(() => selectable.value.length > 0 && selectable.value.every(has))

  const clear = () => void (entries.value = [])
  const add = (added: BackupFile[]) =>
    void (entries.value = [...entries.value, ...added.filter((entry) => !has(entry))].slice(0, mostSelected))

  function toggle(entry: BackupFile) {
    if (has(entry)) entries.value = entries.value.filter(({ path }) => path !== entry.path)
    else add([entry])
  }
  const togglePage = () => (hasPage.value || isFull.value ? clear() : add(selectable.value))

  return reactive({ entries, has, isFull, hasPage, clear, toggle, togglePage })
}
