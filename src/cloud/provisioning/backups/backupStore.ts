import { computed } from 'vue'
import { RefusalError } from '@/core/errors/refusals'
import { formatDate } from '@/core/text/dates'
import { createServiceClient } from '@/core/transport/clients'
import { MysqlBackupServiceHttpClient, PostgresqlBackupServiceHttpClient } from '@/service-definitions/cloudBackup.v1'
import type { Message } from '@/service-definitions/defineService'
import type { RequestOptions } from '@/service-definitions/request'
import {
  BackupServiceHttpClient,
  SnapshotServiceHttpClient,
  type BackupCopy,
  type Snapshot,
  type VpsInfo,
} from '@/service-definitions/vps.v1'
import { BackupServiceHttpClient as ProtectedBackupClient } from '@/service-definitions/vpsProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { backupRefusals } from './refusals'

/** One server with its snapshots. */
export interface VpsSnapshots {
  id: string
  /** The server's record is not at hand: `vps` holds only what its snapshots tell. */
  is_fake: boolean
  snapshots: Snapshot[]
  vps: Partial<VpsInfo>
  expanded?: boolean
}

const lastOrders = { limit: 50 }

/** Snapshots of servers, and the orders that restore servers and managed databases. */
export const useCloudBackupStore = defineTopicStore('cloud-backup', (topic) => {
  const snapshotService = createServiceClient(SnapshotServiceHttpClient)
  const protectedService = createServiceClient(ProtectedBackupClient)

  const newestFirst = <Item extends { date_create: string }>(
    read: (options: RequestOptions) => Promise<Item[] | undefined>,
  ) =>
    topic.resource({
      empty: (): Item[] => [],
      read: async (options) =>
        [...((await read(options)) ?? [])].sort(
          (a, b) => Number(a.date_create < b.date_create) - Number(a.date_create > b.date_create),
        ),
    })

  const snapshots = newestFirst(async (options) => (await snapshotService.getAll({}, options)).snapshot)
  const restores = newestFirst(async (options) => (await snapshotService.getAllRestores({}, options)).restore)
  const vpsOrders = newestFirst(
    async (options) => (await createServiceClient(BackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )
  const mysqlOrders = newestFirst(
    async (options) => (await createServiceClient(MysqlBackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )
  const postgresqlOrders = newestFirst(
    async (options) =>
      (await createServiceClient(PostgresqlBackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )

  function getSnapshotsForVps(vps: Partial<VpsInfo>): VpsSnapshots {
    const id = vps.id ?? ''
    return { id, is_fake: false, snapshots: snapshots.data.filter(({ vps_id }) => (vps_id ?? '') === id), vps }
  }

  /** `consistent`: the server is stopped meanwhile. */
  const createSnapshot = (vps_id: string, description: string, consistent: boolean) =>
    snapshots.change(
      async () => {
        const { snapshot, error } = await snapshotService.create({ vps_id, description, consistent })
        if (!snapshot) throw new RefusalError(error, backupRefusals.createSnapshot())
        return snapshot
      },
      { show: (all, created) => [...all.filter(({ id }) => id !== created.id), created] },
    )

  /** Of the whole copy; its link comes by mail. */
  async function createVpsBackupDownloadOrder(copy_id: string) {
    const { order_id, error } = await topic.unlessLeft(protectedService.createDownloadOrder({ copy_id, path: ['/'] }))
    if (error) throw new RefusalError(error.code ?? '_', backupRefusals.download(error.code))
    return order_id
  }

  async function checkVpsBackup(proof: Message<typeof ProtectedBackupClient.endpoints.checkBackup>) {
    const { ok, error } = await topic.unlessLeft(protectedService.checkBackup(proof))
    if (!ok) throw new RefusalError(error, backupRefusals.check())
  }

  return {
    /** For their states and their changes; what they hold is named below. */
    resources: { snapshots, restores, vpsOrders, mysqlOrders, postgresqlOrders },
    snapshots: computed(() => snapshots.data),
    snapshotRestoreOrders: computed(() => restores.data),
    vpsBackupOrders: computed(() => vpsOrders.data),
    mysqlBackupOrders: computed(() => mysqlOrders.data),
    postgresqlBackupOrders: computed(() => postgresqlOrders.data),
    /** Filled by the screens that list them. */
    vpsCopies: topic.state((): BackupCopy[] => []),
    loadSnapshots: () => snapshots.load(),
    loadSnapshotRestores: () => restores.load(),
    loadBackupOrders: () => vpsOrders.load(),
    loadMysqlBackupOrders: () => mysqlOrders.load(),
    loadPostgresqlBackupOrders: () => postgresqlOrders.load(),

    getSnapshotsForVps,
    getSnapshotFormattedDate: (snapshot: Snapshot) => formatDate(snapshot.date_create, 'dd.MM.yyyy HH:mm'),
    createSnapshotCalculator: async (vps_id: string) => (await snapshotService.createCalculator({ vps_id })) || {},
    createSnapshot,
    createVpsBackupDownloadOrder,
    checkVpsBackup,
  }
})
