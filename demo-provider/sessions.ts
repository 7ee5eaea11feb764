/** Session tokens. They are only as real as the panel needs: it decodes the payload and never checks the signature. */
import { randomUUID } from 'node:crypto'

/** Kept on the process: a change of these files must sign nobody out. */
const held = globalThis as { demoProviderTokens?: Map<string, string> }
const tokens = (held.demoProviderTokens ??= new Map())

const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url')

export function issueToken(login: string, claims: object = {}) {
  const token = [encode({ alg: 'none', typ: 'JWT' }), encode({ login, jti: randomUUID(), ...claims }), 'demo'].join('.')
  tokens.set(token, login)
  return token
}

export const loginOfToken = (token: string): string | undefined => tokens.get(token)
export const revokeToken = (token: string) => tokens.delete(token)

export function revokeTokensOf(login: string) {
  for (const [token, owner] of tokens) if (owner === login) tokens.delete(token)
}
