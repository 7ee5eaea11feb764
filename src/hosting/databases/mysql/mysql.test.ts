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

test('a database whose reply is lost counts as created, unless one of its name was there before', async () => {
  const names = new Set(['demo_old'])
  await fakeBackend({
    '/v1/mysql': (body: { name: string } | '') => {
      if (!body) return { database: Array.from(names, (name) => ({ name })) }
      names.add(body.name)
      return new Response('', { status: 502 })
    },
  })
  const store = useMysqlStore()
  await store.getDatabases()
  const create = (name: string) =>
    store.createDatabase({ name, password: 'Winter-2026', allowPasswordDecrypt: false, comment: '' })
  await expect(create('demo_old')).rejects.toMatchObject({ status: 502 })
  expect(await create('demo_new')).toEqual({ name: 'demo_new' })
})
