import { ifSoon } from '@/core/async/ifSoon'
import { useCustomerStore } from '@/session/customer'
import { useQuestion } from '@/uikit/dialogs/useQuestion'
import { isIpv6Address } from '@/uikit/fields/validators'
import type { IpListEntry } from './accessStore'
import OwnAddressCard from './OwnAddressCard.vue'

/** `add`: the own address is to join the allow list first. */
type OwnAddressAnswer = 'add' | 'proceed'

/** One IPv6 address can be written in many ways. */
const plain = (ip: string) => (isIpv6Address(ip) ? new URL(`http://[${ip}]`).hostname : ip)
export const isSameAddress = (one: string, other: string) => plain(one) === plain(other)

/**
 * Asks before the customer shuts himself out of the panel. Its page shows `dialog` in a DialogHost. Where his address isn't
 * known there is nothing to ask.
 */
export function useOwnAddress() {
  const customerStore = useCustomerStore()
  const { dialog, ask } = useQuestion()

  /** The address as the provider sees it now: the page may have been opened in another network. */
  async function read() {
    const isCurrent = await ifSoon(
      customerStore.loadCustomer({ force: true }).then(() => true),
      5000,
    )
    return { own: customerStore.customer.getClientIp(), isCurrent }
  }

  const warn = (ip: string | undefined, list: 'block' | 'allow') =>
    ask<OwnAddressAnswer>((onAnswer) => dialog.open(OwnAddressCard, { ip, list, onAnswer }))

  /** Asked before an address joins the block list. */
  async function mayBlock(ip: string) {
    const { own, isCurrent } = await read()
    const isOwn = own && isSameAddress(ip, own)
    return (isCurrent && !isOwn) || (await warn(isOwn ? own : undefined, 'block')) === 'proceed'
  }

  /**
   * Asked before only these addresses may use the panel. Undefined if the customer gives no answer: then nothing is
   * changed.
   */
  async function mayAllowOnly(allowed: IpListEntry[]) {
    const { own, isCurrent } = await read()
    const isSafe = !own || (isCurrent && allowed.some(({ ip }) => isSameAddress(ip, own)))
    return { answer: isSafe ? ('proceed' as const) : await warn(isCurrent ? own : undefined, 'allow'), own }
  }

  return { dialog, mayBlock, mayAllowOnly }
}
