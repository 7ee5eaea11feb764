import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { DnsZoneErrorCode as Code, NameServerError, type DnsZoneError } from '@/service-definitions/dns.legacy'

const generalFailure = () =>
  t('Что-то пошло не так. Попробуйте повторить позже или обратитесь в техническую поддержку.')

const zoneLevel: number[] = [
  Code.WRONG_ORIGIN,
  Code.CONFLICT_RECORD_TYPES_ERROR,
  Code.SOA_ERROR,
  Code.WRONG_NS_IN_ROOT,
  Code.SOA_RECORD_NOT_IN_ROOT,
  Code.MULTIPLE_CNAME_ERROR,
  Code.NO_NS_IN_ROOT,
  Code.OUT_OF_ZONE_DATE,
]

/** The error is about the whole zone, or names no field of a record. */
export const isZoneLevelError = ({ code, recordData, checkedAttribute }: DnsZoneError) =>
  !recordData || !checkedAttribute || zoneLevel.includes(code)

export function getDnsZoneErrorText({ code, errorText }: DnsZoneError) {
  const upTo = (max: number) => t('Введите целое число от {0} до {1}', [0, max])
  const texts: Record<number, string | undefined> = {
    ...Object.fromEntries([...zoneLevel, Code.WRONG_TTL].map((known) => [known, errorText])),
    [Code.WRONG_NODE_NAME]: t('Некорректное имя подзоны'),
    [Code.MULTIPLE_CNAME_ERROR]: t('Невозможно указать несколько CNAME'),
    [Code.WRONG_IP_V4]: t('Укажите значение в формате 0.0.0.0'),
    [Code.WRONG_IP_V6]: t('Укажите корректный адрес в формате IPv6'),
    [Code.WRONG_DOMAIN_NAME]: t('Введено некорректное доменное имя'),
    [Code.WRONG_INT16]: upTo(65_535),
    [Code.WRONG_PTR_NAME]: t('Введено некорректное доменное имя'),
    [Code.EMPTY_TXT]: t('Поле не должно быть пустым'),
    [Code.WRONG_INT32]: upTo(2_147_483_647),
    [Code.CONTAINS_CONTROL_SYMBOLS]: t('Поле содержит недопустимые символы'),
    [Code.INCORRECT_ESCAPING]: t('Поле содержит недопустимые символы'),
    [Code.WRONG_CAA_VALUE]: t('Введите домен центра сертификации. Поле заполняется без кавычек'),
    [Code.WRONG_CAA_FLAGS]: upTo(255),
    [Code.WRONG_CAA_TAG]: t('Указано неверное значение'),
  }
  return texts[code] || generalFailure()
}

/** The records were refused. Left alone, it ends as one toast; a form has `showZoneErrors`. */
export class DnsZoneRefusal extends RefusalError<number> {
  constructor(readonly errors: DnsZoneError[] = []) {
    const first = errors.find(isZoneLevelError) ?? errors[0]
    super(first, first ? { [first.code]: getDnsZoneErrorText(first) } : {})
  }
}

/**
 * Puts each error of a refusal under its field; `refuse` is the form's. What concerns the whole zone, or a field that is
 * not on the page, is thrown on.
 */
export function showZoneErrors(
  failure: unknown,
  refuse: (field: string, message: string, error: DnsZoneError) => boolean,
) {
  if (!(failure instanceof DnsZoneRefusal) || !failure.errors.length || failure.errors.some(isZoneLevelError))
    throw failure
  // Backwards, so that the first error of a field stays.
  const unshown = failure.errors
    .toReversed()
    .filter((error) => !refuse(error.checkedAttribute!.toUpperCase(), getDnsZoneErrorText(error), error))
  if (unshown.length) throw new DnsZoneRefusal(unshown.reverse())
}

/** For the methods whose errors are told in the server's own words. */
export function refusalInOwnWords([first]: DnsZoneError[] = []) {
  const code = first?.code ?? 0
  return new RefusalError(code, { [code]: first?.errorText || undefined })
}

export const zoneRefusals = (): RefusalTable<string> => ({ NOT_FOUND_ERROR: t('Домен не найден') })

export const delegationRefusals = (): RefusalTable<number> => ({
  [NameServerError.RenewalNeeded]: t('Изменение DNS-серверов невозможно, необходимо продление домена'),
})

export const nameServerRefusal = (code = 0) =>
  new RefusalError<number>(code, {
    [code]: t('Не удалось обновить DNS-сервера'),
    [NameServerError.Unusable]: t('Данные DNS-серверы не могут быть использованы для этого домена'),
    ...delegationRefusals(),
  })
