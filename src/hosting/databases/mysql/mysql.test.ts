import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useMysqlValidators } from './mysqlRules'
import { useMysqlStore } from './mysqlStore'
import { readStatistics, sizeText } from './statistics/charts'

const { mysqlValidateHost, mysqlValidatePassword } = useMysqlValidators()

test('hosts and passwords', () => {
  const hosts = ['%', 'localhost', '2001:db8::1', '10.0.0.1', 'my_office.example']
  expect([...hosts, 'office', '10.%', ''].filter((host) => mysqlValidateHost(host) === true)).toEqual(hosts)
  const passwords = ['a$&b c', 'a'.repeat(30)]
  const tried = [...passwords, 'a'.repeat(5), 'a'.repeat(31), 'пароль1']
  expect(tried.filter((password) => mysqlValidatePassword(password) === true)).toEqual(passwords)
})

test('sizes', () => expect([512, 2048, 1024 ** 3].map(sizeText)).toEqual(['512 КБ', '2 МБ', '1 ТБ']))

test('a day is its last 24 hours, at +03:00 and never below zero', async () => {
  const hours = Array.from({ length: 30 }, (_, index) => ['2026-03-10 03:00:00', index - 7])
  await fakeBackend({ 'mysql.get_hours_db_statistics': { total_day: [], hours } })
  const { points, figures } = await readStatistics('demo_shop', 'hours')
  expect(points).toHaveLength(24)
  expect(points[0]).toEqual({ x: Date.parse('2026-03-10T00:00:00Z'), y: 0 })
  expect(figures).toEqual({})
})

test('nothing is claimed of a database whose reply is lost: its password may be another', async () => {
  await fakeBackend({
    '/v1/mysql': (body: object | '') =>
      body ? new Response('', { status: 502 }) : { database: [{ name: 'demo_new' }] },
  })
  const request = { name: 'demo_new', password: 'Winter-2026', allowPasswordDecrypt: false, comment: '' }
  await expect(useMysqlStore().createDatabase(request)).rejects.toThrow('задайте ей новый пароль')
})

test('a database that is gone already counts as deleted', async () => {
  const { answers } = await fakeBackend({
    '/v1/mysql': { database: [{ name: 'demo_old' }] },
    'mysql.drop_db': { error_code: 1, error_description: 'База данных не найдена' },
  })
  const store = useMysqlStore()
  await store.getDatabases()
  await expect(store.deleteDatabase('demo_old')).rejects.toThrow('База данных не найдена')
  answers['/v1/mysql'] = {}
  await store.deleteDatabase('demo_old')
  expect(store.databases).toEqual([])
})
