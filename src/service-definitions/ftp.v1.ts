/** The FTP accounts of the hosting account. */
import { asRead, defineService, del, get, names, post, repeatable, type Empty, type Refusal } from './defineService'

export interface FtpAccount {
  id: number
  /** The hosting login, an underscore and the suffix chosen at creation. */
  login: string
  /** Absent or null: the home directory of the hosting account. */
  home_path?: string
  ssh_status?: boolean
}

export const FindOneErrorCode = names('INTERNAL_ERROR', 'SEARCH_SCOPE_NOT_SET')
export const CreateAccountErrorCode = names(
  'INTERNAL_ERROR',
  'PASSWORD_TOO_SHORT',
  'PASSWORD_INCORRECT',
  'PASSWORD_TOO_WEAK',
  'ALREADY_EXISTS',
  'SUFFIX_EMPTY',
  'SUFFIX_TOO_LONG',
  'SUFFIX_INVALID',
  'PATH_INVALID',
  'OUT_OF_LIMIT',
  'PASSWORD_EMPTY',
  'SSH_UNAVAILABLE',
  'INVALID_SEQUENCE_IN_PASSWORD',
  'INVALID_HOMEDIR',
)
export const RemoveAccountErrorCode = names('INTERNAL_ERROR')
export const ChangePasswordErrorCode = names(
  'INTERNAL_ERROR',
  'PASSWORD_TOO_SHORT',
  'PASSWORD_INCORRECT',
  'PASSWORD_TOO_WEAK',
  'PASSWORD_EMPTY',
  'INVALID_SEQUENCE_IN_PASSWORD',
)
export const EnableSshErrorCode = names('INTERNAL_ERROR', 'NOT_AVAILABLE')
export const DisableSshErrorCode = names('INTERNAL_ERROR')

export interface CreateAccountRequest {
  suffix: string
  path: string
  password: string
  enable_ssh: boolean
}

interface Changed<Codes> {
  ftp_account?: FtpAccount
  error?: Refusal<keyof Codes & string>
}
interface Done<Codes> {
  success?: boolean
  error?: Refusal<keyof Codes & string>
}

export class FtpServiceHttpClient extends defineService('zorun.ftp.v1.ftp.FtpServiceHttpClient', {
  findAll: get<Empty, { ftp_account?: FtpAccount[] }>('/v1/ftp/list/all'),
  findOne: post<{ id?: number; login?: string }, Changed<typeof FindOneErrorCode>>('/v1/ftp/list/one', asRead),
  createAccount: post<CreateAccountRequest, Changed<typeof CreateAccountErrorCode>>('/v1/ftp/create'),
  deleteAccount: del<{ id: number }, Done<typeof RemoveAccountErrorCode>>('/v1/ftp/delete/{id}'),
  changePassword: post<{ id: number; password: string }, Done<typeof ChangePasswordErrorCode>>(
    '/v1/ftp/changePassword/{id}',
    repeatable,
  ),
  enableSsh: post<{ id: number }, Changed<typeof EnableSshErrorCode>>('/v1/ftp/enableSsh/{id}', repeatable),
  disableSsh: post<{ id: number }, Changed<typeof DisableSshErrorCode>>('/v1/ftp/disableSsh/{id}', repeatable),
}) {}
