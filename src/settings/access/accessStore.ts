import { computed } from 'vue'
import { isSame, type Edit } from '@/core/changes/edits'
import type { Resource } from '@/core/changes/resource'
import { attempt } from '@/core/changes/outcome'
import { accept, ifNotFound, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  AccessMode,
  ApiAccessServiceHttpClient,
  IpAccessServiceHttpClient,
  type AccessPolicy,
  type IpAccessEntry,
} from '@/service-definitions/customerProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { acceptSetting } from '../createServiceError'
import { apiMethodList } from './apiMethods'
import { addIpErrorMessages, apiAccessErrorMessages } from './messages'

export interface IpListEntry {
  ip: string
  date: string
  /** On the block list. */
  isBlack: boolean
}

type ApiMethods = Pick<Policy, 'disabledApiMethods'>

interface Policy {
  /** The blocked addresses come first. */
  ipList: IpListEntry[]
  isAllowListMode: boolean
  disabledApiMethods: string[]
}

const toEntries = (entries: IpAccessEntry[] = [], isBlack: boolean) =>
  entries.map(({ ip = '', date_created = '' }): IpListEntry => ({ ip, date: date_created, isBlack }))

const toPolicy = ({ mode, blocked_ip, allowed_ip, disabled_api_method = [] }: AccessPolicy): Policy => ({
  ipList: [...toEntries(blocked_ip, true), ...toEntries(allowed_ip, false)],
  isAllowListMode: mode !== AccessMode.ACCESS_MODE_BLOCK_LIST,
  disabledApiMethods: disabled_api_method,
})

const without = (list: IpListEntry[], { ip, isBlack }: Omit<IpListEntry, 'date'>) =>
  list.filter((entry) => entry.ip !== ip || entry.isBlack !== isBlack)

/** From which addresses the panel may be used, and what programs may do through the API. */
export const useSettingsAccessStore = defineTopicStore('settingsAccess', (topic) => {
  const ipService = createServiceClient(IpAccessServiceHttpClient)
  const apiService = createServiceClient(ApiAccessServiceHttpClient)

  const policy: Resource<Policy> = topic.resource<Policy>({
    empty: () => ({ ipList: [], isAllowListMode: false, disabledApiMethods: [] }),
    async read(options) {
      // A new account's reply may be empty. Once there are restrictions, an empty one would show all as open, and a save
      // would make it so.
      const refusesEmpty = options.refusesEmpty || (policy.isLoaded && !isSame(policy.data, toPolicy({})))
      return toPolicy(await ipService.getAccessPolicy({}, { ...options, refusesEmpty }))
    },
  })
  const apiState = topic.resource({
    empty: () => false,
    read: async (options) => (await apiService.getState({}, options)).enabled === true,
  })

  async function loadAllowedIpList() {
    const { allowed_ip } = await ipService.getAllowedIpList({}, freshReadOptions())
    return toEntries(allowed_ip, false)
  }

  const addIp = (ip: string, isBlack: boolean) =>
    policy.change(
      async () => {
        const sent = isBlack ? ipService.addBlockedIp({ ip }) : ipService.addAllowedIp({ ip })
        return toEntries([await accept(sent, 'entry', addIpErrorMessages(ip))], isBlack)
      },
      { show: (known, added) => ({ ...known, ipList: [...without(known.ipList, { ip, isBlack }), ...added] }) },
    )

  /** Reloads: without its last address the allow list may cease to be in force. */
  const removeIp = ({ ip, isBlack }: IpListEntry) =>
    policy.change<unknown>(
      () => (isBlack ? ipService.removeBlockedIp({ ip }) : ipService.removeAllowedIp({ ip })).catch(ifNotFound()),
      { show: (known) => ({ ...known, ipList: without(known.ipList, { ip, isBlack }) }), reload: true },
    )

  function setMode(isAllowListMode: boolean) {
    const mode = isAllowListMode ? AccessMode.ACCESS_MODE_ALLOW_LIST : AccessMode.ACCESS_MODE_BLOCK_LIST
    return policy.change(() => ipService.setMode({ mode }), { show: (known) => ({ ...known, isAllowListMode }) })
  }

  const setApiState = (wished: boolean) =>
    apiState.change(
      async () => {
        const sent = apiService.setState({ enabled: wished })
        if (wished) return accept(sent, 'enabled')
        if ((await sent)?.enabled) throw new RefusalError() // "off" may come as an empty reply
      },
      { show: () => wished },
    )

  /** The service takes all allowed methods at once. */
  const setApiMethods = (edit: Edit<ApiMethods>) =>
    policy.edit(
      async (newest) => {
        const { disabledApiMethods } = edit(newest)
        const enabled_method = apiMethodList
          .map(({ name }) => name)
          .filter((name) => !disabledApiMethods.includes(name))
        const request = apiService.setEnabledMethod({ enabled_method })
        await acceptSetting(request, 'SettingsAccessStore.SetApiMethodsError', apiAccessErrorMessages())
        return { disabledApiMethods }
      },
      { show: (known, saved) => ({ ...known, ...saved }) },
    )

  const changeApiPassword = (password: string, api_password: string) =>
    attempt(
      () =>
        acceptSetting(
          apiService.changeApiPassword({ password, api_password }),
          'SettingsAccessStore.ChangeApiPasswordError',
          apiAccessErrorMessages(),
        ),
      { doubt: t('Ответ сервера не получен: пароль мог измениться. Отправьте его ещё раз') },
    )

  return {
    policy,
    apiState,
    ipList: computed(() => policy.data.ipList),
    isAllowListMode: computed(() => policy.data.isAllowListMode),
    disabledApiMethods: computed(() => policy.data.disabledApiMethods),
    isApiEnabled: computed(() => apiState.data),
    loadAccessPolicy: () => policy.load(),
    loadApiState: () => apiState.load(),
    loadAllowedIpList,
    addAllowedIp: (ip: string) => addIp(ip, false),
    addBlockedIp: (ip: string) => addIp(ip, true),
    removeIp,
    setAllowListMode: () => setMode(true),
    setBlockListMode: () => setMode(false),
    setApiState,
    setApiMethods,
    changeApiPassword,
  }
})
