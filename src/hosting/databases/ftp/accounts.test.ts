import { describe, expect, it } from 'vitest'
import { isHomeAllowed, readHome, validateFtpPassword, validateSuffix } from './accountRules'
import { buildDirectoryRows } from './directoryRows'

describe('rules for a new account', () => {
  it.each([
    ['Aa1!bcde', true],
    ['aa1!bcde', false],
    ['Aab!bcde', false],
    ['Aa1bbcde', false],
    ['Aa1!', false],
    ['Aa1! bcde', false],
    ['Aa1!$bcde', false],
  ])('password %j', (password, fits) => expect(validateFtpPassword(password) === true).toBe(fits))

  it.each([
    ['Site2', true],
    ['site2 ', true], // by a phone's keyboard
    ['site_2', false],
    ['сайт', false],
    ['', false],
  ])('suffix %j', (suffix, fits) => expect(validateSuffix(suffix) === true).toBe(fits))

  it.each([
    ['/', true],
    ['/my-site.ru/public_html/', true],
    ['/.service/', true],
    ['mysite', false],
    ['/my site', false],
    ['/a/../b', false],
    ['/a..b', false],
    ['/.zorun', false],
    ['/.service', false],
  ])('home directory %j', (path, fits) => expect(isHomeAllowed(path)).toBe(fits))

  it.each([
    ['/ /shop/public_html ', '/shop/public_html'],
    ['/~/shop', '/shop'],
    ['//.service', '/.service'],
    ['/~shop', '/~shop'],
    ['/~', '/'],
    ['/ ', '/'],
  ])('%j is read as %j', (typed, path) => expect(readHome(typed)).toBe(path))
})

it('gives a row to every site and to every other home directory, once', () => {
  const account = (id: number, home_path?: string) => ({ id, login: `user1_${id}`, home_path })
  const rows = buildDirectoryRows(
    [{ doc_root: 'site1/public_html' }, { doc_root: 'site2/public_html' }],
    [account(1, '/site1/public_html'), account(2), account(3, '/backup'), account(4, '/site1/public_html/')],
    ['/backup', '/old'],
  )
  expect(rows.map(({ path, ftp_accounts }) => [path, ...ftp_accounts.map(({ id }) => id)])).toEqual([
    ['/site1/public_html', 1, 4],
    ['/site2/public_html'],
    ['/', 2],
    ['/backup', 3],
    ['/old'],
  ])
})
