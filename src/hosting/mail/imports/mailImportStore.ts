import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { ifSoon } from '@/core/async/ifSoon'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import { ImapSyncServiceHttpClient, type OfMailbox } from '@/service-definitions/mailProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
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

  const readTask = async (id: number) => toSyncEdit(await accept(service.getImapTask({ task_id: String(id) }), 'task'))

  /** Empty when none is known for the address. */
  const getImapServer = async (email: string) =>
    (await service.getImapServer({ email }, spareOptions())).imap_server ?? ''

  async function checkLogin(key: OfMailbox, { address, password, imap, passwordSelf }: ImapAccess) {
    const login = { imap_login: address, imap_password: password, imap_address: imap, password_self: passwordSelf }
    await accept(service.checkImapLogin({ ...key, ...login }), 'success', imapRefusals())
  }

  /** The folders of the own mailbox. */
  async function getImapFolders(mailbox: MailboxRecord, { passwordSelf }: ImapAccess) {
    const folder_list = await accept(
      service.getImapFolders({ ...keyOf(mailbox), password_self: passwordSelf }),
      'folder_list',
      checkedImapRefusals(),
    )
    return folder_list.folder ?? []
  }

  function startImapCopy(mailbox: MailboxRecord, access: ImapAccess, folder: string) {
    const request = {
      ...keyOf(mailbox),
      source_login: access.address,
      source_password: access.password,
      source_address: access.imap,
      destination_directory: folder,
      password_self: access.passwordSelf,
    }
    const send = () => accept(service.createImapTask(request), 'task', checkedImapRefusals())
    const doubt = t('Подтверждения нет, но импорт мог начаться. Проверьте список, прежде чем добавлять его ещё раз')
    return tasks.change(() => attempt(send, { doubt }))
  }

  const deleteImapTask = ({ imap_sync_id }: ImapSyncRecord) =>
    tasks.change(() => service.deleteImapTask({ task_id: String(imap_sync_id) }).catch(ifNotFound()), {
      show: (list) => list.filter((known) => known.imap_sync_id !== imap_sync_id),
      reload: true,
    })

  /**
   * Checks the outside login first; the own password is not asked for. A folder that was not edited stays as another device
   * may have set it since. Login and server go as they stand in the form: the typed password is theirs alone.
   */
  async function changeImapTask(shown: ImapSyncEdit, edited: ImapSyncEdit) {
    const { id, domain_id, mailbox, s_login, s_pass, s_addr } = edited
    const [newest] = await Promise.all([
      edited.d_dir === shown.d_dir && ifSoon(readTask(id)),
      checkLogin(
        { domain_id: String(domain_id), mailbox },
        { address: s_login, password: s_pass, imap: s_addr, passwordSelf: '' },
      ),
    ])
    const request = {
      task_id: String(id),
      imap_login: s_login,
      imap_password: s_pass,
      imap_address: s_addr,
      imap_directory: (newest || edited).d_dir,
    }
    await tasks.change(() => accept(service.updateImapTask(request), 'task', checkedImapRefusals()))
  }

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
