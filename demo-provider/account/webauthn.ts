/** Passkeys, checked as far as the panel's own behaviour depends on it: challenge, origin and a known key. */
import { randomBytes, randomUUID } from 'node:crypto'
import type {
  AuthenticationResponseJSON,
  PublicKeyCredentialCreationOptionsJSON,
  PublicKeyCredentialRequestOptionsJSON,
  RegistrationResponseJSON,
} from '@simplewebauthn/browser'
import type { Passkey } from '@/service-definitions/authProtected.v1'
import type { Call } from '../server/implement'
import { allWorlds, worldState, type World } from '../server/world'

/** The passkeys of an account; `id` is the credential's own. */
export const passkeys = worldState<Passkey[]>(() => [])

/** Open ceremonies by session id. */
const challenges = new Map<string, string>()

function startCeremony() {
  const session_id = randomUUID()
  const challenge = randomBytes(32).toString('base64url')
  challenges.set(session_id, challenge)
  return { session_id, challenge }
}

const hostOf = (call: Call) => String(call.headers.host ?? 'localhost')
const rpIdOf = (call: Call) => hostOf(call).replace(/:\d+$/, '')

const descriptors = (world: World) => passkeys(world).map(({ id }) => ({ id, type: 'public-key' as const }))

export function creationOptions(world: World, call: Call) {
  const { session_id, challenge } = startCeremony()
  const creation_options: PublicKeyCredentialCreationOptionsJSON = {
    challenge,
    rp: { id: rpIdOf(call), name: 'Zorun' },
    user: { id: Buffer.from(String(world.id)).toString('base64url'), name: world.login, displayName: world.login },
    pubKeyCredParams: [
      { alg: -7, type: 'public-key' },
      { alg: -257, type: 'public-key' },
    ],
    excludeCredentials: descriptors(world),
    // The sign-in asks for no login, so the key has to be found by itself.
    authenticatorSelection: { residentKey: 'required', requireResidentKey: true, userVerification: 'preferred' },
    timeout: 60_000,
  }
  return { session_id, creation_options }
}

/** Without a world: any key of this provider will do. */
export function requestOptions(call: Call, world?: World) {
  const { session_id, challenge } = startCeremony()
  const request_options: PublicKeyCredentialRequestOptionsJSON = {
    challenge,
    rpId: rpIdOf(call),
    allowCredentials: world ? descriptors(world) : [],
    userVerification: 'preferred',
    timeout: 60_000,
  }
  return { session_id, request_options }
}

/** Whether the answer belongs to the ceremony of this session, which ends here. */
export function isAnswer(
  sessionId: string,
  answer: RegistrationResponseJSON | AuthenticationResponseJSON | undefined,
  call: Call,
) {
  const challenge = challenges.get(sessionId)
  challenges.delete(sessionId)
  if (!challenge || !answer) return false
  const client = JSON.parse(Buffer.from(answer.response.clientDataJSON, 'base64url').toString()) as {
    challenge?: string
    origin?: string
  }
  return client.challenge === challenge && client.origin?.replace(/^https?:\/\//, '') === hostOf(call)
}

export const ownerOfPasskey = (id: string) => allWorlds().find((world) => passkeys(world).some((key) => key.id === id))
