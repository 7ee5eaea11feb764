import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { createServiceClient } from '@/core/transport/clients'
import { accept, ifNotFound, RefusalError } from '@/core/errors/refusals'
import { useSitesStore } from '@/hosting/sites'
import { FtpServiceHttpClient, type CreateAccountRequest, type FtpAccount } from '@/service-definitions/ftp.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { newAccountInDoubt, passwordInDoubt } from '@/uikit/fields/passwords'
import { isHomeAllowed } from './accountRules'
import { buildDirectoryRows } from './directoryRows'
import { refusals } from './refusals'

interface AccountList {
  accounts: FtpAccount[]
  /** Homes of removed accounts: their rows stay until the next load. */
  formerHomes: string[]
}

const withAccount = (list: AccountList, account: FtpAccount) => ({
  ...list,
  accounts: [...list.accounts.filter(({ id }) => id !== account.id), account],
})

/** The FTP accounts. */
export const useFtpStore = defineTopicStore('ftp', (topic) => {
  const service = createServiceClient(FtpServiceHttpClient)
  const customerStore = useCustomerStore()
  const sitesStore = useSitesStore()

  const accountList = topic.resource<AccountList>({
    empty: () => ({ accounts: [], formerHomes: [] }),
    read: async (options) => ({ accounts: (await service.findAll({}, options)).ftp_account ?? [], formerHomes: [] }),
    showsKnownFirst: true,
  })
  const accountCollection = computed(() => accountList.data.accounts)
  const directoryCollection = computed(() =>
    buildDirectoryRows(sitesStore.sites, accountCollection.value, accountList.data.formerHomes),
  )
  /** The account made last, as long as the section is open. */
  const newFtpAccount = topic.state<FtpAccount | undefined>(() => undefined)

  const load = () => Promise.all([sitesStore.loadSites(), accountList.load()])

  async function createAccount(request: CreateAccountRequest) {
    const login = `${customerStore.customer.getLogin()}_${request.suffix}`
    if (accountCollection.value.some((known) => known.login === login))
      throw new RefusalError('ALREADY_EXISTS', refusals())
    if (!isHomeAllowed(request.path)) throw new RefusalError('PATH_INVALID', refusals())

    const send = () => accept(service.createAccount(request), 'ftp_account', refusals())
    const account = await accountList.change(() => attempt(send, { doubt: newAccountInDoubt() }), { show: withAccount })
    newFtpAccount.value = account
    return account
  }

  /** No change of the list, but an account that is gone leaves it. */
  function changePassword({ id }: FtpAccount, password: string) {
    const send = () => accept(service.changePassword({ id, password }), 'success', refusals())
    return accountList.change(() => attempt(send, { doubt: passwordInDoubt() }), { show: (list) => list })
  }

  /** Answers with the state now in force. */
  async function setSsh({ id }: FtpAccount, enabled: boolean) {
    const { ssh_status } = await accountList.change(
      () => accept(enabled ? service.enableSsh({ id }) : service.disableSsh({ id }), 'ftp_account', refusals()),
      {
        show: (list, changed) => ({
          ...list,
          accounts: list.accounts.map((known) =>
            known.id === id ? { ...known, ssh_status: changed.ssh_status } : known,
          ),
        }),
      },
    )
    return Boolean(ssh_status)
  }

  async function deleteAccount({ id, home_path }: FtpAccount) {
    await accountList.change(
      // A 404: deleted already, in another tab or by somebody else.
      () => accept(service.deleteAccount({ id }).catch(ifNotFound({ success: true })), 'success', refusals()),
      {
        show: ({ accounts, formerHomes }) => ({
          accounts: accounts.filter((known) => known.id !== id),
          formerHomes: [...formerHomes, home_path ?? '/'],
        }),
      },
    )
    if (newFtpAccount.value?.id === id) newFtpAccount.value = undefined
  }

  return {
    accountList,
    accountCollection,
    directoryCollection,
    newFtpAccount,
    load,
    createAccount,
    changePassword,
    setSsh,
    deleteAccount,
  }
})
