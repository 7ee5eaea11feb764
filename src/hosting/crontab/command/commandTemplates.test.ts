import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import {
  commandTemplates,
  escapePath,
  readTyped,
  recognizeCommand,
  splitScriptPath,
  scheduleHint,
  writeCommand,
} from './commandTemplates'

const templates = commandTemplates([{ file: '/usr/local/bin/php8.3', version: '8.3' }])
const named = (name: string) => templates.find(({ st }) => st === name)!
const wget = 'wget -O /dev/null -t 1 -q'

/** The words that the shell makes of each command. One shell for all: on a busy machine each takes a second to start. */
function wordsOf(...commands: string[]) {
  const script = `for command; do eval "printf '%s\\n' $command"; echo =; done`
  const printed = execFileSync('/bin/sh', ['-c', script, 'sh', ...commands], { env: { HOME: '/me' }, encoding: 'utf8' })
  return printed.split(/^=\n/m).map((words) => words.split('\n').slice(0, -1))
}
const testInShell = test.skipIf(process.platform === 'win32')
const call = (address: string) => [...wget.split(' '), address]

const cases = [
  ['php', 'site/cron.php', ['/usr/bin/php', '/me/site/cron.php']],
  ['php', '~/site/cron.php --all', ['/usr/bin/php', '/me/site/cron.php', '--all']],
  ['php', ' site/cron.php\t', ['/usr/bin/php', '/me/site/cron.php']],
  ['php', '/site/cron.php', ['/usr/bin/php', '/me//site/cron.php']],
  ['php', '/home/u/user/cron.php', ['/usr/bin/php', '/home/u/user/cron.php']],
  ['php', '/usr/local/bin/php8.3 ~/a.php', ['/usr/local/bin/php8.3', '/me/a.php']],
  ['php', '/usr/local/bin/php7.2 ~/a.php', ['/usr/local/bin/php7.2', '/me/a.php']],
  ['php', 'a.php > /dev/null 2>&1', []],
  ['php', '$HOME/a.php', ['/usr/bin/php', '/me/a.php']],
  ['php', 'https://a.ru/a.php?b=1&c', call('https://a.ru/a.php?b=1&c')],
  ['bash', 'php ~/a.php', ['php', '/me/a.php']],
  ['bash', `${wget} 'http://a.ru/'`, call('http://a.ru/')],
  ['custom', 'https://a.ru/cron.php', ['https://a.ru/cron.php']],
  ['custom', 'curl –s "https://a.ru/?b=1&c=2"', ['curl', '–s', 'https://a.ru/?b=1&c=2']],
  ['wget_https', 'a.ru/x?b=1&full=1', call('https://a.ru/x?b=1&full=1')],
  ['wget_https', 'https://a.ru/x?b=1&c=$d;`e`|f#g', call('https://a.ru/x?b=1&c=$d;`e`|f#g')],
  ['wget_https', 'HTTP://a.ru', call('http://a.ru')],
  ['wget_http', ' https://a.ru ', call('https://a.ru')],
  ['wget_https', `'https://a.ru/?b=1&c'`, call('https://a.ru/?b=1&c')],
  ['wget_https', `a.ru/?name=O'Neill&x`, call(`https://a.ru/?name=O'Neill&x`)],
  ['wget_https', `a.ru/';ls'`, call(`https://a.ru/';ls'`)],
  ['wget_https', 'a.ru/my file', call('https://a.ru/my file')],
  ['wget_https', 'https://a.ru/%D0%9F?b=100%', call('https://a.ru/%D0%9F?b=100%')],
  ['wget_https', 'https://Сайт.рф:8080/имя', call('https://xn--80aswg.xn--p1ai:8080/имя')],
  ['wget_https', 'a.ru > /dev/null', []],
  ['wget_https', ' curl -s https://a.ru', ['curl', '-s', 'https://a.ru']],
] as const

