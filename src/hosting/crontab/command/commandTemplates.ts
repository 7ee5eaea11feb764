import { t } from '@/core/text/i18n'

export interface CrontabCommandTemplate {
  label: string
  /** With what its commands begin. */
  prefix: string
  /** Its name, also in the click statistics. */
  st: string
  /** It runs a script of the account, with one of these extensions. */
  filterType?: string[]
  /** Within one, a command keeps its script or address. */
  family?: 'php' | 'wget'
  /** Recognises a command whose prefix has something put into it. */
  mask?: RegExp
}

const php = (label: string, file: string, st: string): CrontabCommandTemplate => ({
  label,
  prefix: `${file} ~/`,
  st,
  filterType: ['php', 'phtml', 'php3', 'php4', 'php5', 'php7'],
  family: 'php',
})

function wget(label: string, scheme: string): CrontabCommandTemplate {
  const start = `wget -O /dev/null -t 1 -q '${scheme}://`
  return { label, prefix: `${start}'`, st: `wget_${scheme}`, family: 'wget', mask: new RegExp(`${start}.*'`) }
}

export const commandTemplates = (phpBinaries: { file: string; version: string }[]): CrontabCommandTemplate[] => [
  { label: t('Произвольная команда'), prefix: '', st: 'custom' },
  php('PHP', '/usr/bin/php', 'php'),
  ...phpBinaries.map(({ file, version }) => php(`PHP ${version}`, file, `php${version}`)),
  wget(t('Запрос по протоколу HTTP'), 'http'),
  wget(t('Запрос по протоколу HTTPS'), 'https'),
  { label: t('Perl-скрипт'), prefix: '/usr/bin/perl ~/', st: 'perl', filterType: ['perl', 'pl'] },
  { label: t('Bash-скрипт'), prefix: '/bin/bash ~/', st: 'bash', filterType: ['bash', 'sh', 'run'] },
]

export const templateOf = (command: string, templates: CrontabCommandTemplate[]) =>
  templates.find(({ prefix, mask }) => (prefix && command.startsWith(prefix)) || mask?.test(command)) ?? templates[0]

export function convertCommand(command: string, from: CrontabCommandTemplate, to: CrontabCommandTemplate) {
  if (!to.family || to.family !== from.family) return to.prefix
  if (to.family === 'php') return to.prefix + (command.startsWith(from.prefix) ? command.slice(from.prefix.length) : '')
  const rest = /:\/\/(.*)/.exec(command)?.[1] ?? ''
  // A redirection may follow the closing quote.
  return to.prefix.slice(0, -1) + (rest.includes("'") ? rest : `${rest}'`)
}

export const validateCommand = (command: string, { prefix, family }: CrontabCommandTemplate) =>
  (command.trim() !== '' && (command.trim() !== prefix || family === 'wget')) || t('Поле обязательно для заполнения')

/** What stands behind a script's prefix: the path as the shell will read it, and the arguments and redirections after it. */
export function splitScriptPath(text: string) {
  const [written] = /^(\\.?|[^\\\s;&|<>])*/.exec(text)!
  return { path: written.replace(/\\(.?)/g, '$1'), rest: text.slice(written.length) }
}

/** Whatever a file is called, the shell and cron take its name for a name. */
export const escapePath = (path: string) => path.replace(/[^\p{L}\p{N}_./+,:@=-]/gu, '\\$&')
