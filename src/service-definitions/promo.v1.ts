/** Campaigns of the provider. */
import { defineService, get, post, put, type Empty, type Refusal } from './defineService'

/**
 * A refusal comes in `error` of the answer. Its codes do not include "_", unlike those built with
 * `Failing` further down.
 */
export class SignupCashback2025ServiceHttpClient extends defineService(
  'zorun.promo.v1.signupCashback2025.SignupCashback2025ServiceHttpClient',
  {
    activate: post<{ bonus: number }, { error?: Refusal<'HAS_PAYMENTS' | 'CONTACT_ALREADY_PARTICIPATED'> }>(
      '/v1/promo/signupcashback2025/activate',
    ),
  },
) {}

export interface HostingDatabase {
  name?: string
  /** Bytes. */
  size?: number | string
}

/** A cloud database for one rouble, into which those of the customer's hosting are moved. */
export class Cloud1Ruble2022ServiceHttpClient extends defineService(
  'zorun.promo.v1.cloud1ruble2022.Cloud1Ruble2022ServiceHttpClient',
  {
    init: post<Empty, object>('/v1/promo/cloud1ruble2022'),
    getInfo: get<Empty, { database?: HostingDatabase[] }>('/v1/promo/cloud1ruble2022/info'),
    getTransferingDb: get<Empty, { database_uuid?: string[] }>('/v1/promo/cloud1ruble2022/transfering'),
  },
) {}

/**
 * The template puts the prefix before each member, so the value to send is the whole
 * "SCENARIO_TYPE_ECOMMERCE_SALE", not "ECOMMERCE_SALE".
 */
export type ExerciseType =
  `SCENARIO_TYPE_${'UNSPECIFIED' | 'ONLINE_LEARNING_PLATFORM' | 'ECOMMERCE_SALE' | 'INTERNAL_PORTAL_CRM' | 'VIDEO_STREAMING_SERVICE' | 'MOBILE_APP_BACKEND'}`
/**
 * Lower-casing the suffix does not always give the field of `SubmitExerciseRequest`:
 * NETWORK_DISK_SSD belongs to `network_disk` and VPN_PRIVATE_NETWORK to `vpn`. Attaching an error
 * to its component therefore needs an explicit mapping.
 */
export type ComponentType =
  `COMPONENT_TYPE_${'UNSPECIFIED' | 'SERVER_COMPUTE' | 'NETWORK_DISK_SSD' | 'S3' | 'DBAAS' | 'BANDWIDTH' | 'CDN' | 'IPV6' | 'BACKUPS' | 'VPN_PRIVATE_NETWORK'}`
export type DBaaSSize = `DBAAS_SIZE_${'UNSPECIFIED' | 'SMALL' | 'MEDIUM' | 'LARGE'}`

/** A field for each component that is in the project. */
export interface SubmitExerciseRequest {
  exercise_type: ExerciseType
  /**
   * Leaving a field out means that the component is not in the project, so an unused one must be
   * omitted and not sent with zeros.
   */
  server_compute?: { cpu_cores: number; ram_gb: number }
  network_disk?: { volume_gb: number }
  s3?: { volume_gb: number }
  dbaas?: { size: DBaaSSize }
  bandwidth?: { bandwidth_mbps: number }
  cdn?: { bandwidth_mbps: number }
  /**
   * This and the next two have no size to state; `ipv6: {}` is enough to include the component.
   */
  ipv6?: Empty
  backups?: Empty
  vpn?: Empty
}

/** The first of these that is there holds. */
export interface SubmitExerciseResponse {
  success?: boolean
  /**
   * The list lies one level deeper than the name suggests, at `component_errors.errors`. An entry
   * may lack `component_type`, and its message then belongs to no particular component.
   */
  component_errors?: { errors?: { component_type?: ComponentType; message?: string }[] }
  ddos?: { message?: string }
}

/** The New Year quest. */
export class Ny2027ServiceHttpClient extends defineService('zorun.promo.v1.ny2027.Ny2027ServiceHttpClient', {
  getExerciseCompleted: get<Empty, { exercise?: { exercise_type?: ExerciseType }[] }>(
    '/v1/promo/ny2027/exercise-completed',
  ),
  submitExercise: post<SubmitExerciseRequest, SubmitExerciseResponse>('/v1/promo/ny2027/submit-exercise'),
}) {}

