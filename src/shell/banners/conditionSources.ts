import { createServiceClient } from '@/core/transport/clients'
import { InfoServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import type { Banner } from '@/service-definitions/promoManager.v1'
import { useCustomerStore } from '@/session/customer'
import { collectConditionSources } from './conditions'

export type ConditionSources = Record<string, unknown>

/**
 * What conditions may ask about, in the back end's own words. Record and balance are the customer store's: a copy of
 * their own would go on telling of a blocking that has ended.
 */
const sources = new Map<string, () => unknown>(
  Object.entries({
    customer() {
      const { record, balance } = useCustomerStore()
      return { ...record, balance: balance.realBalance, blockedBalance: balance.promisedPayment }
    },
    balance() {
      const { effectiveBalance, realBalance, promisedPayment } = useCustomerStore().balance
      return { effective_balance: effectiveBalance, balance: realBalance, promised_payment: promisedPayment }
    },
    info: () => createServiceClient(InfoServiceHttpClient).getInfo(),
  }),
)

const loadSource = async (name: string) => (await sources.get(name)?.()) ?? null

/** Where a banner's expressions stand: its condition, and its texts. */
export const expressionsOf = ({ condition = '', text_ru = '', text_en = '' }: Banner): [string, string[]] => [
  condition,
  [text_ru, text_en],
]

/** The answers that these banners need; null for a source that has none. */
export async function loadConditionSources(banners: Banner[]): Promise<ConditionSources> {
  const names = banners.flatMap((banner) => collectConditionSources(...expressionsOf(banner)))
  const load = async (name: string) => [name, await loadSource(name).catch(() => null)]
  return Object.fromEntries(await Promise.all([...new Set(names)].map(load)))
}
