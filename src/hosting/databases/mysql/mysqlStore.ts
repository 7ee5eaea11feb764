import { computed } from 'vue'
import { warnOfPassword } from '@/core/errors/lostReply'
import { panelRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyMysqlClient } from '@/service-definitions/mysql.legacy'
import { MysqlServiceHttpClient, type AccessRequest, type MysqlDatabase } from '@/service-definitions/mysql.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { AddDbAccessError, CreateDatabaseError, UpdateAccessError } from './refusals'

interface DatabaseList {
  databases: MysqlDatabase[]
  version: string
}
interface NewDatabase {
  /** With the login before it. */
  name: string
  password: string
  allowPasswordDecrypt: boolean
  comment: string
}

const defaultVersion = '5.7'

export const hostsOf = (database: MysqlDatabase) => database.access?.host ?? []
const hostsBut = (database: MysqlDatabase, host: string) => hostsOf(database).filter((known) => known !== host)
const findIn = ({ databases }: DatabaseList, name: string) => databases.find((known) => known.name === name)
const allBut = ({ databases }: DatabaseList, name: string) => databases.filter((known) => known.name !== name)

const changing = (name: string, change: (database: MysqlDatabase) => Partial<MysqlDatabase>) => ({
  show: (list: DatabaseList) => ({
    ...list,
    databases: list.databases.map((known) => (known.name === name ? { ...known, ...change(known) } : known)),
  }),
})

/** The MySQL databases of the hosting account. */
export const useMysqlStore = defineTopicStore('mysql', (topic) => {
  const service = createServiceClient(MysqlServiceHttpClient)
  const panel = createServiceClient(LegacyMysqlClient)
  const customerStore = useCustomerStore()

  const databaseList = topic.resource<DatabaseList>({
    empty: () => ({ databases: [], version: defaultVersion }),
    async read(options) {
      const { database = [], server_version } = await service.getList({}, options)
      return { databases: database, version: server_version || defaultVersion }
    },
  })
  const databases = computed(() => databaseList.data.databases)
  const mysqlVersion = computed(() => databaseList.data.version)
  const getDatabases = () => databaseList.load()

  /** What is refused may be out of date: a database or an access that is gone has to leave the list. */
  const refused: typeof panelRefusal = (fallback, options) => (error) => {
    void databaseList.refresh()
    return panelRefusal(fallback, options)(error)
  }

  /** For a change whose reply was lost: `isMade` gets the database as it is now, and gives it back when it has changed. */
  const unlessShown = (
    name: string,
    isMade: (database: MysqlDatabase | undefined) => MysqlDatabase | false | undefined,
  ) =>
    databaseList.unlessShown((list) => {
      const database = isMade(findIn(list, name))
      return database && { database, error: undefined }
    })

  async function createDatabase({ allowPasswordDecrypt, ...request }: NewDatabase) {
    // An older one of that name has another password.
    const isNew = databaseList.isLoaded && !findIn(databaseList.data, request.name)
    const created = await databaseList.change(
      async () => {
        const { database, error } = await service
          .create({ ...request, allow_password_decrypt: allowPasswordDecrypt })
          .catch(unlessShown(request.name, (known) => isNew && known))
        if (error || !database) throw new CreateDatabaseError(error)
        return database
      },
      { show: (list, database) => ({ ...list, databases: [...allBut(list, database.name), database] }) },
    )
    await customerStore.clearCache()
    return created
  }

  async function addDbAccess(request: AccessRequest) {
    const hasHost = (database?: MysqlDatabase) => database && hostsOf(database).includes(request.host)
    const isNew = databaseList.isLoaded && !hasHost(findIn(databaseList.data, request.name))
    await databaseList.change(
      async () => {
        const { database, error } = await service
          .addAccess(request)
          .catch(unlessShown(request.name, (known) => isNew && hasHost(known) && known))
        if (error || !database) throw new AddDbAccessError(error)
      },
      changing(request.name, (known) => ({ access: { host: [...hostsBut(known, request.host), request.host] } })),
    )
    await customerStore.clearCache()
  }

  async function changeAccessPassword(request: AccessRequest) {
    // No change of the list, but an access that is gone must leave it.
    const { database, error } = await databaseList.change(() => service.updateAccess(request).catch(warnOfPassword), {
      show: (list) => list,
    })
    if (error || !database) throw new UpdateAccessError(error)
  }

  async function removeDbAccess(request: { dbname: string; access: string }) {
    await databaseList.change(
      () =>
        panel
          .dropAccess(request)
          .catch(refused(t('Не удалось удалить доступ')))
          .catch(unlessShown(request.dbname, (known) => known && !hostsOf(known).includes(request.access) && known)),
      changing(request.dbname, (known) => ({ access: { host: hostsBut(known, request.access) } })),
    )
    await customerStore.clearCache()
  }

  async function changeDbComment(request: { dbname: string; comment: string }) {
    await databaseList.change(
      () =>
        panel
          .changeComment(request)
          .catch(refused(t('Не удалось изменить комментарий'), { describes: false }))
          .catch(unlessShown(request.dbname, (known) => (known?.comment ?? '') === request.comment && known)),
      changing(request.dbname, () => ({ comment: request.comment })),
    )
    await customerStore.clearCache()
  }

  async function deleteDatabase(dbname: string) {
    await databaseList.change(
      () =>
        panel
          .dropDb({ dbname })
          .catch(refused(t('Не удалось удалить БД.')))
          .catch(databaseList.unlessShown((list) => !findIn(list, dbname))),
      { show: (list) => ({ ...list, databases: allBut(list, dbname) }) },
    )
    await customerStore.clearCache()
    // The warning tells of sizes that no longer hold.
    if (customerStore.customer.isMysqlSizeWarning()) void customerStore.reloadCustomer(true)
  }

  /** Empty when none is saved for phpMyAdmin. */
  async function getSavedPassword(dbname: string) {
    const asked = panel.getLocalAccessPassword({ dbname }).catch(panelRefusal(t('Не удалось перейти в phpMyAdmin')))
    return (await topic.unlessLeft(asked))?.password ?? ''
  }

  const savePassword = (dbname: string, password: string) =>
    panel
      .allowPasswordDecrypt({ dbname, password })
      .catch(panelRefusal(t('Невозможно сохранить пароль для этого доступа')))

  return {
    databaseList,
    databases,
    mysqlVersion,
    getDatabases,
    createDatabase,
    addDbAccess,
    changeAccessPassword,
    removeDbAccess,
    changeDbComment,
    deleteDatabase,
    getSavedPassword,
    savePassword,
  }
})
