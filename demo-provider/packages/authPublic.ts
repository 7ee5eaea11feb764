/*
 * Signs a user in by passkey: one call hands out the request options, the next checks the answer
 * and trades it for a token. Account refusals come before any token.
 */
import { PasskeyServiceHttpClient } from '@/service-definitions/authPublic.v1'
import { noteAttempt } from '../account/access'
import { refusesAddress } from '../account/ipAccess'
import { implementOpen } from '../server/implement'
import { issueToken } from '../server/sessions'
import { isAnswer, ownerOfPasskey, requestOptions } from '../account/webauthn'

export default implementOpen(PasskeyServiceHttpClient, {
  startAuthentication: (_, __, call) => requestOptions(call),

  finishAuthentication({ session_id, authentication_response: answer }, _, call) {
    // The owner is looked up only once isAnswer accepts the reply; a failed check and an unknown
    // passkey give the same code.
    const world = isAnswer(session_id, answer, call) && ownerOfPasskey(answer.id)
    if (!world) return { error: { code: 'INCORRECT_PASSKEY' } }
    if (refusesAddress(world)) return { error: { code: 'IP_BLOCKED' } }
    if (world.kind === 'maintenance') return { error: { code: 'ACCOUNT_ON_MAINTENANCE' } }
    if (world.kind === 'deleted') return { error: { code: 'ACCOUNT_DELETED' } }
    noteAttempt(world, 'OK')
    return { token: issueToken(world.login) }
  },
})
