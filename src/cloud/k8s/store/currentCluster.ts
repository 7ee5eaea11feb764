/** The store's part that holds the cluster whose pages are open, with its groups and add-ons. */
import { computed } from 'vue'
import type { Resource } from '@/core/changes/resource'
import { unlessRefused } from '@/core/errors/refusals'
import type { AddonInfo, ClusterInfo, WorkerGroup } from '@/service-definitions/k8s.v1'
import type { Topic } from '@/session/topicStore'
import { judged } from '../addons/addonRules'
import { groupName } from '../model/paths'
import { listClusters, readCluster, readGroups, type K8sApi } from './requests'

export function defineCurrentCluster(topic: Topic, api: K8sApi) {
  /** A record is being removed and its page is about to be left: until then nothing vanishes from it. */
  const isLeaving = topic.state(() => false)

  const record: Resource<ClusterInfo | undefined, string> = topic.resource({
    empty: (): ClusterInfo | undefined => undefined,
    async read(options, slug: string) {
      const known = record.data
      const found = known && (await readCluster(known.id, options))
      if (known && isLeaving.value) return known
      if (found) return found
      // The slug comes from the address bar, so it is never put into a filter.
      const listed = (await listClusters({}, options)).clusters.find((cluster) => cluster.slug === slug)
      return listed && readCluster(listed.id, options)
    },
  })
  const cluster = computed(() => record.data)

  /** The key of this list, and of the add-ons, is the cluster's id. */
  const groupList: Resource<WorkerGroup[], string> = topic.resource({
    empty: (): WorkerGroup[] => [],
    async read(options, cluster_id: string) {
      // An empty reply doesn't say that the groups on the screen are gone.
      const found = await readGroups(cluster_id, groupList.data.length ? { ...options, refusesEmpty: true } : options)
      return isLeaving.value && groupList.isLoaded ? groupList.data : found
    },
  })
  const addonList = topic.resource({
    empty: (): AddonInfo[] => [],
    read: async (options, cluster_id: string) =>
      (await unlessRefused(api.addon.getAvailableAddons({ cluster_id }, options))).addon ?? [],
  })
  const ofCluster = <Item>(list: Resource<Item[], string>) => ({
    items: computed(() => (list.key === cluster.value?.id ? list.data : [])),
    load: async () => (cluster.value ? list.load(cluster.value.id) : []),
  })
  const [groups, addons] = [ofCluster(groupList), ofCluster(addonList)]

  /** Once found by its name, a group is followed by its id: it may be renamed. */
  const groupId = topic.state((): string | undefined => undefined)
  const wantedGroup = topic.state(() => '')
  const group = computed(() => groups.items.value.find(({ id }) => id === groupId.value))

  async function getWorkerGroup(name: string) {
    if (name !== groupName(group.value)) groupId.value = undefined
    wantedGroup.value = name
    const found = (await groups.load()).find((candidate) => groupName(candidate) === name)
    if (name === wantedGroup.value) groupId.value = found?.id
    return found
  }

  return {
    resources: { cluster: record, groups: groupList, addons: addonList },
    isLeaving,
    cluster,
    groups: groups.items,
    group,
    addons: computed(() => addons.items.value.map((addon) => judged(addon, cluster.value?.version))),
    /** Without a slug it reloads the current one. */
    getCluster: async (slug = record.key) => (slug ? record.load(slug) : undefined),
    getClusterWorkerGroups: groups.load,
    getWorkerGroup,
    getAddons: addons.load,
    getCurrentClusterSlug: () => record.key ?? '',
    getClusterDisplayName: () => cluster.value?.display_name ?? '',
    getGroupDisplayName: () => groupName(group.value),
    resetCluster() {
      for (const resource of [record, groupList, addonList]) resource.reset()
      groupId.value = undefined
    },
  }
}
