import { defineService, get, type Empty } from './defineService'

/** A service that runs beside the hosting account. */
export interface ServiceInstance {
  status?: 'NEW' | 'PENDING' | 'CREATED' | 'RUNNING' | 'PAUSED' | 'STOPPED' | 'DELETED' | 'CONTAINER_STATUS_UNKNOWN'
  /** The name of its plan. */
  rate?: string
  /** Megabytes. */
  memory_limit?: number | string
}

export class RedisServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.redis.RedisServiceHttpClient',
  {
    get: get<Empty, { /** The customer may have one. */ available?: boolean; redis?: ServiceInstance }>(
      '/v1/microservice-protected/redis',
    ),
  },
) {}
