/*
 * Declares how pictures are uploaded, for the customer and for single entities. Both services work
 * in three steps: `getUploadUrl` takes the MIME type and returns `UploadParams`, the caller posts
 * the file to the address given there, and `confirmUpload` turns the `file_id` into an avatar. The
 * file itself doesn't pass through these calls.
 */
import { defineService, del, get, post, type Empty, type Refusal } from './defineService'

export interface Avatar {
  url?: string
}
/** Where the picture itself goes: a form with `conditions` and then the field "file", posted to `url`. */
export interface UploadParams {
  url: string
  conditions: Record<string, string>
  /**
   * Links the steps: keep it until the file is posted, then hand it to `confirmUpload`.
   */
  file_id: string
}

export class AvatarServiceHttpClient extends defineService('zorun.uploadProtected.v1.avatar.AvatarServiceHttpClient', {
  getAvatar: get<Empty, { avatar?: Avatar }>('/v1/upload/avatar'),
  getUploadUrl: post<{ mime_type: string }, { upload_params?: UploadParams; error?: Refusal<'INVALID_MIME_TYPE'> }>(
    '/v1/upload/avatar',
  ),
  confirmUpload: post<{ file_id: string }, { avatar?: Avatar; error?: Refusal<'INVALID_IMAGE' | 'AVATAR_NOT_FOUND'> }>(
    '/v1/upload/avatar/confirm',
  ),
  deleteAvatar: del<Empty, object>('/v1/upload/avatar'),
}) {}

export type EntityType = 'PROJECT' | 'VPS' | 'S3' | 'CLOUD_DB' | 'CDN' | 'K8S'
/**
 * Sent whole to `getUploadUrl`; `deleteAvatar` takes the same two values as `entity_type` and
 * `entity_id`. The confirmation doesn't name the entity again.
 */
export interface Entity {
  type: EntityType
  id: string
}

/** Pictures of projects and cloud services. */
export class EntityAvatarServiceHttpClient extends defineService(
  'zorun.uploadProtected.v1.entityAvatar.EntityAvatarServiceHttpClient',
  {
    getUploadUrl: post<
      { mime_type: string; entity: Entity },
      {
        upload_params?: UploadParams
        error?: Refusal<'_' | 'INVALID_MIME_TYPE' | 'INVALID_ENTITY_TYPE' | 'ENTITY_NOT_FOUND'>
      }
    >('/v1/upload/entity-avatar'),
    confirmUpload: post<{ file_id: string }, { avatar?: Avatar; error?: Refusal<'_' | 'INVALID_IMAGE'> }>(
      '/v1/upload/entity-avatar/confirm',
    ),
    /** Filtered by `entity_type` and `entity_id`. */
    getAvatarList: get<{ filter: string }, { avatars?: { entity?: Partial<Entity>; avatar?: Avatar }[] }>(
      '/v1/upload/entity-avatar/list',
    ),
    deleteAvatar: del<{ entity_type: EntityType; entity_id: string }, object>(
      '/v1/upload/entity-avatar/{entity_type}/{entity_id}',
    ),
  },
) {}
