/** The MySQL databases of the hosting account. */
import { confidential, defineService, del, get, names, post, put, type Empty, type Refusal } from './defineService'

export interface MysqlDatabase {
  /** The hosting login, an underscore and a suffix; also the name of its MySQL user. */
  name: string
  comment?: string
  /** In bytes. */
  size?: number | string
  /** From where it may be used: "localhost", "%" for anywhere, an address or a domain. */
  access?: { host?: string[] }
}

export const CreateDbErrorCode = names(
  '_',
  'DB_ALREADY_EXISTS',
  'DB_LIMIT_EXCEEDED',
  'INVALID_DB_NAME',
  'INVALID_PASSWORD',
  'INVALID_COMMENT',
  'INVALID_SEQUENCE_IN_PASSWORD',
  'PASSWORD_TOO_WEAK',
)
export const UpdateDbErrorCode = names('_', 'INVALID_DB_NAME', 'INVALID_COMMENT')
export const AddAccessErrorCode = names(
  '_',
  'INVALID_PASSWORD',
  'INVALID_HOST',
  'NOT_ALLOWED',
  'DECRYPTION_FAIL',
  'ACCESS_ALREADY_EXISTS',
  'INVALID_SEQUENCE_IN_PASSWORD',
  'PASSWORD_TOO_WEAK',
)
export const ChangePasswordErrorCode = names(
  '_',
  'INVALID_PASSWORD',
  'DECRYPTION_FAIL',
  'INVALID_SEQUENCE_IN_PASSWORD',
  'PASSWORD_TOO_WEAK',
)
export const GetPasswordErrorCode = names('_', 'NOT_ALLOWED')

interface Credentials {
  name: string
  password: string
  /** Keeps the password so that it can be handed out again: phpMyAdmin then opens without asking for it. */
  allow_password_decrypt: boolean
}
export type AccessRequest = Credentials & { host: string }

interface Changed<Codes> {
  database?: MysqlDatabase
  error?: Refusal<keyof Codes & string>
}

export class MysqlServiceHttpClient extends defineService('zorun.mysql.v1.mysql.MysqlServiceHttpClient', {
  getList: get<Empty, { database?: MysqlDatabase[]; server_version?: string }>('/v1/mysql'),
  getOne: get<{ name: string }, { database?: MysqlDatabase }>('/v1/mysql/{name}'),
  create: post<Credentials & { comment: string }, Changed<typeof CreateDbErrorCode>>('/v1/mysql'),
  drop: del<{ name: string }, object>('/v1/mysql/{name}'),
  update: put<{ name: string; comment?: string }, Changed<typeof UpdateDbErrorCode>>('/v1/mysql/{name}'),
  addAccess: post<AccessRequest, Changed<typeof AddAccessErrorCode>>('/v1/mysql/{name}/access'),
  updateAccess: put<AccessRequest, Changed<typeof ChangePasswordErrorCode>>('/v1/mysql/{name}/access/{host}'),
  dropAccess: del<{ name: string; host: string }, object>('/v1/mysql/{name}/access/{host}'),
  getDecryptedPassword: get<
    { name: string },
    { password?: string; error?: Refusal<keyof typeof GetPasswordErrorCode> }
  >('/v1/mysql/{name}/password', confidential),
}) {}
