/*
 * These tests run the cloud modules directly against in-memory worlds, without a server or a
 * browser. They cover list queries, ranks, the amount of seeded data, and the path of an order
 * from payment to installed software. The list queries and the seed counts read one shared world,
 * while the order changes a world that no other test here uses. Background work is ended by hand,
 * so no test waits for a timer.
 */
import { describe, expect, test } from 'vitest'
import { allOf, equals, search } from '@/core/listLanguage'
import type { CreateVpsRequest } from '@/service-definitions/vps.v1'
import { money } from '../account/customer'
import { runningJobs } from '../server/jobs'
import { worldOf, type World } from '../server/world'
import { listOf } from './listLanguage'
import { projectIds, projects } from './projects'
import { rankBetween } from './ranks'
import { refuseAction } from './serverJobs'
import { createServer } from './serverOrders'
import { serverFields, servers } from './servers'
import { serviceFields, services } from './services'
import { softwareNamed } from './software'

/**
 * Stands in for a request: a refusal becomes an exception whose message holds the status, which
 * the tests can match.
 */
const call = {
  fail(status: number): never {
    throw new Error(`status ${status}`)
  },
}
/**
 * Shared by several tests, so a test that added or removed records here would upset the expected
 * slugs and counts of the others.
 */
const cloud = worldOf('cloud')!

describe('the list language', () => {
  const names = (query: object) => listOf(servers(cloud), query, serverFields, call).items.map(({ slug }) => slug)

  // The first case shows that AND binds tighter than OR: grouped the other way, archived=true
  // would also apply to blog and drop it. The fourth shows that a quote inside a value is escaped,
  // since otherwise the injected OR would find blog.
  test.each([
    [{ filter: 'slug="blog" OR slug="riga" AND archived=true' }, ['blog']],
    [{ filter: '(slug="blog" OR slug="archived") AND archived=false' }, ['blog']],
    [{ filter: allOf(search(['display_name', 'ip'], '10.16.0.'), 'slug!="shop-api"') }, ['private-only']],
    [{ filter: equals('slug', 'x" OR slug="blog') }, []],
    [{ filter: 'configuration.cpu_count>=3', sort: 'display_name desc' }, ['high-freq', 'custom-size']],
    [{ filter: 'ui_pinned=true', sort: 'display_rank.pin' }, ['shop-api', 'crimson-heron']],
    [{ sort: 'date_create desc', offset: '1', limit: '2' }, ['shop-api', 'blog']],
  ])('%j', (query, expected) => expect(names(query)).toEqual(expected))

  test.each([{ filter: 'owner="x"' }, { filter: 'slug=blog' }, { filter: '(slug="a"' }, { sort: 'size up' }])(
    'refuses %j',
    (query) => expect(() => names(query)).toThrow('status 400'),
  )
})

// An empty second bound means no upper limit. Nothing of one character fits between "0" and "1",
// so the rank there has to grow longer; the last pair has a very long upper bound.
test.each([
  ['', 'Z'],
  ['Z', 'a'],
  ['0', '1'],
  ['z', ''],
  ['y', 'z'.repeat(128)],
])('a rank is found between "%s" and "%s"', (after, before) => {
  // Plain string comparison goes by character code, so capitals sort before small letters, as the
  // second pair expects.
  const rank = rankBetween(after, before)
  expect(after < rank && (!before || rank < before)).toBe(true)
})

test('a cloud customer starts with lists of more than one page, a new one with nothing', () => {
  const filter = equals('project_id', projectIds.media)
  expect(listOf(services(cloud), { filter }, serviceFields(), call).total).toBe(61)
  expect([servers(cloud).length, projects(cloud).length]).toEqual([35, 25])
  const newbie = worldOf('newbie')!
  expect([servers(newbie).length, services(newbie).length, projects(newbie).length]).toEqual([0, 0, 1])
})

test('a new server is paid for, busy while it comes up, and then gets its software', () => {
  // Ends the jobs that are running at the moment of the call. Jobs started by those endings need
  // another call, which is why the test makes two.
  const endJobs = (world: World) => runningJobs(world).forEach((job) => job.end())
  const world = worldOf('newbie2')!
  const order: CreateVpsRequest = {
    display_name: 'Мой сервер',
    region: 'ru1',
    configuration_id: 'ru1_normal_cpu_2_2_30',
    password: 'Fj3#kdl20s',
    software: { id: softwareNamed('docker').id },
    network_interfaces: [{ public: { allocate_new: {} } }],
  }
  // The same order is refused first and accepted once there is money, so the balance is the one
  // thing that differs.
  expect(createServer(order, world).error?.code).toBe('INSUFFICIENT_FUNDS')
  money(world).balance = 100
  const server = createServer(order, world).vps!
  expect(server.slug).toMatch(/^[a-z]+-server$/)
  // Actions are refused while the server is still being created.
  expect(refuseAction(world, server)?.error.code).toBe('INVALID_STATE')
  endJobs(world)
  expect(server).toMatchObject({ status: 'RUNNING', software: { status: 'INSTALLING' } })
  endJobs(world)
  expect(server.software?.status).toBe('INSTALLED')
  // The refused order must leave nothing behind: there is one server, not two.
  expect([servers(world).length, services(world).length]).toEqual([1, 0])
})
