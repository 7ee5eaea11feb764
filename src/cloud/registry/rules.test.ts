import { afterEach, expect, test, vi } from 'vitest'
import { RefusalError } from '@/core/errors/refusals'
import type { Registry, Tag } from '@/service-definitions/registry.v1'
import { tellRemoval } from './common/tellRemoval'
import { sortRegistries } from './list/sortRegistries'
import { REGISTRY_DEFAULT_LIMITS } from './model/constants'
import { projectFilter, searchFilter } from './model/filters'
import { getContentLock, getProjectLock, getRegistryLock, getTokenCreateLock } from './model/locks'
import { repositoryPath } from './model/paths'
import { wrapRegistryService } from './model/registryApi'
import { pullCommand } from './tags/pullCommand'
import { describeExpiry, expiryOf, getTokenLifetimes, parseLastDay } from './tokens/lifetimes'

afterEach(() => vi.useRealTimers())

const registry = (facts: Partial<Registry>): Registry => ({ id: 'a', name: 'a', ...facts })

test.each<[Partial<Registry>, changes: boolean, project: boolean, content: boolean]>([
  [{ status: 'ACTIVE' }, false, false, false],
  [{ status: 'ERROR' }, true, false, true],
  [{ status: 'BLOCKED', block_reason: 'INSUFFICIENT_FUNDS' }, true, true, false],
  [{ status: 'BLOCKED', block_reason: 'ADMINISTRATIVE' }, true, true, true],
])('what %j locks', (facts, ...locked) => {
  expect([getRegistryLock, getProjectLock, getContentLock].map((lock) => lock(registry(facts)).is)).toEqual(locked)
})

test('the limit of tokens locks, unless it is 0', () => {
  const limits = { ...REGISTRY_DEFAULT_LIMITS, max_token_count_per_registry: '5' }
  expect(getTokenCreateLock(registry({}), 4, limits).is).toBe(false)
  expect(getTokenCreateLock(registry({}), 5, limits).hint).toContain('5 из 5')
  expect(getTokenCreateLock(registry({}), 500, REGISTRY_DEFAULT_LIMITS).is).toBe(false)
})

test('a reply with an error is thrown, also without a known code', async () => {
  const group = wrapRegistryService({ version: 1, answer: async (reply: object) => reply })
  expect(group.version).toBe(1)
  await expect(group.answer({ registry: 1 })).resolves.toEqual({ registry: 1 })
  await expect(group.answer({ error: { code: 'NEW' } })).rejects.toMatchObject({
    name: 'RegistryServiceError',
    code: 'NEW',
    message: expect.stringContaining('Не удалось выполнить действие'),
  })
  await expect(group.answer({ error: {} })).rejects.toThrow('Не удалось выполнить действие')
})

test('filters have no brackets, and no text can change them or an address', () => {
  expect(projectFilter({ projectId: 'p', search: 'a" OR "b', regions: ['ru1', 'ru2'] })).toBe(
    'project_id="p" AND name:"a\\" OR \\"b" AND region="ru1" OR region="ru2"',
  )
  expect(searchFilter(['name', 'platform'], 'a\\')).toBe('name : "a\\\\" OR platform : "a\\\\"')
  expect(repositoryPath({ id: 'x' }, 'team/a #1')).toBe('/cloud/registry/list/x/repository/team/a%20%231')
})

test('registries are ordered by the number of their bytes, and by what their status lets them do', () => {
  const all = [
    registry({ id: 'blocked', status: 'BLOCKED', used_bytes: '1000' }),
    registry({ id: 'active', status: 'ACTIVE', used_bytes: '900' }),
    registry({ id: 'failed', status: 'ERROR' }),
  ]
  const ids = (key: string, order: 'asc' | 'desc') => sortRegistries(all, { key, order }).map(({ id }) => id)
  expect(ids('status', 'asc')).toEqual(['active', 'failed', 'blocked'])
  expect(ids('used_bytes', 'desc')).toEqual(['blocked', 'active', 'failed'])
})

test.each<[Tag, string]>([
  [{ name: '1.5.0_build.7', artifact_type: 'HELM_CHART' }, 'helm pull oci://host/a --version 1.5.0+build.7'],
  [{ name: 'v_1', artifact_type: 'CONTAINER_IMAGE' }, 'docker pull host/a:v_1'],
  [{ name: 'v1' }, 'oras pull host/a:v1'],
])('%j is pulled by %s', (tag, command) => expect(pullCommand('host/a', tag)).toBe(command))

test('only the lifetimes that the account may choose are offered', () => {
  const offered = (limits: object) =>
    getTokenLifetimes({ ...REGISTRY_DEFAULT_LIMITS, ...limits }).map(({ label }) => label)
  expect(offered({ max_token_lifetime_days: '30' })).toEqual(['7 дней', '30 дней', 'Указать свой срок'])
  expect(offered({ never_expires_allowed: true }).slice(-3)).toEqual(['1 год', 'Бессрочно', 'Указать свой срок'])
})

test('a device whose clock is ahead still gets the longest lifetime', () => {
  vi.setSystemTime('2030-01-01T00:05:00.000Z')
  const limits = { ...REGISTRY_DEFAULT_LIMITS, max_token_lifetime_days: '30' }
  expect(expiryOf(30, '', limits).expires_at! <= '2030-01-31T00:00:00.000Z').toBe(true)
  expect(expiryOf(7, '', limits).expires_at).toBe('2030-01-08T00:05:00.000Z')
})

test('a last day must exist, and lasts to its end', () => {
  expect(parseLastDay('01.03.2026')).toEqual(new Date('2026-03-01T20:59:59Z'))
  for (const text of ['29.02.2027', '01.13.2027', '01.03.27', '01.03', ''])
    expect(parseLastDay(text), text).toBeUndefined()
})

test.each([
  ['', '', 'Срок действия'],
  ['2030-01-09T00:00:00.000Z', '', 'Срок действия'],
  ['2030-01-02T06:00:00.000Z', 'text-warning', 'через 2 дня'],
  ['2029-12-31T23:59:00.000Z', 'text-error', 'истёк'],
])('an active token that expires at "%s"', (expires_at, color, hint) => {
  vi.setSystemTime('2030-01-01T00:00:00.000Z')
  expect(describeExpiry({ id: '1', name: 'a', status: 'ACTIVE', expires_at })).toMatchObject({
    color,
    hint: expect.stringContaining(hint),
  })
})

test.each([
  ['TOKEN_NOT_FOUND', false],
  ['REPOSITORY_NOT_FOUND', false],
  ['REGISTRY_BLOCKED', undefined],
])('a removal that is refused with %s', async (code, outcome) => {
  const texts = { removed: 'removed', gone: 'gone', failed: 'failed' }
  const removal = tellRemoval(Promise.reject(new RefusalError({ code })), texts)
  await (outcome === undefined ? expect(removal).rejects.toThrow('failed') : expect(removal).resolves.toBe(outcome))
})
