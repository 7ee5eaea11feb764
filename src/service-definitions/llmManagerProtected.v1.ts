/** The customer's side of the AI gateway: keys, and what the playground has recorded. */
import { defineService, del, get, names, post, repeatable, type Empty, type Refusal } from './defineService'
import type { Amount, GatewayReply } from './llmManagerPublic.v1'

/**
 * An object keyed by these names, from which `keyof typeof PeriodKind` derives the type of
 * `period_kind`. A new kind is added here and the type follows.
 */
export const PeriodKind = names(
  'PERIOD_KIND_UNSPECIFIED',
  'PERIOD_KIND_DAY',
  'PERIOD_KIND_MONTH',
  'PERIOD_KIND_ALL_TIME',
)
export const ApiKeyStatus = names('API_KEY_STATUS_UNSPECIFIED', 'API_KEY_STATUS_ACTIVE', 'API_KEY_STATUS_DISABLED')
export const PlaygroundMessageRole = names(
  'PLAYGROUND_MESSAGE_ROLE_UNSPECIFIED',
  'PLAYGROUND_MESSAGE_ROLE_USER',
  'PLAYGROUND_MESSAGE_ROLE_ASSISTANT',
)

/**
 * Thanks to the wrapper, a missing `model_access` can be told from one with an empty list.
 */
export interface ModelAccess {
  model_id?: string[]
}
export interface ApiKeySpending {
  period_kind?: keyof typeof PeriodKind
  amount?: Amount
}

/** What the customer sets of a key. */
export interface ApiKeySettings {
  name?: string
  description?: string
  model_access?: ModelAccess
  /** Roubles; 0: no limit. */
  monthly_price_limit?: Amount
  /** The panel sends back what it has received. */
  rpm_limit?: Amount
}
export interface ApiKey extends ApiKeySettings {
  id?: string
  status?: keyof typeof ApiKeyStatus
  secret_mask?: string
  created_at?: string
  last_used_at?: string
  spendings?: ApiKeySpending[]
  /**
   * Text, unlike the amounts, which may be either. Convert before adding: "5" + 1 gives "51".
   */
  requests_count?: string
}

export interface PlaygroundBalance {
  daily_limit?: Amount
  available_balance?: Amount
}

/**
 * The two fields parallel `numeric` and `string` of `ModelParameter`. The type permits both or
 * neither, so check which is present; a `number_value` of 0 is a value too.
 */
export interface PlaygroundParameterValue {
  number_value?: Amount
  string_value?: string
}
export interface PlaygroundChatSettings {
  /** A number in older chats. */
  model_id?: string | number
  system_prompt?: string
  parameters?: Record<string, PlaygroundParameterValue>
}
export interface PlaygroundChat {
  chat_id?: string
  title?: string
  updated_at?: string
  settings?: PlaygroundChatSettings
}

/**
 * As a question and its answer have the same `message_id`, the id alone is no unique key for a
 * list of messages; combine it with `role`.
 */
interface StoredMessage {
  /** A question and its answer share it. */
  message_id?: string
  content?: string
  model_name?: string
  state?: '_' | 'STREAMING' | 'COMPLETE' | 'ERROR'
  input_tokens?: Amount
  output_tokens?: Amount
  total_tokens?: Amount
  cost_rubles?: Amount
  duration_milliseconds?: Amount
}
export interface PlaygroundMessage extends StoredMessage {
  role?: keyof typeof PlaygroundMessageRole
  raw_json?: string
}
/**
 * Has no `role`, because `getPlaygroundResponse` fetches the answer and not the question.
 */
export interface PlaygroundResponse extends StoredMessage {
  response_json?: string
}

/**
 * Shared by creation and update. `updateApiKey` joins it with `KeyCode`; NEED_TO_SPECIFY_ARGUMENTS
 * is in both and simply merges.
 */
type SettingsCode =
  | 'NEED_TO_SPECIFY_ARGUMENTS'
  | 'INVALID_NAME'
  | 'INVALID_DESCRIPTION'
  | 'INVALID_RPM_LIMIT'
  | 'INVALID_MONTHLY_PRICE_LIMIT'
  | 'MODEL_NOT_FOUND'
  | 'MODEL_NOT_ACTIVE'
type KeyCode = 'NEED_TO_SPECIFY_ARGUMENTS' | 'KEY_NOT_FOUND' | 'INVALID_STATUS'
type AuthCode = 'AUTH_SERVICE_UNAVAILABLE'

/** What the customer has written to the models, and the money that it takes, is never cached. */
const uncached = { defaults: { cacheable: false, clientCacheable: false } }

