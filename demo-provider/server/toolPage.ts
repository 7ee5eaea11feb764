import type { Call } from './implement'

/** Stands in for an outside tool: tells which fields it has received, never their values. */
export const toolPage = (title: string) => (_fields: unknown, _world: unknown, call: Call) => {
  const names = [...call.query.keys(), ...new URLSearchParams(call.raw.toString()).keys()]
  const items = names.map((name) => `<li>${name.replace(/[^\w[\]]/g, '')}`)
  call.setHeader('content-type', 'text/html; charset=utf-8')
  return `<!doctype html><title>${title}</title><h1>${title}</h1><ul>${items.join('')}</ul>`
}
