import type {
  CreateServiceRequest,
  CreateServiceResponse,
  NetworkDrive,
  Project,
  Service,
  ServiceConfiguration,
  StorageClass,
} from './cloudRecords'
import {
  aboutMoney,
  confidential,
  defineService,
  del,
  get,
  patch,
  post,
  put,
  repeatable,
  type Empty,
  type Refusal,
} from './defineService'
import type { ListRequest } from './vpsRecords'

export type * from './cloudRecords'

type Refused<Code extends string> = { error?: Refusal<'_' | Code> }
type OfService = { service_id: string }
type ServiceReply<Code extends string> = { service?: Service } & Refused<Code>
/** `after_rank`, when pinning: the rank of the last pinned item. */
type Pin = { ui_pinned: boolean; after_rank?: string }

export class CloudServiceHttpClient extends defineService('zorun.cloud.v1.cloud.CloudServiceHttpClient', {
  getConfigurationList: get<Empty, { configuration?: ServiceConfiguration[] }>('/v1/cloud/configuration', aboutMoney),
  create: post<CreateServiceRequest, CreateServiceResponse>('/v1/cloud'),
  // The records carry the keys and passwords of storages and CDN resources.
  get: get<OfService, { service?: Service }>('/v1/cloud/{service_id}', confidential),
  getList: get<ListRequest, { service?: Service[]; total_count?: number }>('/v1/cloud', confidential),
  update: patch<
    OfService & { display_name: string; description?: string },
    ServiceReply<'INVALID_DISPLAY_NAME' | 'INVALID_DESCRIPTION'>
  >('/v1/cloud/{service_id}', repeatable),
  remove: del<OfService, { success?: boolean }>('/v1/cloud/{service_id}'),
  changeConfiguration: patch<
    OfService & { configuration_id: string },
    ServiceReply<'INVALID_STATE' | 'SERVICE_DISABLED' | 'INVALID_CONFIGURATION' | 'INSUFFICIENT_FUNDS'>
  >('/v1/cloud/{service_id}/configuration'),
  changePinned: put<OfService & Pin, ServiceReply<'INTERNAL_ERROR'>>('/v1/cloud/{service_id}/pin'),
  bindProject: put<
    OfService & { project_id: string },
    ServiceReply<'INTERNAL_ERROR' | 'SERVICE_DISABLED' | 'PROJECT_NOT_FOUND'>
  >('/v1/cloud/{service_id}/project'),
}) {}

type OfProject = { project_id: string }
type ProjectNames = { name: string; description?: string }
type ProjectReply = { project?: Project } & Refused<'INVALID_PROJECT_NAME' | 'INVALID_PROJECT_DESCRIPTION'>

export class ProjectServiceHttpClient extends defineService('zorun.cloud.v1.project.ProjectServiceHttpClient', {
  getList: get<ListRequest, { page?: { projects?: Project[]; total_count?: number } }>('/v1/cloud/projects/list'),
  create: post<ProjectNames, ProjectReply>('/v1/cloud/projects'),
  update: put<OfProject & ProjectNames, ProjectReply>('/v1/cloud/projects/{project_id}'),
  remove: del<OfProject, { success?: boolean } & Refused<'CANNOT_DELETE_DEFAULT_PROJECT'>>(
    '/v1/cloud/projects/{project_id}',
  ),
  changePinned: put<OfProject & Pin, { project?: Project } & Refused<never>>('/v1/cloud/projects/{project_id}/pin'),
}) {}

type DriveCode = 'SERVICE_DISABLED' | 'SERVICE_NOT_FOUND' | 'TEMPORARILY_UNAVAILABLE'
export type ResizeDriveCode =
  | DriveCode
  | 'INSUFFICIENT_FUNDS'
  | 'INVALID_SIZE'
  | 'SIZE_LIMIT_REACHED'
  | 'ALREADY_RESIZING'
export type MountDriveCode =
  | DriveCode
  | 'RESOURCE_NOT_FOUND'
  | 'INVALID_RESOURCE_TYPE'
  | 'ALREADY_MOUNTED'
  | 'MOUNT_LIMIT_REACHED'
  | 'REGION_MISMATCH'
  | 'RESOURCE_UNAVAILABLE'
export type UnmountDriveCode = DriveCode | 'MOUNT_NOT_FOUND'
type DriveReply<Code extends string> = { network_drive?: NetworkDrive } & Refused<Code>
type OnServer = { resource_id: string; resource_type: 'VPS' }

export interface DriveLimits {
  count: number
  mounts_per_resource: number
  total_size: { storage_class: StorageClass; size: number }[]
}
export interface DrivePrice {
  display_name: string
  size: number
  /** Roubles a day. */
  rate: number
  created_at?: string
}

/** A drive is made, listed, renamed and removed as any cloud service. Sizes are in gigabytes. */
export class NetworkDriveServiceHttpClient extends defineService(
  'zorun.cloud.v1.networkDrive.NetworkDriveServiceHttpClient',
  {
    getLimits: get<Empty, { limits?: DriveLimits }>('/v1/cloud/network-drive/limits'),
    resize: post<OfService & { size: number }, DriveReply<ResizeDriveCode>>(
      '/v1/cloud/network-drive/{service_id}/resize',
    ),
    mount: post<OfService & OnServer, DriveReply<MountDriveCode>>('/v1/cloud/network-drive/{service_id}/mount'),
    unmount: post<OfService, DriveReply<UnmountDriveCode>>('/v1/cloud/network-drive/{service_id}/unmount'),
    getMounts: get<
      { resource_id: string; resource_type?: 'VPS' },
      { network_drive_list?: NetworkDrive[] } & Refused<'RESOURCE_NOT_FOUND' | 'INVALID_RESOURCE_TYPE'>
    >('/v1/cloud/network-drive/mounts'),
    /** The server is left with exactly these drives. */
    setMounts: post<OnServer & { service_id: string[] }, Refused<MountDriveCode>>('/v1/cloud/network-drive/mounts'),
    getPrice: get<Empty, { network_drive?: DrivePrice[] }>('/v1/cloud/network-drive/price'),
  },
) {}
