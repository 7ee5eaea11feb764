import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { isNotFound } from '@/core/errors/errors'
import { warnOfPassword } from '@/core/errors/lostReply'
import { RefusalError } from '@/core/errors/refusals'
import { useSitesStore } from '@/hosting/sites'
import { FtpServiceHttpClient, type CreateAccountRequest, type FtpAccount } from '@/service-definitions/ftp.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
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

  const unlessListed = (isMeant: (account: FtpAccount) => boolean) =>
    accountList.unlessShown(({ accounts }) => {
      const ftp_account = accounts.find(isMeant)
      return ftp_account && { ftp_account, error: undefined }
    })

  async function createAccount(request: CreateAccountRequest) {
    const login = `${customerStore.customer.getLogin()}_${request.suffix}`
    if (accountCollection.value.some((known) => known.login === login))
      throw new RefusalError('ALREADY_EXISTS', refusals())
    if (!isHomeAllowed(request.path)) throw new RefusalError('PATH_INVALID', refusals())

    // Without the list, one of that login may be an older one, with another password.
    const isNew = accountList.isLoaded
    const account = await accountList.change(
      async () => {
        const { ftp_account, error } = await service
          .createAccount(request)
          .catch(unlessListed((known) => isNew && known.login === login))
        if (!ftp_account) throw new RefusalError(error, refusals())
        return ftp_account
      },
      { show: withAccount },
    )
    newFtpAccount.value = account
    await customerStore.clearCache()
    return account
  }

  async function changePassword({ id }: FtpAccount, password: string) {
    // No change of the list, but an account that is gone must leave it.
    const { success, error } = await accountList.change(
      () => service.changePassword({ id, password }).catch(warnOfPassword),
      { show: (list) => list },
    )
    if (!success) throw new RefusalError(error, refusals())
    await customerStore.clearCache()
  }

  /** Answers with the state now in force. */
  async function setSsh({ id }: FtpAccount, enabled: boolean) {
    const isOn = await accountList.change(
      async () => {
        const { ftp_account, error } = await (enabled ? service.enableSsh({ id }) : service.disableSsh({ id })).catch(
          unlessListed((known) => known.id === id && Boolean(known.ssh_status) === enabled),
        )
        if (!ftp_account) throw new RefusalError(error, refusals())
        return Boolean(ftp_account.ssh_status)
      },
      {
        show: (list, ssh_status) => ({
          ...list,
          accounts: list.accounts.map((known) => (known.id === id ? { ...known, ssh_status } : known)),
        }),
      },
    )
    await customerStore.clearCache()
    return isOn
  }

  async function deleteAccount({ id, home_path = '/' }: FtpAccount) {
    await accountList.change(
      async () => {
        const { success, error } = await service
          .deleteAccount({ id })
          .catch((failure: unknown) => {
            // Gone already, from another tab or by somebody else.
            if (isNotFound(failure)) return { success: true, error: undefined }
            throw failure
          })
          .catch(
            accountList.unlessShown(
              ({ accounts }) => accounts.every((known) => known.id !== id) && { success: true, error: undefined },
            ),
          )
        if (!success) throw new RefusalError(error, refusals())
      },
      {
        show: ({ accounts, formerHomes }) => ({
          accounts: accounts.filter((known) => known.id !== id),
          formerHomes: [...formerHomes, home_path],
        }),
      },
    )
    if (newFtpAccount.value?.id === id) newFtpAccount.value = undefined
    await customerStore.clearCache()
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
