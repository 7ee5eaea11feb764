import { expect, it } from 'vitest'
import { findRouteRefusal, isFeatureEnabled } from './features'

it('opens a feature to developers alone', () => {
  expect(isFeatureEnabled('payhistory')).toBe(false)
  expect(isFeatureEnabled('payhistory', true)).toBe(true)
  expect(isFeatureEnabled('cloudservices/redis')).toBe(true)
  expect(isFeatureEnabled('esia', true)).toBe(false)
})

it.each([
  ['/settings/security/api', 'api-access'],
  ['/settings/security', undefined],
  ['/domains/esia/step', 'esia'],
  ['/domains/callback/esia', 'esia'],
  ['/domains/esiax', undefined],
  ['/LOG/FTP', undefined],
  ['/pay/history', 'pay-tabs'],
])('%s is closed by %s', (path, feature) => expect(findRouteRefusal(path, true)?.feature).toBe(feature))
