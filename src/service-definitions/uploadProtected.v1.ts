import { defineService, del, get, post, type Empty, type Refusal } from './defineService'

export interface Avatar {
  url?: string
}
/** Where the picture itself goes: a form with `conditions` and then the field "file", posted to `url`. */
export interface UploadParams {
  url: string
  conditions: Record<string, string>
  file_id: string
}

export class AvatarServiceHttpClient extends defineService('zorun.uploadProtected.v1.avatar.AvatarServiceHttpClient', {
  getAvatar: get<Empty, { avatar?: Avatar }>('/v1/upload/avatar'),
  getUploadUrl: post<{ mime_type: string }, { upload_params?: UploadParams; error?: Refusal<'INVALID_MIME_TYPE'> }>(
    '/v1/upload/avatar',
  ),
  confirmUpload: post<{ file_id: string }, { avatar?: Avatar; error?: Refusal<'INVALID_IMAGE'> }>(
    '/v1/upload/avatar/confirm',
  ),
  deleteAvatar: del<Empty, object>('/v1/upload/avatar'),
}) {}
