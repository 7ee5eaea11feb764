import { t } from '@/core/text/i18n'
import type { AccountLimit, Registry } from '@/service-definitions/registry.v1'

export interface RegistryLock {
  is: boolean
  /** The reason for the lock; empty while there is none. */
  hint: string
}

export const lockedBy = (hint: string | false): RegistryLock => ({ is: !!hint, hint: hint || '' })

export function getRegistryLock({ status, block_reason }: Registry) {
  if (status === 'ERROR') return lockedBy(t('Реестр временно недоступен из-за ошибки. Попробуйте позже.'))
  if (status !== 'BLOCKED') return lockedBy(false)
  return lockedBy(
    block_reason === 'INSUFFICIENT_FUNDS'
      ? t('Реестр заблокирован из-за нехватки средств. Пополните баланс, чтобы продолжить работу.')
      : t('Реестр заблокирован администрацией. Обратитесь в техническую поддержку.'),
  )
}

export const getProjectLock = (registry: Registry) =>
  registry.status === 'BLOCKED' ? getRegistryLock(registry) : lockedBy(false)

/** A registry that is blocked for lack of money may still be emptied. */
export const getContentLock = (registry: Registry) =>
  registry.status === 'ERROR' || registry.block_reason === 'ADMINISTRATIVE'
    ? getRegistryLock(registry)
    : lockedBy(false)

export function getTokenCreateLock(registry: Registry, count: number, limits: AccountLimit) {
  const lock = getRegistryLock(registry)
  const max = Number(limits.max_token_count_per_registry) || 0
  if (lock.is || !max || count < max) return lock
  return lockedBy(
    t('Достигнут лимит токенов в реестре: {0} из {1}. Удалите ненужный токен, чтобы создать новый.', [count, max]),
  )
}

/** The part of a `RowAction` that a lock decides. */
export const actionLock = ({ is, hint }: RegistryLock) => ({ isDisabled: is, hint })
