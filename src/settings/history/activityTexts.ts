/** The journal's sections and kinds of action in words. The texts are translated where they are shown. */
import { t } from '@/core/text/i18n'

/** Keyed by the first segment of the section's path. */
const activityPages = new Map([
  ['backup', 'Резервные копии'],
  ['crontab', 'Планировщик заданий'],
  ['dns', 'DNS'],
  ['domains', 'Домены'],
  ['ftp', 'FTP'],
  ['mail', 'Почта'],
  ['mysql', 'MySQL'],
  ['settings', 'Настройки аккаунта'],
  ['sites', 'Сайты'],
])

/** Empty for a section that the panel does not know. */
export function activityPageTitle(key: string) {
  const title = activityPages.get(key)
  return title ? t(title) : ''
}

/** A template, alone or with templates for some of its values. */
type Template = string | [template: string, ofValues: Record<string, string>]

const activityTextTemplates = new Map<string, Template>([
  ['dns_change', 'Изменены DNS-записи домена {domain}: {records}'],
  ['domain_renew', ['Домен {domain} продлён на {period}', { period: '{n} год|{n} года|{n} лет' }]],
  ['ftp_create', 'Создан FTP-аккаунт {login}'],
  ['mysql_create', 'Создана база данных {name}'],
  ['passkey_add', 'Добавлен ключ Passkey «{name}»'],
  ['passkey_remove', 'Удалён ключ Passkey «{name}»'],
  ['password_change', 'Изменён пароль аккаунта'],
  ['site_create', 'Создан сайт {site}'],
  ['twofa_disable', 'Отключена двухфакторная аутентификация'],
  ['twofa_enable', 'Включена двухфакторная аутентификация ({method})'],
])

/** A record or a list fills the placeholders; a number, also one that came as text, chooses the plural form. */
function describeValue(template: string, value: unknown) {
  if (value && typeof value === 'object') return Array.isArray(value) ? t(template, value) : t(template, { ...value })
  return /^\d+$/.test(String(value)) ? t(template, Number(value)) : t(template, [value])
}

/** An unknown kind of action describes itself. */
export function activityEntryText(type: string, vars: Record<string, unknown> = {}) {
  const known = activityTextTemplates.get(type)
  if (!known) return type
  const [template, ofValues] = typeof known === 'string' ? [known, {}] : known
  const values = { ...vars }
  for (const [name, own] of Object.entries(ofValues))
    if (name in values) values[name] = describeValue(own, values[name])
  return t(template, values)
}
