/** What the registrar's check has found, in the customer's words. */
import { t } from '@/core/text/i18n'
import { DOCUMENT_NUMBER } from './record'

interface Problems {
  /** Messages by the names of the form's fields. */
  fields: Map<string, string>
  /** What concerns no field. */
  toasts: { type: 'warning' | 'error'; message: string }[]
}
type Attributes = Record<string, unknown>

const stopList = () => ({ type: 'error' as const, message: t('Домен находится в стоп-листе') })

/** Reads the refused attributes until one of them names a field of the form. */
export function readOlderProblems(attributes: Attributes): Problems {
  const wrongPhone = t('Проверьте правильность телефона')
  const known = new Map([
    ['kpp_number', t('Введите kpp')],
    ['emails', t('Проверьте правильность email-ов')],
    ['security_email', t('Проверьте правильность email-а')],
    ['sms_security_phone', wrongPhone],
    ['phones', wrongPhone],
  ])
  const toasts: Problems['toasts'] = []
  for (const name of Object.keys(attributes)) {
    if (name === 'stop_list') toasts.push(stopList())
    if (name === 'person_contact')
      toasts.push({
        type: 'warning',
        message: t('Для регистрации данной зоны напишите нашим менеджерам через раздел "Помощь и поддержка"'),
      })
    const message = known.get(name)
    if (message) return { toasts, fields: new Map([[fieldOf(name), message]]) }
  }
  return { toasts, fields: new Map() }
}

function leafPaths(value: unknown, path: string): string[] {
  if (Array.isArray(value)) return value.length ? value.flatMap((item) => leafPaths(item, path)) : [path]
  if (!value || typeof value !== 'object' || 'code' in value || 'text' in value) return [path]
  return Object.entries(value).flatMap(([key, inner]) => leafPaths(inner, `${path}.${key}`))
}

/** The input in which a refused value is mended: a Latin twin follows its original, a list is one field. */
const fieldOf = (path: string) =>
  path
    .replace(/^(full|international)_name\./, '')
    .replace(/^international_/, '')
    .replace(/^(phones|emails)\..*/, '$1')
    .replace(/^sms_security_phone.*/, 'sms_security_phone.number')
    .replace('identity_document.number', DOCUMENT_NUMBER)

export function readStructuredProblems(attributes: Attributes): Problems {
  const paths = Object.entries(attributes).flatMap(([name, value]) => leafPaths(value, name))
  const isStopList = (path: string) => path.split('.').at(-1) === 'stop_list'
  const refused = paths.filter((path) => !isStopList(path))
  return {
    toasts: paths.some(isStopList) ? [stopList()] : [],
    fields: new Map(refused.map((path) => [fieldOf(path), t('Некорректно заполнено поле')])),
  }
}
