import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { isSame } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { AppError, isNotFound } from '@/core/errors/errors'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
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
  const vpsOrders = newestFirst(async (options) => {
    const { order } = await backupService.getOrders(lastOrders, options)
    return order?.filter(({ type }) => type !== 'DOWNLOAD') // it would read as a restore that has stopped the server
  })
  const mysqlOrders = newestFirst(
    async (options) => (await createServiceClient(MysqlBackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )
  const postgresqlOrders = newestFirst(
    async (options) =>
      (await createServiceClient(PostgresqlBackupServiceHttpClient).getOrders(lastOrders, options)).order,
  )

  /** The copies of one server, or of all. */
  const copies = topic.resource<BackupCopy[], string | undefined>({
    empty: () => [],
    read: async (options, vpsId) =>
      (await backupService.getAvailableCopies(vpsId ? { filter: equals('vps_id', vpsId) } : {}, options)).copy ?? [],
  })

  function getSnapshotsForVps(vps: Partial<VpsInfo>): VpsSnapshots {
    const id = vps.id ?? ''
    return { id, is_fake: false, snapshots: snapshots.data.filter(({ vps_id }) => (vps_id ?? '') === id), vps }
  }

  const sendSnapshot = createOnce({
    order: ({ vps_id }) => `snapshot ${vps_id}`,
    create: (request: Message<typeof SnapshotServiceHttpClient.endpoints.create>) =>
      accept(snapshotService.create(request), 'snapshot', backupRefusals.createSnapshot()),
    find: async ({ vps_id, description }) =>
      (await snapshots.readNewest()).filter((one) => one.vps_id === vps_id && one.description === description),
    known: () => (snapshots.isLoaded ? snapshots.data : undefined),
  })
  /** `consistent`: the server is stopped meanwhile. */
  const createSnapshot = (vps_id: string, description: string, consistent: boolean) =>
    snapshots.change(() => sendSnapshot({ vps_id, description, consistent }), {
      show: (all, created) => [...all.filter(({ id }) => id !== created.id), created],
    })

  const without = (all: Snapshot[], id: string) => all.filter((snapshot) => snapshot.id !== id)

  const renameSnapshot = (id: string, description: string) =>
    snapshots.change(() => accept(snapshotService.edit({ id, description }), 'snapshot'), {
      show: (all, renamed) => all.map((snapshot) => (snapshot.id === id ? renamed : snapshot)),
    })

  function removeSnapshot(id: string) {
    const remove = () => accept(snapshotService.remove({ id }), 'snapshot', ...backupRefusals.removeSnapshot())
    return snapshots.change(() => remove().catch(ifNotFound()), { show: (all) => without(all, id) })
  }

  const sendSnapshotRestore = createOnce({
    order: ({ vps_id }) => `snapshot restore ${vps_id}`,
    create: (request: { id: string; vps_id: string }) =>
      accept(snapshotService.restore(request).catch(tellGone), 'restore', ...backupRefusals.restoreSnapshot()),
    find: async ({ id, vps_id }) =>
      (await restores.readNewest()).filter((order) => order.vps_id === vps_id && order.snapshot?.id === id),
  })
  /** Wipes the server. */
  async function snapshotRestore(id: string, vps_id: string) {
    await snapshots.change(() => sendSnapshotRestore({ id, vps_id }), {
      show: (all) => all.map((snapshot) => (snapshot.id === id ? { ...snapshot, status: 'RESTORING' } : snapshot)),
    })
    void snapshots.refresh() // the dialog doesn't wait for it
  }

  const sendFileRestore = createOnce({
    order: ({ id }) => `file restore ${id}`,
    create: (request: Message<typeof BackupServiceHttpClient.endpoints.restoreFile>) =>
      accept(backupService.restoreFile(request).catch(tellGone), 'order', backupRefusals.restoreFiles()),
    find: async ({ id, copy_id, path, affect_live }) =>
      (await vpsOrders.readNewest()).filter(
        (order) =>
          order.vps_id === id &&
          order.copy_info?.id === copy_id &&
          isSame(order.path, path) &&
          !order.affect_live === !affect_live,
      ),
  })
  const restoreFiles = (request: Parameters<typeof sendFileRestore>[0]) =>
    vpsOrders.change(() => sendFileRestore(request))

  /** Orders a download of the whole copy. Its link comes by mail. */
  async function createVpsBackupDownloadOrder(copy_id: string) {
    const request = protectedService.createDownloadOrder({ copy_id, path: ['/'] })
    return accept(request, 'order_id', backupRefusals.download(), t('Не удалось создать заявку на скачивание'))
  }

  function checkVpsBackup(proof: Message<typeof ProtectedBackupClient.endpoints.checkBackup>) {
    const failure = t('Не удалось проверить доступ. Попробуйте позже')
    const check = () => accept(protectedService.checkBackup(proof), 'ok', backupRefusals.check(), failure)
    return topic.unlessLeft(attempt(check, { failure }))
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
    /** For a snapshot that was removed elsewhere: nothing is sent. */
    dropSnapshot: (id: string) => snapshots.update((all) => without(all, id)),
    snapshotRestore,
    restoreFiles,
    createVpsBackupDownloadOrder,
    checkVpsBackup,
  }
})
