import { expect, test } from 'vitest'
import {
  commandTemplates,
  convertCommand,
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

test('of the bare prefixes only those of requests pass', () => {
  const passing = templates.filter((template) => validateCommand(template.prefix, template) === true)
  expect(passing.map(({ st }) => st)).toEqual(['wget_http', 'wget_https'])
})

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
