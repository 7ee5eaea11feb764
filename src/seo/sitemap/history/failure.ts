/*
 * Reports an error with a general text: try later or contact support.
 */
import { t } from '@/core/text/i18n'
import { warnOfFailure } from '@/seo'

export const warnOfRowFailure = (error: unknown) =>
  warnOfFailure(error, t('Что-то пошло не так. Попробуйте повторить позже или обратитесь в техническую поддержку.'))
