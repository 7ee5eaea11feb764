/**
 * Container registries. Counts, sizes and paging numbers are decimal texts; an empty moment means never, or not yet.
 *
 * The lists have a filter language of their own, without brackets: "A OR B AND C" means (A or B) and C.
 */
import type { RankUpdate } from './cloudProtected.v1'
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
import type { Region } from './vps.v1'

export type AccessMode = 'PRIVATE' | 'PUBLIC' | 'ACCESS_MODE_UNSPECIFIED'
/**
 * READ_WRITE is a value of its own: a test for the right to push has to accept both WRITE and
 * READ_WRITE.
 */
export type TokenRole = 'READ' | 'WRITE' | 'READ_WRITE' | 'ROLE_UNSPECIFIED'
/**
 * Besides the two named kinds there are 'OTHER', '_' and, in `Tag`, an absent field, so a choice
 * by type needs a branch for the rest.
 */
export type ArtifactType = 'CONTAINER_IMAGE' | 'HELM_CHART' | 'OTHER' | '_'

export interface Registry {
  id: string
  name: string
  description?: string
  region?: string
  access_mode?: AccessMode
  host?: string
  /** Of every image reference: the host, "/" and a namespace. */
  image_prefix?: string
  project_id?: string
  /**
   * `updateProject` answers with success alone, so after a move the new name has to be read again.
   */
  project_name?: string
  ui_pinned?: boolean
  display_rank?: string
  ui_pin_changed_at?: string
  status?: 'ACTIVE' | 'BLOCKED' | 'ERROR' | 'STATUS_UNSPECIFIED'
  block_reason?: 'INSUFFICIENT_FUNDS' | 'ADMINISTRATIVE'
  deletion_scheduled_at?: string
  /**
   * Convert before comparing or adding: as texts, "9" is greater than "10". `Number` is exact up
   * to 9007199254740991, `BigInt` beyond that too.
   */
  used_bytes?: string
  used_bytes_updated_at?: string
  created_at?: string
  price_day?: number
}

export interface Repository {
  /** May hold "/". */
  name: string
  /**
   * "0" is a non-empty text and therefore truthy, so a plain truth test takes a repository without
   * tags for one that has some.
   */
  tag_count?: string
  size_bytes?: string
  download_count?: string
  last_pushed_at?: string
  last_pulled_at?: string
}

export interface Tag {
  /** A chart's version has "_" in place of "+". */
  name: string
  /**
   * The entries of `manifest` have digests and sizes of their own beside those of the tag; don't
   * mix the two when showing one platform.
   */
  digest?: string
  artifact_type?: ArtifactType
  /** One for each platform of an image. */
  manifest?: { platform?: string; digest?: string; size_bytes?: string }[]
  size_bytes?: string
  pushed_at?: string
  /**
   * A name and not an id, and the token may have been deleted since, so a search in `listTokens`
   * can come back with nothing.
   */
  pushed_by_token_name?: string
  download_count?: string
  last_pulled_at?: string
}

export interface Token {
  id: string
  name: string
  /** The user name that goes with the secret. */
  login?: string
  role?: TokenRole
  /**
   * Expired tokens have a status of their own, so being listed doesn't mean that a token still
   * works.
   */
  status?: 'ACTIVE' | 'EXPIRED' | 'STATUS_UNSPECIFIED'
  expires_at?: string
  created_at?: string
  last_used_at?: string
}

/** No other reply holds the secret. */
export interface CreatedToken {
  token?: Token
  /**
   * Has to reach the customer while this reply is at hand; once it is lost, the way on is another
   * token.
   */
  secret?: string
}

/** "0" is no limit. */
export interface AccountLimit {
  /**
   * Test for "0" before comparing: with 3 registries, 3 >= 0 would report a limit that doesn't
   * exist, while "5" is reached at 5.
   */
  max_registry_count: string
  max_token_count_per_registry: string
  max_token_lifetime_days: string
  /**
   * Separate from the lifetime above: "0" days there does not say that a token without an end may
   * be made.
   */
  never_expires_allowed: boolean
  /**
   * What a form may offer. `getLimits` returns the limits as a `Partial`, so this list can be
   * missing although it is required here.
   */
  available_access_mode: AccessMode[]
  available_role: TokenRole[]
}

