import type { FastPayService } from '@/billing'
import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import type { CdnCreateCode, CdnCreateError, DomainError } from '@/service-definitions/cloudCdn.v1'

const generalText = () => t('Произошла ошибка при создании CDN')

function domainLine({ code, domain }: DomainError) {
  const texts: Partial<Record<DomainError['code'], string>> = {
    INTERNAL_ERROR: t('внутренняя ошибка для домена'),
    DOMAIN_NOT_REGISTERED: t('домен не зарегистрирован'),
    DOMAIN_INCORRECT_NS: t('y домена указаны NS сервера отличные от серверов Zorun'),
    NOT_SUBDOMAIN: t('домен не является доменом третьего уровня'),
    DOMAIN_NOT_FOUND: t('домен не найден'),
    DOMAIN_INVALID: t('некорректный домен'),
    DOMAIN_NOT_RESOLVED: t('не удалось получить А запись домена'),
  }
  return texts[code] ? `\n${domain ? `${toShownName(domain)}:` : ''} ${texts[code]}` : ''
}

/** The reason for each name, on a line of its own. */
export const domainLines = (errors: DomainError[] = []) => errors.map(domainLine).join('')

const refusals = (message = ''): RefusalTable<CdnCreateCode> => ({
  CONFIGURATION_NOT_FOUND: t('Неизвестная конфигурация'),
  INVALID_DISPLAY_NAME: t('Некорректное название сервиса'),
  CDN_NAME_ALREADY_EXISTS: t('CDN с таким именем уже существует'),
  INVALID_CDN_NAME: t('Некорректное уникальное имя CDN'),
  DOMAIN_LIMIT: t('Доменов для раздачи контента передано больше допустимого'),
  INVALID_DESCRIPTION: t('Некорректное описание CDN'),
  INTERNAL_ERROR: t('Внутренняя ошибка'),
  SERVICE_DISABLED:
    message === 'Creation of CDN resources is temporarily unavailable.'
      ? t('Создание новых ресурсов временно недоступно')
      : message || generalText(),
})

/** A list of refused names, even an empty one, comes before the code. */
export class CdnOrderRefusal extends RefusalError<CdnCreateCode> {
  /** The names that other services use. */
  readonly usedNames: DomainError[]
  readonly neededBalance: number

  constructor({ domain_error: names, error }: CdnCreateError = {}) {
    super(names ? undefined : error, refusals(error?.message), generalText() + domainLines(names))
    this.usedNames = names?.filter(({ code }) => code === 'DOMAIN_ALREADY_USED') ?? []
    this.neededBalance = Number(error?.insufficient_funds_details?.needed_balance) || 0
  }
}

export function toPay(refusal: unknown): FastPayService {
  const neededBalance = refusal instanceof CdnOrderRefusal ? refusal.neededBalance : 0
  if (!neededBalance) return { cost: 0, payDescription: t('Недостаточно средств для создания нового CDN-ресурса.') }
  const payDescription = t(
    'Для создания нового ресурса необходимо наличие на\u00A0балансе не\u00A0менее {0}\u00A0руб.<br /><br />После создания ресурса средства останутся на\u00A0балансе и\u00A0будут использованы для дальнейшей оплаты услуг.',
    [neededBalance],
  )
  return { neededBalance, payDescription }
}
