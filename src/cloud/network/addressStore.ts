import { useGlobalEvents } from '@/core/async/buses'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { createNamedError } from '@/core/errors/errors'
import { accept, ifNotFound, RefusalError } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { ManageServiceHttpClient, NetworkServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { defineTopicStore } from '@/session/topicStore'
import { addressRefusals } from './addressRefusals'
import { filterPrivateNetworksByRegion, isIpv6, removeCidrSuffix } from './addresses'

/** `needsManualStep`: the platform has made the change, but the server's own system hasn't taken it. */
interface Outcome {
  needsManualStep: boolean
}
type Reply = { vps?: VpsInfo; ip_address?: string; error?: { code?: string } }

interface Change {
  request: () => Promise<Reply>
  /** The refusal that means: the platform has done it, only the server's own system hasn't taken it. */
  manualCode: string
  refusalOf: (code?: string) => Error
}

const addressesOf = ({ additional_ip_address = [], private_network = [] }: Partial<VpsInfo> = {}) => [
  ...additional_ip_address,
  ...private_network.flatMap(({ ip }) => ip ?? []),
]

/** Gives servers their addresses and takes them away. Each change is announced on the bus, each refusal thrown. */
export const useAddressStore = defineTopicStore('vps-addresses', (topic) => {
  const manage = createServiceClient(ManageServiceHttpClient)
  const network = createServiceClient(NetworkServiceHttpClient)

  const announce = (change: 'add' | 'link' | 'unlink' | 'remove', server?: VpsInfo) =>
    useGlobalEvents().emit(`network.ip.${change}`, { id: server?.id ?? '' })

  const readServer = (id: string) => accept(manage.getInfo({ id }, freshReadOptions()), 'vps')

  /** The addresses of no server, and the account's private networks. */
  const readFree = () => network.getNetworkInfo({ filter: equals('vps_id', '') }, freshReadOptions())

  /** Without a server: whether it is among the free ones. */
  async function holds(server: VpsInfo | undefined, address: string) {
    if (server) return addressesOf(await readServer(server.id).catch(ifNotFound<VpsInfo>())).includes(address)
    return !!(await readFree()).additional_ip?.some(({ ip }) => ip === address)
  }

  const send = ({ request, manualCode, refusalOf }: Change) =>
    accept(
      topic.unlessLeft(request()).then(({ vps, ip_address, error }: Reply = {}) => {
        const needsManualStep = error?.code === manualCode
        const outcome: Outcome | undefined = needsManualStep || vps || ip_address ? { needsManualStep } : undefined
        return { outcome, error }
      }),
      'outcome',
      (error) => refusalOf(error?.code),
    )

  const refreshPages = (holder?: VpsInfo) => useGlobalEvents().emit('vps.update', { id: holder?.id ?? '' })
  function tellGone(holder: VpsInfo | undefined, address: string): never {
    refreshPages(holder)
    throw createNamedError({ message: t('Адрес {0} уже удален или перенесен', [address]) })
  }

  /** The requests name only the address: one that has moved on meanwhile would be taken from another server. */
  async function takeAway(address: string, server: VpsInfo | undefined, change: Change) {
    if (!(await holds(server, address))) tellGone(server, address)
    const outcome = await send(change)
      .catch(ifNotFound<Outcome>())
      .catch((error: unknown) => {
        refreshPages(server) // it may have been done
        throw error
      })
    return outcome ?? { needsManualStep: false }
  }

  async function unlink(address: string, server: VpsInfo) {
    const outcome = await takeAway(address, server, {
      request: () => manage.detachIpAddress({ ip_address: removeCidrSuffix(address) }),
      manualCode: 'GUEST_OS_REMOVE_IP_ADDRESS_FAILED',
      refusalOf: (code) => addressRefusals.unlink(code, address, server),
    })
    announce('unlink', server)
    return outcome
  }

  async function remove(address: string, server?: VpsInfo) {
    const outcome = await takeAway(address, server, {
      request: () => network.removeIpAddress({ ip_address: removeCidrSuffix(address) }),
      manualCode: 'GUEST_OS_REMOVE_IP_ADDRESS_FAILED',
      refusalOf: (code) => addressRefusals.remove(code, address),
    })
    announce('remove', server)
    return outcome
  }

  async function leavePrivateNetwork(address: string, server: VpsInfo) {
    const entries = server.private_network ?? []
    const entry = entries.find(({ ip }) => ip?.includes(address)) ?? entries.at(0)
    if (!entry) throw new RefusalError()
    await takeAway(address, server, {
      request: () => manage.detachFromPrivateNetwork({ id: server.id, network_id: entry.network.id }),
      manualCode: 'GUEST_OS_ERROR',
      refusalOf: (code) => new RefusalError(code),
    })
    announce('remove', server)
  }

  async function link(address: string, server: VpsInfo) {
    const isFree = await holds(undefined, address)
    // An earlier press without a reply may have attached it here: then it isn't gone, and no other has to be ordered.
    if (!isFree && !(await holds(server, address))) tellGone(undefined, address)
    const change: Change = {
      request: () => manage.attachIpAddress({ id: server.id, ip_address: removeCidrSuffix(address) }),
      manualCode: 'GUEST_OS_ADD_IP_ADDRESS_FAILED',
      refusalOf: () => addressRefusals.link(address, server),
    }
    const outcome = isFree ? await send(change) : { needsManualStep: false }
    announce('link', server)
    return outcome
  }

  /** The sender of one dialog's order: see `createOnce`. After a manual step, `address` is only the back end's message. */
  function singleOrder(server: VpsInfo) {
    const sendOnce = createOnce<boolean, { id: string } & Partial<Outcome>>({
      order: (isSubnet) => `address ${server.id} ${isSubnet ? 'IPv6' : 'IPv4'}`,
      async create(isSubnet) {
        const request = { id: server.id, ...(isSubnet && { address_family: 'IP_V6' as const }) }
        const reply = network.orderIpAddress(request).then(({ additional_ip, error_v2: error } = {}) => {
          const needsManualStep = !additional_ip?.ip && error?.code === 'GUEST_OS_ADD_IP_ADDRESS_FAILED'
          const id = (needsManualStep ? error.message : additional_ip?.ip) ?? ''
          return { made: needsManualStep || id ? { id, needsManualStep } : undefined, error }
        })
        return accept(reply, 'made', (error) => addressRefusals.order(error?.code, isSubnet))
      },
      async find(isSubnet) {
        const { additional_ip_address = [] } = await readServer(server.id)
        return additional_ip_address.filter((address) => isIpv6(address) === isSubnet).map((id) => ({ id }))
      },
    })
    return async (isSubnet: boolean) => {
      const { id: address, needsManualStep = false } = await sendOnce(isSubnet)
      announce(needsManualStep ? 'link' : 'add', server)
      return { address, isSubnet, needsManualStep }
    }
  }

  /** The region's private network. It is made only where there is none, so a second try after a lost reply makes no other. */
  async function ensureNetwork(region: string) {
    const find = async () => filterPrivateNetworksByRegion(await readFree(), region).at(0)
    const create = () =>
      accept(network.createPrivateNetwork({ region }), 'network', (error) => addressRefusals.createNetwork(error?.code))
    return (await find()) ?? attempt(create, { done: find })
  }

  async function joinPrivateNetwork(address: string, server: VpsInfo, network_id: string): Promise<Outcome> {
    const outcome = await send({
      async request() {
        const { error } = (await manage.attachToPrivateNetwork({ id: server.id, network_id, address })) ?? {}
        // Reserved by an earlier press whose reply was lost: then the server has what was wanted.
        const isOwn = error?.code === 'ADDRESS_ALREADY_RESERVED' && (await holds(server, address))
        return error && !isOwn ? { error } : { ip_address: address } // success need not bring anything
      },
      manualCode: 'GUEST_OS_ERROR',
      refusalOf: addressRefusals.join,
    })
    if (!outcome.needsManualStep) announce('add', server)
    return outcome
  }

  return { singleOrder, link, unlink, remove, ensureNetwork, joinPrivateNetwork, leavePrivateNetwork }
})
