import { toAsciiDomain } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'

export interface CrontabCommandTemplate {
  label: string
  /** What its commands begin with: it stands beside the field. The customer writes the rest, a path or an address. */
  prefix: string
  /** Its name, also in the click statistics. */
  st: string
  /** It runs a script of the account, with one of these extensions. */
  filterType?: string[]
  /** Kinds of one family share the script or address: it stays when one is exchanged for another. */
  family?: 'php' | 'wget'
  /** The quotation mark around the address. */
  quote?: "'"
}

const php = (label: string, file: string, st: string): CrontabCommandTemplate => ({
  label,
  prefix: `${file} ~/`,
  st,
  filterType: ['php', 'phtml', 'php3', 'php4', 'php5', 'php7'],
  family: 'php',
})

const wget = (label: string, scheme: string): CrontabCommandTemplate => ({
  label,
  prefix: `wget -O /dev/null -t 1 -q '${scheme}://`,
  st: `wget_${scheme}`,
  family: 'wget',
  quote: "'",
})

export const commandTemplates = (phpBinaries: { file: string; version: string }[]): CrontabCommandTemplate[] => [
  { label: t('Произвольная команда'), prefix: '', st: 'custom' },
  php('PHP', '/usr/bin/php', 'php'),
  ...phpBinaries.map(({ file, version }) => php(`PHP ${version}`, file, `php${version}`)),
  wget(t('Запрос по протоколу HTTP'), 'http'),
  wget(t('Запрос по протоколу HTTPS'), 'https'),
  { label: t('Perl-скрипт'), prefix: '/usr/bin/perl ~/', st: 'perl', filterType: ['perl', 'pl'] },
  { label: t('Bash-скрипт'), prefix: '/bin/bash ~/', st: 'bash', filterType: ['bash', 'sh', 'run'] },
]

/** The host is written in Latin letters, which wget knows in any locale. A bare "%" would end the command for cron. */
const writeAddress = (address: string) =>
  address.replace(/^(?:[^/?#@]*@)?[^/?#:@]+/, toAsciiDomain).replace(/['%]/g, String.raw`'\$&'`)

/** The command that the shell gets. An address is one word for it, whatever stands in it; a redirection may follow. */
export function writeCommand(text: string, { prefix, quote }: CrontabCommandTemplate) {
  if (!prefix) return text
  const own = trimmed(text)
  if (!own || !quote) return own && prefix + own
  const [, address = '', rest = ''] = /^(.*?)(\s+(?:\d?>|&>|&&|\||;).*)?$/s.exec(own)!
  return prefix + writeAddress(address) + quote + rest
}

/** The customer's part of a command. Undefined if this kind wouldn't write exactly that command. */
function readCommand(command: string, template: CrontabCommandTemplate) {
  const { prefix, quote } = template
  if (!command.startsWith(prefix)) return undefined
  const own = command.slice(prefix.length)
  const unquote = (_: string, address: string) => address.replace(/'\\(['%])'/g, '$1')
  const text = quote ? own.replace(/^((?:[^']|'\\['%]')*)'/, unquote) : own
  return !text || writeCommand(text, template) === command.trimEnd() ? text : undefined
}

interface Reading {
  template: CrontabCommandTemplate
  text: string
}

/** Finds the kind that writes exactly this command. If none does, it is a free one. */
export function recognizeCommand(command: string, templates: CrontabCommandTemplate[]): Reading {
  for (const template of templates) {
    const text = template.prefix && readCommand(command, template)
    if (template.prefix && text !== undefined) return { template, text }
  }
  return { template: templates[0]!, text: command }
}

/** A program with its arguments, where a script or an address was asked for. */
const wholeCommand = /^(?:(?:wget|curl|cd|sh|bash|perl|php[\d.]*|python[\d.]*)|\/(?:usr|bin|opt)\/\S+)\s/

/**
 * A typed or pasted path or address may begin with "https://", "~/" or a whole program: that is cut off, and may change
 * the kind. A free command stays as it is.
 */
export function readTyped(
  typed: string,
  template: CrontabCommandTemplate,
  templates: CrontabCommandTemplate[],
): Reading {
  const { prefix, family } = template
  if (!prefix) return { template, text: typed }
  const text = trimmed(typed)
  const bare = text.replace(/^(['"])(.*)\1$/s, '$2')
  const [start, scheme] = /^(https?):\/\//i.exec(bare) ?? []
  const called = scheme && templates.find(({ st }) => st === `wget_${scheme.toLowerCase()}`)
  if (called) return { template: called, text: bare.slice(start!.length) }
  const known = recognizeCommand(text, templates)
  if (known.template.prefix) return known
  if (wholeCommand.test(text)) return { ...known, text: typed }
  if (family === 'wget') return { template, text: bare === text ? typed : bare }
  if (text.startsWith('/home/')) return { template: templates[0]!, text: prefix.replace('~/', '') + text }
  const [home = ''] = /^(?:~|\$HOME|\$\{HOME\})\//.exec(text) ?? []
  return { template, text: home ? text.slice(home.length) : typed }
}

/** What keeps a command from doing its work on schedule. */
export function scheduleHint(command: string) {
  // A whole line of a crontab: the shell would take its schedule for the program.
  if (/(?:^|~\/|:\/\/)\s*(?:(?:[\d*][\d*/,-]*\s+){5}|@[a-z]+\s+)\S/.test(command))
    return t('Оставьте только команду: расписание задается отдельно')
  // Cron ends a command at a bare "%": a nightly copy named by `date +%F` is never made.
  if (/(?<!\\)%/.test(command))
    return t('По расписанию команда выполнится только до знака «%». Чтобы он остался частью команды, напишите {0}', [
      '\\%',
    ])
  return undefined
}

/** What is written of a script's command: the path as the shell will read it, and the arguments and redirections after it. */
export function splitScriptPath(text: string) {
  const [written] = /^(\\.?|[^\\\s;&|<>])*/.exec(text)!
  return { path: written.replace(/\\(.?)/g, '$1'), rest: text.slice(written.length) }
}

/** Whatever a file is called, the shell and cron take its name for a name. */
export const escapePath = (path: string) => path.replace(/[^\p{L}\p{N}_./+,:@=-]/gu, '\\$&')
