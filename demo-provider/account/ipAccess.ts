/** The addresses from which a customer may sign in. */
import type { AccessMode, IpAccessEntry } from '@/service-definitions/customerProtected.v1'
import { day } from '../server/dates'
import { worldState, type World } from '../server/world'
import { noteAttempt } from './access'
import { customer } from './customer'

export const ipAccess = worldState(() => ({
  mode: 'ACCESS_MODE_BLOCK_LIST' as AccessMode,
  allowed: [{ ip: '203.0.113.24', date_created: `${day(-90)} 10:15:00` }] as IpAccessEntry[],
  blocked: [] as IpAccessEntry[],
}))

/** Whether a sign-in fails for its address; the journal then has it. */
export function refusesAddress(world: World) {
  const { mode, allowed, blocked } = ipAccess(world)
  const isOwn = ({ ip }: IpAccessEntry) => ip === customer(world).clientIp
  const isKeptOut = mode === 'ACCESS_MODE_BLOCK_LIST' ? blocked.some(isOwn) : !allowed.some(isOwn)
  const isRefused = isKeptOut || world.kind === 'banned'
  if (isRefused) noteAttempt(world, 'FAIL_IP_LIST')
  return isRefused
}
