import { computed, onBeforeMount, reactive, watch } from 'vue'
import { useRoute } from 'vue-router'
import {
  afterLeadingRow,
  idInPayload,
  refreshAfterLoad,
  useCloudChanges,
  useCloudList,
  useCoalescedReload,
} from '@/cloud/console'
import { serverEvents } from '@/cloud/servers'
import { search } from '@/core/listLanguage'
import { matchesSearch } from '@/core/text/search'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'
import { useEmitter } from '@/shell/emitter'
import { useScreenData } from '@/shell/frame/screenData'
import { findServer } from '../../choice/findServer'
import { useCloudBackupStore } from '../backupStore'
import { groupSnapshots, groupsToExpand, isOfDeletedServer } from './snapshotGroups'

/** A page of servers with their snapshots, kept current. */
export function useSnapshotGroups() {
  const route = useRoute()
  const service = createServiceClient(ManageServiceHttpClient)
  const store = useCloudBackupStore()
  const { snapshots } = store.resources

  const servers = useCloudList({
    sort: { key: 'date_create', order: 'desc' },
    events: serverEvents,
    // On page 1 the group of deleted servers takes the first place.
    async read({ offset, limit, sort, search: text }, options) {
      const page = afterLeadingRow(offset, limit)
      const request = { ...page, filter: search(['display_name'], text), sort: `${sort.key} ${sort.order}` }
      const { vps, total_count } = await service.getList(request, options)
      return { items: vps, totalCount: (Number(total_count) || 0) + 1 }
    },
  })

  onBeforeMount(store.loadSnapshots)
  const load = () => Promise.all([servers.retry(), store.loadSnapshots()])
  useScreenData(load)
  useCloudChanges(
    serverEvents,
    useCoalescedReload(() => refreshAfterLoad(snapshots)),
  )
  useEmitter().on((event) => {
    if (event.name === 'vps.snapshot.remove.finished') store.dropSnapshot(idInPayload(event, 'id'))
  })

  const hasFailed = computed(() => servers.hasFailed || snapshots.hasFailed)
  const isLoading = computed(() => !hasFailed.value && (servers.isLoading || snapshots.isLoading))
  const all = computed(() => (isLoading.value || hasFailed.value ? [] : groupSnapshots(servers.rows, store.snapshots)))
  const deleted = computed(() =>
    all.value
      .filter((group) => servers.choices.page === 1 && isOfDeletedServer(group))
      .filter(({ vps }) => matchesSearch(vps.display_name, servers.choices.query)),
  )

  /** What the customer has folded stays so. */
  const expanded = reactive(new Map<string, boolean>())
  watch(all, (groups) => groupsToExpand(groups).forEach(({ id }) => expanded.has(id) || expanded.set(id, true)))

  // A link to one snapshot filters by its server, once.
  const linked = computed(() =>
    all.value.find((group) => group.snapshots.some(({ id }) => id === route.params.snapshotId)),
  )
  let appliedId: string | undefined
  watch(linked, async (group) => {
    if (!group || group.id === appliedId) return
    const id = (appliedId = group.id)
    // The snapshot holds its server's name of that time. If the server is on another page, ask for its present one.
    const isElsewhere = group.is_fake && !isOfDeletedServer(group)
    const current = isElsewhere ? await findServer(id) : undefined
    if (id !== appliedId) return // another link was followed meanwhile
    servers.choices.query = (current ?? group.vps).display_name ?? ''
    expanded.set(id, true)
  })

  return reactive({
    servers,
    existing: computed(() => all.value.filter(({ is_fake }) => !is_fake)),
    deleted,
    expanded,
    isLoading,
    hasFailed,
    load,
  })
}
