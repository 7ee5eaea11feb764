/** Which of the customer's names a storage or a CDN resource may be given. */
import type { Service } from '@/service-definitions/cloud.v1'
import type { ChangeDomainCode, DomainUse } from '@/service-definitions/cloudS3.v1'
import { hosting } from '../../account/hosting'
import type { World } from '../../server/world'
import { services } from '../services'

/** First label of a name → the refusal that it meets with. */
const troubles: Record<string, ChangeDomainCode | undefined> = {
  client41: 'DOMAIN_INCORRECT_NS',
  client42: 'DOMAIN_NOT_REGISTERED',
}

const uses = ({ s3, cdn }: Service, name: string) =>
  s3?.fqdn === name || cdn?.resource_domain?.some(({ domain }) => domain === name)

export function refuseDomain(
  world: World,
  name: string,
  own?: Service,
): ({ code: ChangeDomainCode } & DomainUse) | undefined {
  const labels = name.split('.')
  if (labels.length < 3) return { code: 'NOT_SUBDOMAIN' }
  if (!hosting(world).domains.some(({ fqdn }) => fqdn === name)) return { code: 'DOMAIN_NOT_FOUND' }
  const code = troubles[labels[0]]
  if (code) return { code }
  const user = services(world).find((service) => service !== own && uses(service, name))
  return user && { code: 'DOMAIN_ALREADY_USED', domain_already_used_details: { service_uuid: user.id } }
}

export const domainErrors = (world: World, names: string[], own?: Service) =>
  names.flatMap((domain) => {
    const refused = domain.includes('_') ? { code: 'DOMAIN_INVALID' as const } : refuseDomain(world, domain, own)
    return refused ? [{ domain, ...refused }] : []
  })
