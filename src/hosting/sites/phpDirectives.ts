/** Which PHP directives a customer may set, and how he writes them: "name = value". */
import { t } from '@/core/text/i18n'
import type { PhpDirective, PhpDirectiveValue } from '@/service-definitions/siteProtected.v1'
import { compareVersions } from '@/uikit/utilities'

/** A version above all others, for a directive that no version has removed. */
export const DIRECTIVE_REMOVED_IN_DEFAULT = '999'

export const isDirectiveAvailable = (directive: PhpDirective | undefined, version: string) =>
  directive !== undefined &&
  compareVersions(directive.available_since ?? '', version) <= 0 &&
  compareVersions(directive.removed_in || DIRECTIVE_REMOVED_IN_DEFAULT, version) > 0

/** Only the first "=" parts name and value: values hold more of them. */
export function parseDirective(field: string): Required<PhpDirectiveValue> {
  const [name = '', ...value] = field.split('=')
  return { name: name.trim(), value: value.join('=').trim() }
}
export const formatDirective = ({ name, value }: PhpDirectiveValue) => (name ? `${name} = ${value ?? ''}` : '')

/**
 * What a field makes of each key: a whole name gets " = " behind it. Who types that himself, or goes on with a longer name,
 * gets what he means all the same.
 */
export function completeDirective(typed: string, before: string, names: string[]): string {
  const [, name = '', value = ''] = /^([^\s=]+) = (.*)$/s.exec(typed) ?? []
  if (/^\s*=/.test(value)) return `${name} = ${value.replace(/^\s*=\s*/, '')}`
  if (value && names.some((known) => known.startsWith(name + value))) return completeDirective(name + value, '', names)
  const isShorter = before.startsWith(typed) && before !== `${typed} = `
  return names.includes(typed) && !isShorter ? `${typed} = ` : typed
}

/** A line of the editor. Fields come and go, so each has a key of its own. */
export interface DirectiveField {
  key: number
  text: string
}
let lastKey = 0
export const newField = (text = ''): DirectiveField => ({ key: ++lastKey, text })

/** The panel sets these itself while a site keeps its sessions in Redis. */
export const redisSessionDirectives = [
  { name: 'session.save_handler', value: 'zorun' },
  { name: 'session.save_path', value: 'tcp://127.0.0.1:6380' },
]

const valuePatterns: Record<NonNullable<PhpDirective['type_value']>, RegExp> = {
  boolean: /^(true|false|1|0|on|off)$/i,
  integer: /^-?\d+[mgk]?$/i,
  string: /./,
}

/** PHP takes a bare number for bytes: with "memory_limit = 256" no page would open. */
const lacksUnit = (name: string, value: string) =>
  ['memory_limit', 'post_max_size', 'upload_max_filesize'].includes(name) && /^[1-9]\d{0,5}$/.test(value)

interface Circumstances {
  catalogue: PhpDirective[]
  version: string
  hasRedisSession: boolean
  /** All fields of the editor, this one among them. */
  fields: string[]
}

/** True, or what is wrong with the field. */
export function checkDirective(field: string, { catalogue, version, hasRedisSession, fields }: Circumstances) {
  if (!field.trim()) return t('Поле обязательно для заполнения')
  const { name, value } = parseDirective(field)
  const known = catalogue.find((directive) => directive.name === name)
  if (!name || !known) return t('Введите корректное имя директивы')
  const isTaken =
    fields.filter((other) => parseDirective(other).name === name).length > 1 ||
    (hasRedisSession && redisSessionDirectives.some((own) => own.name === name))
  if (isTaken) return t('Эта директива уже была использована')
  if (!isDirectiveAvailable(known, version)) return t('Директива несовместима с версией PHP')
  if (!value) return t('Введите значение директивы')
  if (lacksUnit(name, value)) return t('Укажите единицу: {0}M — это мегабайты', [value])
  const isValid = known.type_value && valuePatterns[known.type_value]?.test(value)
  return isValid || t('Введите корректное значение директивы')
}

/** Directives that a PHP version knows and those it doesn't; what the catalogue lacks is in neither. */
export function splitByVersion(directives: PhpDirectiveValue[], catalogue: PhpDirective[], version: string) {
  const byName = new Map(catalogue.map((directive) => [directive.name, directive]))
  const known = directives
    .filter(({ name }) => name && byName.has(name))
    .map(({ name = '', value = '' }) => ({ name, value }))
  const fits = ({ name }: PhpDirectiveValue) => isDirectiveAvailable(byName.get(name), version)
  return { available: known.filter(fits), incompatible: known.filter((directive) => !fits(directive)) }
}
