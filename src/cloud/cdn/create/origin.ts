import { S3_HOST_SUFFIX } from '@/core/constants'
import type { Service } from '@/service-definitions/cloud.v1'
import type { SourceParams } from '@/service-definitions/cloudCdn.v1'
import { readHost, trimmed } from '@/uikit/fields/typed'
import { toSentName } from '../domains/names'

/** The storages that no resource takes its content from yet, newest first. What is `chosen` stays on offer. */
export function freeBuckets(storages: Service[], resources: Service[], chosen?: string) {
  const used = new Set(resources.map(({ cdn }) => String(cdn?.source_domain?.source_service_id ?? '').trim()))
  return storages
    .filter(({ id }) => id === chosen || !used.has(String(id)))
    .sort((a, b) => (b.created_at ?? '').localeCompare(a.created_at ?? ''))
}

export const bucketOrigin = (bucket?: Service): Pick<SourceParams, 'domain' | 'source_service_id'> => ({
  domain: bucket?.slug ? bucket.slug + S3_HOST_SUFFIX : '',
  source_service_id: bucket?.id ?? '',
})

/** "shop.ru:8443" and "https://shop.ru/static" do, "https://shop.ru/" doesn't. */
const namesPortOrFolder = (typed: string) =>
  /^([a-z][a-z\d+.-]*:\/\/)?[^/?#]*(:\d+\.?([/?#]|$)|\/[^/?#])/i.test(trimmed(typed))

/** What names more than a host goes as it was typed. */
export const sentOrigin = (typed: string) => (namesPortOrFolder(typed) ? typed : toSentName(readHost(typed)))
