/** Every answer of every package. */
import type { Route } from './implement'

const packages = import.meta.glob<{ default: Route[] }>('../packages/*.ts', { eager: true })

// Longer patterns first: "/v1/2fa/methods/current" must win over "/v1/2fa/methods/{name}".
const fixedLength = ({ pattern }: Route) => pattern.source.replace(/\(\?<.*?\)/g, '').length
const routes = Object.values(packages)
  .flatMap((module) => module.default)
  .sort((a, b) => fixedLength(b) - fixedLength(a))

/** `target`: a path, or "/main?get_customer" for a method of the older panel. */
export const findRoute = (method: string | undefined, target: string) =>
  routes.find((route) => route.method === method && route.pattern.test(target))
