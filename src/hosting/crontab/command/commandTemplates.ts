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

export const validateCommand = (command: string, { prefix }: CrontabCommandTemplate) =>
  !['', prefix].includes(command.trim()) || t('Поле обязательно для заполнения')

/** Where two texts differ: how much stays before it, and how much behind. */
function unchangedEnds(one: string, other: string) {
  const most = Math.min(one.length, other.length)
  let start = 0
  while (start < most && one[start] === other[start]) start++
  let end = 0
  while (end < most - start && one.at(-1 - end) === other.at(-1 - end)) end++
  return { start, end }
}

/**
 * The command after an edit that may have touched what stands around its script or address, which the kind of command gives.
 * Such an edit never costs a letter: what was typed is the path or the address. Pasted in place of everything, a command of
 * another kind stays what it is.
 */
export function editCommand(before: string, typed: string, { prefix, family }: CrontabCommandTemplate) {
  if (!prefix) return typed
  const close = family === 'wget' ? "'" : ''
  const open = prefix.slice(0, prefix.length - close.length)
  if (typed.startsWith(open)) return close ? closeAddress(open, before, typed) : typed
  const own = before.startsWith(open) ? before.slice(open.length) : close
  const { start, end } = unchangedEnds(before, typed)
  const isCutOut = typed.length < before.length && start + end === typed.length
  if (before && isCutOut && typed) return open + before.slice(Math.max(open.length, before.length - end))
  const isPutIn = typed.length > before.length && start + end === before.length
  if (before && isPutIn) return own === close ? open + typed.slice(start, typed.length - end) + close : before
  if (/^\/\S+\s|^wget\s/.test(typed)) return typed
  return close ? closeAddress(open, '', open + typed) : open + typed.replace(/^~\//, '')
}

/** The address ends with its quote; what is typed right behind that belongs to it, until a blank begins the rest. */
function closeAddress(open: string, before: string, typed: string) {
  const text = typed.slice(open.length)
  const [inner, ...behind] = text.includes("'") ? text.split("'") : ['', text]
  const [, more = '', rest = ''] = /^(\S*)(.*)$/s.exec(behind.join("'"))!
  // The key that was to delete the last letter has met the quote.
  const address = typed === before.slice(0, -1) ? more.slice(0, -1) : inner + more.replaceAll("'", '')
  const [scheme = ''] = /^https?:\/\//i.exec(address) ?? []
  const start = scheme ? open.replace(/https?:\/\/$/, scheme.toLowerCase()) : open
  return `${start}${address.slice(scheme.length)}'${rest}`
}

/** What stands behind a script's prefix: the path as the shell will read it, and the arguments and redirections after it. */
export function splitScriptPath(text: string) {
  const [written] = /^(\\.?|[^\\\s;&|<>])*/.exec(text)!
  return { path: written.replace(/\\(.?)/g, '$1'), rest: text.slice(written.length) }
}

/** Whatever a file is called, the shell and cron take its name for a name. */
export const escapePath = (path: string) => path.replace(/[^\p{L}\p{N}_./+,:@=-]/gu, '\\$&')
