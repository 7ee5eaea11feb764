/** The model catalogue of the AI gateway. */
import { defineService, get, names, type Empty, type Refusal } from './defineService'

/** Large and decimal numbers may come as text. */
export type Amount = number | string

/** The usual reply of the gateway's services. */
export interface GatewayReply<Data, Code extends string = never> {
  /**
   * Both fields are optional, so test `error` first and still allow for missing data.
   */
  data?: Data
  error?: Refusal<Code | 'CODE_UNSPECIFIED' | 'UNEXPECTED_ERROR'>
}

export const AiModelType = names('AI_MODEL_TYPE_UNSPECIFIED', 'AI_MODEL_TYPE_CHAT', 'AI_MODEL_TYPE_EMBEDDING')

export interface LocalizedText {
  /**
   * Find a text by its locale, not by its position; a translation may be absent.
   */
  locale?: 'LANGUAGE_UNSPECIFIED' | 'RU' | 'EN'
  value?: string
}

export interface ModelTagLink {
  code?: string
  /** The model wears it as a badge. */
  is_visible?: boolean
}

/** Prices are roubles. */
export interface AiModel {
  /**
   * Identifies the model in `getModelFullInfo`; completion requests use `api_name` instead.
   */
  id?: string
  /** What a completion request names. */
  api_name?: string
  display_name?: string
  developer_code?: string
  description?: LocalizedText[]
  tag?: ModelTagLink[]
  type?: keyof typeof AiModelType
  /** It accepts new requests. */
  active?: boolean
  context_size?: Amount
  /**
   * For one million tokens, and possibly text: at "150", 2000 tokens cost 2000 / 1000000 * 150 =
   * 0.3 roubles.
   */
  input_price_per_million_tokens?: Amount
  output_price_per_million_tokens?: Amount
  cached_input_price_per_million_tokens?: Amount
  cache_write_price_per_million_tokens?: Amount
}

export interface ModelTag {
  code?: string
  title?: LocalizedText[]
  filter_title?: LocalizedText[]
  tooltip?: LocalizedText[]
  tag_class?: 'DEFAULT' | 'RECOMMENDED' | 'EXPERIMENTAL'
  is_filter?: boolean
}

export interface ModelDeveloper {
  code?: string
  name?: string
  logo_url?: string
}

/**
 * Convert the bounds before comparing them: as text, "10" is less than "9". Any of them can be
 * missing.
 */
export interface NumericParameterSpec {
  min?: Amount
  max?: Amount
  step?: Amount
  integer_only?: boolean
  default_value?: Amount
}
export interface ParameterOption {
  value?: string
  title?: LocalizedText[]
}
export interface StringParameterSpec {
  option?: ParameterOption[]
  default_value?: string
}
export interface ModelParameter {
  /** The field of a completion request. */
  name?: string
  title?: LocalizedText[]
  description?: LocalizedText[]
  hint?: LocalizedText[]
  control?: 'CONTROL_UNSPECIFIED' | 'NONE' | 'NUMBER' | 'SLIDER' | 'SELECT'
  is_visible_in_playground?: boolean
  /**
   * Goes with number-like controls, `string` with a choice from options; check that the one needed
   * is present.
   */
  numeric?: NumericParameterSpec
  string?: StringParameterSpec
}

export interface ModelAdditionalInfo {
  supported_parameters?: ModelParameter[]
  intelligence_index?: Amount
  coding_index?: Amount
}

/**
 * The three lists are joined by the caller: a model's `developer_code` leads to a developer's
 * `code`, and the `code` of its tag links to that of a tag. A lookup can fail, since these fields
 * are optional. Supported parameters come from `getModelFullInfo` alone.
 */
export class ModelServiceHttpClient extends defineService('zorun.llmManagerPublic.v1.model.ModelServiceHttpClient', {
  listModels: get<Empty, GatewayReply<{ models?: AiModel[] }>>('/v1/llm-manager/models'),
  listTags: get<Empty, GatewayReply<{ tag?: ModelTag[] }>>('/v1/llm-manager/tags'),
  listDevelopers: get<Empty, GatewayReply<{ developer?: ModelDeveloper[] }>>('/v1/llm-manager/developers'),
  getModelFullInfo: get<
    { id: string },
    GatewayReply<
      { model_base_info?: AiModel; model_additional_info?: ModelAdditionalInfo },
      'NEED_TO_SPECIFY_ARGUMENTS' | 'MODEL_NOT_FOUND'
    >
  >('/v1/llm-manager/models/{id}'),
}) {}
