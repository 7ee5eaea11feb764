import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { RequestError } from '@/core/errors/errors'
import { knownThenFresh } from '@/core/transport/knownThenFresh'
import { latest } from '@/core/async/latest'
import { useSitesStore } from '@/hosting/sites'
import { FtpServiceHttpClient, type CreateAccountRequest, type FtpAccount } from '@/service-definitions/ftp.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { buildDirectoryRows } from './directoryRows'

/** The FTP accounts. Every action answers with the service's reply; what it refuses, the screen explains. */
export const useFtpStore = defineTopicStore('ftp', (topic) => {
  const service = createServiceClient(FtpServiceHttpClient)
  const customerStore = useCustomerStore()
  const sitesStore = useSitesStore()

  const accountCollection = topic.state<FtpAccount[]>(() => [])
  const isLoaded = topic.state(() => false)
  /** The account made last, as long as the section is open. */
  const newFtpAccount = topic.state<FtpAccount | undefined>(() => undefined)
  /** Homes of removed accounts: their rows stay until the next load. */
  const formerHomes = topic.state<string[]>(() => [])
  const directoryCollection = computed(() =>
    buildDirectoryRows(sitesStore.sites, accountCollection.value, formerHomes.value),
  )

  const loads = latest()
  topic.onReset(loads.drop)
  let changes = 0

  async function loadAccounts() {
    const isNewest = loads.begin()
    let before: number
    do {
      before = changes
      const isCurrent = () => isNewest() && before === changes
      await knownThenFresh(
        (options) => service.findAll({}, options),
        ({ ftp_account = [] }) => {
          if (!isCurrent()) return
          accountCollection.value = ftp_account
          formerHomes.value = []
          isLoaded.value = true
        },
      )
      // A list that was asked for before a change knows nothing of it.
    } while (isNewest() && before !== changes)
  }

  const load = () => Promise.all([sitesStore.loadSites(), loadAccounts()])

  /** Shows a change that the service has made. */
  async function show(change: () => void) {
    changes++
    change()
    await customerStore.clearCache()
  }

  async function createAccount(request: CreateAccountRequest) {
    const reply = await service.createAccount(request)
    const account = reply.ftp_account
    if (account)
      await show(() => {
        accountCollection.value = [...accountCollection.value.filter(({ id }) => id !== account.id), account]
        newFtpAccount.value = account
      })
    return reply
  }

  async function changePassword({ id }: FtpAccount, password: string) {
    const reply = await service.changePassword({ id, password })
    if (reply.success) await customerStore.clearCache()
    return reply
  }

  async function setSsh({ id }: FtpAccount, enabled: boolean) {
    const reply = await (enabled ? service.enableSsh({ id }) : service.disableSsh({ id }))
    const status = Boolean(reply.ftp_account?.ssh_status)
    if (reply.ftp_account)
      await show(() => {
        const account = accountCollection.value.find((known) => known.id === id)
        if (account) account.ssh_status = status
      })
    return reply
  }

  async function deleteAccount(account: FtpAccount) {
    const reply = await service.deleteAccount({ id: account.id }).catch((error: unknown) => {
      // Gone already, from another tab or by somebody else.
      if (error instanceof RequestError && error.status === 404) return { success: true, error: undefined }
      throw error
    })
    if (reply.success)
      await show(() => {
        accountCollection.value = accountCollection.value.filter(({ id }) => id !== account.id)
        formerHomes.value.push(account.home_path ?? '/')
        if (newFtpAccount.value?.id === account.id) newFtpAccount.value = undefined
      })
    return reply
  }

  return {
    accountCollection,
    directoryCollection,
    newFtpAccount,
    isLoaded,
    load,
    createAccount,
    changePassword,
    setSsh,
    deleteAccount,
  }
})
