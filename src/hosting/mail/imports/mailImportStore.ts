import { computed } from 'vue'
import { noteAttempt } from '@/core/changes/edits'
import { ifSoon } from '@/core/async/ifSoon'
import { createEachOnce, warnsThat } from '@/core/errors/lostReply'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import { ImapSyncServiceHttpClient, type OfMailbox } from '@/service-definitions/mailProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { isSameName } from '../addresses'
import {
  keyOf,
  toSyncEdit,
  toSyncRecord,
  type ImapAccess,
  type ImapSyncEdit,
  type ImapSyncRecord,
  type MailboxRecord,
} from '../mailModel'
import { checkedImapRefusals, imapRefusals } from '../refusals'

/** The tasks that copy outside mailboxes into one of the account's. */
export const useMailImportStore = defineTopicStore('mailImport', (topic) => {
  const service = createServiceClient(ImapSyncServiceHttpClient)

  const tasks = topic.resource({
    empty: (): ImapSyncRecord[] => [],
    read: async (options, key: OfMailbox) => ((await service.getImapTasks(key, options)).task ?? []).map(toSyncRecord),
  })

  const readTask = async (id: number) =>
    toSyncEdit(await accept(topic.unlessLeft(service.getImapTask({ task_id: String(id) })), 'task'))

  /** Empty when none is known for the address. */
  const getImapServer = async (email: string) => (await service.getImapServer({ email })).imap_server ?? ''

  async function checkLogin(key: OfMailbox, { address, password, imap, passwordSelf }: ImapAccess) {
    const login = { imap_login: address, imap_password: password, imap_address: imap, password_self: passwordSelf }
    await accept(
      topic.unlessLeft(service.checkImapLogin({ ...key, ...login }, noInvalidateOptions())),
      'success',
      imapRefusals(),
    )
  }

  /** Those of the own mailbox. */
  async function getImapFolders(mailbox: MailboxRecord, { passwordSelf }: ImapAccess) {
    const folder_list = await accept(
      topic.unlessLeft(
        service.getImapFolders({ ...keyOf(mailbox), password_self: passwordSelf }, noInvalidateOptions()),
      ),
      'folder_list',
      checkedImapRefusals(),
    )
    return folder_list.folder ?? []
  }

  const sendTask = createEachOnce({
    async create({ key, access, folder }: { key: OfMailbox; access: ImapAccess; folder: string }) {
      const task = await accept(
        service.createImapTask({
          ...key,
          source_login: access.address,
          source_password: access.password,
          source_address: access.imap,
          destination_directory: folder,
          password_self: access.passwordSelf,
        }),
        'task',
        checkedImapRefusals(),
      )
      return { id: toSyncRecord(task).imap_sync_id }
    },
    findNamesakes: async ({ key, access }) =>
      (await tasks.readNewest(key))
        .filter(({ imap_login }) => isSameName(imap_login, access.address))
        .map(({ imap_sync_id: id }) => ({ id })),
    known: () => tasks.data.map(({ imap_sync_id: id }) => ({ id })),
  })
  const startImapCopy = (mailbox: MailboxRecord, access: ImapAccess, folder: string) =>
    tasks.change(() => sendTask({ key: keyOf(mailbox), access, folder }))

  function deleteImapTask({ imap_sync_id }: ImapSyncRecord) {
    const isOther = (known: ImapSyncRecord) => known.imap_sync_id !== imap_sync_id
    const unlessGone = tasks.unlessShown((list) => list.every(isOther), tasks.key!)
    return tasks.change(
      () =>
        service
          .deleteImapTask({ task_id: String(imap_sync_id) })
          .catch(ifNotFound())
          .catch(unlessGone),
      { show: (list) => list.filter(isOther), reload: true },
    )
  }

  /**
   * Checks the outside login first; the own password is not asked for. A folder that was never another one in `known` (see
   * `noteAttempt`) stays as another device may have set it since. Login and server go as they stand in the form: the typed
   * password is theirs alone.
   */
  async function sendImapTask(known: ImapSyncEdit[], typed: ImapSyncEdit) {
    const { id, domain_id, mailbox, s_login, s_pass, s_addr, ...edited } = typed
    const isUntouched = known.every(({ d_dir }) => d_dir === edited.d_dir)
    const [newest] = await Promise.all([
      isUntouched && ifSoon(readTask(id)),
      checkLogin(
        { domain_id: String(domain_id), mailbox },
        { address: s_login, password: s_pass, imap: s_addr, passwordSelf: '' },
      ),
    ])
    const { d_dir } = newest || edited
    const isWanted = ({ imap_login, imap_ddir }: ImapSyncRecord) =>
      isSameName(imap_login, s_login) && imap_ddir === d_dir
    const find = (list: ImapSyncRecord[]) => list.find(({ imap_sync_id }) => imap_sync_id === id)
    const before = find(tasks.data)
    const send = async () => {
      await accept(
        service.updateImapTask({
          task_id: String(id),
          imap_login: s_login,
          imap_password: s_pass,
          imap_address: s_addr,
          imap_directory: d_dir,
        }),
        'task',
        checkedImapRefusals(),
      )
      return true
    }
    /** A new password shows nowhere. */
    const warn = warnsThat(() =>
      t('Ответ сервера не получен: изменения могли сохраниться. Нажмите «Сохранить» ещё раз'),
    )
    await tasks
      .change(send, {
        found(newest) {
          const now = find(newest)
          return before && now && !isWanted(before) && isWanted(now)
        },
      })
      .catch(warn)
  }
  const changeImapTask = (known: ImapSyncEdit[], typed: ImapSyncEdit) =>
    noteAttempt(known, typed, sendImapTask(known, typed))

  return {
    syncList: computed(() => tasks.data),
    loadSyncList: (mailbox: MailboxRecord) => tasks.load(keyOf(mailbox)),
    getSyncEdit: ({ imap_sync_id }: ImapSyncRecord) => readTask(imap_sync_id),
    getImapServer,
    checkImap: (mailbox: MailboxRecord, access: ImapAccess) => checkLogin(keyOf(mailbox), access),
    getImapFolders,
    startImapCopy,
    deleteImapTask,
    changeImapTask,
  }
})