testInShell('what is typed or pasted is what runs', () => {
  const commands = cases.map(([kind, typed]) => {
    const { template, text } = readTyped(typed, named(kind), templates)
    return writeCommand(text, template)
  })
  // Cron ends a command at a bare "%"; a command that is run at once goes to the shell alone.
  const fromCron = commands.map((command) => command.replace(/(?<!\\)%.*/s, '').replaceAll('\\%', '%'))
  const words = wordsOf(...commands, ...fromCron)
  const found = [...cases, ...cases].map(([kind, typed], index) => [kind, typed, words[index]])
  expect(found).toEqual([...cases, ...cases])
  // Opened again, each is the same command.
  const opened = commands.map((command) => recognizeCommand(command, templates))
  expect(opened.map(({ template, text }) => writeCommand(text, template))).toEqual(commands)
})

test('what is typed letter by letter becomes the same as what is pasted', () => {
  for (const typed of ['https://a.ru/?b', '~/site/a.php', '/usr/bin/php ~/a.php', '/home/u/a.php', "wget 'a.ru'"])
    for (const kind of ['php', 'wget_http', 'custom']) {
      const start = { template: named(kind), text: '' }
      const pasted = readTyped(typed, start.template, templates)
      const end = [...typed].reduce(({ template, text }, key) => readTyped(text + key, template, templates), start)
      expect(writeCommand(end.text, end.template)).toBe(writeCommand(pasted.text, pasted.template))
    }
})

test.each([
  [`${wget} 'https://a.ru/x.php'`, 'wget_https', 'a.ru/x.php'],
  [`${wget} 'https://a.ru' > /dev/null`, 'wget_https', 'a.ru > /dev/null'],
  [`${wget} 'https://'`, 'wget_https', ''],
  [`${wget} 'https://a.ru' -T 5`, 'custom', `${wget} 'https://a.ru' -T 5`],
  [`cd ~ && ${wget} 'https://a.ru'`, 'custom', `cd ~ && ${wget} 'https://a.ru'`],
  ['/usr/local/bin/php8.3 ~/a/b.php -v', 'php8.3', 'a/b.php -v'],
  ['/usr/bin/php -q ~/b.php', 'custom', '/usr/bin/php -q ~/b.php'],
])('the stored command %s', (command, kind, text) => {
  expect(recognizeCommand(command, templates)).toEqual({ template: named(kind), text })
})

test.each([
  ['*/5 * * * * php a.php', 'расписание'],
  [' 0 3 1-5,7 * 1\tphp a.php', 'расписание'],
  ['@daily php a.php', 'расписание'],
  [writeCommand('*/5 * * * * php a.php', named('php')), 'расписание'],
  [writeCommand('0 3 * * * curl -s http://a.ru', named('wget_https')), 'расписание'],
  ['/usr/bin/php a.php 1 2 3 4 5 6', ''],
  ['7z a 1 2 3 4 5', ''],
  ['tar czf ~/$(date +%F).tgz ~/site', '«%»'],
  [String.raw`date +\%F`, ''],
  [writeCommand('a.ru/%D0', named('wget_https')), ''],
])('the hint about "%s" names: %s', (command, word) => expect(scheduleHint(command) ?? '').toContain(word))

test('a command without its script or address is none', () =>
  expect(templates.map((template) => writeCommand(' ', template).trim()).join('')).toBe(''))

test.each([
  ['site/cron.php > /dev/null 2>&1', 'site/cron.php', ' > /dev/null 2>&1'],
  ['cron.php>/dev/null', 'cron.php', '>/dev/null'],
  ['old\\ jobs/a\\', 'old jobs/a', ''],
])('the path in "%s"', (text, path, rest) => expect(splitScriptPath(text)).toEqual({ path, rest }))

testInShell('a picked name stays a name', () => {
  const name = "мои файлы/a;b$(c)`d`'e'%\\*.php"
  expect(wordsOf(escapePath(name))[0]).toEqual([name])
  expect(splitScriptPath(escapePath(name))).toEqual({ path: name, rest: '' })
})
