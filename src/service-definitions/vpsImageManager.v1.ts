/** Machine images: disks of servers that the provider keeps for the customer. */
import {
  aboutMoney,
  confidential,
  defineService,
  del,
  get,
  post,
  put,
  unrepeatable,
  type Empty,
  type Refusal,
} from './defineService'
import type { ListRequest, Prices, Region } from './vpsRecords'

type Refused<Code extends string> = { error?: Refusal<'INTERNAL_ERROR' | Code> }

export type ImageStatus = 'CREATED' | 'CREATING' | 'ERROR' | 'CONVERTING' | 'MIGRATING'
export interface Image {
  id: string
  name: string
  region: string
  status: ImageStatus
  created_at?: string
  /** Of its data. */
  size_bytes?: number | string
  /** Of the disk that it needs. */
  disk_size_bytes?: number | string
  price_day?: number
}

export type RestoreStatus = 'PENDING' | 'PROCESSING' | 'COMPLETED'

/** An uploaded file is no source: the upload makes its image itself. */
export type ImageSource = { vps: { id: string; stop: boolean } } | { link: { link: string } }

export type CreateImageCode =
  | 'REGION_MISMATCH'
  | 'VPS_NOT_FOUND'
  | 'VPS_ARCHIVED'
  | 'VPS_MIGRATING'
  | 'VPS_UNBLOCKING'
  | 'SERVICE_DISABLED'
  | 'INVALID_URL'
  | 'REGION_NOT_FOUND'
  | 'VALIDATION_ERROR'
export type RestoreImageCode =
  | 'IMAGE_MIGRATING'
  | 'CONFIGURATION_NOT_ENOUGH'
  | 'IMAGE_NOT_READY'
  | 'REGION_MISMATCH'
  | 'UNSUITABLE_VPS_STATUS'
  | 'VALIDATION_ERROR'
  | 'SERVICE_DISABLED'

export class ManageServiceHttpClient extends defineService('zorun.vpsImageManager.v1.image.ManageServiceHttpClient', {
  createImage: post<
    { source: ImageSource; name: string; region: string },
    { image?: Image } & Refused<CreateImageCode>
  >('/v1/image'),
  /** One of the three. */
  getCalculation: get<
    { file_size?: string; link?: string; vps_id?: string },
    {
      price_calculation_info?: Prices & { price_month_gb?: number; size_bytes?: number | string }
    } & Refused<'IMPOSSIBLE_TO_CALCULATE'>
  >('/v1/image/calculation', aboutMoney),
  /** Sorts by `name`, `created_at`, `size_bytes` or `price`. */
  getList: get<ListRequest, { images?: Image[]; total_count?: number }>('/v1/image'),
  /** Whoever holds the link gets the disk, for 24 hours from now: no earlier reply will do. */
  getDownloadLink: get<{ id: string }, { download_link_info?: { link: string } } & Refused<'IMAGE_MIGRATING'>>(
    '/v1/image/{id}/link',
    confidential,
  ),
  updateImage: put<
    { id: string; name: string; region: string },
    { image?: Image } & Refused<'IMAGE_MIGRATING' | 'SERVICE_DISABLED' | 'VALIDATION_ERROR'>
  >('/v1/image/{id}', unrepeatable),
  getRegionList: get<Empty, { regions?: Region[] }>('/v1/image/region', { payload: 'path' }),
  deleteImage: del<{ id: string }, { image?: Image } & Refused<'IMAGE_RESTORING'>>('/v1/image/{id}'),
  restoreImage: post<
    { id: string; vps_id: string },
    { restore?: { status: RestoreStatus } } & Refused<RestoreImageCode>
  >('/v1/image/{id}/restore'),
}) {}
