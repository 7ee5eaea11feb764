/** The orders that cost money or a disk: a new server, other software, another size. */
import type {
  ConfigurationParams,
  CreateVpsCode,
  CreateVpsRequest,
  CreateVpsResponse,
  InstallRefusal,
  ReinstallRequest,
  SoftwareLicense,
  VpsConfiguration,
  VpsInfo,
} from '@/service-definitions/vps.v1'
import { customer, money } from '../account/customer'
import { nextId, worldState, type World } from '../server/world'
import { canAfford, isBlocked, isValidName, kopecks, now, pricesOf, slugOf } from './account'
import { findNetwork, newAddress } from './addresses'
import { findDrive, mount } from './drives'
import { findImage, needOf } from './images'
import { domainOf, hasIpv4, installed, refuseAccess, refuseSoftware } from './installation'
import { findProject, projectIds } from './projects'
import { setPinned } from './ranks'
import { refuseAction, setUp, transition } from './serverJobs'
import { addressPrice, findSpare, giveAddress, refusePrivateAddress } from './serverNetwork'
import { newServer, servers, sshKeys, technicalDomain } from './servers'
import { findSnapshot } from './snapshots'
import { findSoftware, userImage } from './software'
import { adjust, configurations, configuratorSettings, customConfiguration, isEnough, regions } from './tariffs'
import { refuse } from '../server/implement'

/**
 * An object and not a bare string, so that reserveSubdomain can write the new name into the
 * world's state.
 */
const reserved = worldState(() => ({ name: '' }))
/** The same name until a server has taken it. */
export function reserveSubdomain(world: World) {
  const held = reserved(world)
  // Asking again gives the same name as long as no server has it as its software_domain. The empty
  // name at the start counts as not yet reserved.
  if (!held.name || servers(world).some((server) => server.software_domain === held.name))
    held.name = `site${nextId()}.${technicalDomain}`
  return held.name
}

type Choice = { configuration_id?: string; configuration_params?: ConfigurationParams }
/**
 * Parameters win over an id. Without them the id must exist in that very region; with them, the
 * wish must hold up against what adjust makes of it. Undefined means that there is no such
 * configuration, and the callers turn it into their own refusal.
 */
function chosenConfiguration({ configuration_id, configuration_params: params }: Choice, region?: string) {
  if (!params) return configurations.find((other) => other.id === configuration_id && other.region === region)
  return isEnough(params, adjust(params, configuratorSettings())) ? customConfiguration(params, region) : undefined
}

/**
 * Unknown ids are dropped without an error, and the keys come in the world's order, not in that of
 * the request.
 */
const keysOf = (world: World, ids: number[] = []) => sshKeys(world).filter(({ id }) => ids.includes(id))

type Refused = InstallRefusal<CreateVpsCode> | undefined

/**
 * Only checks, and stops at the first choice that fails. A newly allocated address passes, as
 * there is nothing to compare it with. For an existing one, findSpare must find it in the order's
 * region; an address held by a server isn't spare and is refused as not owned.
 */
function refuseNetwork(world: World, { network_interfaces = [], region }: CreateVpsRequest): Refused {
  for (const choice of network_interfaces) {
    if ('private' in choice) {
      const network = findNetwork(world, choice.private.network_id)
      if (!network) return { code: 'INVALID_PRIVATE_NETWORK_CONFIGURATION' }
      if (network.region !== region) return { code: 'ADDRESS_SUBNET_MISMATCH' }
      const code = refusePrivateAddress(world, network, choice.private.specific.address)
      if (code) return { code }
    } else if ('existing' in choice.public && findSpare(world, choice.public.existing.address)?.region !== region)
      return { code: 'ADDRESS_NOT_OWNED' }
  }
}

/**
 * An image goes before a snapshot, and a snapshot before software: only the first one present is
 * checked. The chosen configuration must have room for what the source needs.
 */
