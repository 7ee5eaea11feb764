/** What the certificate page asks and orders. Every change goes through the domain list, which shows the certificates. */
import { attempt, DoubtError } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError } from '@/core/errors/errors'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  DomainDnsCheckError,
  DomainLinkError,
  LegacyDomainsClient,
  SslStatus,
  type BuySslCertificateRequest,
  type DomainLinkType,
  type LetsEncryptReply,
  type SetSslCertificateRequest,
  type SslOrderReply,
} from '@/service-definitions/domains.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { NetworkServiceHttpClient } from '@/service-definitions/siteProtected.v1'
import { toPrice } from '@/uikit/text/prices'
import { addDomains } from '../add/addDomains'
import type { Domain } from '../domainModel'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

const legacy = () => createServiceClient(LegacyDomainsClient)
const asList = <Item>(reply: Item[] | null | undefined) => (Array.isArray(reply) ? reply : [])

export async function readPaidOffer(options: RequestOptions) {
  const [types, reservation] = await Promise.all([
    legacy().getSslTypeList({}, options),
    createServiceClient(NetworkServiceHttpClient).getReservationInfo({}, options),
  ])
  return {
    types: Object.values(types ?? {}),
    newIpPrice: toPrice(reservation.price),
    freeIps: toPrice(reservation.free) ?? 0,
  }
}
export type PaidOffer = Awaited<ReturnType<typeof readPaidOffer>>

export const readDedicatedIps = async (options: RequestOptions) =>
  asList(await legacy().getDedicatedIpList({}, options))

export async function readFreeOffer(options: RequestOptions, domain: string) {
  const [covered, state] = await Promise.all([
    legacy().getLeSubdomains({ domain }, options),
    legacy().getLeStatus({ domain }, options),
  ])
  return {
    /** The subdomains that the installed free certificate holds. */
    coveredNames: asList(covered).map(toDomainKey),
    isProcessing: state?.status === 'processing',
  }
}
export type FreeOffer = Awaited<ReturnType<typeof readFreeOffer>>

// Free certificates

export class SetLetsencryptStatusError extends AppError {
  override name = 'SetLetsencryptStatusError'
  /** The names that failed the check, by the address that they must lead to. */
  readonly entries: { ip: string; names: string[] }[]

  constructor({ err_code = DomainDnsCheckError.UnknownError, domains }: LetsEncryptReply) {
    super(undefined, err_code)
    this.entries = asList(domains).map(({ ip, domains }) => ({ ip: ip ?? '', names: asList(domains).map(toDomainKey) }))
  }
}

/** After a lost reply the domain list tells whether the certificate is being issued, unless one was before the order. */
function issue(domain: string, status: SslStatus, order: () => Promise<LetsEncryptReply | undefined>, reload = true) {
  const { domainList } = useDomainStore()
  const isIssuing = (list: Domain[]) => list.some(({ fqdn, ssl_status }) => fqdn === domain && ssl_status === status)
  const done = isIssuing(domainList.data) ? undefined : () => domainList.lookUp().then(isIssuing)
  async function send() {
    const reply = await order()
    return { isIssued: reply?.result && reply.result === 'success', error: reply?.result && reply }
  }
  const refusal = (reply: LetsEncryptReply | '' = {}) => new SetLetsencryptStatusError(reply || {})
  return domainList.change(() => attempt(() => accept(send(), 'isIssued', refusal), { done }), { reload })
}

export const issueStandard = (request: { domain: string; ip: string; subdomains: string[] }) =>
  issue(request.domain, SslStatus.LeWait, () => legacy().setLetsencryptSsl(request))

export interface WildcardLink {
  linkType: DomainLinkType
  target: string
}

/** The certificate is on its way by now, so a failure here only answers false. Without a reply nobody knows that it failed. */
async function addWildcardSubdomain(domain: string, { linkType, target }: WildcardLink) {
  const name = `*.${domain}`
  try {
    const { added, refused } = await addDomains([name], linkType, target)
    return added.includes(name) || refused.get(name) === DomainLinkError.AlreadyAdded
  } catch (error) {
    const isUnanswered = error instanceof DoubtError
    if (isUnanswered) GlobalErrorHandler.handleError(error)
    else GlobalErrorHandler.ignoreUnlessThrowable(error)
    return isUnanswered
  }
}

/** Orders a free wildcard certificate. With `link` the subdomain "*" is made too. */
export async function issueWildcard(
  request: { domain: string; ip: string; onlySubdomains?: true },
  link?: WildcardLink,
) {
  await issue(request.domain, SslStatus.WleWait, () => legacy().setWildcardLE(request), !link) // the subdomain loads the list too
  return { lacksSubdomain: link !== undefined && !(await addWildcardSubdomain(request.domain, link)) }
}

// Bought certificates and the customer's own

/** Its code is the refusal's type, such as "balance". */
export class SslOrderRefusal extends AppError {
  override name = 'SslOrderRefusal'
  /** Which part of a certificate is wrong. */
  readonly faultCode: number
  /** What is missing on the balance. */
  readonly price: number

  constructor({ error, price }: SslOrderReply, fallbackText?: string) {
    super(error?.message || fallbackText, error?.type ?? '')
    this.faultCode = Number(error?.code ?? -1)
    this.price = Number(price) || 0
  }
}

/** For `useOrder`: how these two calls say that money is short. */
export const shortBalance = {
  shortCode: 'balance',
  toPay: (refusal: AppError) => ({ cost: (refusal as SslOrderRefusal).price }),
}

const spend = (order: () => Promise<SslOrderReply>, endings: Parameters<typeof attempt<boolean>>[1], text?: string) =>
  useDomainStore().domainList.change(() => {
    async function send() {
      const reply: SslOrderReply | undefined = await order()
      return reply?.success === undefined && !reply?.error ? {} : { success: Boolean(reply.success), error: reply }
    }
    return attempt(() => accept(send(), 'success', (reply = {}) => new SslOrderRefusal(reply, text)), endings)
  })

export const buyCertificate = (request: BuySslCertificateRequest) =>
  spend(() => legacy().buySslCertificate(request), {
    order: `certificate ${request.order.fqdn}`,
    doubt: t('Ответ на заказ не получен. Прежде чем повторить его, проверьте баланс и почту: заказ мог быть принят.'),
  })

/** However their lines are broken. */
const readCertificates = (pem = '') =>
  Array.from(pem.matchAll(/BEGIN CERTIFICATE-+([^-]+)/g), ([, body = '']) => body.replace(/\s/g, ''))

export function installCertificate(request: SetSslCertificateRequest) {
  /** With its chain: without it, it may have stood there before. */
  async function isInstalled() {
    const domain_id = useDomainStore().getDomainByFqdn(request.fqdn)!.id!
    const { certificate } = await legacy().getDomainSslCertificateInfo({ domain_id })
    const installed = readCertificates(certificate)
    const sent = [request.certificate, request.chain].flatMap(readCertificates)
    return sent.length > 0 && sent.every((own) => installed.includes(own))
  }
  return spend(() => legacy().setSslCertificate(request), { done: isInstalled }, t('Ошибка при установке сертификата'))
}
