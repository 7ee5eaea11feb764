import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { accept, panelRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyMysqlClient } from '@/service-definitions/mysql.legacy'
import { MysqlServiceHttpClient, type AccessRequest, type MysqlDatabase } from '@/service-definitions/mysql.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { newAccountInDoubt, passwordInDoubt } from '@/uikit/fields/passwords'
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

  function createDatabase({ allowPasswordDecrypt, ...request }: NewDatabase) {
    const send = () =>
      accept(
        service.create({ ...request, allow_password_decrypt: allowPasswordDecrypt }),
        'database',
        (error) => new CreateDatabaseError(error),
      )
    return databaseList.change(() => attempt(send, { doubt: newAccountInDoubt() }), {
      show: (list, database) => ({ ...list, databases: [...allBut(list, database.name), database] }),
    })
  }

  function addDbAccess(request: AccessRequest) {
    const { name, host } = request
    const send = () => accept(service.addAccess(request), 'database', (error) => new AddDbAccessError(error))
    return databaseList.change(
      () => attempt(send, { doubt: newAccountInDoubt() }),
      changing(name, (known) => ({ access: { host: [...hostsBut(known, host), host] } })),
    )
  }

  /** No change of the list, but an access that is gone leaves it. */
  function changeAccessPassword(request: AccessRequest) {
    const send = () => accept(service.updateAccess(request), 'database', (error) => new UpdateAccessError(error))
    return databaseList.change(() => attempt(send, { doubt: passwordInDoubt() }), { show: (list) => list })
  }

  /**
   * For a removal: what is gone already counts as removed. The older panel has no code for that, so the list is asked.
   */
  const unlessGone = (isThere: (list: DatabaseList) => boolean) => async (error: unknown) => {
    if (isThere(await databaseList.readNewest())) throw error
  }

  function removeDbAccess(request: { dbname: string; access: string }) {
    const { dbname, access } = request
    return databaseList.change(
      () =>
        panel
          .dropAccess(request)
          .catch(unlessGone((list) => hostsOf(findIn(list, dbname)).includes(access)))
          .catch(panelRefusal(t('Не удалось удалить доступ'))),
      changing(dbname, (known) => ({ access: { host: hostsBut(known, access) } })),
    )
  }

  function changeDbComment(request: { dbname: string; comment: string }) {
    const { dbname, comment } = request
    return databaseList.change(
      () =>
        panel.changeComment(request).catch(panelRefusal(t('Не удалось изменить комментарий'), { describes: false })),
      changing(dbname, () => ({ comment })),
    )
  }

  async function deleteDatabase(dbname: string) {
    await databaseList.change(
      () =>
        panel
          .dropDb({ dbname })
          .catch(unlessGone((list) => Boolean(findIn(list, dbname))))
          .catch(panelRefusal(t('Не удалось удалить БД.'))),
      { show: (list) => ({ ...list, databases: allBut(list, dbname) }) },
    )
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
