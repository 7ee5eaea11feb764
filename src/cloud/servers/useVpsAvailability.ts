/*
 * Turns a server's status and flags, and whether the customer is blocked, into yes-or-no answers
 * for the screens. `availabilityOf` works them all out in one plain function, and
 * `useVpsAvailability` gives each its own computed over that shared result. They follow both the
 * server and the customer.
 */
import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import type { VpsInfo, VpsStatus } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { isOs } from './marketplace/software'

function availabilityOf(server: Partial<VpsInfo> | undefined, isCustomerBlocked: boolean) {
  const { status, software, manage_enabled, migrating, restoring, unblocking, host_unavailable, archived } =
    server ?? {}
  const is = (...statuses: VpsStatus[]) => !!status && statuses.includes(status)

  const softwareIsInstalling = software?.status === 'PENDING' || software?.status === 'INSTALLING'
  // A server whose `manage_enabled` is absent counts as out of reach.
  const isReachable = !!manage_enabled && !migrating && !host_unavailable
  const runsFreely = is('RUNNING') && isReachable && !restoring && !unblocking && !softwareIsInstalling
  const startIsAvailable = is('STOPPED') && isReachable && !unblocking
  // A server with no status passes as well; only a missing one, or one in these two states, is
  // refused.
  const sshIsAvailable = !!server && !is('CREATING', 'STOPPED')
  // While switching, a reachable server can be restarted but not stopped, since stopping needs
  // RUNNING.
  const isSwitching = is('STARTING', 'STOPPING', 'RESTARTING')
  const isBusy = isSwitching || is('CREATING', 'REINSTALLING', 'RECONFIGURING')
  // A STOPPED server isn't busy, so its settings can be changed.
  const settingsIsAvailable = !!manage_enabled && !migrating && !restoring && !isBusy

  return {
    softwareIsInstalling,
    softwareIsInstalled: software?.status === 'INSTALLED',
    softwareIsUserImage: software?.name === 'userimage',
    softwareIsOs: isOs(software),
    /** An archived server is started by `unarchive`. */
    startIsAvailable,
    restartIsAvailable: runsFreely || (isSwitching && isReachable),
    stopIsAvailable: runsFreely,
    rescueIsAvailable: runsFreely || (startIsAvailable && !archived),
    sshIsAvailable,
    fileManageIsAvailable: sshIsAvailable && !host_unavailable && !archived,
    createImageIsAvailable: !isCustomerBlocked && !archived && is('RUNNING', 'STOPPED'),
    settingsIsAvailable,
    networkDriveIsAvailable: settingsIsAvailable,
    hasExternalIpv4: !!server?.additional_ip_address?.some((address) => address.includes('.')),
  }
}
type Flag = keyof ReturnType<typeof availabilityOf>

/** Which actions a server allows. Screens ask here instead of looking at statuses, so all offer the same. */
export function useVpsAvailability(server: MaybeRefOrGetter<Partial<VpsInfo> | null | undefined>) {
  const customerStore = useCustomerStore()
  const flags = computed(() => availabilityOf(toValue(server) ?? undefined, customerStore.customer.isBlocked()))
  // This call serves only to learn the names. The keys must therefore be the same for every
  // server: one added under a condition could be missing here.
  const names = Object.keys(availabilityOf(undefined, false)) as Flag[]
  const entries = names.map((name) => [name, computed(() => flags.value[name])])
  return Object.fromEntries(entries) as Record<Flag, ComputedRef<boolean>>
}
