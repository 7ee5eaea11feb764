import type { CustomerLimitType, NetworkLimits } from '@/service-definitions/vpsProtected.v1'

/** Whether the account has no room to keep a server's addresses. An unknown limit forbids nothing: the back end decides. */
export function isAddressLimitReached(account: NetworkLimits | undefined, serverAddresses: number) {
  const entry = (wanted: CustomerLimitType) => account?.limits?.find(({ type }) => type === wanted)
  const allowed = entry('CUSTOMER_LIMIT_TYPE_PUBLIC_IP_ADDRESS')
  const used = entry('CUSTOMER_USED_PUBLIC_ADDRESS')?.limit ?? 0
  return !!allowed && used + serverAddresses > (allowed.limit ?? 0)
}