/** Roubles for a stored gigabyte. */
export interface RegistryPrice {
  /**
   * Multiply by the gigabytes stored: at 0.5 a day, 10 GB cost 5 roubles a day. The price is asked
   * for by region.
   */
  price_day_gb?: number
  price_month_gb?: number
}

export interface UsageHistory {
  period?: string
  /**
   * A value may be a text or a number. Convert before summing, since "5" + 3 gives "53".
   */
  point?: { timestamp?: string; value?: string | number }[]
}

export interface PageRequest {
  /**
   * A number of entries to skip, not of pages. With a total of "45" and a limit of "20" the
   * offsets are "0", "20" and "40"; add them as numbers, for "20" + "20" gives "2020".
   */
  offset?: string
  limit?: string
  filter?: string
  sort?: string
}
/**
 * The list lies beside its paging numbers in one object. In the clients below the list itself is
 * optional, so read an absent one as empty.
 */
export type Page<Items> = Items & PageRequest & { total?: string }

/**
 * One list for all the clients below, so the type of a reply doesn't tell which of the codes that
 * method can give.
 */
export type RegistryErrorCode =
  | 'REGISTRY_NOT_FOUND'
  | 'REGISTRY_BLOCKED'
  | 'REGISTRY_NOT_PINNED'
  | 'LIMIT_REACHED'
  | 'REGION_NOT_FOUND'
  | 'ACCESS_MODE_UNAVAILABLE'
  | 'INVALID_ACCESS_MODE'
  | 'PROJECT_NOT_FOUND'
  | 'REPOSITORY_NOT_FOUND'
  | 'TAG_NOT_FOUND'
  | 'TOKEN_NOT_FOUND'
  | 'INVALID_NAME'
  | 'INVALID_DESCRIPTION'
  | 'NAME_ALREADY_EXISTS'
  | 'ROLE_UNAVAILABLE'
  | 'INVALID_EXPIRATION'
  | 'EXPIRATION_LIMIT_EXCEEDED'
  | 'INVALID_PAGINATION'
  | 'INVALID_FILTER'
  | 'INVALID_SORT'

/**
 * `Partial` loosens the outer key alone: `registry` may be absent, but when it is there its `id`
 * and `name` are too.
 */
type Answer<Result> = Partial<Result> & { error?: Refusal<RegistryErrorCode> }
type RegistryReply = Answer<{ registry: Registry }>
/**
 * Success is nested: the flag is at `success.success`, and both levels are optional.
 */
export type SuccessReply = Answer<{ success: { success?: boolean } }>
type OfRegistry = { registry_id: string }
/** The name travels in the query: a proxy may take its "/" for a part of the path. */
type OfRepository = OfRegistry & { repository: string }

export interface CreateRegistryRequest {
  name: string
  description?: string
  region?: string
  access_mode?: AccessMode
  project_id?: string
  ui_pinned?: boolean
  ui_pinned_after_rank?: string
  ui_pinned_before_rank?: string
}

export interface CreateTokenRequest extends OfRegistry {
  name: string
  role?: TokenRole
  /** Either of the two. */
  expires_at?: string
  /**
   * The type allows both this and `expires_at`, or neither, so the form has to see to the choice.
   */
  never_expires?: boolean
}

/**
 * A rename and a new description share `updateRegistry`, where the name is required: send the
 * present one when just the description changes. The replies differ: most changes return the
 * registry, `updateProject` a success flag, and `updateRegistryDisplayRank` the new rank alone.
 */