/**
 * The two calls with `repeatable` set given values on a known id, so a second run ends in the same
 * state. `createApiKey` goes without it, as a repeat could leave another key. Its `key` has to be
 * shown or stored at once; afterwards `secret_mask` is what remains to display.
 */
export class ApiKeyServiceHttpClient extends defineService(
  'zorun.llmManagerProtected.v1.apiKey.ApiKeyServiceHttpClient',
  {
    listApiKeys: get<Empty, GatewayReply<{ api_keys?: ApiKey[] }>>('/v1/llm-manager/api-keys'),
    /** `key` is the secret, and is never sent again. */
    createApiKey: post<
      ApiKeySettings,
      GatewayReply<{ api_key?: ApiKey; key?: string }, SettingsCode | AuthCode | 'LIMIT_EXCEEDED'>
    >('/v1/llm-manager/api-keys'),
    updateApiKey: post<ApiKeySettings & { id: string }, GatewayReply<{ api_key?: ApiKey }, SettingsCode | KeyCode>>(
      '/v1/llm-manager/api-keys/{id}',
      repeatable,
    ),
    setApiKeyActivity: post<{ id: string; active: boolean }, GatewayReply<{ api_key?: ApiKey }, KeyCode | AuthCode>>(
      '/v1/llm-manager/api-keys/{id}/activity',
      repeatable,
    ),
    deleteApiKey: del<{ id: string }, GatewayReply<object, KeyCode | AuthCode>>('/v1/llm-manager/api-keys/{id}'),
    getOrCreatePlaygroundApiKey: post<Empty, GatewayReply<{ key?: string }, AuthCode>>(
      '/v1/llm-manager/playground/api-key',
    ),
    getPlaygroundBalance: get<Empty, GatewayReply<PlaygroundBalance>>('/v1/llm-manager/playground/balance', uncached),
  },
) {}

/**
 * One fixed set of codes for the whole history service, which is why `HistoryReply` takes no code
 * parameter, unlike `GatewayReply`.
 */
export type HistoryError = Refusal<'_' | 'NOT_FOUND' | 'INVALID_REQUEST' | 'UNAVAILABLE' | 'CORRUPTED_HISTORY'>
interface HistoryReply<Data> {
  data?: Data
  error?: HistoryError
}
interface PageRequest {
  /** Empty for the first page. */
  cursor: string
  limit: number
}
/**
 * To go on, send `next_cursor` back as the `cursor` of the next request while `has_more` is true.
 * Both can be absent, which leaves nothing to continue with.
 */
interface Page {
  next_cursor?: string
  has_more?: boolean
}
/**
 * A chat that reads downwards has to reverse `messages` and put later pages above those already
 * shown.
 */
export interface PlaygroundMessagesPage extends Page {
  /** Newest first. */
  messages?: PlaygroundMessage[]
  /** Of the answers that are still being produced. */
  active_response_ids?: string[]
}

/**
 * The four reads pass `uncached`, and a new read of chat content needs it as well.
 * `getPlaygroundMessageJson` takes `role` because the id doesn't tell question from answer, and it
 * answers with `raw_json` beside `error`, not under `data`.
 */
export class PlaygroundHistoryServiceHttpClient extends defineService(
  'zorun.llmManagerProtected.v1.playgroundHistory.PlaygroundHistoryServiceHttpClient',
  {
    listPlaygroundChats: get<PageRequest, HistoryReply<Page & { chats?: PlaygroundChat[] }>>(
      '/v1/llm-manager/playground/history/chats',
      uncached,
    ),
    listPlaygroundMessages: get<PageRequest & { chat_id: string }, HistoryReply<PlaygroundMessagesPage>>(
      '/v1/llm-manager/playground/history/chats/{chat_id}/messages',
      uncached,
    ),
    getPlaygroundResponse: get<{ chat_id: string; message_id: string }, HistoryReply<PlaygroundResponse>>(
      '/v1/llm-manager/playground/history/chats/{chat_id}/responses/{message_id}',
      uncached,
    ),
    getPlaygroundMessageJson: get<
      { chat_id: string; message_id: string; role: keyof typeof PlaygroundMessageRole },
      { raw_json?: string; error?: HistoryError }
    >('/v1/llm-manager/playground/history/chats/{chat_id}/messages/{message_id}/json', uncached),
    deletePlaygroundChat: del<{ chat_id: string }, { success?: boolean; error?: HistoryError }>(
      '/v1/llm-manager/playground/history/chats/{chat_id}',
    ),
  },
) {}
