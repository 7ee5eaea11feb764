/*
 * Checks which features are open by name, with and without the second argument, and which feature
 * closes a route.
 */
import { expect, it, vi } from 'vitest'
import { findRouteRefusal, isFeatureEnabled } from './features'

it('opens a feature to developers alone', () => {
  expect(isFeatureEnabled('payhistory')).toBe(false)
  expect(isFeatureEnabled('payhistory', true)).toBe(true)
  expect(isFeatureEnabled('cloudservices/redis')).toBe(true)
  expect(isFeatureEnabled('esia', true)).toBe(false)
})

it('lets a deployment add names and take them away', async () => {
  // The settings are mocked before a fresh import, since a module already loaded would keep the
  // old ones. Where a name is listed both ways, the later entry wins: `cms` ends open, `appzi`
  // closed.
  vi.resetModules()
  vi.doMock('@/config', () => ({ settings: { features: ['esia', '-ftp', '-cms', 'cms', 'appzi', '-appzi'] } }))
  const deployed = await import('./features')
  const names = ['esia', 'ftp', 'cms', 'appzi', 'dns']
  expect(names.filter((name) => deployed.isFeatureEnabled(name))).toEqual(['esia', 'cms', 'dns'])
  vi.doUnmock('@/config')
})

// `esia` closes a path as a whole segment, so `esiax` stays open.
it.each([
  ['/settings/security/api', 'api-access'],
  ['/settings/security', undefined],
  ['/domains/esia/step', 'esia'],
  ['/domains/callback/esia', 'esia'],
  ['/domains/esiax', undefined],
  ['/LOG/FTP', undefined],
  ['/pay/history', 'pay-tabs'],
])('%s is closed by %s', (path, feature) => expect(findRouteRefusal(path, true)?.feature).toBe(feature))
