import { t } from '@/core/text/i18n'
import { DomainRegisterOrderStage, DomainRegistrar, DomainTransferStatus } from '@/service-definitions/domains.legacy'
import type { Domain } from '../domainModel'
import { isTechnicalDomain } from '../domainRules'
import { awaitedConfirmation } from '../esia/flows'
import {
  hasRegistrationFailed,
  isAtOutsideRegistrar,
  isConfirmationRequired,
  isRegistrationInProgress,
  isRegistrationPending,
  isRegistrationProcessing,
  isRenewalRunning,
  isTransferRunning,
  needsSupportToRenew,
} from './domainFacts'

/** A line under a domain's name. */
export interface DomainStatus {
  text: string
  color: 'text-muted' | 'text-info' | 'text-warning' | 'text-error'
  hint?: string
  /** The customer can give the confirmation that it waits for. */
  confirms?: boolean
  /** What the link beside it does. */
  request?: 'blocked' | 'cancel-registration' | 'cancel-transfer' | 'withdraw-move'
}

export function annulmentText({ order_comment }: Domain) {
  const reason = (order_comment ?? '')
    .replace(/[ \t]+([.,!?;:])/g, '$1')
    .replace(/(\r?\n){2,}/g, '\n')
    .trim()
  return `${t('Аннулировано')}\n\n${reason || `${t('Причина аннулирования заявки')}\n${t('выслана на e-mail')}`}`
}

export const registrationFailureText = () =>
  t('При регистрации домена произошла ошибка. Обратитесь в\u00a0техническую поддержку')

function registration(domain: Domain): DomainStatus | undefined {
  if (hasRegistrationFailed(domain) && !domain.is_our)
    return domain.register_order_stage === DomainRegisterOrderStage.Cancel
      ? { text: t('Аннулировано'), color: 'text-error', hint: annulmentText(domain) }
      : { text: registrationFailureText(), color: 'text-error' }
  if (isRegistrationProcessing(domain)) return { text: t('Идёт регистрация'), color: 'text-info' }

  const isOrdered = isRegistrationPending(domain) || isRegistrationInProgress(domain)
  const request = isOrdered && domain.register_order_id ? 'cancel-registration' : undefined
  if (isConfirmationRequired(domain))
    return {
      text: t('Требуется подтверждение администратора'),
      color: 'text-warning',
      request,
      confirms: Boolean(awaitedConfirmation(domain)),
    }
  if (isOrdered) return { text: t('Ожидает регистрации'), color: 'text-info', request }
  if (isRenewalRunning(domain)) return { text: t('Идёт продление'), color: 'text-info' }
  if (needsSupportToRenew(domain) && domain.registered !== false)
    return { text: t('Для продления обратитесь в поддержку'), color: 'text-warning' }
  return undefined
}

function transfer(domain: Domain): DomainStatus | undefined {
  if (domain.transfer_status === DomainTransferStatus.New)
    return {
      text: t('Заявка на перенос создана'),
      hint: t('Если вы не успели указать данные администратора, отмените её и начните перенос заново'),
      color: 'text-info',
      request: 'cancel-transfer',
    }
  if (isTransferRunning(domain))
    return { text: t('Идёт перенос в Zorun'), color: 'text-info', request: 'cancel-transfer' }
  if (domain.transfer_status === DomainTransferStatus.Error)
    return { text: t('Перенос не удался'), color: 'text-error', request: 'cancel-transfer' }
  return domain.transfer_status && { text: t('Заявка на перенос удалена'), color: 'text-muted' }
}

function restriction({ inStopList, is_client_hold, is_verified }: Domain): DomainStatus | undefined {
  const request = 'blocked'
  if (inStopList) return { text: t('Домен находится в стоп-листе'), color: 'text-error', request }
  if (is_client_hold) return { text: t('Домен заблокирован'), color: 'text-error', request }
  if (!is_verified) return { text: t('E-mail администратора не подтверждён'), color: 'text-warning', request }
  return undefined
}

const move = ({ move_order_id, move_order_to }: Domain): DomainStatus | undefined =>
  move_order_id
    ? { text: `${t('Передаётся на другой аккаунт')}: ${move_order_to}`, color: 'text-info', request: 'withdraw-move' }
    : undefined

function registrarText(domain: Domain) {
  if (isTechnicalDomain(domain)) return t('Технический домен')
  if (domain.registered === false) return t('Домен не зарегистрирован')
  if (!isAtOutsideRegistrar(domain))
    return t('Регистратор: {0}', [domain.registrar === DomainRegistrar.Zorun ? 'Zorun' : 'Directi'])
  const name = domain.whois_registrar || (domain.is_our && domain.registrar?.toUpperCase())
  return name ? t('Регистратор: {0}', [name]) : t('Сторонний регистратор')
}

/** What is going on with a domain; when nothing is, who holds it. */
export function domainStatuses(domain: Domain): DomainStatus[] {
  const statuses = [registration, transfer, restriction, move].flatMap((find) => find(domain) || [])
  return statuses.length ? statuses : [{ text: registrarText(domain), color: 'text-muted' }]
}
