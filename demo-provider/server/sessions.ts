/** Session tokens. They are only as real as the panel needs: it decodes the payload and never checks the signature. */
import { randomUUID } from 'node:crypto'

export interface Session {
  /** Whose account is open. */
  login: string
  /** Who signed in: an account switch changes `login` alone. */
  signedInAs: string
  /** Set once a fresh token has taken over. */
  replacedAt?: number
}

/** Kept on the process: a change of these files must sign nobody out. */
const held = globalThis as { demoProviderSessions?: Map<string, Session> }
const sessions = (held.demoProviderSessions ??= new Map())

/** Requests that were on their way while the token was being replaced still get their answers. */
const graceMs = 60_000

const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url')

export function issueToken(
  login: string,
  { signedInAs = login, ...claims }: { signedInAs?: string; employeeId?: string } = {},
) {
  const token = [
    encode({ alg: 'none', typ: 'JWT' }),
    encode({ login, customerLogin: login, jti: randomUUID(), ...claims }),
    'demo',
  ].join('.')
  sessions.set(token, { login, signedInAs })
  return token
}

export function sessionOf(token: string): Session | undefined {
  const session = sessions.get(token)
  return session?.replacedAt && session.replacedAt + graceMs < Date.now() ? undefined : session
}

/** A fresh token for the same session; nothing when another one has already replaced it. */
export function replaceToken(token: string) {
  const session = sessions.get(token)
  if (!session || session.replacedAt) return undefined
  session.replacedAt = Date.now()
  return issueToken(session.login, { signedInAs: session.signedInAs })
}

export const revokeToken = (token: string) => sessions.delete(token)

export function revokeTokensOf(login: string) {
  for (const [token, session] of sessions)
    if (session.login === login || session.signedInAs === login) sessions.delete(token)
}
