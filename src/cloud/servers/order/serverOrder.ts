import { generateDefaultName } from '@/cloud/console'
import { providerOffset } from '@/core/constants'
import { formatDateDefault } from '@/core/text/dates'
import { generateUuid } from '@/core/uuid'
import type { CreateVpsRequest, VpsConfiguration, VpsInfo } from '@/service-definitions/vps.v1'

/** What a new server is built from. */
export enum VpsSourceType {
  Software,
  Snapshot,
  Image,
}

type Derived = 'description' | 'configuration_id' | 'configuration_params' | 'software' | 'snapshot_id' | 'image_id'

export interface CreateVpsInput extends Omit<CreateVpsRequest, Derived> {
  configuration: VpsConfiguration
  /** At most one of the three. */
  software?: { id?: number; variables?: Record<string, string> }
  snapshot?: { id: string }
  image?: { id: string }
}

function sizeOf({ configurable, id = '', cpu_count = 0, memory = 0, disk_size = 0 }: VpsConfiguration) {
  return configurable ? { configuration_params: { cpu_count, memory, disk_size } } : { configuration_id: id }
}

export function toCreateRequest(input: CreateVpsInput): CreateVpsRequest {
  const { configuration, software, snapshot, image, license_id, ...rest } = input
  const source = software
    ? { software: { id: software.id, variable: software.variables } }
    : snapshot
      ? { snapshot_id: snapshot.id }
      : { image_id: image?.id }
  return {
    ...rest,
    ...sizeOf(configuration),
    ...source,
    description: input.hostname,
    network_interfaces: input.network_interfaces ?? [],
    disk_configuration: input.disk_configuration ?? [],
    license_id: license_id || undefined,
  }
}

/** Stands for a server whose order has not been answered yet. */
export function placeholderServer(fields: Partial<VpsInfo> = {}): VpsInfo {
  const id = generateUuid()
  return {
    slug: id,
    display_name: generateDefaultName(25),
    hostname: '',
    description: '',
    ip_address: '',
    technical_domain: '',
    software_domain: '',
    link_slug: '',
    configuration: {},
    software: {},
    status: 'CREATING',
    ssh_keys: [],
    additional_ip_address: [],
    private_network: [],
    has_password: false,
    manage_enabled: true,
    date_create: formatDateDefault(Date.now() + providerOffset),
    rescue_mode: false,
    migrating: false,
    host_unavailable: false,
    unblocking: false,
    restoring: false,
    archived: false,
    unarchiving: false,
    disk_used: '0',
    disk_left: '0',
    zorun_ssh_access_allowed: true,
    ...fields,
    id,
  }
}
