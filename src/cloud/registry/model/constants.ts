/*
 * Keeps the page sizes, length limits and defaults for registries and their tokens in one place.
 */
import type { AccountLimit } from '@/service-definitions/registry.v1'

/** Page sizes. The service refuses any list with a larger page. */
export const REGISTRY_LIST_LIMIT = 100
export const REGISTRY_TOKEN_LIST_LIMIT = 100

export const REGISTRY_TABLE_ITEMS_PER_PAGE = 10
export const REGISTRY_REPOSITORY_PAGE_SIZE = 10
export const REGISTRY_TAG_PAGE_SIZE = 10
export const REGISTRY_TOKEN_ITEMS_PER_PAGE = 10

export const REGISTRY_NAME_MAX_LENGTH = 25
export const REGISTRY_DESCRIPTION_MAX_LENGTH = 40
export const TOKEN_NAME_MAX_LENGTH = 40

export const REGISTRY_STATISTIC_REFRESH_INTERVAL = 60_000
export const REGISTRY_DEFAULT_REGION = 'ru1'

/** In days. */
export const TOKEN_LIFETIME_PRESETS = [7, 30, 90, 180, 365]

/**
 * Counts are text here, so they need `Number` before a comparison. `getTokenCreateLock` reads a
 * maximum of 0 as no limit, so these defaults never lock token creation by themselves.
 */
export const REGISTRY_DEFAULT_LIMITS: AccountLimit = {
  max_registry_count: '0',
  max_token_count_per_registry: '0',
  max_token_lifetime_days: '0',
  never_expires_allowed: false,
  available_access_mode: [],
  available_role: [],
}
