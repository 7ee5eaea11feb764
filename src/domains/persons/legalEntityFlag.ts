/** Whether an organisation holds one of the customer's domains: remembered, since the records that tell it are not. */
import { forever, getStorageItem, setStorageItem } from '@/core/storage/storage'

const key = 'legal-entity'
const namespace = 'domains'

interface Flag {
  customerId: number
  hasLegalEntityDomains: boolean
}

export async function readLegalEntityFlag(customerId: number | undefined) {
  const flag = await getStorageItem<Flag>(key, namespace)
  return flag && flag.customerId === customerId ? flag.hasLegalEntityDomains : undefined
}

export function writeLegalEntityFlag(customerId: number | undefined, hasLegalEntityDomains: boolean) {
  if (customerId)
    setStorageItem(key, { customerId, hasLegalEntityDomains } satisfies Flag, namespace, { lifetime: forever })
}
