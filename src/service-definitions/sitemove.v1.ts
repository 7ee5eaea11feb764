/** Requests to move sites here from another hosting company. */
import { confidential, defineService, get, post, type Empty } from './defineService'

export interface Task {
  id?: number | string
  domain?: string[]
  status?: 'STATUS_UNSPECIFIED' | 'PROCESS' | 'CANCELED' | 'CLOSED'
  created_at?: string
  /** Moved by hand. */
  manual?: boolean
  ticket?: { id?: number | string }
}

export type CreateTaskRequest = { domain: string[] } & Record<
  'host' | 'port' | 'login' | 'password' | 'hosting_name' | 'hosting_login' | 'hosting_password' | 'comment',
  string
>

export type DomainFault =
  | 'domain_in_process'
  | 'domain_busy'
  | 'domain_blacklisted'
  | 'domain_invalid'
  | 'domain_limit_exceeded'

/** The details stand in the field that is named like the code. */
export interface CreateTaskRefusal extends Partial<Record<DomainFault, { domain?: string[] }>> {
  code?: '_' | 'CONNECTION_ERROR' | 'ZORUN_FTP_ACCOUNT' | 'OWN_FTP_ACCOUNT' | Uppercase<DomainFault>
  /** Which of "host", "login" and "password" are wrong. */
  connection_error?: { field?: string[] }
}

export class SitemoveServiceHttpClient extends defineService(
  'zorun.siteProtected.v1.sitemove.SitemoveServiceHttpClient',
  {
    getTasks: get<Empty, { task?: Task[] }>('/v1/site-protected/sitemove/task', confidential),
    getTask: get<{ task_id: number }, { task?: Task }>('/v1/site-protected/sitemove/task/{task_id}', confidential),
    createTask: post<CreateTaskRequest, { task?: Task; error?: CreateTaskRefusal }>('/v1/site-protected/sitemove/task'),
  },
) {}
