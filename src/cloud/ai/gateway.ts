/** What all pages of the AI gateway share: its addresses, its numbers, and how they tell of a failure. */
import { originOf, settings } from '@/config'
import { outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAppError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { Amount } from '@/service-definitions/llmManagerPublic.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { formatMoney, type NumberFormat } from '@/uikit/text/formatters'

export const DASHBOARD_PATH = '/cloud/ai'
export const API_KEYS_PATH = '/cloud/ai/api-keys'
export const PLAYGROUND_PATH = '/cloud/ai/playground'

export const endpointAddress = () => `${originOf(settings.llmApiOrigin)}/v1`

export const toAmount = (value: Amount | undefined) => (Number.isFinite(Number(value)) ? Number(value) : 0)
export const roubles = (value: Amount | undefined, format?: NumberFormat) => formatMoney(toAmount(value), 'RUB', format)

export const generalFailureText = () =>
  t('При выполнении запроса что-то пошло не так. Попробуйте позже или обратитесь в поддержку')
export const noMoneyText = () => t('Недостаточно средств для отправки запроса')

/** The refusals of the gateway's services and of its endpoint in words. */
export const gatewayRefusal = (error?: { code?: string }, fallback = generalFailureText()) =>
  new RefusalError<string>(
    error,
    {
      MODEL_NOT_FOUND: t('Модель не найдена'),
      MODEL_NOT_ACTIVE: t('Модель недоступна для новых запросов'),
      KEY_NOT_FOUND: t('Ключ не найден. Возможно, он уже удалён'),
      payment_required: noMoneyText(),
    },
    fallback,
  )

/** The words for a failure; nothing if the request was called off or the session has ended. */
export function errorText(error: unknown, fallback = generalFailureText()) {
  GlobalErrorHandler.handleIfThrowable(error)
  if (outcomeOf(error) === 'left') return undefined
  return isAppError(error) ? error.message : fallback
}

export function warnOf(error: unknown) {
  const message = errorText(error)
  if (message) showNotification({ type: 'warning', message })
}
