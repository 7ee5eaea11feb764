import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'
import { useValidators } from '@/uikit/fields/validators'

const { validateEdges } = useValidators()

/** Free zones, in which the provider makes no mailboxes. */
export const BLOCKED_ZONES = ['tk', 'ga', 'ml', 'gq', 'cf']
export const isInBlockedZone = (fqdn: string) => BLOCKED_ZONES.includes(fqdn.toLowerCase().split('.').at(-1)!)

export const validateMailboxName = (name: string) =>
  /^[a-z0-9]([._-]?[a-z0-9]){0,62}$/i.test(trimmed(name)) ||
  t('Имя необходимо указывать без домена и только латинскими буквами, цифрами и символами . _ - (не более 63)')

/** Strength and length are judged by the service. */
export function validateMailboxPassword(password: string) {
  if (!password) return t('Поле обязательно для заполнения')
  if (!password.trim()) return t('Введите пароль')
  return validateEdges(password)
}
