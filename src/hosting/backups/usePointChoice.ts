import { computed, reactive, ref } from 'vue'
import { useBackupStore } from './backupStore'
import { CURRENT_STATE, findPair, Half } from './restorePoints'

/** Which point is chosen in each half. A choice in one half takes the other along, where that has a point of the same day. */
export function usePointChoice() {
  const store = useBackupStore()
  const half = ref(Half.Files)
  const ids = reactive({ [Half.Files]: CURRENT_STATE, [Half.Databases]: CURRENT_STATE })

  const pointsOf = (of: Half) => (of === Half.Files ? store.backupFilesUnique : store.backupDatabasesUnique)

  function chooseInBoth(id: number) {
    ids[Half.Files] = ids[Half.Databases] = id
  }
  function choose(id: number) {
    if (id === CURRENT_STATE) return chooseInBoth(id)
    ids[half.value] = id
    const other = half.value === Half.Files ? Half.Databases : Half.Files
    const point = half.value === Half.Files ? store.fileCopyByUid(id) : store.databaseCopyByUid(id)
    const pair = point && findPair(point, pointsOf(other))
    if (pair) ids[other] = pair.backup_id
  }

  return reactive({
    half,
    /** Of the half that is shown, and so is `id`. */
    points: computed(() => pointsOf(half.value)),
    id: computed(() => ids[half.value]),
    fileId: computed(() => ids[Half.Files]),
    databaseId: computed(() => ids[Half.Databases]),
    choose,
    chooseInBoth,
  })
}