/** The campaigns below have no screen in the panel; of their messages only the codes are known. */
type Open = Record<string, unknown>
/**
 * Adds "_" to the given codes, so callers of this type list only the others. Fields besides
 * `error` stay `unknown` and must be narrowed before use.
 */
type Failing<Code extends string> = Open & { error?: Refusal<'_' | Code> }

/**
 * Builds the same three endpoints below a campaign's path: "/v1/promo/ny2018" gives
 * "/v1/promo/ny2018/gift" and so on. `getGift` reports a refusal in `error`, but `addGiftInfo`
 * puts success and failure alike into `result`, so the two answers cannot be tested the same way.
 */
const giftCampaign = (path: string) => ({
  getInfo: get<Open, Open>(`${path}/info`),
  getGift: get<Open, Failing<'ALREADY_TAKEN' | 'UNAVAILABLE'>>(`${path}/gift`),
  addGiftInfo: post<
    Open,
    { result?: '_' | 'SUCCESS' | 'ALREADY_ADDED' | 'GIFT_NOT_PRESENTED' | 'EMPTY_REQUIRED_FIELDS' }
  >(`${path}/giftInfo`),
})

export class Ny2018ServiceHttpClient extends defineService(
  'zorun.promo.v1.ny2018.Ny2018ServiceHttpClient',
  giftCampaign('/v1/promo/ny2018'),
) {}

export class Ny2019ServiceHttpClient extends defineService(
  'zorun.promo.v1.ny2019.Ny2019ServiceHttpClient',
  giftCampaign('/v1/promo/ny2019'),
) {}

/**
 * Reading, creating and updating a prediction share one path and differ only in the HTTP method,
 * so the choice of helper decides what happens.
 */
export class Ny2020ServiceHttpClient extends defineService('zorun.promo.v1.ny2020.Ny2020ServiceHttpClient', {
  getPrediction: get<Open, Open>('/v1/promo/ny2020/prediction'),
  createPrediction: post<Open, Open>('/v1/promo/ny2020/prediction'),
  updatePrediction: put<Open, Open>('/v1/promo/ny2020/prediction'),
  getCashback: get<Open, Open>('/v1/promo/ny2020/cashback'),
}) {}

/**
 * `getQuestState` and `submitQuestLocation` share a path too, told apart by GET and POST.
 */
export class Ny2023ServiceHttpClient extends defineService('zorun.promo.v1.ny2023.Ny2023ServiceHttpClient', {
  getInfo: get<Open, Open>('/v1/promo/ny2023'),
  getQuestState: get<Open, Open>('/v1/promo/ny2023/quest'),
  submitQuestLocation: post<Open, Failing<'LOCATION_ID_MISMATCH' | 'INVALID_CHOICE'>>('/v1/promo/ny2023/quest'),
  addSocialLink: post<
    Open,
    Failing<'INVALID_LINK' | 'UNSUPPORTED_LINK' | 'LINK_ALREADY_SUBMITTED' | 'PLATFORM_ALREADY_SUBMITTED'>
  >('/v1/promo/ny2023/link'),
}) {}

/**
 * The `id` field corresponds to `{id}` in both paths, so the names must change together. The
 * outcome of a vote is a bare code in `error_code`, not a `Refusal` in `error` as with the quest.
 */
export class PollServiceHttpClient extends defineService('zorun.promo.v1.poll.PollServiceHttpClient', {
  get: get<Open & { id: number | string }, Open>('/v1/promo/poll/{id}'),
  vote: post<Open & { id: number | string }, { error_code?: '_' | 'ALREADY_VOTED' | 'INVALID_OPTION' }>(
    '/v1/promo/poll/{id}/vote',
  ),
}) {}

export class Zorun12ServiceHttpClient extends defineService('zorun.promo.v1.zorun12.Zorun12ServiceHttpClient', {
  preready: post<Open, Open>('/v1/promo/zorun12/preready'),
}) {}
