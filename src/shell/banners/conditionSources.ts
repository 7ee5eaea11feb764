import { cacheableOptions } from '@/core/transport/requestPresets'
import { createRequestTransport } from '@/core/transport/transport'
import type { Banner } from '@/service-definitions/promoManager.v1'
import { collectConditionSources } from './conditions'

export type ConditionSources = Record<string, unknown>

/** What conditions may ask about, and where the answer comes from. */
const addresses = new Map([
  ['customer', '/main?ajaxj&method=ajaxj_get_customer'],
  ['info', '/v1/customer-protected/info'],
  ['balance', '/v1/customer-protected/info/balance'],
])

export const getConditionSourceUrl = (name: string) => addresses.get(name)

async function loadSource(name: string) {
  const url = getConditionSourceUrl(name)
  if (!url) return null
  const isLegacyService = url.includes('ajaxj&')
  // The empty form is what the panel's own calls send, so that a kept reply serves both.
  return createRequestTransport({ isLegacyService })(url, isLegacyService ? '' : undefined, {
    ...cacheableOptions(`banner-condition-source:${name}`),
    method: isLegacyService ? 'POST' : 'GET',
    share: true,
    // The panel itself keeps the customer record fresh; asked again here, it would load twice on every page.
    backgroundInvalidateCache: name !== 'customer',
  })
}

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
