import { computed } from 'vue'
import { AppError, isNotFound } from '@/core/errors/errors'
import { createEachOnce, createOnce, unlessDone } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { lookUpOptions } from '@/core/transport/requestPresets'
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
import { formatTime } from '../formatTime'
import { backupRefusals } from './refusals'

/** One server with its snapshots. */
export interface VpsSnapshots {
  id: string
  /** The server's record is not at hand: `vps` holds only what its snapshots tell. */
  is_fake: boolean
  snapshots: Snapshot[]
  vps: Partial<VpsInfo>
}

const lastOrders = { limit: 50 }

/** Old copies are dropped each night, and the page may have been open since. */
function tellGone(failure: unknown): never {
  throw isNotFound(failure)
    ? new AppError(t('Этой копии или сервера больше нет. Обновите страницу и выберите заново'))
    : failure
}

/** Snapshots of servers, and the orders that restore servers and managed databases. */
export const useCloudBackupStore = defineTopicStore('cloud-backup', (topic) => {
  const snapshotService = createServiceClient(SnapshotServiceHttpClient)
  const backupService = createServiceClient(BackupServiceHttpClient)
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
  const vpsOrders = newestFirst(async (options) => (await backupService.getOrders(lastOrders, options)).order)
  const mysqlOrders = newestFirst(
    async (options) => (await createServiceClient(MysqlBackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )
  const postgresqlOrders = newestFirst(
    async (options) =>
      (await createServiceClient(PostgresqlBackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )

  /** Of one server, or all. */
  const copies = topic.resource<BackupCopy[], string | undefined>({
    empty: () => [],
    read: async (options, vpsId) =>
      (await backupService.getAvailableCopies(vpsId ? { filter: equals('vps_id', vpsId) } : {}, options)).copy ?? [],
  })

  function getSnapshotsForVps(vps: Partial<VpsInfo>): VpsSnapshots {
    const id = vps.id ?? ''
    return { id, is_fake: false, snapshots: snapshots.data.filter(({ vps_id }) => (vps_id ?? '') === id), vps }
  }

  /** `consistent`: the server is stopped meanwhile. */
  const createSnapshot = (vps_id: string, description: string, consistent: boolean) =>
    snapshots.change(
      async () => {
        return accept(
          snapshotService.create({ vps_id, description, consistent }),
          'snapshot',
          backupRefusals.createSnapshot(),
        )
      },
      { show: (all, created) => [...all.filter(({ id }) => id !== created.id), created] },
    )

  const without = (all: Snapshot[], id: string) => all.filter((snapshot) => snapshot.id !== id)

  const renameSnapshot = (id: string, description: string) =>
    snapshots.change(() => accept(snapshotService.edit({ id, description }), 'snapshot'), {
      found: (newest) => newest.find((known) => known.id === id && known.description === description),
      show: (all, renamed) => all.map((snapshot) => (snapshot.id === id ? renamed : snapshot)),
    })

  function removeSnapshot(id: string) {
    async function remove() {
      await accept(snapshotService.remove({ id }), 'snapshot', ...backupRefusals.removeSnapshot())
    }
    async function isGone() {
      const { snapshot = [] } = await snapshotService.getAll({}, lookUpOptions())
      return !snapshot.some((other) => other.id === id && other.status !== 'DELETED')
    }
    return snapshots.change(() => remove().catch(unlessDone(isGone)), { show: (all) => without(all, id) })
  }

  /** Wipes the server. To be called again after a failure: if only the reply was lost, it finds the restore that runs. */
  function snapshotRestore(id: string, vps_id: string) {
    const start = createOnce({
      async create(request: { id: string; vps_id: string }) {
        return accept(snapshotService.restore(request).catch(tellGone), 'restore', ...backupRefusals.restoreSnapshot())
      },
      findNamesakes: async () =>
        (await restores.load()).filter((order) => order.vps_id === vps_id && order.snapshot?.id === id),
    })
    const markRestoring = (all: Snapshot[]) =>
      all.map((snapshot): Snapshot => (snapshot.id === id ? { ...snapshot, status: 'RESTORING' } : snapshot))
    return async () => {
      const restore = await snapshots.change(() => start({ id, vps_id }), { show: markRestoring })
      void snapshots.refresh() // the dialog doesn't wait for it
      return restore
    }
  }

  type FileRestore = Message<typeof BackupServiceHttpClient.endpoints.restoreFile>
  const startFileRestore = createEachOnce({
    create: (request: FileRestore) =>
      accept(backupService.restoreFile(request).catch(tellGone), 'order', backupRefusals.restoreFiles()),
    findNamesakes: async ({ id }) => (await vpsOrders.load()).filter((order) => order.vps_id === id),
  })
  const restoreFiles = (request: FileRestore) => vpsOrders.change(() => startFileRestore(request))

  /** Of the whole copy; its link comes by mail. */
  async function createVpsBackupDownloadOrder(copy_id: string) {
    const request = topic.unlessLeft(protectedService.createDownloadOrder({ copy_id, path: ['/'] }))
    return accept(request, 'order_id', backupRefusals.download(), t('Не удалось создать заявку на скачивание'))
  }

  async function checkVpsBackup(proof: Message<typeof ProtectedBackupClient.endpoints.checkBackup>) {
    const request = topic.unlessLeft(protectedService.checkBackup(proof))
    await accept(request, 'ok', backupRefusals.check(), t('Не удалось проверить доступ. Попробуйте позже'))
  }

  return {
    /** For their states and their changes; what they hold is named below. */
    resources: { snapshots, restores, vpsOrders, mysqlOrders, postgresqlOrders, copies },
    snapshots: computed(() => snapshots.data),
    snapshotRestoreOrders: computed(() => restores.data),
    vpsBackupOrders: computed(() => vpsOrders.data),
    mysqlBackupOrders: computed(() => mysqlOrders.data),
    postgresqlBackupOrders: computed(() => postgresqlOrders.data),
    vpsCopies: computed(() => copies.data),
    loadCopies: (vpsId?: string) => copies.load(vpsId),
    loadSnapshots: () => snapshots.load(),
    loadSnapshotRestores: () => restores.load(),
    loadBackupOrders: () => vpsOrders.load(),
    loadMysqlBackupOrders: () => mysqlOrders.load(),
    loadPostgresqlBackupOrders: () => postgresqlOrders.load(),

    getSnapshotsForVps,
    getSnapshotFormattedDate: (snapshot: Snapshot) => formatTime(snapshot.date_create),
    createSnapshotCalculator: (vps_id: string) => snapshotService.createCalculator({ vps_id }),
    createSnapshot,
    renameSnapshot,
    removeSnapshot,
    /** It was removed elsewhere. */
    dropSnapshot: (id: string) => snapshots.update((all) => without(all, id)),
    snapshotRestore,
    restoreFiles,
    createVpsBackupDownloadOrder,
    checkVpsBackup,
  }
})
