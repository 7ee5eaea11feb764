/** Changes of an account's security need a fresh confirmation: it is asked for by refusing the change first. */
import type { VerificationRefusal } from '@/service-definitions/authProtected.v1'
import { access } from './access'
import { passkeys } from './webauthn'
import { worldState, type World } from '../server/world'

const confirmed = worldState(() => ({ at: 0 }))
const lifetime = 300_000

export const confirm = (world: World) => void (confirmed(world).at = Date.now())

/** The refusal that names the accepted ways; nothing when the customer has confirmed a moment ago. */
export function unconfirmed(world: World): { error: VerificationRefusal<'AUTH_VERIFICATION_REQUIRED'> } | undefined {
  if (confirmed(world).at + lifetime > Date.now()) return undefined
  const { secondFactor } = access(world)
  const name = [secondFactor ? `2fa_${secondFactor}` : 'password', ...(passkeys(world).length ? ['passkey'] : [])]
  return { error: { code: 'AUTH_VERIFICATION_REQUIRED', auth_verification_required_name: { name } } }
}
