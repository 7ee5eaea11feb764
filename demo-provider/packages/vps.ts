/** Virtual servers: the management service. */
import { ManageServiceHttpClient, type DomainError, type VpsInfo } from '@/service-definitions/vps.v1'
import { findByName, registrationOf } from '../account/domains/records'
import { isBlocked, isValidName, removeFrom, slugOf } from '../cloud/account'
import { findNetwork, spareAddresses } from '../cloud/addresses'
import { drivesOf, unmount } from '../cloud/drives'
import { hasIpv4 } from '../cloud/installation'
import { listOf } from '../cloud/listLanguage'
import { findProject } from '../cloud/projects'
import { setPinned } from '../cloud/ranks'
import { announceServer, cancelJob, isDisabled, refuseAction, transition } from '../cloud/serverJobs'
import {
  addressesInUse,
  addressesOf,
  addressLimit,
  findSpare,
  freePrivateAddress,
  giveAddress,
  holderOf,
  refuseAddressRemoval,
  refusePrivateAddress,
  takeAddress,
} from '../cloud/serverNetwork'
import { createServer, reinstall, reserveSubdomain, resize } from '../cloud/serverOrders'
import { hasSilentAgent, isExportingImage, serverFields, serverOr404, servers, technicalDomain } from '../cloud/servers'
import { snapshots } from '../cloud/snapshots'
import { configurationGroups, configurations, regions } from '../cloud/tariffs'
import { day } from '../server/dates'
import { implement, refuse, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'

/**
 * Sent back by changeSshAccess when the agent in the server doesn't answer.
 */
const fileManagerKey =
  'ssh-ed25519 AAAAC3NzaC1lZDI1NTE5AAAAIExampleExampleExampleExampleExampleExample fm@zorun.example'

/** A handler for the server that the request names. */
const onServer =
  <Request extends { id: string }, Reply>(handle: (world: World, server: VpsInfo, request: Request) => Reply) =>
  (request: Request, world: World, call: Call) =>
    handle(world, serverOr404(world, request.id, call), request)

/**
 * Writes into the stored server, then announces it, in this order so that the announcement finds
 * the new values. Without a change it only announces, for callers that have already altered the
 * server themselves. The reply holds the stored object, not a copy.
 */
function changed(world: World, server: VpsInfo, change: Partial<VpsInfo> = {}) {
  Object.assign(server, change)
  announceServer(world, server)
  return { vps: server }
}

/**
 * A plain restart takes the present rescue mode as default and so keeps it; startRescue passes
 * true and stopRescue false. The new mode is handed to transition as its result instead of being
 * written at once, so the server doesn't claim it while the request is still being answered.
 */
const restart = (world: World, server: VpsInfo, rescue_mode = server.rescue_mode) =>
  transition(world, server, 'RESTARTING', 'RUNNING', { result: () => void (server.rescue_mode = rescue_mode) })

function domainError(world: World, fqdn: string): DomainError | undefined {
  // Names under the provider's own technical domain skip the checks below.
  if (fqdn.endsWith(technicalDomain)) return undefined
  // The shortest name of the account that it ends with: a subdomain shares the fate of its domain.
  const names = fqdn.split('.').map((_, start, labels) => labels.slice(start).join('.'))
  const domain = names.map((name) => findByName(world, name)).findLast(Boolean)
  // A name outside the account gets an empty record, so registered is undefined and the next line
  // answers for it.
  const { registered, our_ns, is_our, date_register = '' } = domain ? registrationOf(world, domain) : {}
  if (!registered) return 'DOMAIN_NOT_REGISTERED'
  // Name servers matter once the domain is registered, and its age only once they are right; the
  // first obstacle is the one reported.
  if (!our_ns) return is_our ? 'WRONG_NS_RECORD' : 'DOMAIN_NOT_DELEGATED'
  // Compares text, so both sides must have the same form with the year first.
  return date_register >= day(-2) ? 'DOMAIN_IS_NEW' : undefined
}

export default implement(ManageServiceHttpClient, {
  getList(request, world, call) {
    // The page of items and the total are separate: total_count tells how many servers there are
    // beyond the page returned.
    const { items, total } = listOf(servers(world), request, serverFields, call)
    return { vps: items, total_count: total }
  },
  getInfo: onServer((_, server) => ({ vps: server })),
  getRegionList: () => ({ regions }),
  getAvailableConfiguration: () => ({ configurations, configuration_groups: configurationGroups }),
  reserveVpsSubdomain: (_, world) => ({ vps_subdomain: reserveSubdomain(world) }),
  checkSoftwareRequirements({ info }, world) {
    // Takes the first value among the variables as the domain, whatever its key is called, and
    // ignores the rest.
    const domain_error = domainError(world, Object.values(info.variable ?? {})[0] ?? '')
    return domain_error ? { error: { domain_error } } : {}
  },

  createVps: createServer,
  reinstall: onServer(reinstall),
  changeConfiguration: (request, world, call) => resize(world, serverOr404(world, request.id, call), request),
  removeVps: onServer((world, server, { ip_action }) => {
    // The refusals come before the first change, so a refused removal leaves addresses, drives and
    // snapshots as they were.
    const refused = refuseAction(world, server)
    if (refused) return refused
    if (isExportingImage(server)) return refuse('IMAGE_EXPORT_IN_PROGRESS')
    // Addresses are kept for the account only on RELEASE; otherwise nothing goes to the spare
    // ones.
    const kept = ip_action === 'RELEASE' ? addressesOf(server) : []
    // The limit matters only if something is kept. With a limit of 10, a release at 10 addresses
    // in use is refused, while a removal without release goes through.
    if (kept.length && addressesInUse(world) >= addressLimit(world)) return refuse('IP_LIMIT_EXCEEDED')
    // Copies are pushed, with the server reference cleared, so the address records of the removed
    // server stay unaltered for the reply.
    spareAddresses(world).push(...kept.map((address) => ({ ...address, vps_id: '' })))
    // Drives outlive the server: they are unmounted, not deleted.
    for (const drive of drivesOf(world, server)) unmount(world, drive)
    // Snapshots outlive it too and keep its id, with a mark that the server is gone.
    for (const snapshot of snapshots(world)) if (snapshot.vps_id === server.id) snapshot.vps_exists = false
    // A transition still under way must not go on to change a server that has left the list.
    cancelJob(server)
    removeFrom(servers(world), server)
    // Goes out after the removal, under its own event name. The object itself is still whole, so
    // the event and the reply can both use it.
    announceServer(world, server, 'vps.remove')
    return { vps: server }
  }),

  startVps: onServer(
    (world, server) =>
      refuseAction(world, server, server.archived ? [] : ['STOPPED']) ??
      transition(world, server, 'STARTING', 'RUNNING'),
  ),
  stopVps: onServer(
    (world, server, { force }) =>
      refuseAction(world, server, ['RUNNING']) ??
      transition(world, server, 'STOPPING', 'STOPPED', { ms: force ? 5_000 : 8_000 }),
  ),
  rebootVps: onServer((world, server) => refuseAction(world, server, ['RUNNING']) ?? restart(world, server)),
  resetVps: onServer(
    (world, server) =>
      refuseAction(world, server, ['RUNNING', 'STARTING', 'STOPPING', 'RESTARTING']) ?? restart(world, server),
  ),
  startRescue: onServer(
    (world, server) => refuseAction(world, server, server.archived ? [] : undefined) ?? restart(world, server, true),
  ),
  stopRescue: onServer(
    (world, server) =>
      refuseAction(world, server, server.rescue_mode ? undefined : []) ?? restart(world, server, false),
  ),
  unarchive: onServer((world, server) => {
    // The list names the states from which the action may start: an archived server has to be
    // stopped, and one that isn't archived is offered no state at all.
    const refused = refuseAction(world, server, server.archived ? ['STOPPED'] : [])
    if (refused) return refused
    // Set at once so that the wait of 15 seconds is visible. The result callback below clears it
    // together with the archive mark, which therefore stays on until the server runs.
    server.unarchiving = true
    const result = () => void (server.archived = server.unarchiving = false)
    return transition(world, server, 'STARTING', 'RUNNING', { ms: 15_000, result })
  }),
  resetPassword: onServer((world, server) => {
    const refused = refuseAction(world, server)
    // The password mark is set and announced right away by the next line; the event about the
    // changed password follows after 5 seconds. A refusal skips both.
    if (!refused) startJob(world, 5_000, () => announceServer(world, server, 'vps.password.change'))
    return refused ?? changed(world, server, { has_password: true })
  }),

  updateInfo: onServer((world, server, { display_name, description }) => {
    if (isDisabled(world, server)) return refuse('SERVICE_DISABLED')
    if (!isValidName(display_name)) return refuse('INVALID_DISPLAY_NAME')
    // The server is left out of the comparison so that its own present slug doesn't count as taken
    // when the name stays the same.
    const others = servers(world).filter((other) => other !== server)
    return changed(world, server, { display_name, description, slug: slugOf(display_name, others) })
  }),
  changePinned: onServer((world, server, { ui_pinned, after_rank }) => {
    // Writes the rank into the server itself, so changed is called without a change, just to
    // announce it.
    setPinned(server, ui_pinned, after_rank)
    return changed(world, server)
  }),
  bindProject: onServer((world, server, { project_id }) => {
    // Asks about the account as a whole, not about this server as its neighbours do with
    // isDisabled.
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    return findProject(world, project_id) ? changed(world, server, { project_id }) : refuse('PROJECT_NOT_FOUND')
  }),

  changeSshAccess: onServer((world, server, { zorun_ssh_access_allowed }) => {
    if (isDisabled(world, server)) return refuse('SERVICE_DISABLED')
    // Must come before the question about the agent: the permission is stored and announced even
    // if the reply is an error, and that error carries the key needed to finish by hand.
    const reply = changed(world, server, { zorun_ssh_access_allowed })
    return hasSilentAgent(server) ? { error: { code: 'GUEST_OS_ERROR' as const, extra: fileManagerKey } } : reply
  }),
  getFileManagerSettings: onServer((_, server) => {
    // The assertion on the address in the credentials rests on this test. Missing IPv4 is reported
    // before missing permission, as the permission alone would not help.
    if (!hasIpv4(server)) return refuse('SSH_ACCESS_REQUIRES_PUBLIC_IP_ADDRESS')
    if (!server.zorun_ssh_access_allowed) return refuse('SSH_ACCESS_NOT_ALLOWED')
    return {
      credentials: { type: 'sftp', path: '/', host: server.ip_address!, connection_id: server.id, user: 'root' },
    }
  }),

  // Where the agent inside is silent, the change is made all the same and the customer finishes it by hand.
  attachIpAddress: onServer((world, server, { ip_address }) => {
    // Looked up first but judged second: a disabled server is reported before an address that
    // isn't owned.
    const spare = findSpare(world, ip_address)
    if (isDisabled(world, server)) return refuse('SERVICE_DISABLED')
    if (!spare) return refuse('ADDRESS_NOT_OWNED')
    // Addresses belong to a region and can't follow the customer to a server elsewhere.
    if (spare.region !== server.region) return refuse('REGION_MISMATCH')
    giveAddress(world, server, spare.ip)
    const reply = changed(world, server)
    return hasSilentAgent(server) ? refuse('GUEST_OS_ADD_IP_ADDRESS_FAILED') : reply
  }),
  detachIpAddress({ ip_address }, world, call) {
    // The request names an address and no server, so the server is found through it. The code
    // below relies on call.fail not returning.
    const server = holderOf(world, ip_address) ?? call.fail(404)
    // Only a list of exactly one address is stopped here; a server without a list goes on to the
    // general check in the next line.
    if (server.additional_ip_address?.length === 1) return refuse('CANNOT_DETACH_LAST_IP_ADDRESS')
    const code = refuseAddressRemoval(server, ip_address)
    if (code) return refuse(code)
    // The address moves from the server to the spare ones in one step. It keeps the region, which
    // attachIpAddress compares when the address is given out again.
    spareAddresses(world).push({ ip: takeAddress(server, ip_address), vps_id: '', region: server.region })
    const reply = changed(world, server)
    return hasSilentAgent(server) ? refuse('GUEST_OS_REMOVE_IP_ADDRESS_FAILED') : reply
  },
  attachToPrivateNetwork({ id, network_id, address }, world, call) {
    const server = serverOr404(world, id, call)
    const network = findNetwork(world, network_id) ?? call.fail(404)
    // An address chosen by the customer comes first; otherwise a free one is picked. Both pass the
    // same check below.
    const ip = address || freePrivateAddress(world, network)
    if (!ip) return refuse('NO_AVAILABLE_ADDRESSES')
    // A network in another region is answered as an unavailable address, without asking about the
    // address itself.
    const code = network.region === server.region ? refusePrivateAddress(world, network, ip) : 'ADDRESS_UNAVAILABLE'
    if (code) return refuse(code)
    // Builds a new list around the old one, starting from an empty one if the server had no
    // private network yet.
    changed(world, server, { private_network: [...(server.private_network ?? []), { network, ip: [ip] }] })
    return hasSilentAgent(server) ? refuse('GUEST_OS_ERROR') : {}
  },
  detachFromPrivateNetwork: onServer((world, server, { network_id }) => {
    // An unknown network leaves the list with the same entries, and the request still succeeds. A
    // server without a list keeps undefined.
    const private_network = server.private_network?.filter(({ network }) => network.id !== network_id)
    const reply = changed(world, server, { private_network })
    return hasSilentAgent(server) ? refuse('GUEST_OS_ERROR') : reply
  }),
})
