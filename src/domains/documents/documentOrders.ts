/** Papers about a domain, which its registrar sends by post. */
import { ifSoon } from '@/core/async/ifSoon'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { DomainServiceName, LegacyDomainsClient, type PostPerson } from '@/service-definitions/domains.legacy'
import { trimmed } from '@/uikit/fields/typed'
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
  const [service, persons] = await Promise.all([
    readDocumentService(name, domain),
    ifSoon(createServiceClient(LegacyDomainsClient).getServicesPerson({})), // else the recipient is typed
  ])
  return { name, service, domain, persons: Array.isArray(persons) ? persons : [] }
}

/** A paper that the registrar sells, with its price. */
export async function readDocumentService(name: DocumentName, { registrar = '' }: Domain) {
  const prices = await createServiceClient(LegacyDomainsClient).getServicesPrice({ name }, freshReadOptions())
  const service = Object.values(prices ?? {}).find((offer) => offer.registrar === registrar)
  if (!service) throw new AppError(t('Данная услуга не доступна у регистратора {0}', [registrar]))
  return service
}

export async function orderDocument({ service, domain }: DocumentOffer, { id: personId, ...address }: Recipient) {
  const read = { fio_ru: trimmed(address.fio_ru), address_ru: trimmed(address.address_ru) }
  const attributes = { country: 'RU' as const, ...address, ...read }
  const request = { serviceId: service.id, domainId: domain.id!, personId, attributes }
  const send = () => createServiceClient(LegacyDomainsClient).createServiceOrder(request)
  await attempt(() => accept(send(), 'id', {}, t('Не удалось заказать услугу')), {
    order: `paper ${service.id} ${domain.id}`,
    doubt: t('Ответ не получен, но заказ мог быть принят. Проверьте баланс, прежде чем заказывать ещё раз'),
  })
}