export class RegistryServiceHttpClient extends defineService('zorun.registry.v1.registry.RegistryServiceHttpClient', {
  createRegistry: post<CreateRegistryRequest, RegistryReply>('/v1/registry/registries'),
  getRegistry: get<OfRegistry, RegistryReply>('/v1/registry/registries/{registry_id}'),
  listRegistries: get<PageRequest, Answer<{ registry_list: Page<{ registry?: Registry[] }> }>>(
    '/v1/registry/registries',
  ),
  updateRegistry: patch<OfRegistry & { name: string; description?: string }, RegistryReply>(
    '/v1/registry/registries/{registry_id}',
    repeatable,
  ),
  deleteRegistry: del<OfRegistry, SuccessReply>('/v1/registry/registries/{registry_id}'),
  updateAccessMode: put<OfRegistry & { access_mode?: AccessMode }, RegistryReply>(
    '/v1/registry/registries/{registry_id}/access-mode',
  ),
  updateProject: put<OfRegistry & { project_id?: string }, SuccessReply>(
    '/v1/registry/registries/{registry_id}/project',
  ),
  updateRegistryDisplayRank: put<OfRegistry & RankUpdate, Answer<{ data: { display_rank?: string } }>>(
    '/v1/registry/registries/{registry_id}/display-rank',
  ),
  updatePinned: put<OfRegistry & { pinned: boolean; after_rank?: string }, RegistryReply>(
    '/v1/registry/registries/{registry_id}/pin',
  ),
}) {}

/**
 * Both deletions use the path of a whole collection; which repository or tag is meant stands in
 * the request fields alone. A change to those field names would leave the address valid but
 * without its target.
 */
export class RepositoryServiceHttpClient extends defineService(
  'zorun.registry.v1.repository.RepositoryServiceHttpClient',
  {
    listRepositories: get<OfRegistry & PageRequest, Answer<{ repository_list: Page<{ repository?: Repository[] }> }>>(
      '/v1/registry/registries/{registry_id}/repositories',
    ),
    deleteRepository: del<OfRepository, SuccessReply>('/v1/registry/registries/{registry_id}/repositories'),
    listTags: get<OfRepository & PageRequest, Answer<{ tag_list: Page<{ tag?: Tag[] }> }>>(
      '/v1/registry/registries/{registry_id}/tags',
    ),
    deleteTag: del<OfRepository & { tag: string }, SuccessReply>('/v1/registry/registries/{registry_id}/tags'),
  },
) {}

/**
 * Replies to GET are kept by default, hence the mark on `listTokens`. `createToken` is a POST,
 * which by default is not kept, and that matters as its reply holds the secret.
 */
export class TokenServiceHttpClient extends defineService('zorun.registry.v1.token.TokenServiceHttpClient', {
  createToken: post<CreateTokenRequest, Answer<{ created_token: CreatedToken }>>(
    '/v1/registry/registries/{registry_id}/tokens',
  ),
  listTokens: get<OfRegistry & PageRequest, Answer<{ token_list: Page<{ token?: Token[] }> }>>(
    '/v1/registry/registries/{registry_id}/tokens',
    confidential,
  ),
  deleteToken: del<OfRegistry & { token_id: string }, SuccessReply>(
    '/v1/registry/registries/{registry_id}/tokens/{token_id}',
  ),
}) {}

/**
 * None of these calls needs a registry, so limits, regions and prices can be loaded for the form
 * that creates the first one.
 */
export class ConfiguratorServiceHttpClient extends defineService(
  'zorun.registry.v1.configurator.ConfiguratorServiceHttpClient',
  {
    getLimits: get<Empty, Answer<{ account_limit: Partial<AccountLimit> }>>('/v1/registry/limits'),
    listRegions: get<Empty, Answer<{ region_list: { region?: Region[] } }>>('/v1/registry/regions'),
    getPrice: get<{ region: string }, Answer<{ price: RegistryPrice }>>('/v1/registry/price', aboutMoney),
  },
) {}

export class StatisticServiceHttpClient extends defineService(
  'zorun.registry.v1.statistic.StatisticServiceHttpClient',
  {
    getStatistic: get<OfRegistry & { period?: string }, Answer<{ usage_history: UsageHistory }>>(
      '/v1/registry/registries/{registry_id}/statistic',
    ),
  },
) {}
