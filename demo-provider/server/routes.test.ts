import { expect, test } from 'vitest'
import type { Endpoints, ServiceClass } from '@/service-definitions/defineService'
import { targetOf } from './implement'
import { findRoute } from './routes'

const modules = import.meta.glob<Record<string, unknown>>(['../../src/service-definitions/*.ts', '!**/*.test.ts'], {
  eager: true,
})
const isService = (value: unknown): value is ServiceClass<Endpoints> =>
  typeof value === 'function' && 'serviceName' in value

// The panel asks the public web site for one page only, and the past campaigns for nothing.
const unasked = /^zorun\.(website|promo\.v1\.(ny2018|ny2019|ny2020|ny2023|poll|zorun12))\./
const services = Object.values(modules)
  .flatMap(Object.values)
  .filter((value) => isService(value) && !unasked.test(value.serviceName)) as ServiceClass<Endpoints>[]

test('every declared method reaches its own answer', () => {
  const astray = services.flatMap(({ serviceName, endpoints }) =>
    Object.entries(endpoints).flatMap(([name, { method, path }]) => {
      const target = targetOf(new URL(path.replaceAll(/\{\w+\}/g, 'some-value'), 'http://localhost'))
      const found = findRoute(method, target)?.name
      return found === `${serviceName}.${name}` ? [] : [`${serviceName}.${name}: ${found ?? 'no answer'}`]
    }),
  )
  expect(services.length).toBeGreaterThan(20)
  expect(astray).toEqual([])
})
