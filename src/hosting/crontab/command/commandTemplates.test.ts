import { expect, test } from 'vitest'
import {
  commandTemplates,
  convertCommand,
  editCommand,
  escapePath,
  splitScriptPath,
  templateOf,
  validateCommand,
} from './commandTemplates'

const templates = commandTemplates([{ file: '/usr/local/bin/php8.3', version: '8.3' }])
const named = (name: string) => templates.find(({ st }) => st === name)!
const wget = 'wget -O /dev/null -t 1 -q'

test.each([
  [`${wget} 'https://a.ru/x.php'`, 'wget_http', `${wget} 'http://a.ru/x.php'`],
  [`${wget} 'http://a.ru' > /dev/null`, 'wget_https', `${wget} 'https://a.ru' > /dev/null`],
  [`${wget} 'http://'`, 'wget_https', `${wget} 'https://'`],
  ['/usr/local/bin/php8.3 ~/a/b.php -v', 'php', '/usr/bin/php ~/a/b.php -v'],
  ['/usr/bin/php ~/a/b.php', 'bash', '/bin/bash ~/'],
  ['ls', 'php', '/usr/bin/php ~/'],
  ['/bin/bash ~/run', 'custom', ''],
])('%s as %s', (command, to, converted) => {
  expect(convertCommand(command, templateOf(command, templates), named(to))).toBe(converted)
})

test('a command without its script or address is none', () =>
  expect(templates.filter((template) => validateCommand(template.prefix, template) === true)).toEqual([]))

const php = '/usr/bin/php ~/'
test.each([
  ['typed over everything', 'php', php, 's', `${php}s`],
  ['typed where a click fell', 'php', php, '/usr/bisn/php ~/', `${php}s`],
  ['pasted over everything', 'php', `${php}a.php`, '~/site/cron.php', `${php}site/cron.php`],
  ['a ready command of another kind', 'php', php, '/bin/bash ~/run', '/bin/bash ~/run'],
  ['a slip of the finger before the path', 'php', `${php}a.php`, '/usr/binx/php ~/a.php', `${php}a.php`],
  ['a letter deleted before the path', 'php', `${php}a.php`, '/usr/bi/php ~/a.php', `${php}a.php`],
  ['emptied', 'php', `${php}a.php`, '', php],
  ['typed after a run', 'php', '', 'a', `${php}a`],
  [
    'pasted at the end',
    'wget_https',
    `${wget} 'https://'`,
    `${wget} 'https://'https://a.ru/x?b=1&c=2`,
    `${wget} 'https://a.ru/x?b=1&c=2'`,
  ],
  ['typed at the end', 'wget_https', `${wget} 'https://a'`, `${wget} 'https://a'.`, `${wget} 'https://a.'`],
  ['deleted at the end', 'wget_https', `${wget} 'https://ab'`, `${wget} 'https://ab`, `${wget} 'https://a'`],
  [
    'pasted between the quotes',
    'wget_https',
    `${wget} 'https://'`,
    `${wget} 'https://http://a.ru'`,
    `${wget} 'http://a.ru'`,
  ],
  [
    'a redirection',
    'wget_https',
    `${wget} 'https://a.ru'`,
    `${wget} 'https://a.ru' > /dev/null`,
    `${wget} 'https://a.ru' > /dev/null`,
  ],
  ['an address typed over everything', 'wget_https', `${wget} 'https://'`, 's', `${wget} 'https://s'`],
])('%s: nothing that was typed is lost', (_, kind, before, typed, command) =>
  expect(editCommand(before, typed, named(kind))).toBe(command),
)

test.each([
  ['site/cron.php > /dev/null 2>&1', 'site/cron.php', ' > /dev/null 2>&1'],
  ['cron.php>/dev/null', 'cron.php', '>/dev/null'],
  ['old\\ jobs/a\\', 'old jobs/a', ''],
])('the path in "%s"', (text, path, rest) => expect(splitScriptPath(text)).toEqual({ path, rest }))

test('a picked name stays a name', () => {
  const name = "мои файлы/a;b$(c)`d`'e'%\\*.php"
  expect(escapePath(name)).toBe("мои\\ файлы/a\\;b\\$\\(c\\)\\`d\\`\\'e\\'\\%\\\\\\*.php")
  expect(splitScriptPath(escapePath(name))).toEqual({ path: name, rest: '' })
})