function refuseSource(world: World, order: CreateVpsRequest, configuration: VpsConfiguration): Refused {
  if (order.image_id) {
    const image = findImage(world, order.image_id)
    if (image?.status !== 'CREATED') return { code: 'INVALID_PARAMS' }
    if (image.region !== order.region) return { code: 'IMAGE_REGION_MISMATCH' }
    return isEnough(configuration, needOf(image)) ? undefined : { code: 'NOT_ENOUGH_SPACE' }
  }
  if (order.snapshot_id) {
    const snapshot = findSnapshot(world, order.snapshot_id)
    if (snapshot?.status !== 'DONE') return { code: 'SNAPSHOT_NOT_DONE' }
    return isEnough(configuration, snapshot.configuration) ? undefined : { code: 'SNAPSHOT_NOT_ENOUGH_CONFIGURATION' }
  }
  const hasIpv4 = (order.network_interfaces ?? []).some(
    (choice) =>
      'public' in choice &&
      ('existing' in choice.public
        ? choice.public.existing.address.includes('.')
        : choice.public.allocate_new.address_family !== 'IP_V6'),
  )
  return refuseSoftware(findSoftware(order.software?.id), order.software?.variable, { configuration, hasIpv4 })
}

type Licensed = Pick<CreateVpsRequest, 'license_id' | 'software'>
/**
 * Searches only the licences of the ordered software, so an id that belongs to other software
 * gives undefined, which the charges below treat as no licence.
 */
const licenceOf = ({ license_id, software }: Licensed) =>
  findSoftware(software?.id)?.license?.find(({ id }) => id === license_id)

/** A licence that is paid by the month is charged at once. */
export function payMonth(world: World, licence?: SoftwareLicense) {
  // With no licence, or one billed by the hour or day, the amount is 0 and the balance is merely
  // rounded again.
  money(world).balance = kopecks(money(world).balance - (licence?.billing?.monthly?.price_month ?? 0))
}

/** Refuses an order without money: the balance must hold the whole month of a monthly licence, else one day. */
function refuseFunds(
  world: World,
  order: Licensed & Pick<CreateVpsRequest, 'network_interfaces'>,
  serverDay = 0,
): InstallRefusal<'INSUFFICIENT_FUNDS'> | undefined {
  const { network_interfaces = [] } = order
  const license = licenceOf(order)
  const charge = license?.billing?.monthly?.price_month
  // Only new addresses other than IPv6 cost money here; spare ones that the order takes over add
  // nothing.
  const newAddresses = network_interfaces.filter(
    (choice) =>
      'public' in choice && 'allocate_new' in choice.public && choice.public.allocate_new.address_family !== 'IP_V6',
  )
  const licenseDay = (license?.billing?.hourly ?? license?.billing?.daily)?.price_day ?? 0
  // A monthly price replaces the sum instead of adding to it: at 500 a month, 500 is needed
  // whatever the server costs. Otherwise a server at 20 a day, a licence at 10 and two new
  // addresses at 5 each need 40.
  const needed_balance =
    charge ?? kopecks(serverDay + licenseDay + newAddresses.length * pricesOf(addressPrice).price_day)
  if (canAfford(world, needed_balance)) return undefined
  return { code: 'INSUFFICIENT_FUNDS', insufficient_funds_error: { charge_on_add: !!charge, needed_balance } }
}

/**
 * Relies on refuseNetwork having accepted the order, since networks and spare addresses are looked
 * up again without a check. Disks are more lenient: an unknown or already mounted one is skipped.
 */
function connect(
  world: World,
  server: VpsInfo,
  { network_interfaces = [], disk_configuration = [] }: CreateVpsRequest,
) {
  for (const choice of network_interfaces) {
    if ('private' in choice) {
      const { network_id, specific } = choice.private
      server.private_network?.push({ network: findNetwork(world, network_id)!, ip: [specific.address] })
    } else if ('existing' in choice.public)
      giveAddress(world, server, findSpare(world, choice.public.existing.address)!.ip)
    else giveAddress(world, server, newAddress(world, choice.public.allocate_new.address_family))
  }
  for (const { network_disk } of disk_configuration) {
    const drive = findDrive(world, network_disk.uuid)
    if (drive && !drive.network_drive.mounted_resource) mount(world, drive, server)
  }
}

/**
 * Every check comes before the first change, so a refused order costs nothing and leaves no server
 * behind. From payMonth on, nothing is refused any more.
 */
