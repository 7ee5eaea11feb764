import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { TransferCheckErrorCode } from '@/service-definitions/domainRegistrar.v1'
import { DomainLinkError, DomainVerificationError } from '@/service-definitions/domains.legacy'

export const transferCheckRefusals = (): RefusalTable<TransferCheckErrorCode> => ({
  DOMAIN_IN_STOPLIST: t('Перенос невозможен - домен находится в стоп-листе'),
  INTERNAL_ERROR: t('Внутренняя ошибка'),
  ALIEN_DOMAIN: t('Домен на другом аккаунте'),
  ORDER_EXISTS: t('Домен уже в процессе переноса'),
  INVALID_DOMAIN: t('Некорректный домен'),
  ALREADY_IN_ZORUN: t('Домен уже под нашим обслуживанием'),
  NOT_AVAILABLE_ZONE: t('Доменная зона не поддерживается'),
  NOT_REGISTERED_DOMAIN: t('Домен не зарегистрирован'),
  RKN_BLOCKED_DOMAIN: t('Домен заблокирован РКН'),
  BLOCKED_DOMAIN: t('Домен заблокирован на хостинге'),
})

/** Stands beside a name that was not added. Two codes come back as they are: a dialog answers them. */
export function getDomainLinkErrorText(code: number): string | number {
  if (code === DomainLinkError.SiteAmountError || code === DomainLinkError.HidePersonError) return code
  const texts: Record<number, string> = {
    [DomainLinkError.LinkError]: t('ошибка линковки'),
    [DomainLinkError.AlreadyAdded]: t('уже добавлен'),
    [DomainLinkError.DomainOnAnotherAccount]: t('на другом аккаунте'),
    [DomainLinkError.MainDomainOnAnotherAccount]: t('на другом аккаунте'),
    [DomainLinkError.CantAddWWW]: t('www не может быть добавлен'),
    [DomainLinkError.DomainBlocked]: t('домен заблокирован на хостинге'),
    [DomainLinkError.IncorrectZone]: t('некорректная зона'),
    [DomainLinkError.TooLong]: t('превышение длины домена'),
    [DomainLinkError.NotAvailableOnFreeAccount]: t('не может быть добавлен на бесплатном хостинге'),
    [DomainLinkError.ZoneIsNoLongerAvailable]: t('зона более недоступна'),
    [DomainLinkError.NumberLimit]: t('превышен лимит на количество доменов'),
  }
  return texts[code] ?? t('не может быть добавлен')
}

/** When a code for a registrant's phone or e-mail is sent or checked. */
export function verificationRefusals(field?: string): RefusalTable<number> {
  const say = (text: string) => ({ text, field })
  const sendLimit = say(t('Превышен лимит на отправку кода верификации, повторите операцию через сутки'))
  return {
    [DomainVerificationError.NotSent]: say(
      t(
        'Не удалось отправить код-подтвержения, попробуйте еще раз и если ошибка повторится обратитесь в тех. поддержку',
      ),
    ),
    [DomainVerificationError.SendLimit]: sendLimit,
    [DomainVerificationError.DailySendLimit]: sendLimit,
    [DomainVerificationError.NotChecked]: say(
      t(
        'Не удалось отправить запрос на верификацию кода, попробуйте еще раз и если ошибка повторится обратитесь в тех. поддержку',
      ),
    ),
    [DomainVerificationError.WrongCode]: say(t('Введен некорректный код')),
    [DomainVerificationError.CodeExpired]: say(t('Время действия кода истекло')),
    [DomainVerificationError.CheckLimit]: say(
      t('Превышен лимит на проверку кода верификации, повторите операцию через сутки'),
    ),
  }
}
