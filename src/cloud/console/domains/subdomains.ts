/** The customer's names under which a storage or a CDN resource delivers. */
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isDomainExcludedFromSelection, type Domain } from '@/domains'
import type { Service } from '@/service-definitions/cloud.v1'
import type { DomainError } from '@/service-definitions/cloudCdn.v1'
import { readCloudService } from '../dialogs/cloudServices'

const isOffered = (name: string) => !!name && !/[*_]/.test(name) && !isDomainExcludedFromSelection(name)

/** In ASCII, as all names here. */
export const offeredDomains = (domains: Domain[]) => domains.map(({ fqdn }) => fqdn).filter(isOffered)

export const offeredSubdomains = (domains: Domain[]) =>
  domains
    .filter(({ fqdn }) => isOffered(fqdn))
    .flatMap(({ subdomains }) => subdomains.map(({ fullFqdn }) => fullFqdn))
    .filter(isOffered)

/** What the customer can mend, the gravest first. */
const troubles = ['DOMAIN_INVALID', 'DOMAIN_INCORRECT_NS', 'DOMAIN_NOT_REGISTERED', 'DOMAIN_ALREADY_USED'] as const

export interface DomainTrouble {
  code: (typeof troubles)[number]
  /** Each with the service that uses it, where that could be read. */
  names: { domain: string; service?: Service }[]
}

export async function readDomainTrouble(errors: DomainError[]): Promise<DomainTrouble | undefined> {
  const code = troubles.find((trouble) => errors.some((error) => error.code === trouble))
  const withUser = async ({ domain = '', domain_already_used_details: use }: DomainError) => ({
    domain,
    service: use?.service_uuid
      ? await readCloudService(use.service_uuid).catch((error) => void GlobalErrorHandler.ignoreUnlessThrowable(error))
      : undefined,
  })
  return code && { code, names: await Promise.all(errors.filter((error) => error.code === code).map(withUser)) }
}
