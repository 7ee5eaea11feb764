import { t } from '@/core/text/i18n'
import type { HttpMethod, ResponseHeader, Settings } from '@/service-definitions/cloudCdn.v1'

const required = () => t('Поле обязательно для заполнения')
const year = 31_536_000

export const hasEntries = (list: unknown[]) => list.length > 0 || required()

function validateSeconds(text: string) {
  if (!text.trim()) return required()
  if (!/^-?\d+$/.test(text.trim())) return t('Допускаются только числа')
  return Number(text) <= year || t('Допускается значение не превышающее 31536000')
}

export const cachingRules = [validateSeconds, (text: string) => Number(text) > 0 || t('Значение должно быть больше 0')]
export const browserCachingRules = [
  validateSeconds,
  (text: string) => Number(text) !== 0 || required(),
  (text: string) => Number(text) > 0 || t('Значение не может быть отрицательным'),
]

export function validateTokenKey(key: string) {
  if (!key) return required()
  if (key.length > 255) return t('Максимальная длина - 255 символов')
  return /^[a-z\d]+$/i.test(key) || t('Разрешены только английские буквы и цифры')
}

export const staleTitle = (type: string) => type.replace(/^HTTP_/, '')

export const mandatoryMethods: HttpMethod[] = ['GET', 'HEAD', 'OPTIONS']
export const withMandatoryMethods = (methods: HttpMethod[]) => [
  ...mandatoryMethods.filter((method) => !methods.includes(method)),
  ...methods,
]

const trimmed = (rows: ResponseHeader[]) =>
  rows.map((row) => ({ ...row, name: row.name.trim(), value: row.value.map((text) => text.trim()).filter(Boolean) }))
const isWhole = ({ name, value }: ResponseHeader) => !!name && value.length > 0

export const toRequestHeaders = (rows: ResponseHeader[]): Settings['static_request_headers'] => ({
  enabled: trimmed(rows).some(({ name, value }) => name || value.length),
  value: Object.fromEntries(
    trimmed(rows)
      .filter(isWhole)
      .map(({ name, value }) => [name, value[0]]),
  ),
})

export function toResponseHeaders(rows: ResponseHeader[]): Settings['static_response_headers'] {
  const header = trimmed(rows).filter(isWhole)
  return { enable: header.length > 0, header }
}