export function createServer(order: CreateVpsRequest, world: World): CreateVpsResponse {
  const { display_name = '', region } = order
  const configuration = chosenConfiguration(order, region)
  if (isBlocked(world)) return refuse('SERVICE_DISABLED')
  if (!isValidName(display_name)) return refuse('INVALID_DISPLAY_NAME')
  if (!configuration) return refuse('INVALID_PARAMS')
  if (!regions.find(({ id }) => id === region)?.available) return refuse('TEMPORARILY_UNAVAILABLE')
  // The first refusal wins and the later checks don't run. Funds come last, so a lack of money is
  // reported only for an order that is otherwise acceptable.
  const error =
    refuseAccess(order) ??
    refuseNetwork(world, order) ??
    refuseSource(world, order, configuration) ??
    refuseFunds(world, order, configuration.price_day)
  if (error) return { error }
  payMonth(world, licenceOf(order))

  // Software named in the order goes first, then what the snapshot had installed. An order from an
  // image alone has neither and gets userImage.
  const source = findSoftware(order.software?.id) ?? findSnapshot(world, order.snapshot_id)?.installed_software
  const server = newServer(display_name, [], {
    slug: slugOf(display_name, servers(world)),
    hostname: order.hostname || slugOf(display_name),
    description: order.description,
    date_create: now(),
    configuration,
    software: installed(source ?? userImage, order.software?.variable, order.license_id),
    ssh_keys: keysOf(world, order.ssh_keys),
    has_password: !!order.password,
    zorun_ssh_access_allowed: order.zorun_ssh_access_allowed,
    project_id: findProject(world, order.project_id)?.id ?? projectIds.default,
  })
  setPinned(server, order.ui_pinned, order.ui_pinned_after_rank, order.ui_pinned_before_rank)
  connect(world, server, order)
  // The server is listed before setUp announces it, so whoever looks up the id from the event can
  // find it.
  servers(world).unshift(server)
  customer(world).hasCreatedServer = true
  return setUp(world, server, 'CREATING')
}

/**
 * Uses the same checks and charge as a new server, but no price for the server's day is passed, so
 * only the licence counts towards the needed balance. The server keeps its addresses and
 * configuration.
 */
export function reinstall(world: World, server: VpsInfo, order: ReinstallRequest) {
  const software = findSoftware(order.software.id)
  const target = { configuration: server.configuration, hasIpv4: hasIpv4(server) }
  const error =
    refuseAction(world, server)?.error ??
    refuseAccess(order) ??
    refuseSoftware(software, order.software.variable, target) ??
    refuseFunds(world, order)
  if (error) return { error }
  payMonth(world, licenceOf(order))
  server.software = installed(software!, order.software.variable, order.license_id)
  // The domain follows from the software, so it has to be worked out again after the change.
  server.software_domain = domainOf(server.software)
  server.ssh_keys = keysOf(world, order.ssh_keys)
  server.has_password = !!order.password
  // An archived server may be reinstalled, as refuseAction looks at its STOPPED status and not at
  // this flag. It comes back running, so both flags must go.
  server.rescue_mode = server.archived = false
  return setUp(world, server, 'REINSTALLING')
}

/** A disk never shrinks. */
export function resize(world: World, server: VpsInfo, choice: Choice) {
  const refused = refuseAction(world, server)
  if (refused) return refused
  const configuration = chosenConfiguration(choice, server.region)
  // Only the disk is compared with the present size; processors and memory may go down.
  if (!configuration || !isEnough(configuration, { disk_size: server.configuration?.disk_size }))
    return refuse('INVALID_CONFIGURATION')
  // A day's price must be on the balance, but nothing is deducted here.
  if (!canAfford(world, configuration.price_day)) return refuse('INSUFFICIENT_FUNDS')
  return transition(world, server, 'RECONFIGURING', server.status === 'STOPPED' ? 'STOPPED' : 'RUNNING', {
    ms: 12_000,
    event: 'vps.configuration.change',
    // The old configuration stays visible while the server is RECONFIGURING; the new one is set
    // when the job ends, just before its event is sent.
    result: () => void (server.configuration = configuration),
  })
}
