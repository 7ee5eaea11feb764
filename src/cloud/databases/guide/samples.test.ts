import { expect, test } from 'vitest'
import { goSample, javaSample, nodeSample, phpSample, pythonSample } from './samples'

const passwords = [`p@ss/w#rd%41"'\\`, '$a {$b} """ \\u0041']
const connection = (password: string, withTls = false) => ({
  host: 'db.example',
  database: 'shop',
  user: 'me',
  password,
  withTls,
})

const unescaped = (text: string) => text.replace(/\\(.)/g, '$1')
/** As the driver reads a keyword/value string. */
const passwordIn = (pairs: string) => unescaped(/password='((?:[^'\\]|\\.)*)'/.exec(pairs)![1])
/** The content of the first double-quoted string behind `start`. */
const stringAfter = (start: string, code: string) => /^((?:[^"\\]|\\.)*)"/s.exec(code.split(start)[1])![1]

test.each(passwords)('every sample still says %s', (password) => {
  const given = connection(password)
  const php = stringAfter('pg_connect("', phpSample(given))
  expect(php.replace(/\\./g, '')).not.toContain('$')
  expect([
    passwordIn(unescaped(stringAfter('connect("""', pythonSample(given)))),
    passwordIn(unescaped(php)),
    passwordIn(unescaped(stringAfter('ParseConfig("', goSample(given)))),
    unescaped(stringAfter('password = "', javaSample(given))),
  ]).toEqual(Array(4).fill(password))
})

test.each([false, true])('the Node.js sample runs, and its address reads back unchanged (TLS: %s)', (withTls) => {
  let settings = { connectionString: '' }
  class Client {
    constructor(given: typeof settings) {
      settings = given
    }
    connect = () => new Promise(() => {})
  }
  new Function('require', nodeSample(connection(passwords[0], withTls)))(() => ({ Client, readFileSync: () => '' }))
  const { password, host, pathname } = new URL(settings.connectionString)
  expect([decodeURIComponent(password), host, pathname]).toEqual([passwords[0], 'db.example:5432', '/shop'])
  expect('ssl' in settings).toBe(withTls)
})
