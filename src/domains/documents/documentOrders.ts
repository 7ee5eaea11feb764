/** Papers about a domain, which its registrar sends by post. */
import { AppError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { DomainServiceName, LegacyDomainsClient, type PostPerson } from '@/service-definitions/domains.legacy'
import type { Domain } from '../domainModel'

export type DocumentName = (typeof DomainServiceName)[keyof typeof DomainServiceName]

export interface DocumentOffer {
  name: DocumentName
  service: { id: number; price?: number | string }
  domain: Domain
  persons: PostPerson[]
}
export interface Recipient {
  /** Null: not saved yet. */
  id: number | null
  fio_ru: string
  postcode: string
  address_ru: string
}

export const NOT_ENOUGH_MONEY = 11

export const documentTitle = (name: DocumentName) =>
  name === DomainServiceName.Cert ? t('Заказать сертификат о регистрации') : t('Заказать ваучер')

/** The props of `DomainsDocumentOrderForm`. Throws where the domain's registrar has no such paper. */
export async function loadDocumentOffer(name: DocumentName, domain: Domain): Promise<DocumentOffer> {
  const legacy = createServiceClient(LegacyDomainsClient)
  const [prices, persons] = await Promise.all([legacy.getServicesPrice({ name }), legacy.getServicesPerson({})])
  const registrar = domain.registrar ?? ''
  const service = Object.values(prices ?? {}).find((offer) => offer.registrar === registrar)
  if (!service) throw new AppError(t('Данная услуга не доступна у регистратора {0}', [registrar]))
  return { name, service, domain, persons: Array.isArray(persons) ? persons : [] }
}

export async function orderDocument({ service, domain }: DocumentOffer, { id: personId, ...address }: Recipient) {
  const { id, error } = await createServiceClient(LegacyDomainsClient).createServiceOrder({
    serviceId: service.id,
    domainId: domain.id!,
    personId,
    attributes: { country: 'RU', ...address },
  })
  if (error || !id) throw new RefusalError(error)
}
