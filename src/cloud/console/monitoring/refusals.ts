import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { PolicyError, PolicyErrorCode } from '@/service-definitions/vpsAlert.v1'

type Texts = Partial<Record<PolicyErrorCode, string>>

/** What is said at the part of the form that was refused. */
export const policyErrorTexts = (): Texts => ({
  INVALID_POLICY_NAME: t('Неправильное имя набора правил'),
  VPS_NOT_FOUND: t('VPS недоступна'),
  OUT_OF_BOUNDS: t('Введено некорректное значение'),
  VPS_ALREADY_HAVE_POLICY: t('VPS недоступна'),
  MAX_ALERTS_COUNT: t('Максимальное количество правил 10'),
})

/** Codes that are told in the general words, with this advice behind them. */
export const policyErrorAdvice = (): Texts => ({
  EMPTY_POLICY: t('Добавьте хотя бы одно правило'),
  CONDITIONS_ALREADY_EXIST: t('Правило с такими условиями уже есть в наборе'),
})

/** A rule set may be refused for several of its parts at once. */
export class PolicyRefusal extends RefusalError {
  override name = 'PolicyRefusal'
  readonly errors: PolicyError[]

  constructor(message: string, errors: PolicyError[] = []) {
    super(undefined, {}, message)
    this.errors = errors
  }
}
