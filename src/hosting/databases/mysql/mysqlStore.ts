import { computed } from 'vue'
import { warnOfPassword } from '@/core/errors/lostReply'
import { accept, panelRefusal } from '@/core/errors/refusals'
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

export const hostsOf = (database?: MysqlDatabase) => database?.access?.host ?? []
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

  async function createDatabase({ allowPasswordDecrypt, ...request }: NewDatabase) {
    // An older one of that name has another password.
    const isNew = databaseList.isLoaded && !findIn(databaseList.data, request.name)
    const created = await databaseList.change(
      () => {
        const sent = service.create({ ...request, allow_password_decrypt: allowPasswordDecrypt })
        return accept(sent, 'database', (error) => new CreateDatabaseError(error))
      },
      {
        found: (list) => isNew && findIn(list, request.name),
        show: (list, database) => ({ ...list, databases: [...allBut(list, database.name), database] }),
      },
    )
    await customerStore.clearCache()
    return created
  }

  const hasHost = (list: DatabaseList, name: string, host: string) => hostsOf(findIn(list, name)).includes(host)

  async function addDbAccess(request: AccessRequest) {
    const { name, host } = request
    const isNew = databaseList.isLoaded && !hasHost(databaseList.data, name, host)
    await databaseList.change(
      async () => {
        await accept(service.addAccess(request), 'database', (error) => new AddDbAccessError(error))
        return true
      },
      {
        found: (list) => isNew && hasHost(list, name, host),
        ...changing(name, (known) => ({ access: { host: [...hostsBut(known, host), host] } })),
      },
    )
    await customerStore.clearCache()
  }

  async function changeAccessPassword(request: AccessRequest) {
    // No change of the list, but an access that is gone must leave it.
    const send = () => accept(service.updateAccess(request), 'database', (error) => new UpdateAccessError(error))
    await databaseList.change(() => send().catch(warnOfPassword), { show: (list) => list })
  }

  async function removeDbAccess(request: { dbname: string; access: string }) {
    const { dbname, access } = request
    await databaseList.change<unknown>(() => panel.dropAccess(request).catch(refused(t('Не удалось удалить доступ'))), {
      found: (list) => findIn(list, dbname) && !hasHost(list, dbname, access),
      ...changing(dbname, (known) => ({ access: { host: hostsBut(known, access) } })),
    })
    await customerStore.clearCache()
  }

  async function changeDbComment(request: { dbname: string; comment: string }) {
    const { dbname, comment } = request
    await databaseList.change<unknown>(
      () => panel.changeComment(request).catch(refused(t('Не удалось изменить комментарий'), { describes: false })),
      {
        found: (list) => findIn(list, dbname) && (findIn(list, dbname)?.comment ?? '') === comment,
        ...changing(dbname, () => ({ comment })),
      },
    )
    await customerStore.clearCache()
  }

  async function deleteDatabase(dbname: string) {
    await databaseList.change<unknown>(() => panel.dropDb({ dbname }).catch(refused(t('Не удалось удалить БД.'))), {
      found: (list) => !findIn(list, dbname),
      show: (list) => ({ ...list, databases: allBut(list, dbname) }),
    })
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
