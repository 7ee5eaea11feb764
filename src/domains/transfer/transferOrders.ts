/** The registrar's calls of a transfer: the checks, an order with the auth code, and its filling, which is what is paid. */
import { ifSoon } from '@/core/async/ifSoon'
import { attempt } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError } from '@/core/errors/errors'
import { accept, isRefusal, RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { getStorageItem, setStorageItem } from '@/core/storage/storage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  RegistrationServiceHttpClient,
  TransferServiceHttpClient,
  type FillReceiveOrderRequest,
  type PayTypeRecord,
  type ReceiveOrder,
} from '@/service-definitions/domainRegistrar.v1'
import { DomainTransferStatus, LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { toPrice } from '@/uikit/text/prices'
import { withFacts } from '../domainModel'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'

export interface PremiumInfo {
  premium: boolean
  registerPrice?: number
  renewPrice?: number
}

export async function loadPremiumInfo(fqdn: string, options?: RequestOptions): Promise<PremiumInfo> {
  const check = createServiceClient(RegistrationServiceHttpClient).checkPremium({ fqdn }, options)
  const success = await accept(check, 'success')
  return { premium: Boolean(success.premium), registerPrice: success.register_price, renewPrice: success.renew_price }
}

/** Whois servers are often slow or silent, and a transfer can do without them: then it gives nothing. */
export const loadWhois = (fqdn: string) =>
  ifSoon(
    createServiceClient(LegacyDomainsClient)
      .getWhoisByFqdn({ fqdn: [fqdn] })
      .then((records) => {
        const record = Array.isArray(records) ? records.at(0) : undefined
        return { isKnown: Boolean(record), registrar: record?.registrar ?? '' }
      }),
    5_000,
  )

export interface TransferTerms {
  price?: number
  /** Absent where the registrar names no bonus at all. */
  bonusCount?: number
  isFree?: boolean
  /** Nobody holds the name: it can be registered instead. */
  isUnregistered?: boolean
}

const storedTerms = 'transfer-terms'

/** Nothing where the check fails: the order itself will say what is wrong. */
export async function loadTransferTerms(fqdn: string): Promise<TransferTerms | undefined> {
  try {
    const { balance, bonus, free } = await useDomainStore().checkDomainTransferStatus(fqdn)
    const terms = {
      price: toPrice(balance?.price),
      bonusCount: bonus ? Number(bonus.bonusCount) || 0 : undefined,
      isFree: Boolean(free),
    }
    setStorageItem(fqdn, terms, storedTerms, { lifetime: 7 * 86_400 })
    return terms
  } catch (error) {
    if (isRefusal(error, 'NOT_REGISTERED_DOMAIN')) return { isUnregistered: true }
    // The first step has made an order, and the check tells of that alone. Its terms are those that it was made at.
    if (isRefusal(error, 'ORDER_EXISTS')) return (await getStorageItem<TransferTerms>(fqdn, storedTerms)) ?? undefined
    GlobalErrorHandler.ignoreUnlessThrowable(error)
    return undefined
  }
}

export const expiringText = () =>
  t('В данный момент перенос домена недоступен, так как до окончания срока регистрации осталось меньше 7 дней.')

function refusals(): RefusalTable<string> {
  const otherOwner = t('Данные администратора домена не совпадают с данными реестра')
  return {
    INVALID_AUTH_CODE: { text: t('Неверный Auth-code'), field: 'authCode' },
    ALREADY_TRANSFER: t('В данный момент выполняется перенос домена'),
    INSUFFICIENT_FUNDS: t('Недостаточно средств для переноса'),
    STOPLIST_DOMAIN: t('Домен невозможно перенести, так как он находится в стоп-листе'),
    ANOTHER_DOMAIN_OWNER: otherOwner,
    ANOTHER_ORDER_OWNER: otherOwner,
    TRANSFER_PROHIBITED: t('Перенос домена запрещен. Обратитесь в техническую поддержку текущего регистратора'),
    EXPIRES_IN_FEW_DAYS: expiringText(),
  }
}

/** The registrar does not accept the administrator. */
export class PersonRefusal extends AppError {
  /** The refused fields, as the registrar calls them. */
  readonly keys: string[] = []

  constructor(details = '') {
    super(t('Не совпадают регистрационные данные'), 'INVALID_PERSON')
    try {
      this.keys = Object.keys(JSON.parse(details))
    } catch {
      // Plain words name no field.
    }
  }
}

function toError({ code = '_', message }: { code?: string; message?: string } = {}) {
  const link = ["<a href='/support'>", '</a>']
  if (code === 'INVALID_DOMAIN') {
    const text = t(
      'Некорректный домен. Пожалуйста, обратитесь в {0}техническую поддержку{1} для получения подробной информации',
      link,
    )
    return new AppError(text, code, true)
  }
  if (code === 'PREMIUM_DOMAIN')
    return new AppError(t('Для переноса премиум домена обратитесь в {0}техническую поддержку{1}', link), code, true)
  if (code === 'INVALID_PERSON') return new PersonRefusal(message)
  return new RefusalError(code, { [code]: message || undefined, ...refusals() })
}

export const createReceiveOrder = (request: { fqdn: string; auth_code: string; pay_type: PayTypeRecord }) =>
  accept(createServiceClient(TransferServiceHttpClient).createReceiveOrder(request), 'order', toError)

export async function fillReceiveOrder(order: ReceiveOrder, request: FillReceiveOrderRequest) {
  const fqdn = toDomainKey(order.fqdn)
  // The first press leaves the status "new", which proves nothing.
  const filled: (string | undefined)[] = [DomainTransferStatus.Pending, DomainTransferStatus.Validation]
  const { domainList } = useDomainStore()
  const send = () =>
    accept(createServiceClient(TransferServiceHttpClient).fillReceiveOrder(request), 'success', toError)
  const done = async () =>
    (await domainList.lookUp()).some((domain) => domain.fqdn === fqdn && filled.includes(domain.transfer_status))
  await domainList.change(() => attempt(send, { done }), {
    // Should the reload fail, the row must not offer the transfer again.
    show: (all) => withFacts(all, fqdn, { transfer_status: DomainTransferStatus.Pending }),
    reload: true,
  })
}
