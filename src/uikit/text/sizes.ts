import { formatByte, type ByteFormat } from './formatters'

/** A size as text, which is what most screens need of `formatByte`. */
export const formatSize = (size: unknown, format?: ByteFormat) => formatByte(size, format)
