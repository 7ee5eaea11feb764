import { computed, reactive, ref } from 'vue'
import { useBackupStore } from './backupStore'
import { CURRENT_STATE, findPair, Half } from './restorePoints'

/**
 * Which point is chosen in each half. A choice in one half takes the other along to its point of the same copy, where
 * there is one.
 */
export function usePointChoice(first?: number) {
  const store = useBackupStore()
  const half = ref(Half.Files)
  const ids = reactive<Record<Half, number | undefined>>({ [Half.Files]: first, [Half.Databases]: first })

  const pointsOf = (of: Half) => (of === Half.Files ? store.backupFilesUnique : store.backupDatabasesUnique)

  function chooseInBoth(id?: number) {
    ids[Half.Files] = ids[Half.Databases] = id
  }
  function choose(id?: number) {
    if (id === undefined || id === CURRENT_STATE) return chooseInBoth(id)
    ids[half.value] = id
    const other = half.value === Half.Files ? Half.Databases : Half.Files
    const point = half.value === Half.Files ? store.fileCopyByUid(id) : store.databaseCopyByUid(id)
    ids[other] = (point && findPair(point, pointsOf(other))?.backup_id) ?? ids[other]
  }

  return reactive({
    half,
    /** `points` and `id` are those of the half that is shown. */
    points: computed(() => pointsOf(half.value)),
    id: computed(() => ids[half.value]),
    fileId: computed(() => ids[Half.Files]),
    databaseId: computed(() => ids[Half.Databases]),
    choose,
    chooseInBoth,
  })
}
