import { reactive, ref } from 'vue'
import { filterPrivateNetworksByRegion, useVpsNetworkStore } from '@/cloud/network'
import { ifSoon } from '@/core/async/ifSoon'
import { latest } from '@/core/async/latest'
import { attempt, outcomeOf } from '@/core/changes/outcome'
import { createNamedError } from '@/core/errors/errors'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import type { NetworkInfo, PrivateNetwork } from '@/service-definitions/vps.v1'
import type { Draft } from './draft'

export type PrivateNetworkChoice = ReturnType<typeof usePrivateNetwork>

/**
 * The private network that the new server joins: the region's first, made if there is none. That can't wait for the order:
 * the address field needs the subnet, which the back end picks. An unused network is free, and the next server takes it.
 */
export function usePrivateNetwork(draft: Draft) {
  const store = useVpsNetworkStore()
  const isPreparing = ref(false)
  const preparations = latest()
  let info: NetworkInfo | undefined
  /** By region, so that no retry makes a second network. */
  const networks = new Map<string, Promise<PrivateNetwork>>()

  async function loadInfo() {
    info = await store.loadNetworkInfo(equals('vps_id', ''), true)
  }

  async function findOrCreate(regionId: string) {
    const find = () => info && filterPrivateNetworksByRegion(info, regionId).at(0)
    const findAnew = () => loadInfo().then(find)
    const found = find() ?? (await findAnew()) // another tab may have made one since
    if (!info) throw createNamedError({})
    return found ?? attempt(() => store.createPrivateNetwork(regionId), { done: findAnew })
  }

  async function networkOf(regionId: string) {
    if (!networks.has(regionId)) networks.set(regionId, findOrCreate(regionId))
    try {
      return await networks.get(regionId)!
    } catch (error) {
      networks.delete(regionId)
      if (outcomeOf(error) === 'left') throw error
      const message = t(
        'При подключении сервера к приватной сети что-то пошло не так. Попробуйте еще раз или обратитесь в поддержку',
      )
      throw createNamedError({ message })
    }
  }

  /** After a change of the switch or the region. */
  async function prepare() {
    const isNewest = preparations.begin()
    Object.assign(draft, { privateNetwork: undefined, privateIp: '' })
    isPreparing.value = draft.joinsPrivateNetwork
    if (!isPreparing.value) return
    try {
      const privateNetwork = await networkOf(draft.regionId)
      if (!isNewest()) return
      // Without a proposal the customer types an address, which a late one leaves alone.
      await ifSoon(
        store.getFreePrivateNetworkIp(privateNetwork).then((free) => isNewest() && (draft.privateIp ||= free)),
      )
      if (isNewest()) draft.privateNetwork = privateNetwork
    } catch (error) {
      if (!isNewest()) return
      draft.joinsPrivateNetwork = false
      throw error
    } finally {
      if (isNewest()) isPreparing.value = false
    }
  }

  return reactive({ isPreparing, loadInfo, prepare })
}
