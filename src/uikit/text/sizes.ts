import { currentLocale } from '@/core/text/i18n'
import { formatByte, type ByteFormat } from './formatters'

/** A size as the language of the interface writes it. */
export const formatSize = (size: unknown, format?: ByteFormat) =>
  formatByte(size, { ...format, locale: currentLocale() })
